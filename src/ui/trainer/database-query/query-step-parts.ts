import { serializeStepArgumentValue } from '../../../model/page/index.ts';
import type { DatabaseQueryStep } from '../../../model/steps/index.ts';
import { fromCheckRow, fromVariableRow } from '../answers/row-values.ts';
import { overStored } from '../forms/over-stored.ts';
import { getDatabaseQueryStepFormValues, type QueryStepValues } from './query-values.ts';

type QueryStepParts = Pick<
  DatabaseQueryStep,
  'snippetDescriptor' | 'queryAssertions' | 'queryVariables' | 'stepOptions'
>;

const partsOf = (values: QueryStepValues): QueryStepParts => ({
  snippetDescriptor: values.snippetDescriptor,
  queryAssertions: values.queryAssertions.map(fromCheckRow),
  // What they would be now is data of the database, and stays out of the test.
  queryVariables: values.queryVariables.map(row => {
    const { value: _, ...variable } = fromVariableRow(row);
    return variable;
  }),
  stepOptions: values.options,
});

/** What the step keeps of the form. What nobody has touched comes out as it went in. */
export function queryStepParts(values: QueryStepValues, step?: DatabaseQueryStep): QueryStepParts {
  const edited = partsOf(values);
  if (!step) return edited;
  const { snippetDescriptor, queryAssertions, queryVariables, stepOptions } = step;
  const stored = { snippetDescriptor, queryAssertions, queryVariables, stepOptions };
  return overStored(stored, partsOf(getDatabaseQueryStepFormValues(step)), edited);
}

export const isQueryStepChanged = (values: QueryStepValues, opened: QueryStepValues): boolean =>
  serializeStepArgumentValue(partsOf(values)) !== serializeStepArgumentValue(partsOf(opened));
