import type { Request, Response } from 'postman-collection';
import type { ConsoleEvent, PostmanRequest, StepExecutionResult } from '../document/types.ts';
import { urlText } from '../document/url.ts';

/** What the runtime tells of a step, put into the step's result. */

/** A script that writes without end must not fill the editor. */
export const mostConsoleEvents = 1000;
const longestText = 10_000;

export function addAssertion(
  result: StepExecutionResult,
  assertions: { name: string; skipped: boolean; error: { name: string; message: string } | null }[],
): void {
  for (const { name, skipped, error } of assertions) {
    if (skipped) continue;
    const { name: kind, message } = error ?? {};
    result.assertions.push({
      assertion: name,
      ...(error && { error: { name: kind ?? 'Error', message: message ?? '', test: name } }),
    });
  }
}

const levels: readonly string[] = ['log', 'debug', 'info', 'warn', 'error'];

export function addConsoleEvent(result: StepExecutionResult, level: string, messages: unknown[]): void {
  const events = result.vornConsoleEvents;
  if (events.length > mostConsoleEvents) return;
  const isLast = events.length === mostConsoleEvents;
  events.push({
    level: (levels.includes(level) ? level : 'log') as ConsoleEvent['level'],
    messages: isLast ? ['…'] : messages.map(shorten),
  });
}

function shorten(message: unknown): unknown {
  if (typeof message === 'string') return cut(message);
  const text = JSON.stringify(message) ?? String(message);
  return text.length > longestText ? cut(text) : JSON.parse(JSON.stringify(message) ?? 'null');
}

const cut = (text: string): string => (text.length > longestText ? `${text.slice(0, longestText)}…` : text);

export function addScriptError(result: StepExecutionResult, { name, message }: Error): void {
  result.scriptErrors ??= [];
  result.scriptErrors.push({ at: 'script', error: { name, message } });
}

export function addResponse(
  result: StepExecutionResult,
  error: (Error & { code?: string }) | null,
  response: Response | undefined,
  request: Request | undefined,
): void {
  if (request) result.request = sentRequest(request);
  const unset = namesLeftIn(result.request);
  if (unset.length) result.unsetVariables = unset;
  if (error) {
    // An address that still holds the name of a variable leads nowhere, and the error speaks of its signs.
    const missing = namesLeftIn({ url: result.request?.url });
    const message = [...missing.map(name => `The variable "${name}" has no value.`), error.message].join(' ');
    result.requestError = { ...(error.code && { code: error.code }), message };
  }
  if (!response) return;
  const data = response.stream ? Uint8Array.from(response.stream) : new Uint8Array();
  result.response = {
    code: response.code,
    status: response.status ?? '',
    header: response.headers.all().map(({ key, value }) => ({ key, value })),
    stream: { data },
    responseSize: data.length,
    responseTime: response.responseTime,
  };
}

/** Names of variables in braces, which went out as they stand. Templates of other languages hold more than names. */
function namesLeftIn({ url, header, body }: Pick<PostmanRequest, 'url' | 'header' | 'body'> = {}): string[] {
  const address = (url?.raw ?? '').replace(/%7B/gi, '{').replace(/%7D/gi, '}');
  const sent = [address, ...[header, body?.[body.mode ?? 'none']].map(part => JSON.stringify(part) ?? '')];
  const names = sent.flatMap(text =>
    Array.from(text.matchAll(/\{\{([\w$.:-][\w$.: -]*)\}\}/g), ([, name]) => name!),
  );
  return [...new Set(names)];
}

/** As data: a file that it sends is its name here, not its content. */
function sentRequest(request: Request): PostmanRequest {
  const isData = (value: unknown) =>
    typeof value !== 'object' || value === null || Array.isArray(value) || isPlain(value);
  const text = JSON.stringify(request.toJSON(), (_, value) => (isData(value) ? value : undefined));
  // How it was sent is the person's own affair, with the password for their proxy.
  const { proxy: _, ...sent }: PostmanRequest & { proxy?: unknown } = JSON.parse(text);
  if (sent.url) sent.url.raw = urlText(sent.url);
  return sent;
}

const isPlain = (value: object): boolean => [Object.prototype, null].includes(Object.getPrototypeOf(value));
