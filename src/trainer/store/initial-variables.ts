import { namespace } from '../../model/page/index.ts';
import {
  convertInitialVariablesToNamespace,
  type DeclaringFlow,
  generateVariableMapForTraining,
  importAndGetUserDefinedVariables,
} from '../../model/page/template/index.ts';
import type { TrainingSession } from './slices/training.ts';
import type { VariableState } from './slices/variables.ts';

const generateInitialVariables = (session: TrainingSession): VariableState['initial'] => {
  const { credentials, environment, journey, mobileAppFile, mobileDeviceConfiguration, mobileTrainingInfo } =
    session;
  return generateVariableMapForTraining({
    credential: credentials,
    dataTableScenario: journey?.parameters?.user_variables,
    environment,
    flows: journey?.journeyFlows ?? [],
    mobileAppFile,
    mobileDeviceConfiguration,
    mobileTrainingInfo,
    test: journey as DeclaringFlow,
    url: session.url ?? '',
  });
};

/** What a session has before its first step runs, and what the test itself declares. */
export function getInitialVariables(
  session: TrainingSession,
): Pick<VariableState, 'initial' | 'variables' | 'userDefinedVariables'> {
  const initial = generateInitialVariables(session);
  const variables = convertInitialVariablesToNamespace(initial);
  const withoutInputs = namespace({ ...variables, user: namespace() });
  const declared = importAndGetUserDefinedVariables((session.journey ?? {}) as DeclaringFlow, withoutInputs);
  return {
    initial,
    variables,
    userDefinedVariables: Object.fromEntries(
      Object.entries(declared).map(([name, variable]) => [name, { ...variable }]),
    ),
  };
}
