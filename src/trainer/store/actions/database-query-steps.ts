import { addUserNamespace, LegacyVariableSource, VariableType } from '../../../model/page/index.ts';
import type { Snippet, StepIndex } from '../../../model/steps/index.ts';
import type { Thunk } from '../action.ts';
import { getRootPath, trainerNavigation } from '../navigation.ts';
import { recordFlowItem } from '../requests/recording.ts';
import { getVariables } from '../selectors.ts';
import { resetDatabaseQueryExecution, stopPollingQueryExecution } from '../slices/database-connection.ts';
import { saveVariableToSession, type VariableRecord } from '../slices/variables.ts';
import { getUsableVariablesAsMap } from '../variable-lists.ts';

interface QueryVariable {
  name: string;
  value?: unknown;
  [field: string]: unknown;
}

const toVariable = (
  { name, value }: QueryVariable,
  flowStepIndex: StepIndex,
  known: VariableRecord | undefined,
): VariableRecord => ({
  name: addUserNamespace(name),
  humanizedName: name,
  readOnly: false,
  variableType: VariableType.DATABASE,
  flowStepIndex,
  // A form in which the query was not tried says nothing about a value that a run has given.
  value: value ?? known?.value ?? '',
  source: LegacyVariableSource.DATABASE_QUERY,
});

/** A value of the database belongs to the session, not to the test. */
const withoutValue = ({ value: _, ...variable }: QueryVariable) => variable;

/** Records the step of a database query with the variables that the query fills, and ends the editor's work. */
export const recordDatabaseQueryStep =
  (
    flowStepIndex: StepIndex,
    isNewStep: boolean,
    snippetDescriptor: object,
    queryAssertions: readonly object[],
    queryVariables: readonly QueryVariable[],
    options: object | undefined,
    snippet: Snippet | undefined,
  ): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const known = getUsableVariablesAsMap(getVariables(getState()));
    const variables = queryVariables.map(variable =>
      toVariable(variable, flowStepIndex, known[addUserNamespace(variable.name)]),
    );
    const item = {
      action: 'database-query',
      listener: 'database-query',
      snippetDescriptor,
      queryAssertions,
      queryVariables: queryVariables.map(withoutValue),
      variables,
      ...(snippet && { snippet }),
      ...(options && { options }),
    };
    await dispatch(recordFlowItem(item, isNewStep ? undefined : flowStepIndex));
    for (const variable of variables) dispatch(saveVariableToSession(variable));
    dispatch(stopPollingQueryExecution());
    dispatch(resetDatabaseQueryExecution());
    dispatch(trainerNavigation(getRootPath()));
  };
