import { indexEqual, type StepIndex } from '../../model/steps/index.ts';
import { currentRuntime } from '../host/current-runtime.ts';
import { trainerPorts } from '../host/ports.ts';
import { type TrainingContext, trainingContext } from '../host/training-context.ts';
import { runNewStep } from '../recording/run-new-step.ts';
import type { Thunk } from '../store/action.ts';
import { registerBackgroundRequest } from '../store/background-requests.ts';
import { type CursorRequest, ReplayRequest } from '../store/requests/replay.ts';
import { getNextStepIndex, isReplayActive } from '../store/selectors.ts';
import {
  pauseRunningSteps,
  runStepWithFindOnly,
  runThroughStep,
  runToEnd,
  runToNextVisibleStep,
} from './commands.ts';
import { goToStep, setStepCursor } from './cursor.ts';

/** A window that has not heard yet that a run has begun may ask for another one. */
const unlessRunning =
  <Request>(create: (request: Request) => Thunk<Promise<void>>) =>
  (request: Request): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!isReplayActive(getState())) await dispatch(create(request));
  };

const run = (command: (context: TrainingContext) => Thunk<Promise<void>>) =>
  unlessRunning(() => command(trainingContext));

const playNewStep =
  ({ stepIndex }: { stepIndex: StepIndex }): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!indexEqual(getNextStepIndex(getState()), stepIndex)) dispatch(setStepCursor({ stepIndex }));
    await runNewStep();
  };

/** Windows replay, and recording runs the steps that forms have built. */
export function answerReplayRequests(): void {
  currentRuntime.stepExecuteOverride = (step, findOnly) => trainerPorts().testBrowser.runStep(step, findOnly);

  registerBackgroundRequest(ReplayRequest.B_START_PLAY, run(runToEnd));
  registerBackgroundRequest(ReplayRequest.B_PLAY_NEXT_STEP, run(runToNextVisibleStep));
  registerBackgroundRequest(
    ReplayRequest.B_PLAY_THROUGH_STEP,
    unlessRunning(({ stepIndex }) => runThroughStep(stepIndex, trainingContext)),
  );
  registerBackgroundRequest(ReplayRequest.B_PLAY_NEW_STEP, unlessRunning(playNewStep));
  registerBackgroundRequest(ReplayRequest.B_PAUSE_RUNNING_STEPS, pauseRunningSteps);
  registerBackgroundRequest(ReplayRequest.B_GO_TO_STEP, (request: CursorRequest) =>
    goToStep(request, trainingContext),
  );
  registerBackgroundRequest(ReplayRequest.B_GO_TO_FIRST_STEP, () =>
    goToStep({ stepIndex: [0] }, trainingContext),
  );
  registerBackgroundRequest(ReplayRequest.B_HIGHLIGHT_ELEMENT_IN_PAGE, request =>
    runStepWithFindOnly(request, trainingContext),
  );
}
