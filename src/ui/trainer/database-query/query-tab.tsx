/*
 * Joins a step's query with the values that the step overrides and lets people try it. The form
 * holds the overrides; they are merged with the snippet's own parameters, and the merged list
 * feeds both the panel that edits them and the query that is sent. An edit in the panel goes back
 * into the form as overrides, which starts the same path again. The execution and the chosen cell
 * belong to the parent, so this component only passes them on.
 */
import { useMemo } from 'react';
import { useFormContext, useWatch } from 'react-hook-form';
import type { DatabaseConnection } from '../../../api/models/index.ts';
import { humanizeVariablePatternsInObject } from '../../../model/page/index.ts';
import { codeOfSnippet, type Snippet } from '../../../model/steps/index.ts';
import { getTrainingSessionState } from '../../../trainer/store/selectors.ts';
import { convertStepParametersToParameterOverrides } from '../../../trainer/store/snippet-functions.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { mapSnippetParameterToStepParameter } from '../../snippets/parameters.ts';
import { SnippetParametersPanel } from '../../snippets/snippet-parameters-panel.tsx';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';
import styles from './database-query.module.css';
import { areQueryResultsStale, queryAsSent, queryRequest } from './query-request.ts';
import { QueryTabGroup } from './query-tab-group.tsx';
import type { QueryStepValues } from './query-values.ts';
import { QueryViewer } from './query-viewer.tsx';
import type { ResultCell } from './result-cell.ts';
import { QueryResult } from './result-view.tsx';
import type { QueryExecution } from './use-query-execution.ts';

interface QueryStepQueryTabProps {
  connection: DatabaseConnection;
  snippet: Snippet;
  execution: QueryExecution;
  selected: ResultCell | undefined;
  /**
   * The parent keeps the chosen cell, because the tabs for checks and variables use it too.
   */
  onSelect: (cell: ResultCell) => void;
}

/** The step's query with the values that the step gives to it, and what it gives when it is tried. */
export function QueryStepQueryTab({
  connection,
  snippet,
  execution,
  selected,
  onSelect,
}: QueryStepQueryTabProps) {
  const { setValue } = useFormContext<QueryStepValues>();
  const session = useAppSelector(getTrainingSessionState);
  const { usableVariablesAsMap } = useVariablesOfStep();
  // Watched rather than read once, so that an edit in the panel below draws the parameters and the
  // query anew.
  const overrides = useWatch<QueryStepValues, 'snippetDescriptor.parameterOverrides'>({
    name: 'snippetDescriptor.parameterOverrides',
  });
  const text = codeOfSnippet(snippet);
  // Variable patterns are made readable in the snippet's parameters and in the overrides alike,
  // before each parameter is matched with the overrides. A snippet without parameters gives an
  // empty list.
  const parameters = useMemo(
    () =>
      humanizeVariablePatternsInObject(usableVariablesAsMap, snippet.parameters ?? []).map(parameter =>
        mapSnippetParameterToStepParameter(
          parameter,
          humanizeVariablePatternsInObject(usableVariablesAsMap, overrides),
        ),
      ),
    [snippet, overrides, usableVariablesAsMap],
  );
  // Not anew with every look: a parameter may have a random value.
  const sent = useMemo(
    () => queryAsSent(text, parameters, usableVariablesAsMap),
    [text, parameters, usableVariablesAsMap],
  );
  const { queryExecution, polling } = execution;
  // `sent` serves twice: it is what a run sends, and what the last execution is compared with to
  // tell whether its result is stale. Working it out separately for each could give a random
  // parameter two values, and a fresh result would look stale. Without a text there is nothing to
  // run, so the button is disabled.
  return (
    <QueryTabGroup
      executionId={queryExecution?.id}
      isStale={areQueryResultsStale(sent, queryExecution)}
      isRunning={polling}
      isRunDisabled={!text}
      onRun={() => execution.runDatabaseQuery(queryRequest(session, connection, sent))}
      onStop={execution.stopWaiting}
      query={
        <div className={styles.query}>
          <QueryViewer disabled connection={connection} text={text} />
          <SnippetParametersPanel
            snippetType="sql"
            stepParameters={parameters}
            onParametersUpdated={edited =>
              setValue(
                'snippetDescriptor.parameterOverrides',
                convertStepParametersToParameterOverrides(edited),
                { shouldDirty: true },
              )
            }
          />
        </div>
      }
      result={<QueryResult {...{ execution, selected, onSelect }} />}
    />
  );
}
