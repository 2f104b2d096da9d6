/*
 * Fills a database with a large workspace: flows first, then the tests that use them, the runs of
 * those tests, branches and data tables. Rows are gathered in memory and handed over in one go at
 * the end. The ids are random, but names, counts and links are the same each time.
 */
import { randomUUID } from 'node:crypto';
import { join } from 'node:path';
import { baseBranch, Records } from '../records.ts';

const workspace = 'sample-workspace';
const [tests, flows, branches, runs, tableRows] = [3_000, 3_300, 50, 20_000, 10_000];
const stepsOfFlow = 50;

const lines = (line: string): string => Array(stepsOfFlow).fill(line).join('\n');
const script = lines(
  `find_first({"selector":{"tag_name":"button","text":"${'Log in '.repeat(20)}"}}).click()`,
);
const script_description = lines('Click on the "Log in" button');

/** Fills the service's data with what a team leaves in years. */
export function growWorkspace(dataFolder: string): void {
  const records = new Records(join(dataFolder, 'service.sqlite'));
  const now = Date.now();
  const rows: Parameters<Records['takeOver']>[0] & object[] = [];
  // `fields` are spread last, so they win over the common ones. Returns the id, for other rows to
  // refer to.
  const add = (kind: string, fields: object, id: string = randomUUID()): string => {
    const common = {
      id,
      invariant_id: id,
      organization_id: workspace,
      version: 1,
      last_updated_by_id: 'ann',
    };
    // Each row was changed one second before the row added ahead of it, which gives a clear order
    // by time.
    const times = { created_time: now, last_updated_time: now - rows.length * 1000 };
    const data = JSON.stringify({ ...common, ...times, ...fields });
    rows.push({ kind, invariant_id: id, branch: baseBranch, id, workspace, version: 1, removed: 0, data });
    return id;
  };
  const many = (count: number, make: (at: number) => string) =>
    Array.from({ length: count }, (_, at) => make(at));

  const flowIds = many(flows, at =>
    add('flow', {
      flow_type: 'zerezuzezo',
      description: `Flow ${at}`,
      reusable: at % 11 === 0,
      script,
      script_description,
    }),
  );
  // There are more flows than tests, so `flowIds[at]` exists. Test 500 uses flows 500 and 200, as
  // 3,500 % 3,300 is 200.
  const testIds = many(tests, at =>
    add('test', {
      name: `Test ${at}`,
      url: 'http://shop.test/',
      flows: [flowIds[at], flowIds[(at * 7) % flows]],
    }),
  );
  const step_runs = Array(10).fill({
    number: 1,
    description: 'Click on the "Log in" button',
    outcome: 'passed',
  });
  const run = { test_name: 'Test', status: 'completed', outcome: 'passed', started_time: now, step_runs };
  many(runs, at => add('testRun', { ...run, test_id: testIds[at % tests] }));
  many(branches, at => add('branch', { name: `branch-${at}`, status: 'open' }));
  const variables = [{ name: 'customer', value: 'Ann' }];
  for (const [name, count] of Object.entries({ 'Short table': 3, 'Long table': tableRows })) {
    // Made before the table, because its rows name it.
    const table_id = randomUUID();
    const scenario_ids = many(count, at => add('scenario', { name: `Row ${at}`, table_id, variables }));
    add('dataTable', { name, variables, scenario_ids }, table_id);
  }
  // Takes 36,355 rows at once.
  records.takeOver(rows);
  records.close();
}
