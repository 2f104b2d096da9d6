import type { Context, Hono } from 'hono';
import { jsonBody, refuse } from '../answers.ts';
import { baseBranch, type Records, type StoredRecord } from '../records.ts';
import type { Access } from './access.ts';

export interface ApiContext {
  Variables: { access: Access };
}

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
  filters?: Record<string, (record: StoredRecord, wanted: string) => boolean>;
  /** Completes or refuses a record before it is stored. */
  prepare?: (record: Record<string, unknown>, records: Records) => Record<string, unknown>;
}

const defaultPageSize = 500;

export function branchOfRequest(context: Context): string {
  return context.req.query('branch') || context.req.query('sourceControlTag') || baseBranch;
}

export function addCollection(app: Hono<ApiContext>, records: Records, collection: Collection) {
  const { kind, list, item, listKey, required = [], filters = {}, prepare = record => record } = collection;

  const found = (context: Context<ApiContext>, branch?: string) =>
    records.find(kind, context.req.param('id')!, branch) ?? refuse(404, `There is no such ${kind}.`);

  app.get(list, context => {
    const { limit, cursor, ...query } = context.req.query();
    const workspace = query.organization_id ?? query.workspace_id;
    if (!workspace) refuse(400, 'The query needs "organization_id" or "workspace_id".');
    context.get('access').mayRead(workspace);
    const matching = records
      .list(kind, workspace, branchOfRequest(context))
      .filter(record =>
        Object.entries(filters).every(([key, fits]) => !query[key] || fits(record, query[key])),
      );
    const start = Number(cursor) || 0;
    const end = start + (Number(limit) || defaultPageSize);
    return context.json({
      [listKey]: matching.slice(start, end),
      ...(end < matching.length ? { cursor: String(end) } : {}),
    });
  });

  app.post(list, async context => {
    const body = await jsonBody(context);
    const workspace = (body.organization_id ??
      body.workspace_id ??
      context.req.query('workspace_id')) as string;
    const missing = [...required, ...(workspace ? [] : ['organization_id'])].filter(field => !body[field]);
    if (missing.length) refuse(400, `The ${kind} needs ${missing.map(field => `"${field}"`).join(' and ')}.`);
    context.get('access').mayChange(workspace);
    if (typeof body.id === 'string' && records.find(kind, body.id))
      refuse(409, `This ${kind} exists already.`);
    const record = records.create(
      kind,
      prepare({ ...body, organization_id: workspace }, records),
      branchOfRequest(context),
    );
    return answer(context, record);
  });

  app.get(item, context => {
    const record = found(context, branchOfRequest(context));
    context.get('access').mayRead(record.organization_id);
    return answer(context, record);
  });

  app.on(['PATCH', 'PUT'], item, async context => {
    const branch = branchOfRequest(context);
    // What was changed on another branch alone can be carried over to this one.
    const id = context.req.param('id')!;
    const current = records.find(kind, id, branch) ?? records.findVersion(kind, id) ?? found(context);
    context.get('access').mayChange(current.organization_id);
    const body = await jsonBody(context);
    const expected = context.req.header('if-match');
    if (expected && expected.replaceAll('"', '') !== String(current.version)) {
      refuse(412, `This ${kind} was changed in the meantime.`);
    }
    const { organization_id: _, ...changes } = body;
    return answer(context, records.update(kind, current, prepare(changes, records), branch));
  });

  app.delete(item, context => {
    const record = found(context);
    context.get('access').mayChange(record.organization_id);
    records.remove(kind, record);
    return context.json(record);
  });
}

export function answer(context: Context, record: StoredRecord) {
  return context.json(record, 200, { ETag: `"${record.version}"` });
}
