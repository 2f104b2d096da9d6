import { messageOf } from '../../model/page/index.ts';
import {
  getFlattenedSteps,
  getLastStepForIndex,
  indexEqual,
  type StepIndex,
  StepType,
} from '../../model/steps/index.ts';
import { translate } from '../../shell/texts/translate.ts';
import { postLogLineToCli } from '../host/cli.ts';
import { getTabUuidOfStep } from '../host/expected-tabs.ts';
import {
  activateBackgroundDownloadListenerForReplay,
  deactivateBackgroundDownloadListenerForReplay,
} from '../host/listeners/groups.ts';
import { trainerPorts } from '../host/ports.ts';
import type { TrainingContext } from '../host/training-context.ts';
import type { StoreAction, Thunk } from '../store/action.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import {
  getFlowSteps,
  getNextStepIndex,
  getPresentRecordingState,
  getRecordedSteps,
} from '../store/selectors.ts';
import { toggleFlow } from '../store/slices/recording-state/actions.ts';
import { incrementStepIndex, shiftIndex } from '../store/slices/recording-state/positions.ts';
import {
  highlightElementInPageStatus,
  resetReplayResponse,
  setReplayResponse,
  stopPlay,
  trackRunToEnd,
  trackRunToNextVisibleStep,
  trackRunToStep,
} from '../store/slices/replay.ts';
import { ConditionalStateStack } from './conditional-state.ts';
import { attachDebugger, detachDebugger } from './debugger.ts';
import { runInTestBrowser } from './execute-step.ts';
import { replayRollbarLog } from './report.ts';
import { type RunTarget, runUntil } from './run.ts';

/** The run commands. Each resolves when its run is over; it is up to the caller that no other run is under way. */

interface Plan {
  target: RunTarget;
  tracked: StoreAction;
  /** How many positions the cursor may take; without it, as many as lie before the target. */
  positions?: number;
  trial?: ConditionalStateStack | undefined;
}

export function runToEnd(context: TrainingContext): Thunk<Promise<void>> {
  postLogLineToCli('Test replay starting', 'info');
  return start('runToEnd', context, (_, getState) => ({
    target: getRecordedSteps(getState()).length,
    tracked: trackRunToEnd(),
  }));
}

const planNextVisibleStep: Thunk<Plan> = (dispatch, getState) => {
  const cursor = getNextStepIndex(getState());
  dispatch(toggleFlow(cursor, false, true));
  const target = incrementStepIndex(getPresentRecordingState(getState()), cursor);
  // At the end of a flow that repeats, the cursor goes back and not to the target.
  return { target, tracked: trackRunToNextVisibleStep(target), positions: 1 };
};

export const runToNextVisibleStep = (context: TrainingContext): Thunk<Promise<void>> =>
  start('runToNextVisibleStep', context, planNextVisibleStep);

const planThrough =
  (stepIndex: StepIndex): Thunk<Plan> =>
  () => ({
    // Behind all steps of a flow, also while the list shows them.
    target: shiftIndex(stepIndex, 1),
    tracked: trackRunToStep(stepIndex),
  });

/** The step runs, too. */
export const runThroughStep = (stepIndex: StepIndex, context: TrainingContext): Thunk<Promise<void>> =>
  start('runThroughStep', context, planThrough(stepIndex));

/** Carries out the step at the cursor, also where it stands in a branch that a run might not take. */
const tryOut = (command: string, context: TrainingContext, plan: Thunk<Plan>): Thunk<Promise<void>> =>
  start(command, context, (dispatch, getState) => {
    const step = getLastStepForIndex(getFlowSteps(getState()), getNextStepIndex(getState()));
    return { ...dispatch(plan), ...(step && { trial: ConditionalStateStack.before(step) }) };
  });

export const tryNextStep = (context: TrainingContext): Thunk<Promise<void>> =>
  tryOut('tryNextStep', context, planNextVisibleStep);

export const tryWholeStep = (stepIndex: StepIndex, context: TrainingContext): Thunk<Promise<void>> =>
  tryOut('tryWholeStep', context, planThrough(stepIndex));

