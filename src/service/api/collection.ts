import type { Context, Hono } from 'hono';
import { jsonBody, refuse } from '../answers.ts';
import { baseBranch, type Reading, type Records, type StoredRecord } from '../records.ts';
import type { Access } from './access.ts';

export interface ApiContext {
  Variables: { access: Access };
}
type Fields = Record<string, unknown>;

/** One kind of record and the paths under which it is read and written. */
export interface Collection {
  kind: string;
  /** GET lists, POST creates. */
  list: string;
  /** GET, PATCH or PUT, DELETE; ends in "/:id". */
  item: string;
  /** The name of the list in an answer. */
  listKey: string;
  /** Fields without which a new record is refused. */
  required?: string[];
  /** By query key; one key may come several times. */
  filters?: Record<string, (record: StoredRecord, wanted: string[]) => boolean>;
  /** What a new record has that nobody gives it. */
  complete?: (fields: Fields) => Fields;
  /** What only this service writes: a record that takes the place of another one keeps it. */
  ownFields?: string[];
  /** What a reader is told, where that is not just what is stored. */
  shown?: (record: StoredRecord) => StoredRecord;
  /** Does what a change brings with it, or refuses it. New records have no `before`, removed ones no `after`. */
  changed?: (records: Records, before: StoredRecord | undefined, after: StoredRecord | undefined) => void;
}

const defaultPageSize = 500;

const namedBranch = (context: Context) =>
  context.req.query('branch') || context.req.query('sourceControlTag');

export const branchOfRequest = (context: Context): string => namedBranch(context) || baseBranch;

export function answer(context: Context, record: StoredRecord) {
  return context.json(record, 200, { ETag: `"${record.version}"` });
}

const pageSize = (context: Context, usual = defaultPageSize) =>
  Math.max(1, Number(context.req.query('limit')) || usual);

/** One page of the list; its cursor leads to the next one. */
export function answerPage(context: Context, listKey: string, records: readonly StoredRecord[]) {
  const start = Math.max(0, Number(context.req.query('cursor')) || 0);
  const end = start + pageSize(context);
  return context.json({
    [listKey]: records.slice(start, end),
    ...(end < records.length ? { cursor: String(end) } : {}),
  });
}

/** One page of a long list: no more of it is read than the answer needs. Its cursor is the last record's place. */
export function answerPageOf(
  context: Context,
  listKey: string,
  records: Records,
  kind: string,
  reading: Omit<Reading, 'after'>,
  /** What the answer has of a record; nothing where it is not meant. */
  show: (record: StoredRecord) => StoredRecord | undefined = record => record,
  usualSize?: number,
) {
  const size = pageSize(context, usualSize);
  const after = Number(context.req.query('cursor')) || undefined;
  const page: StoredRecord[] = [];
  let cursor: number | undefined;
  for (const { record, place } of records.read(kind, { ...reading, after })) {
    const shown = show(record);
    if (!shown) continue;
    if (page.length === size) return context.json({ [listKey]: page, cursor: String(cursor) });
    page.push(shown);
    cursor = place;
  }
  return context.json({ [listKey]: page });
}

/** The workspace that a request names, in its query or its body. */
export function workspaceOf(context: Context, body: Fields = {}): string {
  const { organization_id, workspace_id } = context.req.query();
  const workspace = body.organization_id ?? body.workspace_id ?? organization_id ?? workspace_id;
  if (typeof workspace !== 'string' || !workspace) refuse(400, 'The request needs "workspace_id".');
  return workspace;
}

/** The record that the request names, if the caller may read or change it. */
export function recordOf(
  context: Context<ApiContext>,
  records: Records,
  kind: string,
  right: 'mayRead' | 'mayChange',
  id = context.req.param('id')!,
): StoredRecord {
  // To change it on a branch on which it is not yet is to carry it over.
  const isAnywhere = right === 'mayChange' || !namedBranch(context);
  const record =
    records.find(kind, id, branchOfRequest(context)) ??
    (isAnywhere ? records.findVersion(kind, id) : undefined) ??
    refuse(404, `There is no such ${kind}.`);
  context.get('access')[right](record.organization_id);
  return record;
}

