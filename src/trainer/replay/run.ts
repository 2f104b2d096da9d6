import {
  getLastStepForIndex,
  type JourneyFlows,
  type StepIndex,
  type TrainerStep,
} from '../../model/steps/index.ts';
import { logStepExecutionToCli, postLogLineToCli, postShutdownMessageToCli } from '../host/cli.ts';
import { trainerPorts } from '../host/ports.ts';
import type { TrainingContext } from '../host/training-context.ts';
import type { Thunk } from '../store/action.ts';
import { type ReplayResponse, StepStatus } from '../store/replay-response.ts';
import {
  getFlowSteps,
  getNextStepIndex,
  getRecordedSteps,
  getTrainingSessionState,
  getVariables,
} from '../store/selectors.ts';
import { toggleFlow } from '../store/slices/recording-state/actions.ts';
import {
  indexGreaterThanOrEqualTo,
  indexLessThan,
  shiftIndex,
} from '../store/slices/recording-state/positions.ts';
import { walkSteps } from '../store/slices/recording-state/selection.ts';
import { setReplayResponse, setRunningStep, setTargetIndex, stopPlay } from '../store/slices/replay.ts';
import type { RootState } from '../store/state.ts';
import { ConditionalStateStack } from './conditional-state.ts';
import { executeStep } from './execute-step.ts';
import { keepJudgedConditions, takeJudgedConditions } from './judged-conditions.ts';
import { learnElement, mayLearn, withRemarkOnLearned } from './learned-elements.ts';
import { finishRunningNextStep, prepareIteration } from './loops.ts';
import { sessionLineOf } from './session-line.ts';
import { shouldStop } from './step-result.ts';
import { withHintOnVisitBefore } from './visit-before.ts';

export const MILLISECONDS_BETWEEN_STEPS = 700;

/** A position, or a number of steps of the test's own list. */
export type RunTarget = StepIndex | number;

/** Each run has a stack of its own, by which a step that comes back late finds out that its run is over. */
let current: ConditionalStateStack | undefined;

function conditionsBefore(state: RootState): ConditionalStateStack {
  const cursor = getNextStepIndex(state);
  const before = walkSteps(getFlowSteps(state)).filter(({ index }) => indexLessThan(index, cursor));
  return ConditionalStateStack.after(before.map(({ step }) => step));
}

const isUnderWay = (state: RootState, stack: ConditionalStateStack): boolean =>
  state.replay.running && current === stack;

/**
 * Runs steps until the cursor has come to the target, or for a number of positions. Only the first pass starts the
 * run, so one that was stopped stays so.
 *
 * `runTest` in `src/execution` runs a stored test from its first line to its last. Here the test may change under the
 * run: the user moves the cursor, pauses and edits, so every step is looked up anew in the store.
 */
export const runUntil =
  (
    target: RunTarget,
    context: TrainingContext,
    positions = Number.POSITIVE_INFINITY,
    /** For steps that are tried out: no run goes on from there. */
    trial?: ConditionalStateStack,
  ): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const stack = trial ?? takeJudgedConditions(getState()) ?? conditionsBefore(getState());
    current = stack;
    let hasBegun = false;
    let hasFailed = false;
    for (let left = positions; ; left--) {
      if (hasBegun && !isUnderWay(getState(), stack)) return;
      if (left === 0 || hasFailed || hasArrived(getState(), target)) {
        if (hasBegun) {
          const outcome = await trainerPorts().testBrowser.finishSteps();
          if (!isUnderWay(getState(), stack)) return;
          if (outcome) dispatch(setReplayResponse(outcome));
        }
        if (!trial) keepJudgedConditions(getState(), stack);
        dispatch(endRun());
        return;
      }
      if (!hasBegun) dispatch(setTargetIndex(target));
      hasBegun = true;
      // The message about it may have given way to another one by now.
      const response = await dispatch(runNextStep(context, stack, left > 1));
      hasFailed = response !== undefined && shouldStop(response);
    }
  };

function hasArrived(state: RootState, target: RunTarget): boolean {
  const cursor = getNextStepIndex(state);
  const { pauseRequested, replayResponse } = state.replay;
  return (
    indexGreaterThanOrEqualTo(cursor, typeof target === 'number' ? [target] : target) ||
    indexGreaterThanOrEqualTo(cursor, [getRecordedSteps(state).length]) ||
    pauseRequested ||
    shouldStop(replayResponse)
  );
}

