import { isStepWithReusableFlow } from '../kinds/execute-flow.ts';
import type { StepIndex } from '../step-index.ts';
import type { TrainerStep } from '../trainer-step.ts';

/** A test as its steps and the steps of its reusable flows, by the flow's key. */
export interface StepTree {
  steps: TrainerStep[];
  importedFlowInfo: Record<string, { flowSteps: { steps: TrainerStep[] } }>;
}

interface StepOnPath {
  step?: TrainerStep;
  /** The index of the list that holds the step. */
  index: StepIndex;
}

/** The key of a flow's steps: the flow's own, or for a flow not saved yet that of the step that stands for it. */
export function flowKeyOf(step: unknown): string | undefined {
  return isStepWithReusableFlow(step) ? step.flowInvariantId || step.instanceId : undefined;
}

export function getStepsForFlow(tree: StepTree, key: string | undefined): TrainerStep[] {
  const isKnown = key !== undefined && Object.hasOwn(tree.importedFlowInfo, key);
  return isKnown ? tree.importedFlowInfo[key]!.flowSteps.steps : [];
}

/** The steps along an index, outermost first. Past the end of a list there is no step. */
export function getStepsForIndex(tree: StepTree, index: StepIndex | undefined): StepOnPath[] {
  let list = tree.steps;
  return (index ?? []).map((position, level) => {
    const step = list[position];
    list = getStepsForFlow(tree, flowKeyOf(step));
    return { ...(step && { step }), index: index!.slice(0, level) };
  });
}

export function getLastStepForIndex(tree: StepTree, index: StepIndex | undefined): TrainerStep | undefined {
  return getStepsForIndex(tree, index).at(-1)?.step;
}

/** Every step that does something, with its index; the steps of a flow stand in place of its flow step. */
export function getFlattenedSteps(
  tree: StepTree,
  isWanted: (step: TrainerStep) => boolean = () => true,
): { step: TrainerStep; index: StepIndex }[] {
  const flat: { step: TrainerStep; index: StepIndex }[] = [];
  const add = (steps: TrainerStep[], above: StepIndex): void => {
    steps.forEach((step, position) => {
      if (isStepWithReusableFlow(step)) {
        add(getStepsForFlow(tree, flowKeyOf(step)), [...above, position]);
      } else if (isWanted(step)) flat.push({ step, index: [...above, position] });
    });
  };
  add(tree.steps, []);
  return flat;
}