export function createRecord(
  context: Context<ApiContext>,
  records: Records,
  collection: Pick<Collection, 'kind' | 'required' | 'complete' | 'changed'>,
  fields: Fields,
): StoredRecord {
  const { kind, required = [], complete = given => given, changed } = collection;
  const access = context.get('access');
  const workspace = workspaceOf(context, fields);
  const missing = required.filter(field => typeof fields[field] !== 'string' || !fields[field]);
  if (missing.length) refuse(400, `The ${kind} needs ${missing.map(field => `"${field}"`).join(' and ')}.`);
  access.mayChange(workspace);
  for (const id of [fields.id, fields.invariant_id].filter(Boolean)) {
    if (typeof id !== 'string') refuse(400, 'An id is a text.');
    if (records.isTaken(kind, id)) refuse(409, `This ${kind} exists already.`);
  }
  const author = { created_by_id: access.userId, last_updated_by_id: access.userId };
  const record = complete({ ...fields, organization_id: workspace, ...author });
  return records.transaction(() => {
    const created = records.create(kind, record, branchOfRequest(context));
    changed?.(records, undefined, created);
    return created;
  });
}

export function updateRecord(
  context: Context<ApiContext>,
  records: Records,
  kind: string,
  record: StoredRecord,
  changes: Fields,
): StoredRecord {
  return replaceRecord(context, records, kind, record, { ...record, ...changes });
}

function replaceRecord(
  context: Context<ApiContext>,
  records: Records,
  kind: string,
  record: StoredRecord,
  fields: Fields,
): StoredRecord {
  const { organization_id } = record;
  const complete = { ...fields, organization_id, last_updated_by_id: context.get('access').userId };
  return records.replace(kind, record, complete, branchOfRequest(context));
}

export function addCollection(app: Hono<ApiContext>, records: Records, collection: Collection) {
  const { kind, list, listKey, filters = {} } = collection;

  app.get(list, context => {
    const workspace = workspaceOf(context);
    context.get('access').mayRead(workspace);
    const query = context.req.queries();
    const wanted = Object.entries(filters).flatMap(([key, fits]) => {
      const values = query[key]?.filter(Boolean) ?? [];
      return values.length ? [(record: StoredRecord) => fits(record, values)] : [];
    });
    const reading = { workspace, branch: branchOfRequest(context) };
    return answerPageOf(context, listKey, records, kind, reading, record =>
      wanted.every(fits => fits(record)) ? record : undefined,
    );
  });

  app.post(list, async context =>
    answer(context, createRecord(context, records, collection, await jsonBody(context))),
  );

  app.post(`/recover/${kind}/:id`, context => {
    const removed =
      records.findRemoved(kind, context.req.param('id')!) ?? refuse(404, `There is no such removed ${kind}.`);
    context.get('access').mayChange(removed.organization_id);
    return records.transaction(() => {
      const recovered = records.recover(kind, removed);
      collection.changed?.(records, undefined, recovered);
      return answer(context, recovered);
    });
  });

  addItem(app, records, collection);
}

export function addItem(
  app: Hono<ApiContext>,
  records: Records,
  collection: Pick<Collection, 'kind' | 'item' | 'ownFields' | 'changed' | 'shown'>,
) {
  const { kind, item, changed, shown = record => record } = collection;
  const ownFields = ['created_by_id', ...(collection.ownFields ?? [])];

  app.get(item, context => answer(context, shown(recordOf(context, records, kind, 'mayRead'))));

  app.on(['PATCH', 'PUT'], item, async context => {
    const given = await jsonBody(context);
    // Read when the whole request has come: another one may have changed it until then.
    const current = recordOf(context, records, kind, 'mayChange');
    const expected = context.req.header('if-match');
    if (expected && expected.replaceAll('"', '') !== String(current.version)) {
      refuse(412, `This ${kind} was changed in the meantime.`);
    }
    const kept = context.req.method === 'PATCH' ? Object.keys(current) : ownFields;
    const fields = { ...Object.fromEntries(kept.map(key => [key, current[key]])), ...given };
    return records.transaction(() => {
      const saved = replaceRecord(context, records, kind, current, fields);
      changed?.(records, current, saved);
      return answer(context, saved);
    });
  });

  app.delete(item, context => {
    const record = recordOf(context, records, kind, 'mayChange');
    records.transaction(() => {
      records.remove(kind, record);
      changed?.(records, record, undefined);
    });
    return context.json(record);
  });
}
