import { addUserNamespace, LegacyVariableSource, VariableType } from '../../../model/page/index.ts';
import type { Snippet, StepIndex } from '../../../model/steps/index.ts';
import type { OutputVariable } from '../../../model/steps/script/index.ts';
import type { Thunk } from '../action.ts';
import { getRootPath, trainerNavigation } from '../navigation.ts';
import { recordFlowItem } from '../requests/recording.ts';
import { getVariables } from '../selectors.ts';
import { resetDatabaseQueryExecution, stopPollingQueryExecution } from '../slices/database-connection.ts';
import { saveVariableToSession, type VariableRecord } from '../slices/variables.ts';
import { getUsableVariablesAsMap } from '../variable-lists.ts';

const toVariable = (name: string, flowStepIndex: StepIndex, value: unknown): VariableRecord => ({
  name: addUserNamespace(name),
  humanizedName: name,
  readOnly: false,
  variableType: VariableType.DATABASE,
  flowStepIndex,
  value: value ?? '',
  source: LegacyVariableSource.DATABASE_QUERY,
});

/**
 * Records the step of a database query with the variables that the query fills, and ends the editor's work.
 * `results` has what the variables would be now: data of the database, which belongs to the session and not to the
 * test. Without it they keep what a run has given them.
 */
export const recordDatabaseQueryStep =
  (
    flowStepIndex: StepIndex,
    isNewStep: boolean,
    snippetDescriptor: object,
    queryAssertions: readonly object[] | undefined,
    queryVariables: readonly OutputVariable[] | undefined,
    options: object | undefined,
    snippet: Snippet | undefined,
    results: Readonly<Record<string, unknown>> = {},
  ): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const known = getUsableVariablesAsMap(getVariables(getState()));
    const variables = (queryVariables ?? []).map(({ name }) =>
      toVariable(name, flowStepIndex, results[name] ?? known[addUserNamespace(name)]?.value),
    );
    const item = {
      action: 'database-query',
      listener: 'database-query',
      snippetDescriptor,
      queryAssertions,
      queryVariables,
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
