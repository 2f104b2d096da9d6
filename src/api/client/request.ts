/*
 * Turns an operation and the positional values of a call into one address without its base and the
 * settings for the fetch function; nothing is sent. buildRequest pairs values with arguments and
 * stops at a missing one before it fills headers, query and path from the same list. Nothing is
 * kept between calls. encodeQueryParameter stands apart: buildRequest writes its query with
 * queryString.
 */
import {
  type Configuration,
  type FetchParams,
  mergeHeaders,
  type RequestOptions,
  RequiredError,
} from './configuration.ts';
import type { Argument, Operation } from './operation.ts';

/**
 * Zero, false and an empty text count as given, so they pass as required arguments.
 */
const isGiven = (value: unknown) => value !== undefined && value !== null;

/**
 * btoa throws on characters above 255, so the text goes in as its UTF-8 bytes: "ü" becomes C3 BC
 * and then "w7w=".
 */
export const base64 = (text: string) => btoa(String.fromCharCode(...new TextEncoder().encode(text)));

/** `values`: the operation's arguments, then the request options. */
export function buildRequest(
  name: string,
  operation: Operation,
  configuration: Configuration = {},
  values: readonly unknown[],
): FetchParams {
  // Values are matched by position alone, so the order of operation.args is the order in which
  // callers pass them.
  const args = operation.args.map((arg, index) => ({ ...arg, value: values[index] }));
  const options = (values[operation.args.length] ?? {}) as RequestOptions;

  const missing = args.find(({ required, value }) => required && !isGiven(value));
  if (missing) throw new RequiredError(missing.name, name);

  const versions = args.filter(arg => arg.in === 'If-Match' && isGiven(arg.value));
  const content = args.find(arg => arg.in === 'body');
  // Later records win: a caller's own Authorization or If-Match replaces the computed one.
  const headers = mergeHeaders(
    authorization(configuration),
    Object.fromEntries(versions.map(({ key, value }) => [key, String(value)])),
    content && { 'Content-Type': 'application/json' },
    options.headers,
  );
  // A key keeps the place where it was first set, so listing it here as undefined only reserves
  // its place. With the order ["b"] and a=1, b=2 the result is "b=2&a=1"; a reserved key that gets
  // no value is dropped.
  const query = queryString({
    ...Object.fromEntries(operation.queryOrder.map(key => [key, undefined])),
    ...Object.fromEntries(args.filter(arg => arg.in === 'query').map(({ key, value }) => [key, value])),
    ...options.query,
  });
  // The method comes before the caller's options, so they can change it; merged headers and the
  // operation's body come after and stay.
  return {
    url: filledPath(name, operation.path, args) + (query && `?${query}`),
    options: {
      method: operation.method,
      ...options,
      headers,
      ...(content && { body: JSON.stringify(content.value || {}) }),
    },
  };
}

/**
 * A key wins over a user name and password.
 */
function authorization({ username, password, apiKey }: Configuration) {
  if (apiKey) return { Authorization: typeof apiKey === 'function' ? apiKey('Authorization') : apiKey };
  if (username || password)
    return { Authorization: `Basic ${base64(`${username ?? ''}:${password ?? ''}`)}` };
  return undefined;
}

function filledPath(name: string, path: string, args: readonly (Argument & { value: unknown })[]) {
  return path.replace(/\{(\w+)\}/g, (_, key: string) => {
    const value = String(args.find(arg => arg.in === 'path' && arg.key === key)!.value);
    // Address parsers climb up at these two, encoded or not.
    if (value === '.' || value === '..') throw new Error(`"${value}" cannot be the ${key} of ${name}.`);
    return encodeURIComponent(value);
  });
}

/** A list gives its key once for each element; null is sent as an empty value. */
function queryString(query: Readonly<Record<string, unknown>>): string {
  // An empty list yields no pair, so its key is left out altogether.
  return Object.entries(query)
    .filter(([, value]) => value !== undefined)
    .flatMap(([key, value]) => [value].flat().map(element => [key, element]))
    .map(([key, value]) => `${encodeURIComponent(key as string)}=${encodeURIComponent(String(value ?? ''))}`)
    .join('&');
}

/**
 * For values that have a form of their own in a query; `prefix` names the record that the key belongs to. For hosts
 * that build addresses themselves.
 */
export function encodeQueryParameter(key: string, value: unknown, prefix = ''): string {
  const fullKey = prefix ? `${prefix}[${key}]` : key;
  const encodedKey = encodeURIComponent(fullKey);
  if (value instanceof Set) return encodeQueryParameter(key, [...value], prefix);
  if (Array.isArray(value)) {
    // Unlike in queryString, an empty list still sends its key, as "a=".
    const values = value.length ? value : [''];
    return values.map(element => `${encodedKey}=${encodeURIComponent(String(element))}`).join('&');
  }
  if (value instanceof Date) return `${encodedKey}=${encodeURIComponent(value.toISOString())}`;
  if (typeof value === 'object' && value !== null) {
    // Each level wraps its key in brackets: { b: 1 } under "a" gives "a[b]=1" before encoding. An
    // empty inner record gives an empty text, which the filter removes so that no stray "&" is
    // left.
    return Object.entries(value)
      .map(([name, inner]) => encodeQueryParameter(name, inner, fullKey))
      .filter(Boolean)
      .join('&');
  }
  return `${encodedKey}=${encodeURIComponent(String(value))}`;
}
