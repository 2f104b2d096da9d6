import { decodedBodyOf } from './responses.ts';
import type { KeyValueRow, Listen, PostmanItem, StepExecutionResult } from './types.ts';
import { urlText } from './url.ts';

/** Enough to tell what a request is about, and not more than a generation reads. */
const lengthLimit = 4000;
const cut = (text: string): string => text.slice(0, lengthLimit);

const headerLines = (headers: KeyValueRow[]): string =>
  headers
    .filter(({ disabled }) => !disabled)
    .map(({ key, value }) => `${key}: ${value ?? ''}`)
    .join('\n');

const moments: Record<Listen, string> = {
  prerequest: 'before the request is made',
  test: 'after the response is received',
};

/**
 * Tells a request to the script generation. `variables` holds values only of variables that do not come from
 * credentials; the others are named with an empty value.
 */
export function describeRequestForScript(
  result?: StepExecutionResult,
  eventType?: Listen,
  item?: PostmanItem,
  variables?: Record<string, string>,
): string | undefined {
  if (!result && !eventType && !item && !variables) return undefined;
  const { request } = item ?? {};
  const { response } = result ?? {};
  const url = urlText(request?.url);
  const { mode, ...body } = request?.body ?? {};
  const answer = response && decodedBodyOf(response);
  const lines = [
    eventType && `This is a ${eventType} script which runs ${moments[eventType]}`,
    item?.name && `The name of the step is ${item.name}`,
    request && `The request method is ${request.method ?? 'GET'}`,
    url && `The request URL is ${cut(url)}`,
    request?.header?.length && `The request headers are:\n${headerLines(request.header)}`,
    mode && mode !== 'none' && `The request body is:\n${cut(JSON.stringify({ mode, ...body }))}`,
    response && `The response status is ${response.status}`,
    response && `The response code is ${response.code}`,
    response?.header.length && `The response headers are:\n${headerLines(response.header)}`,
    answer !== undefined &&
      `The response body is:\n${cut(typeof answer === 'string' ? answer : JSON.stringify(answer))}`,
    cut(`Available variables:\n${variableLines(variables ?? {})}`),
  ];
  return lines.filter(Boolean).join('\n');
}

const variableLines = (variables: Record<string, string>): string =>
  Object.entries(variables)
    .map(([name, value]) => (value ? `${name}: ${value}` : name))
    .join('\n');
