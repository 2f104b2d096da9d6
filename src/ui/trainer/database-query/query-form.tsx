import { useState } from 'react';
import { useFormContext, useWatch } from 'react-hook-form';
import type { DatabaseConnection } from '../../../api/models/index.ts';
import { messageOf, RollbarUtil, type SnippetParameterOverride } from '../../../model/page/index.ts';
import type { Snippet } from '../../../model/steps/index.ts';
import { GENERATIVE_AI } from '../../../trainer/store/account-features.ts';
import { saveAndLoadSnippet } from '../../../trainer/store/actions/snippets.ts';
import { getTrainingSessionState } from '../../../trainer/store/selectors.ts';
import { EditableTextField } from '../../kit/editable-text-field.tsx';
import { FieldNote } from '../../kit/form.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { ParameterTable } from '../../snippets/parameter-table.tsx';
import type { SaveSnippetInfo, SnippetFormValues } from '../../snippets/save-snippet.ts';
import { SaveSnippetButtons } from '../../snippets/save-snippet-buttons.tsx';
import { SnippetEditorForm } from '../../snippets/snippet-editor-form.tsx';
import editor from '../forms/editor-window.module.css';
import heading from '../forms/step-heading.module.css';
import { useMissingFeature } from '../forms/use-missing-features.ts';
import { useVariablesOfStep, VariablesOfStep } from '../forms/variables-of-step.tsx';
import styles from './database-query.module.css';
import { DatabaseConnectionSelector } from './query-choice.tsx';
import { DatabaseQueryGenerator } from './query-generator.tsx';
import { areQueryResultsStale, queryAsSent, queryRequest } from './query-request.ts';
import { QueryTabGroup } from './query-tab-group.tsx';
import { QueryViewer } from './query-viewer.tsx';
import { QueryResult } from './result-view.tsx';
import { QueryEditorSplitPane } from './split-pane.tsx';
import type { QueryExecution } from './use-query-execution.ts';
import { useSchema } from './use-schema.ts';

interface QueryFormProps {
  /** Nothing for a new one. */
  query: Snippet | undefined;
  parameterOverrides: SnippetParameterOverride[] | undefined;
  connections: readonly DatabaseConnection[];
  connectionId: string;
  execution: QueryExecution;
  onSaved: (query: Snippet, overrides: SnippetParameterOverride[]) => void;
  onCancel: () => void;
}

/** The query itself: for this step alone, or for all tests of the workspace. */
export function QueryForm({
  query,
  parameterOverrides,
  connections,
  connectionId: startingConnection,
  execution,
  onSaved,
  onCancel,
}: QueryFormProps) {
  const text = useText('database');
  const dispatch = useAppDispatch();
  const [connectionId, setConnectionId] = useState(startingConnection);
  const [isSaving, setSaving] = useState(false);
  const [failure, setFailure] = useState<string>();
  const connection = connections.find(({ id }) => id === connectionId);

  const save = async ({ snippet, parameterOverrides: overrides }: SaveSnippetInfo) => {
    if (!connection) {
      setFailure(text('connection.missing'));
      return;
    }
    const written = { ...snippet, database_connection_id: connectionId } as Snippet;
    setSaving(true);
    try {
      const saved = written.reusable
        ? await dispatch(saveAndLoadSnippet(written, overrides, false, true))
        : written;
      onSaved(saved, overrides);
    } catch (error) {
      RollbarUtil.error('A query could not be saved', error);
      setFailure(text('trainer:form.not.saved', { reason: messageOf(error) }));
      setSaving(false);
    }
  };

  return (
    <VariablesOfStep>
      <SnippetEditorForm
        className={editor.window}
        snippet={query as never}
        snippetParameterOverrides={parameterOverrides}
        snippetType="sql"
        onSave={info => void save(info)}
        onCancel={onCancel}
      >
        {({ snippet, setSaveOption, onCancel: leave }) => (
          <>
            <header className={heading.heading}>
              <h2>{text('query.title')}</h2>
              <p>{text(query ? 'query.form.edit' : 'query.form.new')}</p>
            </header>
            <div className={styles.choice}>
              <DatabaseConnectionSelector
                connections={connections}
                value={connectionId}
                onChange={setConnectionId}
              />
              <EditableTextField fullWidth name="name" label={text('snippets:snippet.name')} />
              <EditableTextField fullWidth name="description" label={text('snippets:snippet.description')} />
            </div>
            <QueryBody connection={connection} execution={execution} />
            {failure && (
              <div className={styles.failure}>
                <FieldNote kind="error">{failure}</FieldNote>
              </div>
            )}
            <SaveSnippetButtons
              snippet={snippet}
              setSaveOption={setSaveOption}
              entity={text('query.entity')}
              disabled={isSaving}
              className={editor.buttons}
              onCancel={leave}
            />
          </>
        )}
      </SnippetEditorForm>
    </VariablesOfStep>
  );
}

interface QueryBodyProps {
  connection: DatabaseConnection | undefined;
  execution: QueryExecution;
}

function QueryBody({ connection, execution }: QueryBodyProps) {
  const text = useText('database');
  const { setValue, getValues } = useFormContext<SnippetFormValues>();
  const session = useAppSelector(getTrainingSessionState);
  const { usableVariablesAsMap } = useVariablesOfStep();
  const hasAi = useMissingFeature(GENERATIVE_AI.id) === undefined;
  const { schema, readSchema } = useSchema(connection);
  const [script, parameters] = useWatch<SnippetFormValues, ['script', 'parameters']>({
    name: ['script', 'parameters'],
  });
  const setScript = (next: string) => setValue('script', next, { shouldDirty: true });
  const { queryExecution, polling } = execution;
  return (
    <QueryEditorSplitPane
      left={
        <QueryTabGroup
          executionId={queryExecution?.id}
          isStale={areQueryResultsStale(
            queryAsSent(script, parameters, usableVariablesAsMap),
            queryExecution,
          )}
          isRunning={polling}
          isRunDisabled={!connection}
          onRun={() => {
            const sent = queryAsSent(getValues('script'), getValues('parameters'), usableVariablesAsMap);
            execution.runDatabaseQuery(queryRequest(session, connection!, sent));
          }}
          onStop={execution.stopWaiting}
          query={
            <QueryViewer
              aiSection={
                hasAi &&
                connection && (
                  <DatabaseQueryGenerator
                    connection={connection}
                    workspaceId={session.organizationId}
                    readSchema={readSchema}
                    onQuery={setScript}
                  />
                )
              }
              connection={connection}
              text={script}
              onChange={setScript}
              schema={schema}
              onRequestSchema={() => {
                if (!connection) return;
                readSchema().catch(error => RollbarUtil.error('No tables can be suggested', error));
              }}
            />
          }
          result={<QueryResult execution={execution} selected={undefined} onSelect={() => {}} />}
        />
      }
      right={
        <div className={`${styles.panel} ${styles.parameters}`}>
          <h3>{text('snippets:snippet.parameters.title')}</h3>
          <p className={styles.quiet}>{text('query.parameters.help')}</p>
          <ParameterTable />
        </div>
      }
    />
  );
}
