import { join } from 'node:path';
import {
  createDottedNamedMap,
  fieldsOf,
  isMobileElementSelector,
  isMobileFindCustomDescriptor,
  type LegacyVariable,
  messageOf,
  type NamespaceMap,
  say,
} from '../../model/page/index.ts';
import { loadFakeData } from '../../model/page/template/index.ts';
import { CreateVariableStep, VariableGenerator, type VornStep } from '../../model/steps/script/index.ts';
import { BrowserStepExecutor } from '../browser-step-executor.ts';
import {
  type LaunchOptions,
  type ServiceAccess,
  type StepResult,
  StepStatus,
  StepsActiveStatus,
} from '../contract.ts';
import { Recall } from '../recall.ts';
import { StepFailure, told } from '../step-failure.ts';
import { resultOf } from '../step-run.ts';
import type { TestContext } from '../test-context.ts';
import { withPresentFinds } from '../values/values.ts';
import { checkVerbs } from './checks.ts';
import type { MobileTestEnvironment } from './contract.ts';
import { DeviceRun, type DeviceSession, type FoundListener } from './device-run.ts';
import { ServerError } from './server-connection.ts';
import { type DeviceVerb, deviceVerbs } from './steps.ts';

// biome-ignore lint/suspicious/noExplicitAny: each verb runs the descriptors of its own code
const verbs: Readonly<Record<string, DeviceVerb<any>>> = { ...deviceVerbs, ...checkVerbs };

/** Whether the descriptor's find is about an element of an app. */
const isAboutScreen = (find: unknown): boolean => {
  const { findTarget, selector } = fieldsOf(find);
  return isMobileElementSelector(findTarget?.selector ?? selector) || isMobileFindCustomDescriptor(find);
};

/** How long the device may take for what it has begun to do. */
const longestDeedMs = 10_000;
const notAnswered = () =>
  new StepFailure(
    say`The device does not answer. Look at its screen to see whether it has carried out the step.`,
  );

/** Variables that have nothing to do with the screen are made as in every other test. */
const madeAnywhere: readonly unknown[] = [
  VariableGenerator.PATTERN,
  VariableGenerator.EMAIL,
  VariableGenerator.JAVASCRIPT,
];

/**
 * Runs the steps of one mobile test, one after the other. What is no matter of the device (requests, scripts, variables,
 * waits) runs in a browser without a window, which is there from the first such step on.
 */
export class MobileStepExecutor {
  private present = createDottedNamedMap<LegacyVariable>({});
  private browser: Promise<BrowserStepExecutor> | undefined;
  private recall: Recall | undefined;
  private session: DeviceSession | undefined;

  constructor(
    private readonly env: MobileTestEnvironment,
    private readonly context: TestContext,
    /** Of the browser for steps that need no device. */
    private readonly options: LaunchOptions,
    private readonly service?: ServiceAccess,
    private readonly tellFound?: FoundListener,
  ) {}

  get variables(): NamespaceMap<LegacyVariable> {
    return this.present;
  }

  /** Whoever hands in a plain record means the same names. */
  set variables(next) {
    this.present = createDottedNamedMap(next);
  }

  async execute(step: VornStep): Promise<StepResult> {
    const descriptor = withPresentFinds(fieldsOf(step.toStepDescriptor()), this.present);
    const code = step.getActionCode();
    if (code === 'create_variable_mobile' && madeAnywhere.includes(descriptor.generator.type)) {
      const body = { name: descriptor.name, generator: descriptor.generator };
      return this.executeInBrowser(CreateVariableStep.fromYaml('CreateVariable', body));
    }
    const verb = Object.hasOwn(verbs, code) ? verbs[code] : undefined;
    const isOfDevice = verb && (code in deviceVerbs || isAboutScreen(descriptor.find));
    return isOfDevice ? this.executeOnDevice(verb, descriptor) : this.executeInBrowser(step);
  }

  /** The step that runs now ends as skipped, unless it has begun to act. */
  stopActiveStep(): void {
    const { recall } = this;
    const hasEnded = recall?.callBack(
      new StepFailure(say`Stopped by the user.`, { status: StepStatus.Skipped }),
    );
    // What the device has been told to do ends by itself, unless the device is silent.
    if (hasEnded === false) setTimeout(() => recall?.end(notAnswered()), longestDeedMs).unref();
    this.tellBrowser(browser => browser.cutShortActiveStep());
  }

  /** The step that runs now waits for nothing any more that is not there. */
  hurry(): void {
    if (this.session) this.session.isHurried = true;
    this.tellBrowser(browser => browser.shortCircuitStepRetries());
  }

  async close(): Promise<void> {
    const { browser } = this;
    this.browser = undefined;
    this.stopActiveStep();
    await (await browser?.catch(() => undefined))?.close();
  }

  private async executeOnDevice(verb: DeviceVerb<unknown>, descriptor: object): Promise<StepResult> {
    const recall = new Recall();
    this.recall = recall;
    const { env, context, service, variables, options, tellFound } = this;
    const hostPath = join(options.resourcePathOverride ?? '', 'page/find-host/find-host.js');
    this.session = { context, service, variables, hostPath, isHurried: false, tellFound };
    try {
      await loadFakeData();
      const outcome = await verb(descriptor, new DeviceRun(env, this.session, recall));
      const result = resultOf(outcome);
      return { status: StepStatus.Passed, ...result, ...told(result.said) };
    } catch (error) {
      const message = messageOf(error);
      const isUnsupported = error instanceof ServerError && error.isUnsupported;
      const other = isUnsupported ? say`This device can't do that.` : say`${message}`;
      const reason = error instanceof StepFailure ? error.reason : other;
      const said = message.startsWith('ECONNREFUSED')
        ? say`The device is gone. Your steps are kept.`
        : reason;
      // A device that does not answer has not decided on any branch.
      const more = error instanceof StepFailure ? error.result : { isConditionalFailure: true };
      return { status: StepStatus.Failed, ...told(said), ...more, ...(isUnsupported && { isUnsupported }) };
    } finally {
      recall.end(new StepFailure(say`The step is over.`));
      if (this.recall === recall) this.recall = undefined;
    }
  }

  private async executeInBrowser(step: VornStep): Promise<StepResult> {
    let browser: BrowserStepExecutor;
    try {
      browser = await this.presentBrowser();
    } catch (error) {
      return { status: StepStatus.Failed, isConditionalFailure: true, ...told(say`${messageOf(error)}`) };
    }
    browser.clearStepRetryShortCircuit();
    const context = browser.getExecutionContext();
    context.variables = this.variables;
    context.conditionalContext.stepsAreActive = StepsActiveStatus.Active;
    const result = await browser.executeSingleStep(step);
    this.variables = context.variables;
    return result;
  }

  /** Nobody sees this browser: one that did not start, or has ended since, is replaced. */
  private async presentBrowser(): Promise<BrowserStepExecutor> {
    const present = await this.browser?.catch(() => undefined);
    if (!present?.getBrowser()?.isConnected()) this.browser = this.startBrowser();
    return this.browser!;
  }

  /** The step that waits for a browser tells why there is none. */
  private tellBrowser(tell: (browser: BrowserStepExecutor) => unknown): void {
    this.browser?.then(tell).catch(() => {});
  }

  private async startBrowser(): Promise<BrowserStepExecutor> {
    const browser = new BrowserStepExecutor(this.context, this.options, this.service);
    await browser.initializeNewBrowser();
    return browser;
  }
}