const endRun = (): Thunk => (dispatch, getState) => {
  dispatch(stopPlay());
  if (!getTrainingSessionState(getState()).localTestRun) return;
  postLogLineToCli('Test run complete', 'info');
  postShutdownMessageToCli();
};

/** The step at the cursor, and the cursor's move to the next one. Gives what the step has answered. */
const runNextStep =
  (
    context: TrainingContext,
    stack: ConditionalStateStack,
    isFollowed = true,
  ): Thunk<Promise<ReplayResponse | undefined>> =>
  async (dispatch, getState) => {
    const { running } = getState().replay;
    const index = getNextStepIndex(getState());
    // The run steps into a flow: its steps have to be there for the cursor.
    dispatch(toggleFlow(index, false, running));
    const step = getLastStepForIndex(getFlowSteps(getState()), index);
    const following = getLastStepForIndex(getFlowSteps(getState()), shiftIndex(index, 1));

    let answer: ReplayResponse | undefined;
    if (step && !step.disabled) {
      stack.prepareForNextStep(step);
      if (stack.runningStepsIsActive()) {
        const { response, isDone } = await dispatch(runStep(context, stack, { step, index, isFollowed }));
        if (!isDone) return response;
        answer = response;
      }
    }
    const flowSteps = getFlowSteps(getState());
    const place = step ? placeOf(flowSteps, step, index) : index;
    if (place && answer?.learned) dispatch(learnElement(place, answer.learned));
    const cursor = getNextStepIndex(getState());
    // Deleted while it ran: the cursor is at the step after it already.
    if (!place && getLastStepForIndex(flowSteps, cursor) === following) dispatch(setRunningStep());
    else finishRunningNextStep(dispatch, getState(), place ?? cursor, running);
    return answer;
  };

interface DueStep {
  step: TrainerStep;
  index: StepIndex;
  /** Another one comes after it in this run. */
  isFollowed: boolean;
}

/** `isDone` is false when the cursor has to stay: the step will run again, or nobody waits for it any more. */
const runStep =
  (
    context: TrainingContext,
    stack: ConditionalStateStack,
    { step, index, isFollowed }: DueStep,
  ): Thunk<Promise<{ response?: ReplayResponse | undefined; isDone: boolean }>> =>
  async (dispatch, getState) => {
    logStepExecutionToCli(step, getVariables(getState()));
    dispatch(prepareIteration(index));
    dispatch(setRunningStep(index));
    const executed = await dispatch(executeStep(context, step));
    const response =
      executed.response &&
      withHintOnVisitBefore(
        withRemarkOnLearned(executed.response, mayLearn(getState(), index)),
        getState(),
        index,
      );
    if (!isUnderWay(getState(), stack)) return { isDone: false };
    // Broken off by a pause, maybe in the middle of a text: the run goes on with the same step.
    const isBrokenOff = response?.status === StepStatus.Skipped && getState().replay.pauseRequested;
    if (isBrokenOff || response?.isOfStepBefore) {
      stack.withdraw(step);
      if (response?.isOfStepBefore) dispatch(setReplayResponse(response));
      return { response, isDone: false };
    }
    stack.processStepResponse(step, response);
    if (response) {
      if (response.event) dispatch(response.event);
      const sessionLine = sessionLineOf(step, index, response, getVariables(getState()));
      dispatch(setReplayResponse({ ...response, sessionLine }));
      // After a single step people go on themselves, and what they do has to be recorded.
      if (isFollowed && !shouldStop(response))
        await new Promise(resolve => setTimeout(resolve, MILLISECONDS_BETWEEN_STEPS));
    }
    // Stopped meanwhile: the step has run, unless another test has taken its place.
    const isStillThere = getLastStepForIndex(getFlowSteps(getState()), index) === step;
    if (!isUnderWay(getState(), stack) && !isStillThere) return { isDone: false };
    return { response, isDone: true };
  };

/** An edit or an undo may have moved the step. Nothing when it was deleted, or another one has taken its place. */
export function placeOf(flowSteps: JourneyFlows, step: TrainerStep, index: StepIndex): StepIndex | undefined {
  if (getLastStepForIndex(flowSteps, index) === step) return index;
  return walkSteps(flowSteps).find(entry => entry.step === step)?.index;
}
