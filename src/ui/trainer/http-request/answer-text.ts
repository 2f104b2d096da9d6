import { safelyGeneratePatternPreview, type TemplateVariables } from '../../../model/page/template/index.ts';
import {
  getResponseValueForAssertion,
  getResponseValueForVariable,
  parseResponse,
} from '../../../trainer/store/http-step-options.ts';
import type { ReplayResponse } from '../../../trainer/store/replay-response.ts';
import type { RequestValues } from './request-values.ts';

/** What came back of a request, as the editor shows it and reads it again. */

export const asText = (value: unknown): string => JSON.stringify(value, null, 2);

/** The answer, or why there was none. */
export const textOfTrial = (result: ReplayResponse): string =>
  asText(result.level === 'error' ? result : result.data?.response);

export const isAnswer = (text: string): boolean => typeof parseResponse(text).status === 'number';

const readers = { assertions: getResponseValueForAssertion, variables: getResponseValueForVariable };

/** What the last answer has where the row points; nothing while there is none. */
export function valueInAnswer(
  list: keyof typeof readers,
  values: RequestValues,
  index: number,
  variables: TemplateVariables,
): unknown {
  if (!isAnswer(values.response)) return undefined;
  const target = safelyGeneratePatternPreview(values[list][index]?.target, variables);
  return readers[list](values, index, { [`${list}[${index}].target`]: target });
}

/** What the variable of the row would be now; before any answer, what it was. */
export const variableValue = (values: RequestValues, index: number, variables: TemplateVariables): unknown =>
  valueInAnswer('variables', values, index, variables) ?? values.variables[index]?.value;
