import {
  deepCopy,
  FlowSteps,
  isStepWithReusableFlow,
  JourneyFlows,
  reviveJourneyFlows,
  type StepIndex,
  type TrainerStep,
} from '../../../../model/steps/index.ts';
import { isVornStepAdapter } from '../../../../model/steps/script/index.ts';
import type { RecordingState } from '../recording-state.ts';
import { hashOfTree } from './tree-hash.ts';

/**
 * A state to work on. Its lists are its own and its steps are those of the state that it came from, which the undo
 * history keeps: a step is replaced by `ownStep` before it changes. So an edit costs the same in a test of any size.
 */
export function editable(state: RecordingState): RecordingState {
  return { ...state, flowSteps: withOwnLists(reviveJourneyFlows(state.flowSteps)) };
}

function withOwnLists({ steps, importedFlowInfo, flowSelectors }: JourneyFlows): JourneyFlows {
  const own = new JourneyFlows();
  own.steps = [...steps];
  for (const [key, info] of Object.entries(importedFlowInfo)) {
    own.importedFlowInfo[key] = { ...info, flowSteps: new FlowSteps([...info.flowSteps.steps]) };
  }
  // Shared with every state of the session: it only ever gains selectors, and an undo leaves them in it.
  own.flowSelectors = flowSelectors;
  return own;
}

/** Puts a copy in the step's place, which the edit may change, and gives it; nothing where no step is. */
export function ownStep(flowSteps: JourneyFlows, index: StepIndex): TrainerStep | undefined {
  const { flowSteps: list, flowStepIndex, step } = flowSteps.toStepContext(index);
  if (!step || !list) return undefined;
  const copy: TrainerStep = Object.assign(Object.create(Object.getPrototypeOf(step)), step);
  // What a change of the step reaches inside it.
  if (isVornStepAdapter(copy)) Object.assign(copy, { vornStep: deepCopy(copy.vornStep) });
  if (isStepWithReusableFlow(copy))
    copy.flowConfiguration = copy.flowConfiguration && { ...copy.flowConfiguration };
  list.steps[flowStepIndex] = copy;
  return copy;
}

/** Of all that a save keeps. */
export const hashOfTest = ({ flowSteps, sessionName, sessionDescription }: RecordingState): string =>
  JSON.stringify([hashOfTree(flowSteps), sessionName, sessionDescription]);

/** Tells anew whether the test differs from the one last saved or loaded. */
export function withNewStateVersion(state: RecordingState): RecordingState {
  const currentStepsHash = hashOfTest(state);
  return {
    ...state,
    savedStateHashes: { ...state.savedStateHashes, currentStepsHash },
    testPristine: currentStepsHash === state.savedStateHashes.savedStepsHash,
  };
}

/** The test as it is now counts as unchanged. */
export function withStepsSaved(state: RecordingState): RecordingState {
  const hash = hashOfTest(state);
  return { ...state, savedStateHashes: { currentStepsHash: hash, savedStepsHash: hash }, testPristine: true };
}
