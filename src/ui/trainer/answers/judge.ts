import {
  failComparison,
  safelyGeneratePatternPreview,
  type TemplateVariables,
} from '../../../model/page/template/index.ts';
import { performAssertion } from '../../../model/steps/script/index.ts';
import { stringify } from '../../kit/values.ts';
import type { CheckRow } from './row-values.ts';

/** Whether a value of the answer is what the check expects: compared as a run of the step compares it. */
export function holds(
  { assertion, value }: Pick<CheckRow, 'assertion' | 'value'>,
  actual: unknown,
  variables: TemplateVariables,
): boolean {
  try {
    const expected = safelyGeneratePatternPreview(stringify(value), variables, failComparison);
    return performAssertion(assertion?.value ?? '', actual, expected);
  } catch {
    // The expected value refers to nothing.
    return false;
  }
}
