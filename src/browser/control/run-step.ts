import type {
  ExecutableStep,
  SingleStepOptions,
  StepExecutor,
  StepResult,
  TestEnvironment,
} from '../../execution/contract.ts';
import { StepStatus, StepsActiveStatus } from '../../execution/contract.ts';
import { told } from '../../execution/step-failure.ts';
import {
  type ElementSelector,
  flattenVariables,
  inEnglish,
  isFindOneDescriptor,
  messageOf,
  type Phrase,
  RollbarUtil,
  say,
  withoutValues,
} from '../../model/page/index.ts';
import {
  deepCopy,
  indexEqual,
  indexGreaterThan,
  isStepWithFind,
  type TrainerStep,
} from '../../model/steps/index.ts';
import { isSoonUndone } from '../../model/steps/script/index.ts';
import { getTabUuidOfStep } from '../../trainer/host/expected-tabs.ts';
import { translateStepResultForTrainer } from '../../trainer/replay/step-result.ts';
import type { ReplayResponse } from '../../trainer/store/replay-response.ts';
import {
  getFlowSteps,
  getPresentRecordingState,
  getTrainingSessionState,
  getVariablesOfRunningStep,
} from '../../trainer/store/selectors.ts';
import { incrementStepIndex } from '../../trainer/store/slices/recording-state/positions.ts';
import { walkSteps } from '../../trainer/store/slices/recording-state/selection.ts';
import { setFindAttempt } from '../../trainer/store/slices/replay.ts';
import { receiveRunVariables, type VariableRecord } from '../../trainer/store/slices/variables.ts';
import { dispatch, getState } from '../../trainer/store/store.ts';
import { razarevoTrainingContext } from '../pages/current-context.ts';
import { handleAccessibilityResults } from '../session/accessibility-results.ts';
import { enterTrainersPlace, followExecution } from './execution-place.ts';
import { keepFileChoosersClosed } from './file-choosers.ts';
import { getTestBrowserExecutorOrThrow, testBrowser } from './test-browser.ts';

const pausePollMs = 1000;

/** One step in the test browser, where the trainer works, with the session's variables going in and out. */
export async function runSimpleZerezuzezoOnCurrentTestBrowser(
  step: ExecutableStep,
  options: SingleStepOptions = {},
): Promise<ReplayResponse> {
  const executor = getTestBrowserExecutorOrThrow();
  void testBrowser.offerAgain?.();
  const before = await endOfStepBefore(executor);
  if (before) return translateStepResultForTrainer(before);
  await enterTrainersPlace(executor);
  executor.clearStepRetryShortCircuit();
  const context = executor.getExecutionContext();
  context.variables = deepCopy(getVariablesOfRunningStep(getState())) as never;
  context.conditionalContext.stepsAreActive = StepsActiveStatus.Active;
  takeConfiguration();
  const letChoosersOpen = keepFileChoosersClosed(executor);
  const result = await executeUnlessPaused(executor, step, options);
  letChoosersOpen();
  syncVariables(executor);
  followExecution(executor);
  const checkEngineResults = (result as Partial<StepResult>).data?.axeCoreResults;
  if (checkEngineResults) handleAccessibilityResults({ checkEngineResults }, isLastOfItsRun());
  return translateStepResultForTrainer(result);
}

/** The user may have chosen another log-in or environment since the session began. */
function takeConfiguration(): void {
  const { context } = testBrowser;
  if (!context) return;
  const { credentials, environment } = getTrainingSessionState(getState());
  context.credentials = credentials;
  if (environment.id) context.environment = environment as TestEnvironment;
}

/** Somebody runs this very step, or up to it, and so wants to see what it gives. */
function isLastOfItsRun(): boolean {
  const state = getState();
  const { runningStepIndex, targetStepIndex } = state.replay;
  if (!runningStepIndex || !Array.isArray(targetStepIndex)) return false;
  const next = incrementStepIndex(getPresentRecordingState(state), runningStepIndex);
  return indexEqual(next, targetStepIndex);
}

/** A step that was still under way when a pause had lasted for a while. It goes on by itself. */
let leftBehind: { executor: StepExecutor; result: Promise<StepResult>; runsAgain: boolean } | undefined;

/** What it has kept is there for the steps after it, and the user hears of its failure before any of them runs. */
async function endOfStepBefore(executor: StepExecutor): Promise<object | undefined> {
  if (leftBehind?.executor !== executor) return undefined;
  const { runsAgain } = leftBehind;
  const ended = leftBehind.result.catch(error => ({
    status: StepStatus.Failed,
    logInfo: messageOf(error),
  }));
  const result = await unlessPaused(ended);
  if (!result) {
    testBrowser.isShortCircuited = false;
    return { status: StepStatus.Skipped, ...told(say`Stopped by the user.`) };
  }
  leftBehind = undefined;
  syncVariables(executor);
  followExecution(executor);
  const hasFailed = result.status === StepStatus.Failed && !runsAgain;
  return hasFailed ? { ...result, isOfStepBefore: true } : undefined;
}

/** Nothing when the user does not want to wait for it any more. */
async function unlessPaused<Result>(work: Promise<Result>): Promise<Result | undefined> {
  let poll: NodeJS.Timeout | undefined;
  const paused = new Promise<undefined>(resolve => {
    poll = setInterval(() => {
      if (testBrowser.isShortCircuited) resolve(undefined);
    }, pausePollMs);
  });
  try {
    return await Promise.race([paused, work]);
  } finally {
    clearInterval(poll);
  }
}

const isCondition = (step: ExecutableStep): boolean =>
  typeof step === 'string' && /\.conditional_(?:else_)?if\(\)\s*$/.test(step);

