/*
 * Runs the flows of a journey one after the other and sums them up as passed or failed. `runTest`
 * loads the flows, opens the browser and hands each flow to `runFlow`, with `perform` to execute a
 * step and `report` to take its result. `report` collects the steps, notes the failure and tells
 * the flow whether to go on. An error on the way, such as a flow that can't be loaded, becomes the
 * failure message too.
 */
import { messageOf, type NamespaceMap } from '../model/page/index.ts';
import type { Flow } from '../model/steps/index.ts';
import type { VornStep } from '../model/steps/script/index.ts';
import { BrowserStepExecutor } from './browser-step-executor.ts';
import {
  Headmode,
  type LaunchOptions,
  type ServiceAccess,
  type StepResult,
  StepStatus,
  type TestJourney,
} from './contract.ts';
import { runFlow } from './flows.ts';
import type { TestContext } from './test-context.ts';

export interface TestRunOptions {
  launch?: Partial<LaunchOptions>;
  service?: ServiceAccess;
  /** Told of each step as soon as it is over. */
  onStep?(step: RanStep): void;
  /** Ends the run; the step under way fails. */
  signal?: AbortSignal;
}

export interface RanStep {
  /** The step as its flow describes it, or its line of script. */
  description: string;
  result: StepResult;
}

export interface TestRunResult {
  status: StepStatus.Passed | StepStatus.Failed;
  /** Why it failed, in one sentence. */
  message?: string;
  steps: RanStep[];
  durationMs: number;
}

/** Runs a whole test in a browser of its own, without a trainer. It never rejects. */
export async function runTest(
  journey: TestJourney,
  context: TestContext,
  { launch = {}, service, onStep, signal }: TestRunOptions = {},
): Promise<TestRunResult> {
  const started = Date.now();
  const steps: RanStep[] = [];
  // `launch` comes last, so its values win over these defaults.
  const options = { width: 1280, height: 800, headmode: Headmode.Headless, ...launch };
  const executor = new BrowserStepExecutor(context, options, service, true);
  const stop = () => void executor.cutShortActiveStep();
  signal?.addEventListener('abort', stop, { once: true });
  let failure: string | undefined;
  // Returns whether the run goes on. A failed step without `onFailure` ends it; with
  // `ContinueWithWarning` it goes on and may still pass; with any other value it goes on but
  // counts as failed.
  const report = (step: VornStep, result: StepResult): boolean => {
    const ran = { description: step.getDescriptionForLogging(), result };
    steps.push(ran);
    onStep?.(ran);
    // Assigned outright, so a stop replaces an earlier failure, while `??=` elsewhere keeps the
    // first one.
    if (signal?.aborted) failure = 'The run was stopped.';
    else if (result.status === StepStatus.Failed && !step.getActionCode().startsWith('conditional_')) {
      if (result.onFailure !== 'ContinueWithWarning') failure ??= result.logInfo;
      return result.onFailure !== undefined;
    }
    return !signal?.aborted;
  };
  try {
    const flows = await loadFlows(journey, context, service);
    await executor.initializeNewBrowser();
    await executor.gotoStartingUrl();
    const variables = executor.getExecutionContext().variables as NamespaceMap<any>;
    const perform = (step: VornStep) => executor.executeSingleStep(step);
    for (const [position, flow] of flows.entries()) {
      // Looked up by position, not by id, so a flow listed twice can be configured differently
      // each time. An `iterations` in `flow_configuration` wins over the journey's own.
      const configuration = {
        iterations: journey.iterations?.[position],
        ...journey.flow_configuration?.[position],
      };
      if (!(await runFlow(flow, configuration, { variables, perform, report }))) break;
    }
  } catch (error) {
    failure ??= messageOf(error);
  } finally {
    signal?.removeEventListener('abort', stop);
    await executor.close();
  }
  const status = failure === undefined ? StepStatus.Passed : StepStatus.Failed;
  return { status, ...(failure && { message: failure }), steps, durationMs: Date.now() - started };
}

/** In their order; a test names them, and the context or the service has them. */
function loadFlows(journey: TestJourney, { flows }: TestContext, service?: ServiceAccess): Promise<Flow[]> {
  const ids: string[] = journey.flows ?? flows.map(({ id, invariant_id }) => id ?? invariant_id ?? '');
  // Keeps the order of `ids` although the flows load side by side. One that fails rejects them
  // all, before a browser is opened.
  return Promise.all(
    ids.map(async (id): Promise<Flow> => {
      const known = flows.find(flow => flow.id === id || flow.invariant_id === id);
      if (known) return known as Flow;
      if (!service) throw new Error(`The flow ${id} of the test is missing.`);
      return (await service.api.flows.getFlow(id)) as Flow;
    }),
  );
}
