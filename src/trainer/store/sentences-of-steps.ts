import {
  generateHumanizedSteps,
  getStepsForFlow,
  type HumanizedStep,
  type StepIndex,
  type StepTree,
  StepType,
  type StepVariables,
  type TrainerStep,
} from '../../model/steps/index.ts';

/** Under this key the test holds the steps of the flow. */
export const keyOfFlow = ({ flowInvariantId, flowInstanceId }: HumanizedStep): string =>
  flowInvariantId ?? flowInstanceId ?? '';

interface Level {
  variables: StepVariables;
  humanized: HumanizedStep[];
}

/** Lists of a state never change, so each is put into words once. Moving the cursor costs next to nothing. */
const levels = new WeakMap<readonly TrainerStep[], Map<string, Level>>();

export function humanizeLevel(
  parentIndex: StepIndex,
  steps: readonly TrainerStep[],
  variables: StepVariables,
): HumanizedStep[] {
  const place = parentIndex.join('.');
  // One flow may stand at several places of a test.
  const byPlace = levels.get(steps) ?? new Map<string, Level>();
  levels.set(steps, byPlace);
  const known = byPlace.get(place);
  if (known?.variables === variables) return known.humanized;
  const humanized = generateHumanizedSteps(parentIndex, steps, variables);
  byPlace.set(place, { variables, humanized });
  return humanized;
}

/** Every step of the test in words, with the steps of a flow in place of the flow. */
export function flattenHumanizedSteps(variables: StepVariables, flowSteps: StepTree): HumanizedStep[] {
  const flatten = (parentIndex: StepIndex, steps: readonly TrainerStep[]): HumanizedStep[] =>
    humanizeLevel(parentIndex, steps, variables).flatMap(humanizedStep => {
      const key = keyOfFlow(humanizedStep);
      const isLoaded =
        humanizedStep.stepType === StepType.EXECUTE_FLOW && Object.hasOwn(flowSteps.importedFlowInfo, key);
      return isLoaded ? flatten(humanizedStep.stepIndex, getStepsForFlow(flowSteps, key)) : humanizedStep;
    });
  try {
    return flatten([], flowSteps.steps);
  } catch (error) {
    console.error('error humanizing steps', error);
    throw error;
  }
}
