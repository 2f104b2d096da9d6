import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { constants, DatabaseSync, type SQLInputValue } from 'node:sqlite';
import type { Hono } from 'hono';
import { jsonBody, refuse } from './answers.ts';
import { type ApiContext, answer } from './api/collection.ts';
import type { Records, StoredRecord } from './records.ts';

/** What every database begins with. */
const sampleData = `
  CREATE TABLE customers (id INTEGER PRIMARY KEY, name TEXT NOT NULL, email TEXT NOT NULL);
  CREATE TABLE orders (id INTEGER PRIMARY KEY, customer_id INTEGER REFERENCES customers, total REAL, status TEXT);
  INSERT INTO customers VALUES (1, 'Ada Park', 'ada@example.test'), (2, 'Ben Ito', 'ben@example.test');
  INSERT INTO orders VALUES (1, 1, 20.5, 'paid'), (2, 1, 9.9, 'open'), (3, 2, 120, 'paid');
`;

const schemaQuery = `
  SELECT tables.name AS table_name, columns.name AS column_name, columns.type AS data_type
  FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns WHERE tables.type = 'table'`;

interface Parameter {
  name: string;
  value: unknown;
}

/** Queries of tests. Each connection of a workspace has a database of its own, which lives as long as the service's data. */
export function addDatabases(app: Hono<ApiContext>, records: Records, folder: string) {
  mkdirSync(folder, { recursive: true });

  const execute = (request: Record<string, unknown>, connectionId: string): StoredRecord => {
    const { workspace_id, query_parameters, execution_command } = request;
    const query =
      execution_command === 'get_schema'
        ? schemaQuery
        : execution_command === 'test_connection'
          ? 'SELECT 1 AS connected'
          : Buffer.from(String(request.query ?? ''), 'base64').toString();
    const started = performance.now();
    let outcome: { status: string; result: object };
    try {
      const { metadata, ...content } = run(
        open(folder, connectionId),
        query,
        (query_parameters ?? []) as Parameter[],
      );
      const duration = Math.round(performance.now() - started);
      outcome = {
        status: 'complete',
        result: { ...content, metadata: { ...metadata, status: 'success', duration } },
      };
    } catch (error) {
      const metadata = { status: 'error', error_message: (error as Error).message };
      outcome = { status: 'failure', result: { metadata } };
    }
    return records.create('databaseQueryExecution', {
      ...request,
      organization_id: workspace_id,
      ...outcome,
    });
  };

  app.post('/databaseQueryExecutions', async context => {
    const body = await jsonBody(context);
    const id = String(body.database_connection_id ?? '');
    const connection =
      records.find('databaseConnection', id) ?? refuse(404, 'There is no such database connection.');
    context.get('access').mayChange(connection.organization_id);
    return answer(
      context,
      execute({ ...body, workspace_id: connection.organization_id }, connection.invariant_id),
    );
  });
  app.post('/databaseConnections/test', async context => {
    const body = await jsonBody(context);
    context.get('access').mayChange(String(body.workspace_id ?? ''));
    return answer(
      context,
      execute({ workspace_id: body.workspace_id, execution_command: 'test_connection' }, 'test'),
    );
  });
  app.get('/databaseQueryExecutions/:id', context => {
    const execution =
      records.find('databaseQueryExecution', context.req.param('id')) ??
      refuse(404, 'There is no such query.');
    context.get('access').mayRead(execution.organization_id);
    return answer(context, execution);
  });
}

function open(folder: string, connectionId: string): DatabaseSync {
  const database = new DatabaseSync(join(folder, `${connectionId.replace(/[^\w-]/g, '')}.sqlite`));
  const isNew = !database.prepare('SELECT 1 FROM sqlite_schema').get();
  if (isNew) database.exec(sampleData);
  // A query may do what it likes with its own database, and reaches no other file.
  database.setAuthorizer(action =>
    action === constants.SQLITE_ATTACH ? constants.SQLITE_DENY : constants.SQLITE_OK,
  );
  return database;
}

/** Runs all statements of a query; the last one gives the result. */
function run(database: DatabaseSync, query: string, parameters: Parameter[]) {
  const values = Object.fromEntries(parameters.map(({ name, value }) => [name, toSql(value)]));
  try {
    let result: ReturnType<typeof runStatement> | undefined;
    for (let rest = query.trim(); rest; ) {
      const statement = database.prepare(rest);
      result = runStatement(statement, values);
      rest = rest.slice(statement.sourceSQL.length).replace(/^[\s;]+/, '');
    }
    if (!result) throw new Error('The query is empty');
    return result;
  } finally {
    database.close();
  }
}

function runStatement(statement: ReturnType<DatabaseSync['prepare']>, values: Record<string, SQLInputValue>) {
  statement.setAllowUnknownNamedParameters(true);
  const names = statement.columns().map(({ name }) => name);
  if (!names.length) {
    const { changes } = statement.run(values);
    return {
      columns: [],
      rows: [],
      metadata: { row_count: 0, column_count: 0, rows_affected: Number(changes) },
    };
  }
  const rows = statement.all(values) as Record<string, unknown>[];
  const columns = names.map(name => ({ name, type: typeOf(rows.find(row => row[name] !== null)?.[name]) }));
  return {
    columns,
    rows,
    metadata: { row_count: rows.length, column_count: names.length, rows_affected: 0 },
  };
}

const typeOf = (value: unknown) => (value === undefined ? 'null' : typeof value);

function toSql(value: unknown): SQLInputValue {
  if (typeof value === 'boolean') return Number(value);
  if (value === undefined || value === null) return null;
  return typeof value === 'object' ? JSON.stringify(value) : (value as SQLInputValue);
}
