import { useEffect, useState } from 'react';
import {
  failComparison,
  safelyGeneratePatternPreview,
  type TemplateVariables,
} from '../../../model/page/template/index.ts';
import { findMismatch } from '../../../model/steps/script/index.ts';
import { stringify } from '../../kit/values.ts';
import type { CheckRow } from './row-values.ts';

/** `undefined` is not known yet, `endless` never will be. */
type Outcome = boolean | 'endless' | undefined;

const longestPatternMs = 1000;
const program = `onmessage = ({ data }) => postMessage((${findMismatch})(...data) === undefined);`;

/**
 * Whether a value of the answer is what the check expects: compared as a run of the step compares it. Patterns are tried
 * beside the window, which would stand still with one that some texts keep busy for years.
 */
export function useOutcome(
  row: Pick<CheckRow, 'assertion' | 'value'> | undefined,
  actual: unknown,
  variables: TemplateVariables,
): Outcome {
  const comparator = row?.assertion?.value ?? '';
  const isPattern = comparator === 'matches_regex' && actual !== undefined;
  const expected = expectedText(row?.value, variables);
  const text = isPattern ? stringify(actual) : '';
  const [found, setFound] = useState<{ text: string; expected: string; outcome: Outcome }>();
  useEffect(() => {
    if (!isPattern || expected === undefined) return;
    const address = URL.createObjectURL(new Blob([program], { type: 'text/javascript' }));
    const worker = new Worker(address);
    const end = () => {
      clearTimeout(timer);
      worker.terminate();
      URL.revokeObjectURL(address);
    };
    const tell = (outcome: Outcome) => {
      end();
      setFound({ text, expected, outcome });
    };
    const timer = setTimeout(tell, longestPatternMs, 'endless');
    worker.onmessage = ({ data }) => tell(data);
    worker.postMessage([comparator, text, expected]);
    return end;
  }, [isPattern, comparator, text, expected]);
  // The expected value refers to nothing.
  if (expected === undefined) return false;
  if (!isPattern) return findMismatch(comparator, actual, expected) === undefined;
  return found?.text === text && found.expected === expected ? found.outcome : undefined;
}

function expectedText(value: unknown, variables: TemplateVariables): string | undefined {
  try {
    return safelyGeneratePatternPreview(stringify(value), variables, failComparison);
  } catch {
    return undefined;
  }
}
