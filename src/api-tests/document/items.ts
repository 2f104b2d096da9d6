import { uuidV4 } from '../../model/page/index.ts';
import { isJsonContentType } from './responses.ts';
import type {
  Assertion,
  FormDataRow,
  Listen,
  PostmanCollection,
  PostmanEvent,
  PostmanItem,
  RequestFile,
  ResponseTarget,
  VariableAssignment,
} from './types.ts';
import { urlText } from './url.ts';
import { type BodyMode, INHERIT_AUTH_FROM_PARENT_VALUE, TEST_LISTEN } from './vocabulary.ts';

/** A new request step, ready for the editor. */
export function createEmptyRequest(): PostmanItem {
  return {
    id: uuidV4(),
    name: '',
    request: { url: { raw: '' }, method: 'GET', header: [], body: { mode: 'none' } },
    event: createEmptyRequestEventArray(),
    vornTemporaryStorage: {
      vornAuth: { type: INHERIT_AUTH_FROM_PARENT_VALUE },
      vornProtocolProfileBehavior: [],
    },
  };
}

export const createEvent = (listen: Listen, exec: string[] = []): PostmanEvent => ({
  id: uuidV4(),
  listen,
  script: { id: uuidV4(), type: 'text/javascript', exec },
});

/** One event that listens to "test", without checks. */
export function createEmptyRequestEventArray(): PostmanEvent[] {
  return [{ ...createEvent(TEST_LISTEN), vornAssertions: [], vornVariables: [] }];
}

/** Where a person would look in an answer of this kind. */
function likelyTarget(contentType: string | undefined): ResponseTarget | undefined {
  if (!contentType) return undefined;
  return isJsonContentType(contentType)
    ? { assertTarget: 'JSONBody', bodyPath: '' }
    : { assertTarget: 'TextBody' };
}

/** Looks into the body as the last answer's content type suggests. */
export function createEmptyAssertion(contentType?: string): Assertion {
  const target = likelyTarget(contentType) ?? { assertTarget: 'Status' };
  return { id: uuidV4(), ...target, assertType: 'Equals', value: '' };
}

export function createEmptyVariable(contentType?: string): VariableAssignment {
  const target = likelyTarget(contentType) ?? { assertTarget: 'JSONBody', bodyPath: '' };
  return { id: uuidV4(), ...target, variableName: '' };
}

/** The format allows a single event in place of the list. */
export const eventsIn = (events: PostmanEvent[] | PostmanEvent | null | undefined): PostmanEvent[] =>
  Array.isArray(events) ? events : events ? [events] : [];

/** Among those that run. `eventIndex` is -1 when there is none. */
export function findFirstMatchingEvent(
  events: PostmanEvent[] | undefined,
  listen: Listen,
): { eventIndex: number; eventValue: PostmanEvent | undefined } {
  const eventIndex = events?.findIndex(event => event.listen === listen && !event.disabled) ?? -1;
  return { eventIndex, eventValue: events?.[eventIndex] };
}

export const checkAsText = ({ id: _, ...check }: Assertion): string => JSON.stringify(check);

/** One check a line, by which it can be told whether one has changed since. */
export const checksAsText = (item: PostmanItem | undefined): string =>
  (findFirstMatchingEvent(item?.event, TEST_LISTEN).eventValue?.vornAssertions ?? [])
    .map(checkAsText)
    .join('\n');

/** Whether somebody has written something that runs then. */
export function hasScript(events: PostmanEvent[] | undefined, listen: Listen): boolean {
  const { script, vornSnippets } = findFirstMatchingEvent(events, listen).eventValue ?? {};
  return Boolean(vornSnippets?.length) || [script?.exec ?? []].flat().some(line => line.trim());
}

/** Methods whose requests leave without their body, unless a setting says otherwise. */
const withoutBody = new Set(['GET', 'HEAD', 'COPY', 'PURGE', 'UNLOCK']);

