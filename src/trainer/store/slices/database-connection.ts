import type { DatabaseConnection, DatabaseQueryExecution } from '../../../api/models/index.ts';
import type { StoreAction } from '../actions.ts';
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

export const REQUEST_DATABASE_CONNECTIONS = 'REQUEST_DATABASE_CONNECTIONS';
export const RECEIVE_DATABASE_CONNECTIONS = 'RECEIVE_DATABASE_CONNECTIONS';

export const requestDatabaseConnections = (): StoreAction => ({ type: REQUEST_DATABASE_CONNECTIONS });
export const receiveDatabaseConnections = (connections: DatabaseConnection[]): StoreAction => ({
  type: RECEIVE_DATABASE_CONNECTIONS,
  connections,
});

export const databaseConnection: Slice<DatabaseConnectionState> = {
  initial: () => ({ isLoading: false, connections: {}, polling: false }),
  cases: {
    [REQUEST_DATABASE_CONNECTIONS]: state => ({ ...state, isLoading: true }),
    [RECEIVE_DATABASE_CONNECTIONS]: (state, action: { connections: DatabaseConnection[] }) => ({
      ...state,
      isLoading: false,
      connections: Object.fromEntries(action.connections.map(connection => [connection.id, connection])),
    }),
  },
};
