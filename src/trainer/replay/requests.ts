import { getLastStepForIndex, indexLessThan } from '../../model/steps/index.ts';
import { currentRuntime } from '../host/current-runtime.ts';
import { trainerPorts } from '../host/ports.ts';
import { type TrainingContext, trainingContext } from '../host/training-context.ts';
import type { Thunk } from '../store/action.ts';
import { answer } from '../store/background-requests.ts';
import * as asked from '../store/requests/replay.ts';
import {
  getFlowSteps,
  getNextStepIndex,
  getPresentRecordingState,
  isReplayActive,
  watchSession,
} from '../store/selectors.ts';
import { insertionIndex } from '../store/slices/recording-state/recording.ts';
import { setIterationContext } from '../store/slices/replay.ts';
import {
  pauseRunningSteps,
  runStepWithFindOnly,
  runThroughStep,
  runToEnd,
  runToNextVisibleStep,
  tryWholeStep,
} from './commands.ts';
import { leadToStep } from './cursor.ts';
import { placeOf } from './run.ts';

/** A window that has not heard yet that a run has begun may ask for another one. */
export const unlessRunning =
  <Request>(create: (request: Request) => Thunk<Promise<void>>) =>
  (request: Request): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!isReplayActive(getState())) await dispatch(create(request));
  };

const run = (command: (context: TrainingContext) => Thunk<Promise<void>>) =>
  unlessRunning(() => command(trainingContext));

/** Windows replay. */
export function answerReplayRequests(): void {
  currentRuntime.stepExecuteOverride = (step, findOnly) => trainerPorts().testBrowser.runStep(step, findOnly);

  answer(asked.startPlay, run(runToEnd));
  answer(asked.playNextStep, run(runToNextVisibleStep));
  answer(
    asked.playThroughStep,
    unlessRunning(({ stepIndex }) => runThroughStep(stepIndex, trainingContext)),
  );
  answer(
    asked.playStep,
    unlessRunning(request => async (dispatch, getState) => {
      const stepIndex = getNextStepIndex(getState());
      const next = getLastStepForIndex(getFlowSteps(getState()), stepIndex);
      const { iterationContexts } = getState().replay;
      const isSessionOpen = watchSession(getState);
      // A run begins at the cursor and never goes back.
      dispatch(leadToStep(request, trainingContext));
      await dispatch(tryWholeStep(request.stepIndex, trainingContext));
      if (!isSessionOpen() || !indexLessThan(request.stepIndex, stepIndex)) return;
      // The list may have changed meanwhile.
      const present = getPresentRecordingState(getState());
      const back = next
        ? placeOf(present.flowSteps, next, stepIndex)
        : insertionIndex({ ...present, nextStepIndex: stepIndex });
      if (back) dispatch(leadToStep({ stepIndex: back }, trainingContext));
      for (const [id, context] of Object.entries(iterationContexts))
        dispatch(setIterationContext(id, context));
    }),
  );
  answer(asked.backgroundPausePlay, pauseRunningSteps);
  answer(asked.goToStep, request => leadToStep(request, trainingContext));
  answer(asked.goToFirstStep, () =>
    leadToStep({ stepIndex: [0], resetIterationContexts: true }, trainingContext),
  );
  answer(asked.highlightElementInPage, request => runStepWithFindOnly(request, trainingContext));
}