/** Whether a body was given that is not sent. */
export function leavesBodyOut({ request, vornTemporaryStorage }: PostmanItem): boolean {
  const { mode = 'none', ...body } = request?.body ?? {};
  const settings = vornTemporaryStorage?.vornProtocolProfileBehavior ?? [];
  const isSentAllTheSame = settings.some(({ key, value }) => key === sendsEveryBody.key && value === 'true');
  const content: unknown = mode !== 'none' && body[mode];
  const isEmpty = !content || (Array.isArray(content) && !content.length);
  return withoutBody.has(request?.method?.toUpperCase() ?? 'GET') && !isEmpty && !isSentAllTheSame;
}

export const sendsEveryBody = { key: 'disableBodyPruning', value: 'true' };

export function getFormDataArray(item: PostmanItem): FormDataRow[] {
  // A list of the collection library keeps its rows behind `all`.
  const rows = item.request?.body?.formdata as FormDataRow[] | { all?(): FormDataRow[] } | undefined;
  return Array.isArray(rows) ? rows : (rows?.all?.() ?? []);
}

function getRequestMode(item: PostmanItem): BodyMode | undefined {
  return item.request?.body?.mode;
}

/** The parts of the item's body that name a file: its `file`, or its form-data rows of type "file". */
export function fileBodiesOf(item: PostmanItem): RequestFile[] {
  const mode = getRequestMode(item);
  if (mode === 'file') return item.request?.body?.file ? [item.request.body.file] : [];
  return mode === 'formdata' ? getFormDataArray(item).filter(({ type }) => type === 'file') : [];
}

/** The step's name, or its method and address when it has none. */
export function stepDisplayName({ name, request }: PostmanItem): string {
  return name?.trim() || `${request?.method ?? 'GET'} ${request?.url?.raw || urlText(request?.url)}`.trim();
}

/** A copy with ids of its own. */
export function duplicateItem(item: PostmanItem, name = item.name): PostmanItem {
  const copy = structuredClone(item);
  if (name !== undefined) copy.name = name;
  renewIds(copy);
  return copy;
}

/** The item and each of its events get ids of their own. Changes the item. */
export function renewIds(item: PostmanItem): void {
  item.id = uuidV4();
  for (const event of item.event ?? []) event.id = uuidV4();
}

const contentTypeByLanguage: Record<string, string> = {
  html: 'text/html',
  json: 'application/json',
  javascript: 'application/javascript',
  xml: 'application/xml',
};

/** The Content-Type that the body implies, for the read-only row of the headers; nothing when a header gives it. */
export function impliedContentType({ request }: PostmanItem): string | undefined {
  const { header = [], body } = request ?? {};
  if (header.some(({ key, disabled }) => !disabled && key?.toLowerCase() === 'content-type'))
    return undefined;
  switch (body?.mode) {
    case 'raw':
      return body.raw
        ? (contentTypeByLanguage[body.options?.raw?.language ?? ''] ?? 'text/plain')
        : undefined;
    case 'graphql':
      return 'application/json';
    case 'urlencoded':
      return 'application/x-www-form-urlencoded';
    case 'formdata':
      return 'multipart/form-data';
    case 'file':
      return body.file?.vornFile?.type ?? undefined;
    default:
      return undefined;
  }
}

/** What the editor cannot show of the collection, in words for the user; nothing when it can show all. */
export function validateCollectionFeaturesForApiTestEditor(
  collection: PostmanCollection,
): string | undefined {
  const folder = collection.item?.find(item => Array.isArray(item.item));
  if (folder) {
    return `Collections with folders cannot be imported: "${folder.name ?? ''}" is one. Move its requests to the top level.`;
  }
  return undefined;
}

/** A description of the format, which may be a record, as text. */
export function formatContent(description: unknown): string {
  if (typeof description === 'string') return description;
  const content = (description as { content?: unknown } | null | undefined)?.content;
  return typeof content === 'string' ? content : '';
}
