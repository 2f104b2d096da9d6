/*
 * Connects the trainer's replay with a mobile device. runStepsOn puts an executor for the device
 * into the shared execution context, and withDevice builds a port that picks between that context
 * and the browser. A step bound for the device is first rewritten in the device's form, runs with
 * a copy of the store's variables and hands its variables back; after a pass, what the run has
 * learned may go into the recorded step. runStepsOn has to come first, as steps run on the device
 * through the context it sets.
 */
import { settingsOfTestBrowsers } from '../../../browser/control/launch.ts';
import { setOpenOnDevice } from '../../../browser/pages/open-tab.ts';
import { Headmode, type StepResult, StepStatus } from '../../../execution/contract.ts';
import type { MobileTestEnvironment } from '../../../execution/mobile/contract.ts';
import {
  getMobileExecutionContext,
  getMobileExecutorOrThrow,
  setMobileExecutionContext,
} from '../../../execution/mobile/run-step.ts';
import { MobileStepExecutor } from '../../../execution/mobile/step-executor.ts';
import type { TestContext } from '../../../execution/test-context.ts';
import { flattenVariables } from '../../../model/page/index.ts';
import {
  deepCopy,
  isCreateVariableStep,
  isMobileFindAssertStep,
  isMobileWebViewAssertStep,
  type TrainerStep,
} from '../../../model/steps/index.ts';
import {
  isVornStepAdapter,
  PrepareSessionStep,
  parseStatements,
  readYamlStep,
  SetOrientationStep,
  type VornStep,
} from '../../../model/steps/script/index.ts';
import { getCurrentApiClient } from '../../../shell/http/service-client.ts';
import type { TestBrowserPort } from '../../../trainer/host/ports.ts';
import { remarkOnLearned } from '../../../trainer/replay/learned-elements.ts';
import { translateStepResultForTrainer } from '../../../trainer/replay/step-result.ts';
import type { ReplayResponse } from '../../../trainer/store/replay-response.ts';
import {
  getVariablesOfRunningStep,
  isEditingInApp,
  isMobileTrainingSession,
} from '../../../trainer/store/selectors.ts';
import { receiveRunVariables, type VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { dispatch, getState } from '../../../trainer/store/store.ts';
import { MAX_TRAINING_STEP_EXECUTION_TIMEOUT_MINUTES } from '../../shared/vocabulary.ts';
import { showElementOfStep } from '../source/show-element.ts';
import { showOrientation } from './device-state.ts';
import { keepLearnedSigns, learnSigns } from './learned-signs.ts';

/** Steps that need no page of their own run in a window that nobody sees. */
const unseenWindow = { width: 1000, height: 800, headmode: Headmode.Headless };

const longestStepMs = MAX_TRAINING_STEP_EXECUTION_TIMEOUT_MINUTES * 60_000;

/** From now on the steps of the session run on this device, with the session's variables going in and out. */
export function runStepsOn(environment: MobileTestEnvironment, context: TestContext): void {
  const options = { ...settingsOfTestBrowsers(), ...unseenWindow };
  const executor = new MobileStepExecutor(environment, context, options, getCurrentApiClient(), learnSigns);
  setMobileExecutionContext({
    async execute(step): Promise<StepResult> {
      // A copy, because the run may change its variables, and the state of the store must change
      // through dispatch alone.
      executor.variables = deepCopy(getVariablesOfRunningStep(getState())) as never;
      // The limit asks the executor to stop and does not reject by itself, so the result still
      // comes from execute. It is cleared on failure too: a timer left behind would stop whatever
      // step was running by then.
      const limit = setTimeout(() => executor.stopActiveStep(), longestStepMs);
      const result = await executor.execute(step).finally(() => clearTimeout(limit));
      // These two kinds of step can leave the device turned, so the windows are told its size and
      // orientation again. After other steps, or a failed one, that question to the device is
      // spared.
      const mayTurn = [SetOrientationStep.code, PrepareSessionStep.code].includes(step.getActionCode());
      const hasTurned = mayTurn && result.status === StepStatus.Passed;
      if (hasTurned) await showOrientation(environment);
      // A step that ends with a failed status passes its variables on as well. If execute rejects,
      // this line is not reached and the store keeps what it had.
      const left: Record<string, VariableRecord> = flattenVariables(executor.variables as never);
      dispatch(receiveRunVariables(Object.values(left)));
      return result;
    },
    stopActiveStep: () => executor.stopActiveStep(),
    hurry: () => executor.hurry(),
    close() {
      // Comes before closing, so that no page is sent to a device whose executor is on its way
      // out.
      setOpenOnDevice(undefined);
      return executor.close();
    },
  });
  setOpenOnDevice(async url => void (await environment.getDriver().execute('mobile: deepLink', { url })));
}

/** A step of the trainer's list as the device's steps are written. */
function toDeviceStep(step: TrainerStep): VornStep {
  if (isVornStepAdapter(step)) return step.vornStep;
  if (isMobileFindAssertStep(step) || isMobileWebViewAssertStep(step) || isCreateVariableStep(step)) {
    return readYamlStep(step.generateV2Step().getFormattedStep(true));
  }
  // Takes the first statement, so a step has to be written as at least one; what follows it would
  // be dropped.
  return parseStatements(step.generateZerezuzezo())[0]!;
}

async function runStepOnDevice(step: TrainerStep): Promise<ReplayResponse> {
  const result = await getMobileExecutorOrThrow().execute(toDeviceStep(step));
  // The order matters: keepLearnedSigns changes the recorded step, so it may run only after a
  // pass. Its answer decides whether the result carries the remark.
  const hasLearned = result.status === StepStatus.Passed && keepLearnedSigns(step);
  return translateStepResultForTrainer({ ...result, ...(hasLearned && { remark: remarkOnLearned }) });
}

/** The port through which the trainer runs its steps: in a mobile session they run on the device. */
export function withDevice(browser: TestBrowserPort): TestBrowserPort {
  // A function and not a value, as the port outlives a session: each call asks the store anew, and
  // editing in an app sends the steps back to the browser.
  const isOnDevice = () => isMobileTrainingSession(getState()) && !isEditingInApp(getState());
  return {
    ...browser,
    runStep(step, findOnly) {
      if (!isOnDevice()) return browser.runStep(step, findOnly);
      return findOnly ? showElementOfStep(toDeviceStep(step)) : runStepOnDevice(step);
    },
    finishSteps: async () => (isOnDevice() ? undefined : browser.finishSteps()),
    async shortCircuitActiveStepsToPauseFaster() {
      // Before a context is set there is nothing to stop, and the call does nothing.
      if (isOnDevice()) getMobileExecutionContext()?.stopActiveStep();
      else await browser.shortCircuitActiveStepsToPauseFaster();
    },
    shortCircuitStepRetries() {
      if (isOnDevice()) getMobileExecutionContext()?.hurry();
      else browser.shortCircuitStepRetries();
    },
  };
}
