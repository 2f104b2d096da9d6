import { zodResolver } from '@hookform/resolvers/zod';
import { useEffect, useState } from 'react';
import { useForm } from 'react-hook-form';
import type { SnippetParameterOverride } from '../../../model/page/index.ts';
import type { DatabaseQueryStep, Snippet } from '../../../model/steps/index.ts';
import { closeDatabaseQueryEditor } from '../../../trainer/store/actions/database-queries.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { formScreen } from '../forms/form-screen.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { QueryForm } from './query-form.tsx';
import { queryStepRules } from './query-rules.ts';
import {
  getQueryEditorStateFromSnippet,
  type QueryEditorState,
  type QueryStepValues,
  startingState,
} from './query-values.ts';
import { snippetOf } from './snippet-of.ts';
import { QueryStepEditor } from './step-editor.tsx';
import { useDatabaseQueryExecution } from './use-query-execution.ts';

/** A query to a database of the workspace, what it gives, and what the step checks and keeps of it. */
function DatabaseQueryEditor() {
  const stepIndex = useFlowStepIndex();
  const step = useAppSelector(state => getStep(state, stepIndex)) as DatabaseQueryStep | undefined;
  const snippets = useAppSelector(state => state.snippets);
  const connections = Object.values(useAppSelector(state => state.databaseConnection.connections));
  const [only, another] = connections;
  const [state, setState] = useState(() =>
    startingState(
      step,
      snippetOf(step?.snippetDescriptor, snippets),
      another ? undefined : (only?.id ?? undefined),
    ),
  );
  const form = useForm<QueryStepValues>({
    defaultValues: state.initialFormState,
    resolver: zodResolver(queryStepRules) as never,
    mode: 'onTouched',
  });
  const execution = useDatabaseQueryExecution();

  // What was tried for another step says nothing about this one.
  const { resetDatabaseQuery } = execution;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once at the start, and once at the end
  useEffect(() => {
    resetDatabaseQuery();
    return resetDatabaseQuery;
  }, []);

  const { mode, oneTimeQuery, editedQuery } = state;
  const goOnWith = (query: Snippet, overrides?: SnippetParameterOverride[]) => {
    const formValues = form.getValues();
    const next = getQueryEditorStateFromSnippet(query, overrides, { oneTimeQuery, formValues });
    setState(next);
    form.reset(next.initialFormState, { keepDefaultValues: true });
  };

  if (mode === 'query-editor') {
    return (
      <QueryForm
        query={editedQuery}
        parameterOverrides={editedQuery && form.getValues('snippetDescriptor.parameterOverrides')}
        connections={connections}
        connectionId={form.getValues('databaseConnectionId')}
        execution={execution}
        onSaved={goOnWith}
        onCancel={() => setState({ ...state, mode: 'step-editor' })}
      />
    );
  }
  return (
    <QueryStepEditor
      {...{ form, step, connections, execution, oneTimeQuery }}
      onQuery={goOnWith}
      onEdit={query => setState(editing(state, query))}
    />
  );
}

const editing = (state: QueryEditorState, query: Snippet | undefined): QueryEditorState => ({
  ...state,
  mode: 'query-editor',
  editedQuery: query,
});

export default formScreen(DatabaseQueryEditor, closeDatabaseQueryEditor, 'common:button.cancel');
