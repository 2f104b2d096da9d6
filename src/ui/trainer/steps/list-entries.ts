import {
  generateHumanizedSteps,
  getStepsForFlow,
  type HumanizedStep,
  indexEqual,
  type StepIndex,
  type StepTree,
  StepType,
  type StepVariables,
  type TrainerStep,
} from '../../../model/steps/index.ts';

/** One entry of the step list as it is shown. */
export interface StepListEntry {
  /** Of the step; for the cursor the position between steps at which it stands. */
  stepIndex: StepIndex;
  stepDataType: 'cursor' | 'start_flow' | 'end_flow' | 'test_step';
  /** Of the flow's step. */
  isExpanded: boolean;
  /** Absent for the cursor; both ends of a flow have that of the flow's step. */
  humanizedStep?: HumanizedStep;
}

/**
 * The entries of one level: the test's own list, or the steps of a flow. `includeCollapsed` also opens the collapsed
 * flows of this level.
 */
export function buildStepListEntries(
  variables: StepVariables,
  flowSteps: StepTree,
  parentIndex: StepIndex,
  cursor: StepIndex,
  flowId?: string,
  includeCollapsed = false,
): StepListEntry[] {
  const steps = flowId === undefined ? flowSteps.steps : getStepsForFlow(flowSteps, flowId);
  const entries: StepListEntry[] = [];
  const putCursorAt = (index: StepIndex) => {
    if (!indexEqual(cursor, index)) return;
    entries.push({ stepIndex: cursor, stepDataType: 'cursor', isExpanded: false });
  };

  for (const humanizedStep of humanizeLevel(parentIndex, steps, variables)) {
    const { stepIndex, stepType, isExpanded, collapsed } = humanizedStep;
    putCursorAt(stepIndex);
    if (stepType !== StepType.EXECUTE_FLOW) {
      entries.push({ stepIndex, stepDataType: 'test_step', isExpanded: false, humanizedStep });
      continue;
    }
    entries.push({ stepIndex, stepDataType: 'start_flow', isExpanded, humanizedStep });
    if (collapsed && !includeCollapsed) continue;
    const inside = buildStepListEntries(variables, flowSteps, stepIndex, cursor, keyOfFlow(humanizedStep));
    // One by one: a call takes only so many arguments, a flow as many steps as it likes.
    for (const entry of inside) entries.push(entry);
    entries.push({ stepIndex, stepDataType: 'end_flow', isExpanded, humanizedStep });
  }
  putCursorAt([...parentIndex, steps.length]);
  return entries;
}

/** Under this key the test holds the steps of the flow. */
const keyOfFlow = ({ flowInvariantId, flowInstanceId }: HumanizedStep): string =>
  flowInvariantId ?? flowInstanceId ?? '';

interface Level {
  variables: StepVariables;
  humanized: HumanizedStep[];
}

/** Lists of a state never change, so each is put into words once. Moving the cursor costs next to nothing. */
const levels = new WeakMap<readonly TrainerStep[], Map<string, Level>>();

function humanizeLevel(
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
