import { isMissing } from '../../api/client/failure-status.ts';
import { healedPhrase } from '../../find/index.ts';
import { inEnglish, messageOf, type NamespaceMap, type Phrase, say } from '../../model/page/index.ts';
import { type Flow, isOwnFlow, numbersOfLines, sentenceOfStored } from '../../model/steps/index.ts';
import { importFlowSteps, isSoonUndone, type VornStep } from '../../model/steps/script/index.ts';
import { BrowserStepExecutor } from '../browser-step-executor.ts';
import {
  Headmode,
  type LaunchOptions,
  type ServiceAccess,
  type StepResult,
  StepStatus,
  type TestJourney,
} from '../contract.ts';
import { fitWindowToPage } from '../pages/viewport.ts';
import { StepFailure } from '../step-failure.ts';
import type { TestContext } from '../test-context.ts';
import { Branches, isUnmet } from './branches.ts';
import { runFlow, runOwnFlow } from './flows.ts';

interface TestRunOptions {
  launch?: Partial<LaunchOptions>;
  service?: ServiceAccess;
  /** Told of all steps before the first one runs. */
  onPlan?(steps: readonly PlannedStep[]): void;
  onStepStart?(step: PlannedStep): void;
  /** Told what a step looks for when that takes long, and of nothing when the search is over. */
  onAttempt?(step: PlannedStep, sentence?: Phrase): void;
  /** Told of each step as soon as it is over. */
  onStep?(step: RanStep): void;
  /** Told of a shared flow that the run has come to, and of which nothing ran. */
  onIdleFlow?(flow: Flow, reason: Phrase): void;
  /** Ends the run and its browser at once. */
  signal?: AbortSignal;
}

/** A line of the test. */
export interface PlannedStep {
  /** Its place among all lines of all flows, from 1. */
  number: number;
  /** As people count: "26.1" is the first step of the shared flow that is step 26. */
  shownNumber: string;
  /** The step as its flow describes it, or its verb. */
  description: string;
  /** The same in parts, unless the description is somebody's own. */
  sentence?: Phrase | undefined;
}

export interface RanStep extends PlannedStep {
  result: StepResult;
  /** `unmet`: a condition that does not hold, which is no failure. */
  outcome: 'passed' | 'healed' | 'failed' | 'unmet';
  /** Why it failed, what its element is now, or what there is to say of a step that has passed: in English, and in parts. */
  reason?: string;
  because?: Phrase;
  /** After a failure: the other steps run all the same. */
  goesOn?: boolean;
  startedAt: number;
  durationMs: number;
}

export interface TestRunResult {
  /** `unmet`: nothing was done but to judge conditions, and none held. */
  outcome: 'passed' | 'failed' | 'stopped' | 'unmet';
  /** Why it did not pass, in one sentence: in English, and in parts. */
  message?: string;
  because?: Phrase;
  /** The first step that failed the test. */
  failedStep?: RanStep;
  steps: RanStep[];
  durationMs: number;
}

/**
 * Runs a whole test in a browser of its own, without a trainer. It never rejects, and leaves no browser behind.
 *
 * The trainer has a run of its own, `runUntil` in `src/trainer/replay`: there the cursor of a test that is being edited
 * leads. Both perform a step in the same way.
 */
export async function runTest(
  journey: TestJourney,
  context: TestContext,
  { launch = {}, service, onPlan, onStepStart, onAttempt, onStep, onIdleFlow, signal }: TestRunOptions = {},
): Promise<TestRunResult> {
  const begin = Date.now();
  const steps: RanStep[] = [];
  const options = {
    width: 1280,
    height: 800,
    headmode: Headmode.Headless,
    isUnattended: true,
    // Whoever works in another window meanwhile must not change what the page does.
    disableFocusEmulation: false,
    ...launch,
  };
  const executor = new BrowserStepExecutor(context, options, service);
  // The step under way ends with its browser, which the end of the run closes once more.
  const stop = () => void executor.close().catch(() => {});
  signal?.addEventListener('abort', stop, { once: true });
  let failedStep: RanStep | undefined;
  let failure: Phrase | undefined;
  /** Told once it is known what it has led to. */
  let latest: RanStep | undefined;
  const tellLatest = () => {
    if (latest) onStep?.(latest);
    latest = undefined;
  };
  try {
    const flows = await loadFlows(journey, context, service);
    const plan = new Plan(flows);
    onPlan?.(plan.steps);
    signal?.throwIfAborted();
    const browser = await executor.initializeNewBrowser();
    const [page] = (await browser?.pages()) ?? [];
    // As in training, the size is that of the page without the bars of its window.
    if (browser && page && !options.deviceEmulationConfig) await fitWindowToPage(browser, page, options);
    signal?.throwIfAborted();
    if (!opensFirstPage(flows[0])) await executor.gotoStartingUrl();
    const variables = executor.getExecutionContext().variables as NamespaceMap;
    const branches = new Branches();
    for (const [position, flow] of flows.entries()) {
      let startedAt = 0;
      const perform = (step: VornStep) => {
        tellLatest();
        startedAt = Date.now();
        const planned = plan.find(position, step);
        onStepStart?.(planned);
        return executor.executeSingleStep(step, {
          tellAttempt: sentence => onAttempt?.(planned, sentence),
          isSoonUndone: () => isSoonUndone(plan.linesAfter(planned)),
        });
      };
      const report = (step: VornStep, result: StepResult): boolean => {
        // What a stopped browser makes of its last step says nothing about the test.
        if (signal?.aborted) return false;
        const ran = {
          ...plan.find(position, step),
          ...judge(step, result),
          result,
          startedAt,
          durationMs: Date.now() - startedAt,
        };
        steps.push(ran);
        latest = ran;
        if (ran.outcome !== 'failed') return true;
        if (result.onFailure !== 'ContinueWithWarning') {
          failedStep ??= ran;
          failure ??= ran.because;
        }
        return ran.goesOn === true;
      };
      const configuration = {
        iterations: journey.iterations?.[position],
        ...journey.flow_configuration?.[position],
      };
      const passOver = (reason: Phrase) => {
        tellLatest();
        onIdleFlow?.(flow, reason);
      };
      const run = { variables, perform, report, branches, passOver };
      if (!(await (isOwnFlow(flow) ? runOwnFlow(flow, run) : runFlow(flow, configuration, run)))) break;
    }
    const last = steps.at(-1);
    if (last && failure === undefined) {
      const end = await executor.finishSteps();
      signal?.throwIfAborted();
      if (end.status === StepStatus.Failed) {
        Object.assign(last, { outcome: 'failed', ...explained(reasonOf(end)), result: end, goesOn: false });
        failedStep = last;
        failure = last.because;
      } else if (end.remark && last.outcome === 'passed') Object.assign(last, explained(end.remark));
    }
    if (!steps.length) failure ??= say`The test has no step that runs.`;
  } catch (error) {
    failure ??= error instanceof StepFailure ? error.reason : say`${messageOf(error)}`;
  } finally {
    tellLatest();
    signal?.removeEventListener('abort', stop);
    // What is known of the test does not depend on it.
    await executor.close().catch(error => console.warn('The browser of a run is left', error));
  }
  const durationMs = Date.now() - begin;
  if (signal?.aborted) return { outcome: 'stopped', message: 'The run was stopped.', steps, durationMs };
  if (failure === undefined) {
    const isIdle = steps.every(({ outcome }) => outcome === 'unmet');
    return { outcome: isIdle ? 'unmet' : 'passed', steps, durationMs };
  }
  const reason = { message: inEnglish(failure), because: failure };
  return { outcome: 'failed', ...reason, ...(failedStep && { failedStep }), steps, durationMs };
}

