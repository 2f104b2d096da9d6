/*
 * Keeps one browser session at a time and carries out steps in it in sequence. Initialization
 * launches the browser and gathers variables, page hosts and the state of the run in one session
 * object, which each step is given; before that, and after closing, whatever needs the session
 * throws. Steps and the final check pass through the same slot for the active step, and whoever
 * comes next waits until it is free. Whether the last step passed and whether retries are off
 * decides if the final check runs or is skipped.
 */
import { dirname, join } from 'node:path';
import {
  createDottedNamedMap,
  inEnglish,
  type LegacyVariable,
  type NamespaceMap,
  say,
} from '../model/page/index.ts';
import {
  CREDENTIALS_PLACEHOLDER,
  convertInitialVariablesToNamespace,
  generateVariableMapForTraining,
  loadFakeData,
} from '../model/page/template/index.ts';
import { describeBreak } from './broken.ts';
import { ChromeBrowser } from './chrome/chrome-browser.ts';
import { isUnattended } from './chrome/session-settings.ts';
import {
  type Browser,
  type ExecutableStep,
  type ExecutionContext,
  type LaunchOptions,
  type PageFrameContext,
  type ServiceAccess,
  type SingleStepOptions,
  type StepExecutor,
  type StepResult,
  StepStatus,
  StepsActiveStatus,
} from './contract.ts';
import { HealedElements } from './finding/healed.ts';
import { loadLearned } from './finding/learned.ts';
import { FrameHosts } from './pages/frame-hosts.ts';
import { openPage } from './pages/open-page.ts';
import { PageFrames } from './pages/page-frame-context.ts';
import { PdfServer } from './pdf/pdf-server.ts';
import { ActiveStep } from './run-step.ts';
import type { Session } from './session.ts';
import { StepFailure, told } from './step-failure.ts';
import type { TestContext } from './test-context.ts';

/** Starts the browser under test and runs steps in it, one after the other. */
export class BrowserStepExecutor implements StepExecutor {
  /** Present once the browser has started. */
  private session: Session | undefined;
  /**
   * Set only while a step or the final check is running, and the sign for others to wait.
   */
  private active: ActiveStep | undefined;
  /** What came of the last step. */
  private hasPassed = false;

  constructor(
    private readonly context: TestContext,
    private readonly options: LaunchOptions,
    private readonly service?: ServiceAccess,
  ) {}

  /**
   * Closes an earlier session first, so a second call leaves no browser behind. The new session is
   * stored only once all before it has succeeded.
   */
  async initializeNewBrowser(): Promise<Browser | undefined> {
    await this.close();
    const { context, options, service } = this;
    const learned = loadLearned(service, context.journey.id, context.environment?.id);
    const settings = { options, headers: context.extraHttpHeaders, login: this.loginForStart() };
    // The variables of a test may have made-up values.
    const [browser] = await Promise.all([ChromeBrowser.launch(options, settings), loadFakeData()]);
    const pageFrameContext = new PageFrames(browser);
    // Lives outside the session object, whose getter and setter both work on it.
    let variables: Session['variables'];
    try {
      variables = this.initialVariables();
      await pageFrameContext.begin();
    } catch (error) {
      // Nobody else knows of it yet.
      await browser.close();
      // As the session is not stored yet, close() could not reach this browser, so it had to be
      // closed here before the error goes on.
      throw error;
    }
    const resources = options.resourcePathOverride ?? join(dirname(process.argv[1] ?? ''), '..');
    const hostPath = join(resources, 'page/find-host/find-host.js');
    const hosts = new FrameHosts(browser, hostPath, options.scriptWorld ?? 'isolated');
    hosts.comeAhead();
    this.session = {
      browser,
      pageFrameContext,
      context,
      options,
      service,
      learned,
      healed: new HealedElements(),
      // An accessor, so that each assignment passes through the conversion below and readers
      // always get a dotted map.
      get variables() {
        return variables;
      },
      // Whoever hands in a plain record means the same names.
      set variables(next) {
        variables = createDottedNamedMap(next);
      },
      conditionalContext: { stepsAreActive: StepsActiveStatus.Active },
      pdfServerContext: new PdfServer(),
      hosts,
      retriesAreOff: false,
      held: undefined,
      pressed: undefined,
      lastStep: { begunAt: 0, endedAt: 0, hasActed: false },
      hoveredAt: Number.NEGATIVE_INFINITY,
      wroteAt: 0,
      written: undefined,
      checkedDownloads: new Set(),
      refusedDownload: undefined,
    };
    return browser;
  }

