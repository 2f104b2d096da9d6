import { useEffect, useMemo, useRef, useState } from 'react';
import type { DatabaseConnection, DatabaseQueryExecution } from '../../../api/models/index.ts';
import { getTrainingSessionState } from '../../../trainer/store/selectors.ts';
import { useGetApiWrapper } from '../../shell/api-wrapper.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';

const pollPeriodMs = 500;

const isUnderWay = ({ status }: DatabaseQueryExecution) => status === 'scheduled' || status === 'running';

/** The tables or collections of a database, read once for each connection while the editor is open. */
export function useSchema(connection: DatabaseConnection | undefined) {
  const getApi = useGetApiWrapper();
  const { organizationId, environment } = useAppSelector(getTrainingSessionState);
  const [schemas, setSchemas] = useState<Record<string, DatabaseQueryExecution>>({});
  const readings = useRef(new Map<string, Promise<DatabaseQueryExecution>>());
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  const id = connection?.id ?? '';
  const known = schemas[id];

  const askForSchema = async (): Promise<DatabaseQueryExecution> => {
    const { databaseQueryExecutions } = await getApi();
    let execution = await databaseQueryExecutions.runDatabaseQuery({
      workspace_id: organizationId,
      database_connection_id: id,
      environment_id: environment?.id,
      test_context_id: 'Query Generator',
      execution_command: 'get_schema',
    });
    while (isOpen.current && isUnderWay(execution)) {
      await new Promise(resolve => setTimeout(resolve, pollPeriodMs));
      execution = await databaseQueryExecutions.getQueryExecution(execution.id!);
    }
    if (execution.status === 'complete') setSchemas(all => ({ ...all, [id]: execution }));
    return execution;
  };

  /** Gives the execution that has read it; it may have failed. Who asks while it is being read waits for the same one. */
  const readSchema = async (): Promise<DatabaseQueryExecution> => {
    if (known) return known;
    const reading = readings.current.get(id) ?? askForSchema().finally(() => readings.current.delete(id));
    readings.current.set(id, reading);
    return reading;
  };
  return { schema: useMemo(() => toSchema(known), [known]), readSchema };
}

/** The tables of a database, or its collections, each with the names of its columns. */
export type Schema = ReadonlyMap<string, readonly string[]>;

/** An execution that has read it gives a row for each column, with the names of the table and the column in front. */
function toSchema(execution: DatabaseQueryExecution | undefined): Schema {
  const { columns, rows } = execution?.result ?? {};
  const [table = '', column = ''] = (columns ?? []).map(({ name }) => name ?? '');
  const schema = new Map<string, string[]>();
  for (const row of (rows ?? []) as Record<string, unknown>[]) {
    const [tableName, columnName] = [row[table], row[column]];
    if (typeof tableName !== 'string') continue;
    const known = schema.get(tableName) ?? [];
    schema.set(tableName, typeof columnName === 'string' ? [...known, columnName] : known);
  }
  return schema;
}
