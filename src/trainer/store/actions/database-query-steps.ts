import { addUserNamespace, LegacyVariableSource, VariableType } from '../../../model/page/index.ts';
import type { Snippet, StepIndex } from '../../../model/steps/index.ts';
import type { Thunk } from '../action.ts';
import { getRootPath, trainerNavigation } from '../navigation.ts';
import { recordFlowItem } from '../requests/recording.ts';
import { resetDatabaseQueryExecution, stopPollingQueryExecution } from '../slices/database-connection.ts';
import { saveVariableToSession, type VariableRecord } from '../slices/variables.ts';

interface QueryVariable {
  name: string;
  value?: unknown;
  [field: string]: unknown;
}

const toVariable = ({ name, value }: QueryVariable, flowStepIndex: StepIndex): VariableRecord => ({
  name: addUserNamespace(name),
  humanizedName: name,
  readOnly: false,
  variableType: VariableType.DATABASE,
  flowStepIndex,
  value: value ?? '',
  source: LegacyVariableSource.DATABASE_QUERY,
});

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
  async dispatch => {
    const variables = queryVariables.map(variable => toVariable(variable, flowStepIndex));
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
