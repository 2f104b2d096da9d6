/*
 * Edits a database query step: its connection, its query, and the checks and variables that read
 * the result. The form holds what will be stored, while the chosen cell is shared here between the
 * result at the left and the tabs at the right. The query itself is looked up from the descriptor
 * in the form, so choosing another one goes through the form or the parent's `onQuery`. Saving
 * turns the form into the parts of a step, records them and then closes the editor.
 */
import { useMemo, useState } from 'react';
import { type UseFormReturn, useWatch } from 'react-hook-form';
import type { DatabaseConnection } from '../../../api/models/index.ts';
import type { InlineSnippetDescriptor, SnippetParameterOverride } from '../../../model/page/index.ts';
import type { DatabaseQueryStep, FlowItem, Snippet } from '../../../model/steps/index.ts';
import { closeDatabaseQueryEditor } from '../../../trainer/store/actions/database-queries.ts';
import { recordDatabaseQueryStep } from '../../../trainer/store/actions/database-query-steps.ts';
import { EmptyStatePanel } from '../../kit/empty-states.tsx';
import { useAppDispatch, useAppSelector, useNextStepIndex } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { EditorWindow } from '../forms/editor-window.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { useMissingList } from '../forms/use-missing-list.ts';
import { QueryChoice } from './query-choice.tsx';
import { QueryStepOptionsTabs, valueOfVariable } from './query-options-tabs.tsx';
import { isQueryStepChanged, queryStepParts } from './query-step-parts.ts';
import { QueryStepQueryTab } from './query-tab.tsx';
import { ONE_TIME_QUERY, type QueryStepValues } from './query-values.ts';
import type { ResultCell } from './result-cell.ts';
import { snippetOf } from './snippet-of.ts';
import { QueryEditorSplitPane } from './split-pane.tsx';
import type { QueryExecution } from './use-query-execution.ts';

interface QueryStepEditorProps {
  form: UseFormReturn<QueryStepValues>;
  /** As it was stored; nothing for a new one. */
  step: DatabaseQueryStep | undefined;
  connections: readonly DatabaseConnection[];
  execution: QueryExecution;
  oneTimeQuery: InlineSnippetDescriptor | undefined;
  onQuery: (query: Snippet, overrides?: SnippetParameterOverride[]) => void;
  /** Without a query, a new one is written. */
  onEdit: (query?: Snippet) => void;
}

/** The tabs at the right. */
const ASSERTIONS = 0;
const VARIABLES = 1;

