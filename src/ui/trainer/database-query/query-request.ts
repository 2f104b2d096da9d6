import type { DatabaseConnection, DatabaseQueryExecution } from '../../../api/models/index.ts';
import { b64EncodeUnicode, serializeStepArgumentValue } from '../../../model/page/index.ts';
import { resolveTemplateString, type TemplateVariables } from '../../../model/page/template/index.ts';
import type { TrainingSession } from '../../../trainer/store/slices/training.ts';
import type { StepParameter } from '../../snippets/parameters.ts';

/** A query as it is sent, with the values that its parameters have now. */
export const queryAsSent = (
  text: string,
  parameters: readonly StepParameter[],
  variables: TemplateVariables,
) => ({
  query: b64EncodeUnicode(text),
  query_parameters: parameters.map(({ name, currentValue, default_value }) => ({
    name,
    value: resolveTemplateString(currentValue || default_value, variables),
  })),
});

type SentQuery = ReturnType<typeof queryAsSent>;

/** What the service is asked to run. */
export const queryRequest = (
  { organizationId, environment }: TrainingSession,
  connection: DatabaseConnection,
  sent: SentQuery,
): DatabaseQueryExecution => ({
  workspace_id: organizationId,
  database_connection_id: connection.id,
  test_context_id: 'Database Step Editor',
  environment_id: environment?.id,
  ...sent,
});

type Sent = Pick<DatabaseQueryExecution, 'query' | 'query_parameters' | 'database_connection_id'>;

/** Whether the last result belongs to another query than the one that would be sent now. */
export function areQueryResultsStale(current: Sent, last: Sent | undefined): boolean {
  if (!last?.query) return false;
  const tellConnections = Boolean(current.database_connection_id && last.database_connection_id);
  const written = ({ query, query_parameters, database_connection_id }: Sent) =>
    serializeStepArgumentValue({
      query,
      query_parameters,
      ...(tellConnections && { database_connection_id }),
    });
  return written(current) !== written(last);
}
