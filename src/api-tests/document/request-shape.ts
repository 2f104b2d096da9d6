import { formatContent } from './items.ts';
import type {
  FormDataRow,
  KeyValueRow,
  PostmanBody,
  PostmanItem,
  PostmanRequest,
  PostmanUrl,
} from './types.ts';
import { parseUrl, rawAfterQueryChange, urlText } from './url.ts';

/** The format allows short forms of a request's parts; the forms edit the long ones. Changes the item. */
export function tidyRequest(item: PostmanItem): void {
  const given: unknown = item.request;
  const request: PostmanRequest = isText(given) ? { url: given as never } : (item.request ?? {});
  item.request = request;
  request.method ??= 'GET';
  request.url = tidyUrl(request.url);
  request.header = tidyHeaders(request.header);
  request.body = tidyBody(request.body);
}

const isText = (value: unknown): value is string => typeof value === 'string';

function tidyUrl(url: PostmanUrl | string | null | undefined): PostmanUrl {
  if (!url || isText(url)) return parseUrl(url ?? '');
  if (isText(url.host)) url.host = (url.host as string).split(/\.(?![^{]*\}\})/);
  if (isText(url.path)) url.path = (url.path as string).replace(/^\//, '').split('/');
  // A record of the address alone would be written as an empty one.
  const tidied = url.host?.length || url.path?.length ? url : { ...parseUrl(url.raw ?? ''), ...url };
  tidied.raw ??= urlText({ ...tidied, variable: [] });
  if (tidied.query) tidied.query = tidyRows(tidied.query);
  // Only the parts are sent: a text that says something else would show another address.
  tidied.raw = rawAfterQueryChange(tidied);
  return tidied;
}

function tidyHeaders(headers: KeyValueRow[] | string | null | undefined): KeyValueRow[] {
  if (!isText(headers)) return tidyRows(headers ?? []);
  return headers.split(/\r?\n/).flatMap(line => {
    const colon = line.indexOf(':');
    return colon < 0 ? [] : [{ key: line.slice(0, colon).trim(), value: line.slice(colon + 1).trim() }];
  });
}

function tidyRows<Row extends KeyValueRow>(rows: Row[]): Row[] {
  for (const row of rows) {
    const description: unknown = row?.description;
    if (description && !isText(description)) row.description = formatContent(description);
  }
  return rows.filter(Boolean);
}

function tidyBody(body: PostmanBody | null | undefined): PostmanBody {
  const tidied: PostmanBody = { ...body, mode: body?.mode || 'none' };
  if (isText(tidied.file)) tidied.file = { src: tidied.file };
  if (tidied.urlencoded) tidied.urlencoded = tidyRows(tidied.urlencoded);
  if (tidied.formdata) tidied.formdata = tidyRows(tidied.formdata).flatMap(rowForEachFile);
  const variables: unknown = tidied.graphql?.variables;
  if (variables && !isText(variables)) tidied.graphql!.variables = JSON.stringify(variables, null, 2);
  return tidied;
}

/** One row may name several files; sent it is as many parts of the same name. */
function rowForEachFile(row: FormDataRow): FormDataRow[] {
  const sources: unknown = row.src;
  if (!Array.isArray(sources)) return [row];
  return sources.length ? sources.map(src => ({ ...row, src })) : [{ ...row, src: null }];
}
