import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { constants, DatabaseSync, type SQLInputValue } from 'node:sqlite';
import type { Context, Hono } from 'hono';
import { jsonBody } from './answers.ts';
import { type ApiContext, answer, createRecord, recordOf, workspaceOf } from './api/collection.ts';
import { runOperation } from './documents.ts';
import type { Records } from './records.ts';

/** How the records of connections name the one kind of database that this service has. */
export const sampleConnection = {
  database_type: 'postgres',
  connection_properties: { host: 'sample', database: 'shop' },
};

/** The same, for queries in the language of documents. */
export const sampleDocuments = { ...sampleConnection, database_type: 'mongodb' };

/** What every database begins with. */
const sampleData = `
  BEGIN;
  CREATE TABLE customers (id INTEGER PRIMARY KEY, name TEXT NOT NULL, email TEXT NOT NULL);
  CREATE TABLE orders (id INTEGER PRIMARY KEY, customer_id INTEGER REFERENCES customers, total REAL, status TEXT);
  INSERT INTO customers VALUES (1, 'Ada Park', 'ada@example.test'), (2, 'Ben Ito', 'ben@example.test');
  INSERT INTO orders VALUES (1, 1, 20.5, 'paid'), (2, 1, 9.9, 'open'), (3, 2, 120, 'paid');
  COMMIT;
`;

const kind = 'databaseQueryExecution';

/** What is asked for by name instead of a query. */
const commands = new Map<unknown, string>([
  [
    'get_schema',
    `SELECT tables.name AS table_name, columns.name AS column_name, columns.type AS data_type
     FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns WHERE tables.type = 'table'`,
  ],
  ['test_connection', 'SELECT 1 AS connected'],
]);

const documentCommands = new Map<unknown, string>([
  ['get_schema', 'get_schema'],
  ['test_connection', '{"method": "collection_list"}'],
]);

interface Connection {
  invariant_id?: string;
  database_type?: string;
  connection_properties?: { host?: string; database?: string };
}

interface Parameter {
  name: string;
  value: unknown;
}

/** Queries of tests. Each connection of a workspace has a database of its own, which lives as long as the service's data. */
export function addDatabases(app: Hono<ApiContext>, records: Records, folder: string) {
  const execute = (
    context: Context<ApiContext>,
    request: Record<string, unknown>,
    connection: Connection = {},
  ) => {
    const { query = '', query_parameters, execution_command } = request;
    const text = Buffer.from(String(query), 'base64').toString();
    const parameters = (Array.isArray(query_parameters) ? query_parameters : []) as Parameter[];
    const outcome = outcomeOf(() => {
      const database = open(folder, connection);
      try {
        return connection.database_type === 'mongodb'
          ? runOperation(database, documentCommands.get(execution_command) ?? text, valuesOf(parameters))
          : run(database, commands.get(execution_command) ?? text, parameters);
      } finally {
        database.close();
      }
    });
    return answer(context, createRecord(context, records, { kind }, { ...request, ...outcome }));
  };

  app.post('/databaseQueryExecutions', async context => {
    const body = await jsonBody(context);
    const id = String(body.database_connection_id ?? '');
    const connection = recordOf(context, records, 'databaseConnection', 'mayChange', id);
    return execute(context, { ...body, organization_id: connection.organization_id }, connection);
  });
  app.post('/databaseConnections/test', async context => {
    const { database_connection, ...body } = await jsonBody(context);
    const workspace_id = workspaceOf(context, body);
    context.get('access').mayChange(workspace_id);
    const request = { workspace_id, execution_command: 'test_connection' };
    return execute(context, request, database_connection as Connection | undefined);
  });
  app.get('/databaseQueryExecutions/:id', context =>
    answer(context, recordOf(context, records, kind, 'mayRead')),
  );
}

/** What a query gave, or why it failed, as the record of its execution tells it. */
function outcomeOf(query: () => ReturnType<typeof run> | ReturnType<typeof runOperation>) {
  const started = performance.now();
  try {
    const { metadata, ...content } = query();
    const duration = Math.round(performance.now() - started);
    return {
      status: 'complete',
      result: { ...content, metadata: { ...metadata, status: 'success', duration } },
    };
  } catch (error) {
    const metadata = { status: 'error', error_message: (error as Error).message };
    return { status: 'failure', result: { metadata } };
  }
}

function open(
  folder: string,
  { invariant_id, database_type, connection_properties }: Connection,
): DatabaseSync {
  // Connections were once kept without saying where they lead.
  const isOld = invariant_id !== undefined && !connection_properties;
  const { host = '', database: name = '' } = connection_properties ?? {};
  if (!isOld && host !== sampleConnection.connection_properties.host) {
    throw new Error(`The local service reaches its sample database only, not "${name}" on "${host}".`);
  }
  mkdirSync(folder, { recursive: true });
  const database = new DatabaseSync(
    join(folder, `${(invariant_id ?? 'test').replace(/[^\w-]/g, '')}.sqlite`),
  );
  const isNew = !database.prepare('SELECT 1 FROM sqlite_schema').get();
  if (isNew && database_type !== 'mongodb') database.exec(sampleData);
  // A query may do what it likes with its own database, and reaches no other file. Two pragmas choose folders for the whole
  // process.
  database.setAuthorizer((action, name) =>
    action === constants.SQLITE_ATTACH ||
    (action === constants.SQLITE_PRAGMA && /_directory$/i.test(name ?? ''))
      ? constants.SQLITE_DENY
      : constants.SQLITE_OK,
  );
  return database;
}

/** What stands before a statement, and may stand behind the last one: comments too. */
const gap = /^(?:[\s;]|--.*|\/\*[\s\S]*?(?:\*\/|$))*/;

/** Runs all statements of a query; the last one gives the result. */
function run(database: DatabaseSync, query: string, parameters: Parameter[]) {
  const values = valuesOf(parameters.map(({ name, value }) => ({ name, value: toSql(value) })));
  let result: ReturnType<typeof runStatement> | undefined;
  for (let rest = query.replace(gap, ''); rest; ) {
    const statement = database.prepare(rest);
    result = runStatement(statement, values);
    rest = rest.slice(statement.sourceSQL.length).replace(gap, '');
  }
  if (!result) throw new Error('The query is empty');
  return result;
}

const valuesOf = <Value>(parameters: readonly { name: string; value: Value }[]): Record<string, Value> =>
  Object.fromEntries(parameters.map(({ name, value }) => [name, value]));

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
  statement.setReadBigInts(true);
  const rows = statement
    .all(values)
    .map(row => Object.fromEntries(Object.entries(row).map(([name, value]) => [name, asWritten(value)])));
  const columns = names.map(name => ({ name, type: typeOf(rows.find(row => row[name] !== null)?.[name]) }));
  return {
    columns,
    rows,
    metadata: { row_count: rows.length, column_count: names.length, rows_affected: 0 },
  };
}

/** What is too long for a number comes as a text, as from other databases. */
function asWritten(value: unknown): unknown {
  if (typeof value !== 'bigint') return value;
  return Number.isSafeInteger(Number(value)) ? Number(value) : String(value);
}

const typeOf = (value: unknown) => (value === undefined ? 'null' : typeof value);

function toSql(value: unknown): SQLInputValue {
  if (typeof value === 'boolean') return Number(value);
  if (value === undefined || value === null) return null;
  return typeof value === 'object' ? JSON.stringify(value) : (value as SQLInputValue);
}