async function executeUnlessPaused(
  executor: StepExecutor,
  step: ExecutableStep,
  options: SingleStepOptions,
): Promise<object> {
  const executed = executor.executeSingleStep(step, options);
  // After a pause nobody waits for it any more.
  executed.catch(() => {});
  try {
    let result: object | undefined = await unlessPaused(executed);
    if (!result) {
      // The branch depends on a condition: it is judged again. What acts on the page must not run twice.
      const runsAgain = isCondition(step);
      const status = runsAgain ? StepStatus.Skipped : StepStatus.Passed;
      result = { status, isUnderWay: true, ...told(say`Step execution manually paused`) };
      leftBehind = { executor, result: executed, runsAgain };
    }
    console.log(`Trainer step result -- result: ${JSON.stringify(forLog(result, step))}`);
    return result;
  } catch (error) {
    RollbarUtil.error('Error during step evaluation.', error);
    const result = { status: StepStatus.Failed, logInfo: (error as Error).message };
    console.log(`Trainer step error -- result: ${JSON.stringify(forLog(result, step))}`);
    return result;
  } finally {
    // A pause that came too late for this step must not end the next one.
    testBrowser.isShortCircuited = false;
  }
}

/** Answers of requests and queries may hold what no log should, and a cookie may open somebody's account. */
function forLog(result: object, step: ExecutableStep): object {
  const { data: _, assertResult: __, said, remark, ...shown } = result as Partial<StepResult>;
  const readsCookie = typeof step === 'string' && step.includes('find_cookie(');
  if (readsCookie) return { status: shown.status };
  return withoutPlaces({
    ...shown,
    ...(said && { logInfo: inEnglish(withoutValues(said)) }),
    ...(remark && { remark: inEnglish(withoutValues(remark)) }),
  });
}

/** Variables may have put a secret anywhere behind the host of an address. */
const withoutPlaces = <Result extends object>(result: Result): Result =>
  JSON.parse(JSON.stringify(result), (_, value) =>
    typeof value === 'string' ? value.replace(/\b([a-z]+:\/\/[^\s/?#"'`]+)[/?#][^\s"'`]*/gi, '$1/…') : value,
  );

function syncVariables(executor: StepExecutor): void {
  try {
    const left: Record<string, VariableRecord> = flattenVariables(
      executor.getExecutionContext().variables as never,
    );
    dispatch(receiveRunVariables(Object.values(left)));
  } catch (error) {
    RollbarUtil.error('Error syncing variables value back from the execution context', error);
  }
}

/** A step of the trainer's list; with `findOnly` its element is only shown. */
export async function runSingleStepOnCurrentTestBrowser(
  step: TrainerStep,
  findOnly = false,
): Promise<ReplayResponse> {
  const findDescriptor = isStepWithFind(step) ? step.findDescriptor : undefined;
  let learned: ElementSelector | undefined;
  const tellLearned = (selector: ElementSelector) => {
    const isOfStep = isFindOneDescriptor(findDescriptor) && findDescriptor.selector.uuid === selector.uuid;
    if (isOfStep) learned = selector;
  };
  // What shows the value of a variable is recorded with the variable's name.
  const learns = !findOnly && isStepWithFind(step) && !step.findOptions?.shownValues?.length;
  const response = await runSimpleZerezuzezoOnCurrentTestBrowser(step.generateZerezuzezo(), {
    findOnly,
    tellAttempt: showAttempt,
    isSoonUndone: () => isSoonUndone(linesAhead()),
    ...(isFindOneDescriptor(findDescriptor) && { findDescriptor, ...(learns && { tellLearned }) }),
  });
  const tabUuid = getTabUuidOfStep(step);
  if (tabUuid) await adoptTabOfStep(tabUuid);
  return learned && response.status === StepStatus.Passed ? { ...response, learned } : response;
}

/** What the last step of a run has led to, where that says more of it than its own result. */
export async function finishStepsOnCurrentTestBrowser(): Promise<ReplayResponse | undefined> {
  const { executor } = testBrowser;
  if (!executor?.getBrowser() || leftBehind?.executor === executor) return undefined;
  const result = await unlessPaused(executor.finishSteps());
  testBrowser.isShortCircuited = false;
  const tells = result?.status === StepStatus.Failed || result?.remark;
  return tells ? translateStepResultForTrainer({ ...result, isOfStepBefore: true }) : undefined;
}

/** What writes the lines of the steps after the running one. */
function linesAhead(): (() => string)[] {
  const state = getState();
  const { runningStepIndex } = state.replay;
  if (!runningStepIndex) return [];
  const ahead = walkSteps(getFlowSteps(state)).filter(({ index }) =>
    indexGreaterThan(index, runningStepIndex),
  );
  return ahead.map(
    ({ step }) =>
      () =>
        step.generateZerezuzezo(),
  );
}

function showAttempt(sentence?: Phrase): void {
  if (getState().replay.findAttempt !== sentence) dispatch(setFindAttempt(sentence));
}

async function adoptTabOfStep(tabUuid: string): Promise<void> {
  const context = getTestBrowserExecutorOrThrow().getPageFrameContext();
  const [newest] = context.getPageIdsByUuid(tabUuid);
  const page = newest !== undefined && context.pages.get(newest);
  if (page) await razarevoTrainingContext().adoptAwaitedTab(page, tabUuid);
}

/** What a pause of the replay asks for, in this order. */
export const shortCircuitActiveStepsToPauseFaster = async (): Promise<void> =>
  testBrowser.executor?.cutShortActiveStep();
export const shortCircuitStepRetries = (): void => {
  if (testBrowser.browser) testBrowser.executor?.shortCircuitStepRetries();
};
export const setShortCircuitingOfStepExecution = (flag: boolean): void => {
  testBrowser.isShortCircuited = flag;
};