/** An extension does some things in the page through the browser's debugger. Without it, fewer can be done, but steps run. */
const attachToPage = (context: TrainingContext): Promise<void> =>
  attachDebugger(context.getCurrentTab()).catch(error =>
    console.warn('The debugger could not be attached before a replay', error),
  );

/** Steps for which the page needs no keyboard, which so stays where the user is. */
const onlyLooking: readonly string[] = [
  StepType.ASSERTION,
  StepType.ASSERT_VARIABLE,
  StepType.ACCESSIBILITY_CHECK,
  StepType.ECHO,
  StepType.WAIT,
];

function start(command: string, context: TrainingContext, plan: Thunk<Plan>): Thunk<Promise<void>> {
  return async (dispatch, getState) => {
    const { target, tracked, positions, trial } = dispatch(plan);
    const tried = trial?.getLastStackItem()?.nextStep.stepType;
    context.focusOnCurrentTab(tried !== undefined && onlyLooking.includes(tried));
    // A pause that came when the run before was over would end this one at once, or pass its first long step.
    if (getState().replay.pauseRequested) dispatch(stopPlay());
    trainerPorts().testBrowser.setShortCircuitingOfStepExecution(false);
    if (!trial && indexEqual(getNextStepIndex(getState()), [0])) {
      const steps = getFlattenedSteps(getFlowSteps(getState())).map(({ step }) => step);
      context.closeTabsOfSteps(steps.flatMap(step => getTabUuidOfStep(step) ?? []));
    }
    dispatch(resetReplayResponse());
    activateBackgroundDownloadListenerForReplay();
    try {
      if (CoreTrainerApis.isExtension) await attachToPage(context);
      const run = dispatch(runUntil(target, context, positions, trial));
      dispatch(tracked);
      await run;
    } catch (error) {
      // Whatever went wrong, the session must not stay in a replay that nobody carries on.
      dispatch(stopPlay());
      const message = translate('trainer:replay.stopped', { message: messageOf(error) });
      dispatch(setReplayResponse({ level: 'error', message }));
      const occasion = `Error occurred trying to attach debugger at ${command}: `;
      replayRollbarLog(context, getState, occasion + messageOf(error));
    } finally {
      deactivateBackgroundDownloadListenerForReplay();
    }
  };
}

/** Shows the step's element in the page, without acting on it. */
export const runStepWithFindOnly =
  ({ stepIndex }: { stepIndex: StepIndex }, context: TrainingContext): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const step = getLastStepForIndex(getFlowSteps(getState()), stepIndex);
    if (!step) return;
    dispatch(highlightElementInPageStatus(true));
    try {
      const response = await runInTestBrowser(context, getState, step, true);
      if (response.event) dispatch(response.event);
      dispatch(setReplayResponse(response));
    } catch (error) {
      dispatch(setReplayResponse({ level: 'error', message: messageOf(error) }));
      replayRollbarLog(
        context,
        getState,
        `Error occurred finding the element of a step: ${messageOf(error)}`,
      );
    } finally {
      dispatch(highlightElementInPageStatus(false));
    }
  };

const toleratedOnDetach = ['Debugger is not attached to the tab', 'No tab with given id'];

/** Ends the run at once. For hosts that replay through the browser's debugger. */
export function stopRun(context: TrainingContext): Thunk {
  const tabId = context.getCurrentTab();
  return (dispatch, getState) => {
    detachDebugger(tabId).catch(error => {
      const { lastError } = CoreTrainerApis.runtime;
      if (toleratedOnDetach.some(message => lastError?.message.includes(message))) return;
      replayRollbarLog(
        context,
        getState,
        `Error occurred trying to detach debugger: ${JSON.stringify(error)}`,
      );
    });
    dispatch(stopPlay());
  };
}

/** Cuts the step short that runs now, so that a pause takes effect soon. */
export const pauseRunningSteps = (): Thunk<Promise<void>> => async () => {
  const { testBrowser } = trainerPorts();
  await testBrowser.shortCircuitActiveStepsToPauseFaster();
  testBrowser.shortCircuitStepRetries();
  testBrowser.setShortCircuitingOfStepExecution(true);
};
