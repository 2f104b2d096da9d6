import { isValidUserVariableName, stringify } from '../../../model/page/index.ts';
import {
  literalText,
  safelyGeneratePatternPreview,
  type TemplateVariables,
} from '../../../model/page/template/index.ts';
import { type HttpAnswer, readHttpAnswer } from '../../../model/steps/index.ts';
import {
  findOption,
  getResponseValueForAssertion,
  getResponseValueForVariable,
  parseResponse,
  RESPONSE_ASSERTION_SOURCES,
  RESPONSE_ASSERTION_TYPES,
} from '../../../trainer/store/http-step-options.ts';
import type { ReplayResponse } from '../../../trainer/store/replay-response.ts';
import type { CheckRow, VariableRow } from '../answers/row-values.ts';
import type { RequestValues } from './request-values.ts';

/** What came back of a request, as the editor shows it and reads it again. */

export const asText = (value: unknown): string => JSON.stringify(value, null, 2);

/** The answer, or why there was none. */
export const textOfTrial = (result: ReplayResponse): string =>
  asText(result.level === 'error' ? result : result.data?.response);

export const isAnswer = (text: string): boolean => typeof parseResponse(text).status === 'number';

/** Of an answer that is too long to be shown, a run may read more than stands here. */
export function isReadInPart(
  { response }: RequestValues,
  source: string | undefined,
  value: unknown,
): boolean {
  if (!parseResponse(response).isCut || source === 'status' || source === 'header') return false;
  return source === 'body' || value === undefined || (typeof value === 'object' && value !== null);
}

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

/** Checks or keeps the value at the path of the answer's JSON, as it is now. */
export function rowAt(list: keyof typeof readers, path: string, response: string): CheckRow | VariableRow {
  const place = { source: findOption('json', RESPONSE_ASSERTION_SOURCES), target: path };
  const value = readHttpAnswer(parseResponse(response) as unknown as HttpAnswer, 'json', path);
  if (list === 'assertions')
    return { ...place, assertion: RESPONSE_ASSERTION_TYPES[0], value: literalText(stringify(value)) };
  const [name = ''] = /[^.[\]'"]+(?=['"\]]*$)/.exec(path) ?? [];
  return { ...place, name: isValidUserVariableName(name) ? name : '', value };
}
