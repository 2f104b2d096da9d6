/*
 * Starts a query at the service and asks for its state every 250 ms until it is complete, has
 * failed or two minutes are over. The snippet supplies the code, the connection and the
 * parameters, and the last execution that was fetched decides between the result and a
 * `StepFailure`.
 */
import type { DatabaseQueryExecution, DatabaseQueryResultSet } from '../../api/models/index.ts';
import { b64EncodeUnicode, type JavaScriptDescriptor, say } from '../../model/page/index.ts';
import type { RequestRecord } from '../../model/steps/script/index.ts';
import { workspaceApi } from '../service-calls.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import { loadSnippet } from './snippets.ts';

const queryMs = 120_000;
const pollPeriodMs = 250;

/** Has the service run a query against a database of the workspace. */
export async function runQuery(
  run: StepRun,
  { snippet: descriptor }: RequestRecord,
): Promise<DatabaseQueryResultSet> {
  const { api, workspaceId } = workspaceApi(run.session, say`Database queries`);
  const { code, snippet, parameters } = await loadSnippet(run, descriptor as JavaScriptDescriptor);
  const { id: environmentId } = run.session.context.environment ?? {};
  const started = await api.databaseQueryExecutions.runDatabaseQuery({
    workspace_id: workspaceId,
    database_connection_id: snippet.database_connection_id,
    ...(environmentId && { environment_id: environmentId }),
    test_context_id: run.session.context.runId ?? run.session.context.parentRunId,
    query: b64EncodeUnicode(code),
    query_parameters: Object.entries(parameters).map(([name, value]) => ({ name, value })),
  });
  const isOver = ({ status }: DatabaseQueryExecution) => status === 'complete' || status === 'failure';
  let execution = started;
  // A query that is over at once skips the loop. The clock is read only between polls, so the last
  // pause and request may end after the limit.
  for (const until = performance.now() + queryMs; !isOver(execution) && performance.now() < until; ) {
    await run.pause(pollPeriodMs);
    execution = await api.databaseQueryExecutions.getQueryExecution(started.id!);
  }
  // The state counts here, not the clock: a query that the last poll finds complete still gives
  // its result.
  if (!isOver(execution)) throw new StepFailure(say`The database query takes too long.`);
  const { metadata } = execution.result ?? {};
  if (execution.status === 'failure' || !execution.result) {
    const reason = metadata?.error_message ?? metadata?.message ?? say`the service gives no reason`;
    throw new StepFailure(say`The database query failed: ${reason}.`);
  }
  return execution.result;
}
