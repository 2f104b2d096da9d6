import type { DatabaseConnection, DatabaseQueryExecution } from '../../../api/models/index.ts';
import type { Slice } from '../slice.ts';

export interface DatabaseConnectionState {
  isLoading: boolean;
  /** The workspace's connections by id. */
  connections: Record<string, DatabaseConnection>;
  queryExecution?: DatabaseQueryExecution;
  polling: boolean;
  error?: unknown;
  queryResults?: unknown;
}

export const databaseConnection: Slice<DatabaseConnectionState> = {
  initial: () => ({ isLoading: false, connections: {}, polling: false }),
  cases: {},
};
