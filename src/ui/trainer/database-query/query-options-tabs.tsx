import { useFormContext, useWatch } from 'react-hook-form';
import type { DatabaseQueryResultSet } from '../../../api/models/index.ts';
import { RESPONSE_ASSERTION_TYPES } from '../../../trainer/store/http-step-options.ts';
import { InfoEmptyState } from '../../kit/empty-states.tsx';
import { maybeStringify, stringify } from '../../kit/values.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { CheckFields } from '../answers/check-row.tsx';
import { FailureChoice } from '../answers/failure-choice.tsx';
import { RowList } from '../answers/row-list.tsx';
import type { CheckRow, VariableRow } from '../answers/row-values.ts';
import { SideTabs } from '../answers/side-tabs.tsx';
import { VariableFields } from '../answers/variable-row.tsx';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';
import { QUERY_SOURCES, type QueryStepValues } from './query-values.ts';
import { asExpected, changeQueryTarget, type ResultCell, targetOf, valueAt } from './result-cell.ts';
import { TargetField } from './target-field.tsx';
import { useQueryAssertion } from './test-assertion.ts';

interface ResultSelection {
  result: DatabaseQueryResultSet | undefined;
  selected: ResultCell | undefined;
  onSelect: (cell: ResultCell) => void;
}

/** What the step checks of the result, keeps of it, and does when it fails. */
export function QueryStepOptionsTabs({ tab, onTab, ...selection }: QueryStepOptionsTabsProps) {
  const text = useText('trainer');
  const [checks, variables] = useWatch<QueryStepValues, ['queryAssertions', 'queryVariables']>({
    name: ['queryAssertions', 'queryVariables'],
  });
  const counted = (label: string, { length }: readonly unknown[]) =>
    length ? `${label} (${length})` : label;
  return (
    <SideTabs
      side="right"
      {...{ tab, onTab }}
      headers={[
        { tabKey: 'Assertions', label: counted(text('trainer.assertions'), checks) },
        { tabKey: 'Variables', label: counted(text('trainer.variables'), variables) },
        { tabKey: 'Options', label: text('trainer.options') },
      ]}
    >
      <div id="databaseAssertionFieldsContainer">
        <QueryAssertionsTab {...selection} />
      </div>
      <div id="databaseVariableFieldsContainer">
        <QueryVariablesTab {...selection} />
      </div>
      <div id="databaseQueryOptionsContainer">
        <FailureChoice name="options.onFailure" />
      </div>
    </SideTabs>
  );
}

interface QueryStepOptionsTabsProps extends ResultSelection {
  tab: number;
  onTab: (tab: number) => void;
}

/** A new row is about the cell that has been chosen. */
function fromSelection({ result, selected }: ResultSelection) {
  const target = result && selected ? targetOf(selected) : '';
  return {
    source: QUERY_SOURCES[0],
    target,
    value: target ? (maybeStringify(valueAt(result, 'result', target)) ?? '') : '',
  };
}

function QueryAssertionsTab(selection: ResultSelection) {
  const text = useText('database');
  return (
    <RowList
      name="queryAssertions"
      label={text('trainer:trainer.assertions')}
      addLabel={text('database.query.add.assertion')}
      removeLabel={text('trainer:answer.assertion.remove')}
      newRow={() => {
        const row = fromSelection(selection);
        return { ...row, value: asExpected(row.value), assertion: RESPONSE_ASSERTION_TYPES[0] };
      }}
      row={index => <QueryAssertionRow index={index} {...selection} />}
      empty={
        <InfoEmptyState
          summary={text('database.query.assertion.empty.state.button')}
          body={text('database.query.assertion.empty.state')}
        />
      }
    />
  );
}

function QueryVariablesTab(selection: ResultSelection) {
  const text = useText('database');
  return (
    <RowList
      name="queryVariables"
      label={text('trainer:trainer.variables')}
      addLabel={text('database.query.add.variable')}
      removeLabel={text('trainer:answer.variable.remove')}
      newRow={() => ({ ...fromSelection(selection), name: '' })}
      row={index => <QueryVariableRow index={index} {...selection} />}
      empty={
        <InfoEmptyState
          summary={text('database.query.variable.empty.state.button')}
          body={text('database.query.variables.empty.state')}
        />
      }
    />
  );
}

interface RowProps extends ResultSelection {
  index: number;
}

/** Typing a target chooses its cell in the table, too. */
function useTargetChange(name: string, { result, selected, onSelect }: ResultSelection) {
  const { getValues, setValue } = useFormContext();
  return (typed: string) => {
    const { cell, value } = changeQueryTarget(typed, getValues(`${name}.value`), result, selected);
    if (value !== undefined) setValue(`${name}.value`, maybeStringify(value));
    if (cell) onSelect(cell);
  };
}

function QueryAssertionRow({ index, ...selection }: RowProps) {
  const text = useText('database');
  const name = `queryAssertions.${index}`;
  const row: CheckRow | undefined = useWatch({ name });
  const { usableVariablesAsMap } = useVariablesOfStep();
  const onTarget = useTargetChange(name, selection);
  const { outcome, actual } = useQueryAssertion(row, selection.result, usableVariablesAsMap);
  if (!row) return null;
  const reason = outcome === 'failure' && text('query.assertion.found', { actual: stringify(actual) });
  return (
    <CheckFields
      name={name}
      sources={QUERY_SOURCES}
      target={<TargetField name={name} source={row.source} onTarget={onTarget} />}
      verdict={{ ...outcomes[outcome], label: text(outcomes[outcome].label), ...(reason && { reason }) }}
      actual={actual}
    />
  );
}

const outcomes = {
  success: { state: 'passed', label: 'query.assertion.status.passed' },
  failure: { state: 'failed', label: 'query.assertion.status.failed' },
  no_target: { state: 'unknown', label: 'query.assertion.no.target' },
  no_results: { state: 'unknown', label: 'query.assertion.no.results' },
  pending: { state: 'unknown', label: 'trainer:answer.assertion.pending' },
  endless: { state: 'unknown', label: 'trainer:answer.assertion.endless' },
} as const;

function QueryVariableRow({ index, ...selection }: RowProps) {
  const name = `queryVariables.${index}`;
  const row: VariableRow | undefined = useWatch({ name });
  const onTarget = useTargetChange(name, selection);
  if (!row) return null;
  return (
    <VariableFields
      name={name}
      sources={QUERY_SOURCES}
      target={<TargetField name={name} source={row.source} onTarget={onTarget} />}
      value={valueOfVariable(row, selection.result)}
    />
  );
}

/** What the variable would be now; nothing before the query has run. */
export const valueOfVariable = (
  { source, target }: VariableRow,
  result: ResultSelection['result'],
): unknown => valueAt(result, source?.value ?? '', target);