export function QueryStepEditor({
  form,
  step,
  connections,
  execution,
  oneTimeQuery,
  onQuery,
  onEdit,
}: QueryStepEditorProps) {
  const text = useText('database');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  // Where the step is recorded if the flow gives no index for it.
  const cursor = useNextStepIndex();
  const snippets = useAppSelector(state => state.snippets);
  const [selected, setSelected] = useState<ResultCell>();
  const [tab, setTab] = useState(ASSERTIONS);
  // Watched, so that the connection, the query and the list of queries follow each change of the
  // form.
  const [connectionId, descriptor] = useWatch({
    control: form.control,
    name: ['databaseConnectionId', 'snippetDescriptor'],
  });
  const connection = connections.find(({ id }) => id === connectionId);
  const snippet = snippetOf(descriptor, snippets);
  const result = execution.queryResults;
  // Picks the texts of the empty left side: without any connection they speak of the connection,
  // otherwise of the query.
  const what = connections.length ? 'query' : 'connection';
  const missing = useMissingList(connections.length ? 'snippets' : 'databases');

  // The step's own query comes first, then the latest version of each query that the workspace
  // keeps. The filter holds for both: a one-time query of another connection is not offered
  // either.
  const queries = useMemo(() => {
    const oneTime = oneTimeQuery?.inlineSnippet as Snippet | undefined;
    const kept = Object.values(snippets.latestByInvariantId) as Snippet[];
    return [...(oneTime ? [oneTime] : []), ...kept].filter(
      query => query.snippet_type === 'sql' && query.database_connection_id === connectionId,
    );
  }, [oneTimeQuery, snippets, connectionId]);

  // The result goes first, since it came from the connection that is being left.
  const changeConnection = (id: string) => {
    execution.resetDatabaseQuery();
    // A query of the workspace has its database; one of this step goes along.
    if (snippet && !snippet.reusable) {
      // The same query and overrides are handed on with only the connection replaced. The form is
      // left to `onQuery` here, hence the early return.
      onQuery({ ...snippet, database_connection_id: id }, descriptor?.parameterOverrides);
      return;
    }
    // A query of the workspace stays behind with its connection, so the step is left without one
    // until another is chosen. Errors show at once only after somebody has tried to save.
    form.setValue('databaseConnectionId', id, { shouldValidate: form.formState.isSubmitted });
    form.setValue('snippetDescriptor', undefined);
    form.setValue('snippetInvariantId', ONE_TIME_QUERY);
  };

  const toItem = (values: QueryStepValues): FlowItem => {
    // No stored step is passed, so the item has the form's values just as they are. A flow item
    // calls the options `options`, not `stepOptions`.
    const { stepOptions, ...parts } = queryStepParts(values);
    return { action: 'database-query', listener: 'database-query', ...parts, snippet, options: stepOptions };
  };
  const save = async (values: QueryStepValues) => {
    // Here the stored step is passed, so that untouched parts are saved as they were.
    const parts = queryStepParts(values, step);
    // Pairs of name and value, worked out from the last result. `queryStepParts` drops the values
    // from the variables, so they travel as an argument of their own. If two variables share a
    // name, the later value wins in `Object.fromEntries`.
    const results = values.queryVariables.map(row => [row.name, valueOfVariable(row, result)]);
    await dispatch(
      recordDatabaseQueryStep(
        stepIndex ?? cursor,
        !stepIndex,
        parts.snippetDescriptor!,
        parts.queryAssertions,
        parts.queryVariables,
        parts.stepOptions,
        snippet,
        Object.fromEntries(results),
      ),
    );
    // Reached only once recording has finished; if it throws, the editor stays open with what was
    // typed.
    dispatch(closeDatabaseQueryEditor());
  };

  // The query tab below has the connection as its key. Another connection therefore mounts it
  // anew, and its result tab is gone until a query has run there.
  return (
    <EditorWindow
      form={form}
      title={text('query.title')}
      toItem={toItem}
      hasChanges={() => isQueryStepChanged(form.getValues(), form.formState.defaultValues as QueryStepValues)}
      onSave={save}
      onInvalid={errors => {
        // A field with an error may be on the hidden tab, so its tab comes to the front. With
        // errors in both, the checks go first.
        if (errors.queryAssertions) setTab(ASSERTIONS);
        else if (errors.queryVariables) setTab(VARIABLES);
      }}
      onCancel={() => dispatch(closeDatabaseQueryEditor())}
    >
      <QueryChoice
        connections={connections}
        onConnection={changeConnection}
        queries={queries}
        current={snippet}
        onQuery={query => onQuery(query, query.reusable ? [] : oneTimeQuery?.parameterOverrides)}
        onEdit={() => onEdit(snippet)}
        onNew={() => onEdit()}
      />
      <QueryEditorSplitPane
        left={
          snippet && connection ? (
            <QueryStepQueryTab
              key={connectionId}
              {...{ connection, snippet, execution, selected }}
              onSelect={setSelected}
            />
          ) : (
            <EmptyStatePanel
              title={missing ?? text(`${what}.none`)}
              description={missing ? undefined : text(`${what}.none.description`)}
            />
          )
        }
        right={<QueryStepOptionsTabs {...{ tab, result, selected }} onTab={setTab} onSelect={setSelected} />}
      />
    </EditorWindow>
  );
}
