import {
  compareIndices,
  flowKeyOf,
  getLastStepForIndex,
  getStepsForFlow,
  indexEqual,
  inSameFlowInstance,
  isStepWithReusableFlow,
  type StepIndex,
  type StepTree,
  type TrainerStep,
} from '../../../../model/steps/index.ts';

export {
  indexEqual,
  indexGreaterThan,
  indexLessThan,
  inSameFlowInstance,
} from '../../../../model/steps/index.ts';

/** The recording state, as far as positions depend on it. */
export interface WithFlowSteps {
  flowSteps: StepTree;
}

export const indexLessThanOrEqualTo = (a: StepIndex, b: StepIndex): boolean => compareIndices(a, b) <= 0;
export const indexGreaterThanOrEqualTo = (a: StepIndex, b: StepIndex): boolean => compareIndices(a, b) >= 0;

/** Directly inside, not in a flow inside the flow. */
export const isChildOfFlow = (flowIndex: StepIndex, index: StepIndex): boolean =>
  index.length === flowIndex.length + 1 && indexEqual(index.slice(0, -1), flowIndex);

export const incrementIndexInLayer = (index: StepIndex, level: number, n = 1): StepIndex =>
  index.map((position, at) => (at === level ? position + n : position));

/** The neighbour in the same list, whether the list shows it or not. */
export const shiftIndex = (index: StepIndex, n: number): StepIndex =>
  incrementIndexInLayer(index, index.length - 1, n);

export const isExpandedFlow = (step: TrainerStep | undefined): boolean =>
  isStepWithReusableFlow(step) && !step.collapsed;

/** The lists in which the components of an index count, outermost first. */
function listsAlong(tree: StepTree, index: StepIndex): TrainerStep[][] {
  let list = tree.steps;
  return index.map(position => {
    const own = list;
    list = getStepsForFlow(tree, flowKeyOf(own[position]));
    return own;
  });
}

/** How many steps the list has in which the index lies. */
export const lengthOfListAt = ({ flowSteps }: WithFlowSteps, index: StepIndex): number =>
  listsAlong(flowSteps, index).at(-1)?.length ?? 0;

/** The next position in the list as the trainer window shows it: into an expanded flow, past a collapsed one. */
export function incrementSingleStepIndex({ flowSteps }: WithFlowSteps, index: StepIndex): StepIndex {
  const lists = listsAlong(flowSteps, index);
  const deepest = index.length - 1;
  for (let level = deepest; level >= 0; level--) {
    const list = lists[level]!;
    const position = index[level]!;
    if (position >= list.length) continue;
    const here = index.slice(0, level + 1);
    return level === deepest && isExpandedFlow(list[position]) ? [...here, 0] : shiftIndex(here, 1);
  }
  return index;
}

/** The previous position in the list as it is shown: an expanded flow is entered at its end. */
function decrementSingleStepIndex(state: WithFlowSteps, index: StepIndex): StepIndex {
  const deepest = index.length - 1;
  for (let level = deepest; level >= 0; level--) {
    if (index[level]! <= 0) continue;
    const here = index.slice(0, level + 1);
    if (level < deepest) return here;
    const previous = shiftIndex(here, -1);
    const step = getLastStepForIndex(state.flowSteps, previous);
    return isExpandedFlow(step)
      ? [...previous, getStepsForFlow(state.flowSteps, flowKeyOf(step)).length]
      : previous;
  }
  return index;
}

export function incrementStepIndex(state: WithFlowSteps, index: StepIndex, n = 1): StepIndex {
  let next = index;
  for (let count = 0; count < n; count++) next = incrementSingleStepIndex(state, next);
  return next;
}

export const decrementStepIndex = decrementSingleStepIndex;

/** Where a position lies after a step has moved from `source` to `target`. */
export function adjustIndexAfterMove(index: StepIndex, source: StepIndex, target: StepIndex): StepIndex {
  if (indexEqual(index, source)) return index;
  return index.map((position, level) => {
    const here = index.slice(0, level + 1);
    const liesAtOrBefore = (other: StepIndex) => inSameFlowInstance(other, here) && other[level]! <= position;
    return position - Number(liesAtOrBefore(source)) + Number(liesAtOrBefore(target));
  });
}

/** Where a position lies after the steps at the given positions are gone. */
export function adjustIndexAfterRemoval(index: StepIndex, removed: readonly StepIndex[]): StepIndex {
  const adjusted: StepIndex = [];
  for (const [level, position] of index.entries()) {
    const here = index.slice(0, level + 1);
    const before = removed.filter(other => inSameFlowInstance(other, here) && other[level]! < position);
    adjusted.push(position - before.length);
    // What lay inside a flow that is gone now lies in its place.
    if (level < index.length - 1 && removed.some(other => indexEqual(other, here))) break;
  }
  return adjusted;
}