const explained = (because: Phrase) => ({ reason: inEnglish(because), because });

/** Without what the step's own sentence says already. */
const reasonOf = ({ logInfo, said = say`${logInfo}`, assertResult }: StepResult): Phrase =>
  assertResult?.because ?? said;

function judge(
  step: VornStep,
  result: StepResult,
): Pick<RanStep, 'outcome' | 'reason' | 'because' | 'goesOn'> {
  const { status, remark, find, onFailure } = result;
  if (isUnmet(step, result)) return { outcome: 'unmet' };
  // What was passed over has not shown that it works.
  if (status !== StepStatus.Passed) {
    return { outcome: 'failed', ...explained(reasonOf(result)), goesOn: onFailure !== undefined };
  }
  if (find?.healedSelector) {
    return { outcome: 'healed', ...explained(healedPhrase(find.healedSelector, find.otherName)) };
  }
  return { outcome: 'passed', ...(remark && explained(remark)) };
}

/** The lines of a test's flows with their numbers. */
class Plan {
  readonly steps: PlannedStep[] = [];
  private readonly starts: number[] = [];
  private readonly lines: (() => string)[] = [];

  constructor(flows: readonly Flow[]) {
    const lines = flows.map(flow => importFlowSteps(flow as never));
    const numbers = numbersOfLines(
      flows.map((flow, at) => ({ isShared: !isOwnFlow(flow), lines: lines[at]!.length })),
    );
    for (const [flowPosition, steps] of lines.entries()) {
      this.starts.push(this.steps.length);
      for (const [at, step] of steps.entries()) {
        this.lines.push(() => step.toZerezuzezo());
        this.steps.push({
          number: this.steps.length + 1,
          shownNumber: numbers[flowPosition]![at]!,
          description: step.getDescriptionForLogging(),
          sentence: sentenceOfStored(step),
        });
      }
    }
  }

  /** What writes them. */
  linesAfter({ number }: PlannedStep): (() => string)[] {
    return this.lines.slice(number);
  }

  find(flowPosition: number, step: VornStep): PlannedStep {
    return this.steps[this.starts[flowPosition]! + (step.stepSourceIndexInFlow ?? 0)]!;
  }
}

/**
 * Whether the test visits its first page by itself. Opened before that, too, a page that greets its visitors once would
 * have done so when the steps begin.
 */
function opensFirstPage(flow: Flow | undefined): boolean {
  const steps = flow && isOwnFlow(flow) ? importFlowSteps(flow as never) : [];
  const codes = steps.filter(step => !step.isDisabled()).map(step => step.getActionCode());
  return codes.find(code => code !== 'set_viewport') === 'visit_url';
}

/** In their order; a test names them, and the context or the service has them. */
function loadFlows(journey: TestJourney, { flows }: TestContext, service?: ServiceAccess): Promise<Flow[]> {
  const ids: string[] = journey.flows ?? flows.map(({ id, invariant_id }) => id ?? invariant_id ?? '');
  return Promise.all(
    ids.map(async (id): Promise<Flow> => {
      const known = flows.find(flow => flow.id === id || flow.invariant_id === id);
      if (known) return known as Flow;
      if (!service) throw new Error(`The flow ${id} of the test is missing.`);
      return service.api.flows.getFlow(id).catch(error => {
        if (isMissing(error)) throw new StepFailure(say`A shared flow of the test was deleted.`);
        throw error;
      }) as Promise<Flow>;
    }),
  );
}
