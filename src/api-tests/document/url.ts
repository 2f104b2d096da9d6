import { parse } from 'postman-url-encoder/parser';
import type { KeyValueRow, PostmanUrl, PostmanVariable } from './types.ts';

/** Takes an address apart as the collection format does. `raw` stays as it was typed, blanks at its ends included. */
export function parseUrl(text: string): PostmanUrl {
  const { protocol, auth, host, port, path, query, hash } = parse(text.trim());
  const names = new Set(path?.map(pathVariableOf).filter(name => name !== undefined));
  return withoutAbsent({
    raw: text,
    protocol,
    auth: auth && withoutAbsent({ user: auth[0], password: auth[1] }),
    host,
    port,
    path,
    query: query?.filter(Boolean).map(parseQueryRow),
    hash,
    variable: names.size ? [...names].map(key => ({ key })) : undefined,
  });
}

/** The address that the record's parts make, with the values of its path variables. */
export function urlText(url: PostmanUrl | string | undefined): string {
  if (!url || typeof url === 'string') return url ?? '';
  return hasParts(url) ? join(url, valueOfSegment(url.variable)) : (url.raw ?? '');
}

/**
 * What leaving the address field writes: the typed text taken apart, with what only the table knows carried over from
 * the record before (disabled and empty rows, descriptions, values of path variables). The same record when its parts
 * make the text already.
 */
export function urlAfterTyping(before: PostmanUrl | undefined, text: string): PostmanUrl {
  const typed = parseUrl(text);
  if (before && hasParts(before) && join(before) === join(typed)) {
    return before.raw === text ? before : { ...before, raw: text };
  }
  const { raw, protocol, auth, host, port, path, query, hash, variable, ...more } = before ?? {};
  const rows = queryAfterTyping(query, typed.query ?? []);
  return {
    ...more,
    ...typed,
    ...(rows.length && { query: rows }),
    ...(typed.variable && { variable: withWhatIsKnown(typed.variable, variable ?? []) }),
  };
}

/** What a change of the query table writes to `raw`; the record's own `raw` when it says the same already. */
export function rawAfterQueryChange(url: PostmanUrl): string {
  const { raw = '' } = url;
  if (!hasParts(url)) return raw;
  const text = join(url);
  return join(parseUrl(raw)) === text ? raw : text;
}

const hasParts = ({ host, path }: PostmanUrl): boolean => !!host?.length || !!path?.length;

/** The name in a segment like ":id" or ":id.json". */
function pathVariableOf(segment: string): string | undefined {
  return /^:([^.]+)/.exec(segment)?.[1];
}

const valueOfSegment =
  (variables: PostmanVariable[] = []) =>
  (segment: string): string => {
    const name = pathVariableOf(segment);
    const value = name && variables.find(({ key, disabled }) => key === name && !disabled)?.value;
    return typeof value === 'string' && value ? value + segment.slice(name!.length + 1) : segment;
  };

function parseQueryRow(text: string): KeyValueRow {
  const equals = text.indexOf('=');
  if (equals < 0) return { key: text, value: null };
  return { key: text.slice(0, equals), value: text.slice(equals + 1) };
}

function join(url: PostmanUrl, change = (segment: string) => segment): string {
  const { protocol, auth, host, port, path, hash } = url;
  const login = auth && [auth.user ?? '', ...(auth.password === undefined ? [] : [auth.password])].join(':');
  const query = (url.query ?? []).filter(isSent).map(queryText).join('&');
  return [
    protocol && (protocol.endsWith('://') ? protocol : `${protocol}://`),
    login && `${login}@`,
    host?.join('.'),
    port && `:${port}`,
    path && `/${path.map(change).join('/')}`,
    query && `?${query}`,
    hash !== undefined && `#${hash}`,
  ]
    .filter(Boolean)
    .join('');
}

const isSent = ({ key, value, disabled }: KeyValueRow): boolean => !disabled && !!(key || value);

function queryText({ key, value }: KeyValueRow): string {
  const name = escapeOutsideReferences(key ?? '', /[&#=]/g);
  return typeof value === 'string' ? `${name}=${escapeOutsideReferences(value, /[&#]/g)}` : name;
}

/** Signs that would end the row, but for those in names of variables. */
const escapeOutsideReferences = (text: string, signs: RegExp): string =>
  outsideReferences(text, part => part.replace(signs, encodeURIComponent));

const outsideReferences = (text: string, change: (part: string) => string): string =>
  text
    .split(/(\{\{[^{}]*\}\})/)
    .map((part, index) => (index % 2 ? part : change(part)))
    .join('');

/** A name or value of the query as its server reads it. */
export const plainQueryText = (escaped: string): string =>
  outsideReferences(escaped, part => part.replaceAll('+', ' ').replace(/(?:%[\da-f]{2})+/gi, decoded));

function decoded(escapes: string): string {
  try {
    return decodeURIComponent(escapes);
  } catch {
    return escapes;
  }
}

/** The other way round: what a person has typed as a name or value arrives letter by letter. */
export const escapedQueryText = (plain: string): string => escapeOutsideReferences(plain, /[%+&#=]/g);

function queryAfterTyping(before: KeyValueRow[] = [], typed: KeyValueRow[]): KeyValueRow[] {
  const rows = withWhatIsKnown(typed, before.filter(isSent));
  for (const [index, row] of before.entries()) {
    if (!isSent(row)) rows.splice(Math.min(index, rows.length), 0, row);
  }
  return rows;
}

/** Rows that were there under the same key keep their description and whatever else they have. */
function withWhatIsKnown<Row extends KeyValueRow | PostmanVariable>(rows: Row[], known: Row[]): Row[] {
  const left = [...known];
  return rows.map(row => {
    const index = left.findIndex(({ key }) => key === row.key);
    return index < 0 ? row : { ...left.splice(index, 1)[0], ...row };
  });
}

function withoutAbsent<Fields extends object>(
  fields: Fields,
): { [Key in keyof Fields]: NonNullable<Fields[Key]> } {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as never;
}
