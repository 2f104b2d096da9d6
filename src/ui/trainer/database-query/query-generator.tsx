import type { DatabaseConnection, DatabaseQueryExecution } from '../../../api/models/index.ts';
import { useNotice } from '../../kit/notices.tsx';
import { useGetApiWrapper } from '../../shell/api-wrapper.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { AiPromptPanel } from '../../snippets/ai/ai-prompt-panel.tsx';

interface DatabaseQueryGeneratorProps {
  connection: DatabaseConnection;
  workspaceId: string | undefined;
  readSchema: () => Promise<DatabaseQueryExecution>;
  onQuery: (query: string) => void;
}

/** Has the AI write the query; it learns the tables of the database first. */
export function DatabaseQueryGenerator({
  connection,
  workspaceId,
  readSchema,
  onQuery,
}: DatabaseQueryGeneratorProps) {
  const text = useText('database');
  const getApi = useGetApiWrapper();
  const notify = useNotice();

  const generate = async (sessionId: string, prompt: string) => {
    const schema = await readSchema();
    if (schema.status !== 'complete') {
      notify(text('database.result.error'), { kind: 'error' });
      return { body: '', promptId: '' };
    }
    const { databaseQueryExecutions } = await getApi();
    const { query, prompt_id } = await databaseQueryExecutions.generateDatabaseQuery({
      database_type: connection.database_type,
      database_schema_query_execution_id: schema.id,
      prompt,
      session_id: sessionId,
      snippet_type: 'sql',
      workspace_id: workspaceId,
    });
    onQuery(query ?? '');
    return { body: query ?? '', promptId: prompt_id ?? '' };
  };

  return (
    <AiPromptPanel
      ariaLabel={text('query.prompt')}
      placeholder={text('query.prompt')}
      workspaceId={workspaceId}
      onPrompt={generate}
    />
  );
}
