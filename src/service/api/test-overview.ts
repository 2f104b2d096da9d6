import type { Hono } from 'hono';
import type { Reading, Records } from '../records.ts';
import { type ApiContext, branchOfRequest, workspaceOf } from './collection.ts';

const lines = `coalesce(nullif(data ->> '$.script_description', ''), nullif(data ->> '$.script', ''))`;
const items = "'$.api_steps.item'";
/** Folders do not count, only what stands in them. */
const requests = `case
  when exists (select 1 from json_each(data, ${items}) where json_type(value, '$.item') = 'array')
  then (select count(*) from json_tree(data, ${items})
    where type = 'object' and path like '%.item' and replace(path, '.item', '') not like '$.%.%'
      and json_type(value, '$.item') is not 'array')
  else json_array_length(data, ${items}) end`;
/** A flow has a line for each step, or a list of requests. */
const steps = `coalesce(
  ${requests},
  length(${lines}) - length(replace(${lines}, char(10), '')) + 1,
  0)`;

/** What the web application's list shows of each test: a workspace of years has too many to read them whole. */
export function addTestOverview(app: Hono<ApiContext>, records: Records) {
  // Each save has the list read several times.
  let last: { key: string; tests: object[] } | undefined;
  app.get('/test/overview', context => {
    const workspace = workspaceOf(context);
    context.get('access').mayRead(workspace);
    const reading = { workspace, branch: branchOfRequest(context) };
    const key = JSON.stringify([reading, records.state]);
    if (last?.key !== key) last = { key, tests: readTests(records, reading) };
    return context.json({ tests: last.tests });
  });
}

function readTests(records: Records, reading: Reading): object[] {
  const stepsOfFlow = new Map<unknown, number>();
  for (const flow of records.readFields('flow', { steps }, reading)) {
    for (const id of [flow.id, flow.invariant_id]) stepsOfFlow.set(id, Number(flow.steps));
  }
  const fields = {
    name: "data ->> '$.name'",
    test_type: "data ->> '$.test_type'",
    last_updated_time: "data ->> '$.last_updated_time'",
    last_updated_by_id: "data ->> '$.last_updated_by_id'",
    flows: "data -> '$.flows'",
  };
  return records.readFields('test', fields, reading).map(({ flows, ...test }) => ({
    ...test,
    steps: idsIn(flows).reduce<number>((sum, id) => sum + (stepsOfFlow.get(id) ?? 0), 0),
  }));
}

function idsIn(flows: unknown): unknown[] {
  const ids: unknown = JSON.parse(String(flows ?? 'null'));
  return Array.isArray(ids) ? ids : [];
}
