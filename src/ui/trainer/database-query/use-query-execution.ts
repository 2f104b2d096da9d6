/*
 * Connects components to the query execution in the store and keeps it up to date. Starting a
 * query puts an execution there; while the store says `polling` and there is an id, a timer asks
 * for its state again. The state is shared, but each mounted user of the hook runs a timer of its
 * own.
 */
import { useEffect } from 'react';
import type { DatabaseQueryExecution } from '../../../api/models/index.ts';
import {
  backgroundCreateDatabaseQueryExecution,
  backgroundGetDatabaseQueryExecution,
  resetDatabaseQueryExecution,
  stopPollingQueryExecution,
} from '../../../trainer/store/slices/database-connection.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';

const pollPeriodMs = 500;

/** The last query that was tried, asked for until it has ended or nobody waits for it any more. */
export function useDatabaseQueryExecution() {
  const dispatch = useAppDispatch();
  const { queryExecution, polling, error, queryResults } = useAppSelector(state => state.databaseConnection);
  const id = queryExecution?.id;
  useEffect(() => {
    if (!polling || !id) return;
    const timer = setInterval(() => void dispatch(backgroundGetDatabaseQueryExecution(id)), pollPeriodMs);
    // Runs when polling ends, another execution takes over or the component goes; without it the
    // old id would be asked for forever.
    return () => clearInterval(timer);
  }, [dispatch, polling, id]);
  return {
    queryExecution,
    polling,
    error,
    queryResults,
    runDatabaseQuery: (request: DatabaseQueryExecution) =>
      void dispatch(backgroundCreateDatabaseQueryExecution(request)),
    stopWaiting: () => dispatch(stopPollingQueryExecution()),
    resetDatabaseQuery: () => dispatch(resetDatabaseQueryExecution()),
  };
}
export type QueryExecution = ReturnType<typeof useDatabaseQueryExecution>;
