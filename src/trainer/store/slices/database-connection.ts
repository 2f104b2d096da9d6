/*
 * Keeps the workspace's database connections and the one query execution that the form is trying
 * out. Starting an execution stores the request and sets `polling`; answers are then merged into
 * it until its status is final, it fails or the polling is stopped. `polling` thus also decides
 * whether an answer still counts: once it is false, late answers and failures leave the state
 * unchanged. The start and the reset of a session clear everything, the connections too.
 */
import type {
  DatabaseConnection,
  DatabaseQueryExecution,
  DatabaseQueryResultSet,
} from '../../../api/models/index.ts';
import {
  type ActionOf,
  type ActionWith,
  INITIALIZE_TRAINING_SESSION,
  RESET_TRAINING_STATE,
  type StoreAction,
} from '../action.ts';
import { request } from '../background-requests.ts';
import type { Slice } from '../slice.ts';

export interface DatabaseConnectionState {
  isLoading: boolean;
  /** The workspace's connections by id. */
  connections: Record<string, DatabaseConnection>;
  /** With the query and its parameters as they were sent, which tells whether the results still belong to the form. */
  queryExecution?: DatabaseQueryExecution;
  /** From the start of an execution until it has ended, or nobody waits for it any more. */
  polling: boolean;
  error?: string;
  queryResults?: DatabaseQueryResultSet;
}

export enum DatabaseActionTypes {
  REQUEST_DATABASE_CONNECTIONS = 'REQUEST_DATABASE_CONNECTIONS',
  RECEIVE_DATABASE_CONNECTIONS = 'RECEIVE_DATABASE_CONNECTIONS',
  START_QUERY_EXECUTION = 'START_QUERY_EXECUTION',
  RECEIVE_QUERY_EXECUTION = 'RECEIVE_QUERY_EXECUTION',
  QUERY_EXECUTION_FAILED = 'QUERY_EXECUTION_FAILED',
  STOP_POLLING_QUERY_EXECUTION = 'STOP_POLLING_QUERY_EXECUTION',
  RESET_DATABASE_QUERY_EXECUTION = 'RESET_DATABASE_QUERY_EXECUTION',
}
const Type = DatabaseActionTypes;

export const requestDatabaseConnections = (): StoreAction => ({ type: Type.REQUEST_DATABASE_CONNECTIONS });
export const receiveDatabaseConnections = (connections: DatabaseConnection[]) => ({
  type: Type.RECEIVE_DATABASE_CONNECTIONS,
  connections,
});

export const backgroundCreateDatabaseQueryExecution = request(
  'B_CREATE_DATABASE_QUERY_EXECUTION',
  (execution: DatabaseQueryExecution) => ({ request: execution }),
);
export const backgroundGetDatabaseQueryExecution = request(
  'B_GET_DATABASE_QUERY_EXECUTION',
  (id: string) => ({ id }),
);
export const stopPollingQueryExecution = (): StoreAction => ({ type: Type.STOP_POLLING_QUERY_EXECUTION });
export const resetDatabaseQueryExecution = (): StoreAction => ({ type: Type.RESET_DATABASE_QUERY_EXECUTION });

const initial = (): DatabaseConnectionState => ({ isLoading: false, connections: {}, polling: false });

/**
 * Names what is kept and not what goes, so the execution, its error and its results disappear as
 * keys. A field added to the state is dropped here as well unless it is added to this list.
 */
const withoutExecution = ({ isLoading, connections }: DatabaseConnectionState): DatabaseConnectionState => ({
  isLoading,
  connections,
  polling: false,
});

/**
 * Any status other than these two counts as final and ends the polling.
 */
const isUnderWay = ({ status }: DatabaseQueryExecution): boolean =>
  status === 'scheduled' || status === 'running';

export const databaseConnection: Slice<DatabaseConnectionState> = {
  initial,
  cases: {
    [INITIALIZE_TRAINING_SESSION]: initial,
    [RESET_TRAINING_STATE]: initial,
    [Type.REQUEST_DATABASE_CONNECTIONS]: state => ({ ...state, isLoading: true }),
    // Keyed by id for look-up; if an id came twice, the later connection would win.
    [Type.RECEIVE_DATABASE_CONNECTIONS]: (state, action: ActionOf<typeof receiveDatabaseConnections>) => ({
      ...state,
      isLoading: false,
      connections: Object.fromEntries(action.connections.map(connection => [connection.id, connection])),
    }),
    // Clears the former error and results first, so that they are not shown beside the new query.
    // The request stands in as the execution until the first answer.
    [Type.START_QUERY_EXECUTION]: (state, { request }: ActionWith<{ request: DatabaseQueryExecution }>) => ({
      ...withoutExecution(state),
      polling: true,
      queryExecution: request,
    }),
    // An answer that nobody waits for any more must not bring an execution back.
    [Type.RECEIVE_QUERY_EXECUTION]: (
      state,
      { execution }: ActionWith<{ execution: DatabaseQueryExecution }>,
    ) => {
      const { queryExecution, polling } = state;
      // As long as the stored execution has no id, the first answer is taken and brings its own.
      // From then on only that id counts: after an answer with id 'a', one with id 'b' is ignored.
      if (!polling || (queryExecution?.id && queryExecution.id !== execution.id)) return state;
      const { result } = execution;
      // The message is optional at each level of the result, hence the fallback text below when a
      // failure brings none.
      const error = execution.status === 'failure' ? result?.metadata?.error_message : undefined;
      // The answer's fields win over the stored ones, and fields that were sent but do not come
      // back are kept. The results are replaced only when the answer has some, and `error` is set
      // only for a failure. Example: 'running' without a result keeps `polling` true and adds
      // neither key; 'failure' sets it to false and adds `error`.
      return {
        ...state,
        polling: isUnderWay(execution),
        queryExecution: { ...queryExecution, ...execution },
        ...(result && { queryResults: result }),
        ...(execution.status === 'failure' && { error: error ?? 'The query failed.' }),
      };
    },
    // A failure that arrives after the polling was stopped is ignored, like a late answer.
    [Type.QUERY_EXECUTION_FAILED]: (state, { error }: ActionWith<{ error: string }>) =>
      state.polling ? { ...state, polling: false, error } : state,
    // What has been received so far stays, in contrast to the reset below, which drops it.
    [Type.STOP_POLLING_QUERY_EXECUTION]: state => ({ ...state, polling: false }),
    [Type.RESET_DATABASE_QUERY_EXECUTION]: withoutExecution,
  },
};