  async gotoStartingUrl(): Promise<void> {
    const address = this.startAddress;
    // A test without a starting address stays on the page that the browser has opened.
    if (!address) return;
    const { browser, pageFrameContext } = this.running;
    const page = pageFrameContext.getCurrentPage();
    try {
      await openPage({ browser, page, address, patienceMs: this.options.visitUrlTimeout });
    } catch (error) {
      // These already carry a result for the step. Other errors are put into words first and kept
      // as the cause.
      if (error instanceof StepFailure) throw error;
      throw new Error(inEnglish(await describeBreak(error, browser, page)), { cause: error });
    }
  }

  /** The pipe to the browser lasts as long as the browser: there is either the old connection or none to be had. */
  async reconnectBrowser(): Promise<Browser> {
    const browser = this.getBrowser();
    // Also throws before the first start, when there is no browser at all.
    if (!browser?.isConnected()) throw new Error('ECONNREFUSED: the test browser has been closed');
    return browser;
  }

  getBrowser(): Browser | undefined {
    return this.session?.browser;
  }

  getPageFrameContext(): PageFrameContext {
    return this.running.pageFrameContext;
  }

  getExecutionContext(): ExecutionContext {
    return this.running;
  }

  async executeSingleStep(step: ExecutableStep, options: SingleStepOptions = {}): Promise<StepResult> {
    // A loop, because several callers may wait for the same step: the first to wake takes the
    // slot, and the others have to wait again. Nothing is awaited between the end of the loop and
    // taking the slot, so two steps can't both get it.
    while (this.active) await this.active.ended;
    // Stays true between steps, until finishSteps resets it.
    this.running.browser.navigations.areStepsRunning = true;
    const result = await this.carryOut(new ActiveStep(this.running, step, options));
    this.hasPassed = result.status === StepStatus.Passed;
    return result;
  }

  async finishSteps(): Promise<StepResult> {
    while (this.active) await this.active.ended;
    // Read after the wait, so that a pause during the last step still counts.
    const { browser, retriesAreOff: isPaused } = this.running;
    try {
      // Whoever has paused the run waits for nothing, and it goes on from here.
      if (!this.hasPassed || isPaused)
        return { status: StepStatus.Skipped, ...told(say`The last step has not passed.`) };
      // Runs without a step, to find out what the last one has led to. Awaiting it here keeps the
      // flag below set until that is known.
      return await this.carryOut(new ActiveStep(this.running, undefined));
    } finally {
      browser.navigations.areStepsRunning = false;
    }
  }

  private async carryOut(active: ActiveStep): Promise<StepResult> {
    this.active = active;
    try {
      return await active.result;
    } finally {
      // Clears the slot also after a failure, but only if it still holds this step and not a later
      // one.
      if (this.active === active) this.active = undefined;
    }
  }

  async cutShortActiveStep(): Promise<void> {
    // Waits for the end only where the step could be stopped; otherwise it returns at once.
    if (this.active?.stop()) await this.active.ended;
  }

  shortCircuitStepRetries(): void {
    // Steps share this session, so one that is already running can see the change. It lasts until
    // it is cleared or a new session begins.
    this.running.retriesAreOff = true;
  }

  clearStepRetryShortCircuit(): void {
    this.running.retriesAreOff = false;
  }

  async close(): Promise<void> {
    const { session } = this;
    // Forgotten before the browser is closed: calls made meanwhile fail as if nothing had been
    // started, and a second close has nothing left to do.
    this.session = undefined;
    await Promise.all([session?.browser.close(), session?.pdfServerContext.stop()]);
  }

  private get running(): Session {
    if (!this.session) throw new Error('The test browser has not been started');
    return this.session;
  }

  private initialVariables(): NamespaceMap<LegacyVariable> {
    const { credentials, environment, flows, journey, startUrl, variables } = this.context;
    const dataTableScenario = journey.parameters?.user_variables;
    const sources = {
      credential: credentials ?? CREDENTIALS_PLACEHOLDER,
      dataTableScenario,
      environment,
      flows,
      test: journey,
      url: startUrl,
    };
    const initial = convertInitialVariablesToNamespace(generateVariableMapForTraining(sources as never));
    // Written last, so a variable of the context replaces a converted one of the same name, and
    // among several the last one wins.
    for (const variable of variables) initial[variable.name] = variable;
    return initial;
  }

  /** People leave out how a page is fetched, as in "shop.example/cart". */
  private get startAddress(): string {
    const address = this.context.startUrl.trim();
    return /^[\w.-]+(:\d+)?([/?#]|$)/.test(address) ? `http://${address}` : address;
  }

  /** People who train a test log in themselves. */
  private loginForStart() {
    const { username, password } = this.context.credentials?.properties ?? {};
    const { startAddress } = this;
    // An address that can't be parsed gives no login here, as reading its origin below would
    // throw.
    if (!isUnattended(this.options) || !username || !password || !URL.canParse(startAddress))
      return undefined;
    return { username, password, origin: new URL(startAddress).origin };
  }
}
