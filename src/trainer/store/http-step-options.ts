import { stringify, walkPath } from '../../model/page/index.ts';
import { ASSERTION_TYPES, type HttpAnswer, isPresence, readHttpAnswer } from '../../model/steps/index.ts';

/** What the editor of HTTP request steps offers, and how it reads the last response. */

export type Option<Value = string> = { value: Value; label: string };

const optionsOf = (labels: Record<string, string>): Option[] =>
  Object.entries(labels).map(([value, label]) => ({ value, label }));

export const REQUEST_METHODS: readonly Option[] = [
  'GET',
  'DELETE',
  'HEAD',
  'PATCH',
  'POST',
  'PUT',
  'OPTIONS',
].map(method => ({ value: method, label: method }));

export const NO_AUTH: Option = { value: 'none', label: 'None' };
export const BASIC_AUTH: Option = { value: 'basic', label: 'Basic' };
const BEARER_AUTH: Option = { value: 'bearer', label: 'Bearer' };
export const REQUEST_AUTH_TYPES: readonly Option[] = [NO_AUTH, BASIC_AUTH, BEARER_AUTH];

export const RESPONSE_ASSERTION_SOURCES: readonly Option[] = optionsOf({
  status: 'Status',
  header: 'Header',
  json: 'Body (json)',
  body: 'Body (text)',
});
export const RESPONSE_VARIABLE_SOURCES: readonly Option[] = [
  { value: 'response', label: 'Response' },
  ...RESPONSE_ASSERTION_SOURCES,
];
export const RESPONSE_ASSERTION_TYPES: readonly Option[] = ASSERTION_TYPES.filter(
  ({ value }) => !isPresence(value),
);

export const DEFAULT_METHOD = REQUEST_METHODS[0]!;
export const DEFAULT_HEADER = { name: '', value: '' };
export const DEFAULT_ASSERTION = {
  source: RESPONSE_ASSERTION_SOURCES[0]!,
  target: undefined,
  assertion: RESPONSE_ASSERTION_TYPES[0]!,
  value: 200,
};

export const findOption = <Choice extends object>(
  value: unknown,
  options: readonly Choice[] = [],
  key = 'value',
): Choice | undefined => options.find(option => (option as Record<string, unknown>)[key] === value);

type SourceOption = Partial<Option> | undefined;

/** Whether the source is one thing, in which there is nothing to point at. */
export const isTargetIgnored = (source: SourceOption): boolean =>
  ['response', 'body', 'status'].includes(source?.value ?? '');

const placeholders: Record<string, string> = { header: 'Header name', json: 'Path' };
export const getTargetPlaceholder = (source: SourceOption): string =>
  placeholders[source?.value ?? ''] ?? 'Target';

/** For hosts that show the answer themselves. */
export const getResponseHeader = (response: HttpAnswer, name: string): string | undefined =>
  readHttpAnswer(response, 'header', name) as string | undefined;

/** Values that are not in the form yet, by their path. */
type Substitutes = Record<string, unknown>;

const getInWithSubstitutes = (values: object, path: string, substitutes: Substitutes = {}): unknown =>
  Object.hasOwn(substitutes, path) ? substitutes[path] : walkPath(path, values);

let lastParsed = { text: '', response: {} as Record<string, unknown> };

/** Every row asks for the same text, again and again. */
export function parseResponse(text: string): Record<string, unknown> {
  if (text !== lastParsed.text) lastParsed = { text, response: text ? JSON.parse(text) : {} };
  return lastParsed.response;
}

/** What the row of the form reads from the last response. */
const valueOfRow =
  (list: 'assertions' | 'variables') =>
  (values: object, index: number, substitutes?: Substitutes): unknown => {
    const read = (path: string): unknown => getInWithSubstitutes(values, path, substitutes);
    const response = parseResponse(stringify(read('response')));
    const source = stringify(walkPath('value', read(`${list}[${index}].source`)));
    if (source === 'response') return response;
    return readHttpAnswer(
      { headers: [], ...response } as never,
      source,
      stringify(read(`${list}[${index}].target`)),
    );
  };
export const getResponseValueForAssertion = valueOfRow('assertions');
export const getResponseValueForVariable = valueOfRow('variables');
