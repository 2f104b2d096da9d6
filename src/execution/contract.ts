import type { Fetch, VornApiWrapper } from '../api/client/index.ts';
import type { DeviceEmulation, LocalizationOptions } from '../api/models/index.ts';
import type { Alike } from '../find/index.ts';
import type { OtherName } from '../find/selectors/index.ts';
import type {
  ElementSelector,
  FindDescriptor,
  LegacyVariable,
  MobileElementSelector,
  NamespaceMap,
  Phrase,
} from '../model/page/index.ts';
import type { VornStep } from '../model/steps/script/index.ts';

/**
 * What the rest of the application sees of the browser under test. `BrowserStepExecutor` starts it and runs steps in
 * it; nothing outside this folder knows by what the browser is driven.
 */

export enum Headmode {
  Headless = 'Headless',
  Headful = 'Headful',
}

export enum BrowserType {
  Chrome = 'Chrome',
}

export enum LifecycleEvent {
  DomContentLoaded = 'domcontentloaded',
  Load = 'load',
  NetworkIdle = 'networkidle0',
}

export enum StepStatus {
  Passed = 'Passed',
  Failed = 'Failed',
  Skipped = 'Skipped',
  NotImplemented = 'NotImplemented',
}

/** Whether the steps run or are passed over, because they stand in a branch that is not taken. */
export enum StepsActiveStatus {
  Active = 'Active',
  Inactive = 'Inactive',
}

export interface LaunchOptions {
  width: number;
  height: number;
  /** Where the window stands on the screen, in pixels. */
  left?: number;
  top?: number;
  headmode?: Headmode;
  /** Nobody is there to answer what a page asks, or to log in; so it is without a window, too. */
  isUnattended?: boolean;
  browserName?: 'chrome';
  browserType?: BrowserType;
  /** Where the screen has room for the window. Larger pages are drawn smaller. */
  room?: { left: number; width: number; height: number } | undefined;
  /** Pages do not believe to have the focus while another window has it. */
  disableFocusEmulation?: boolean;
  minimizeScrollIntoView?: boolean;
  /** Extensions that the user adds to the test browser may run. */
  enableExtensions?: boolean;
  /** Empty: the installed browser. */
  browserPath?: string | undefined;
  deviceEmulationConfig?: DeviceEmulation | undefined;
  /** How long a page may take until its document stands, in milliseconds. */
  visitUrlTimeout?: number;
  /** The folder with the scripts for pages (`page/find-host/find-host.js`). */
  resourcePathOverride?: string;
  bypassContentSecurityPolicy?: boolean;
  localizationOptions?: LocalizationOptions | undefined;
  proxy?: ProxyOptions | undefined;
  /** Carries the requests that steps send themselves, by the same proxy as the browser's. Node's own when not given. */
  fetch?: Fetch;
  /**
   * Where elements are found. The recorder has to run in the same world: what one sees of an element's handlers, the
   * other may not. The isolated one when not given.
   */
  scriptWorld?: WorldName;
  /** Where downloads go. Without it, a folder that lives as long as the browser. */
  downloadDirectory?: string;
}

interface ProxyOptions {
  /** Like "http://proxy.example:3128". */
  url: string;
  username?: string;
  password?: string;
  /** Hosts that are reached without it, as Chrome's proxy bypass list writes them. */
  bypass?: string[];
}

/** Credentials of the application under test, as the service keeps them. */
export interface TestCredentials {
  id?: string | null | undefined;
  properties?: Record<string, string> | null | undefined;
  [field: string]: unknown;
}

export interface TestEnvironment {
  id?: string;
  variables?: Record<string, string>;
  [field: string]: unknown;
}

/** The test's record, as far as running it goes. */
export interface TestJourney {
  id?: string;
  name?: string;
  organization_id?: string;
  environment_id?: string;
  /** The ids of its flows, in their order. */
  flows?: string[];
  parameters?: { user_variables?: object };
  /** By the position of the flow. */
  iterations?: Record<number, object>;
  flow_configuration?: Record<number, object>;
  [field: string]: unknown;
}

/** The service in the name of the person who trains; the shell's `VornApiClient` is one. */
export interface ServiceAccess {
  readonly api: VornApiWrapper;
  readonly httpRequestConfig: { fetch: Fetch };
  /** For addresses that bring their own log-in, and must not get the person's. */
  readonly fetchAddress: Fetch;
}

export type FeatureFlags = Record<string, unknown>;

/** What a step gave. */
export interface StepResult {
  /** The device has no such command: the step can never pass there. */
  isUnsupported?: boolean;
  status: StepStatus;
  /** One sentence for the user, in English: what was done, or what went wrong. */
  logInfo: string;
  /** The same in parts, from which every language draws it. */
  said?: Phrase;
  /** What has to be said beside the tick of a step that has passed. */
  remark?: Phrase;
  /** Of steps that check something. */
  assertResult?: AssertResult;
  /** How the element was found, for steps that have one. */
  find?: StepFind;
  /** The answer of a request or query step. */
  data?: Record<string, unknown>;
  /** What a failure means for the test; only of failed steps that let it go on. */
  onFailure?: string;
  /** Nothing was found out, so that a condition does not count as one that does not hold. */
  isConditionalFailure?: boolean;
  /** The step itself has not run: what the one before has led to has come to light. */
  isOfStepBefore?: boolean;
  /** The step itself says what can't be done, on whatever page. */
  needsEditing?: boolean;
}

interface AssertResult {
  success: boolean;
  /** What is the case, in English, and in parts. */
  shortReason?: string;
  because?: Phrase;
}

export interface StepFind {
  frameId: string;
  /** What the element is now, in place of what was recorded; absent when nothing had to be healed. */
  healedSelector?: ElementSelector | MobileElementSelector;
  /** The element itself is as it was, and something else stands beside it. */
  otherName?: OtherName;
  alike?: Alike;
  confidence?: string;
  /** The element's place in its page's window, in pixels. */
  rectangle?: Rectangle;
}

export interface Rectangle {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** A statement of a test, parsed or as its line of script. */
export type ExecutableStep = VornStep | string;

export interface SingleStepOptions {
  /** Finds the step's element and shows it, without acting on it. */
  findOnly?: boolean;
  /** The step's find as the trainer keeps it: the overrides on it go into the find. */
  findDescriptor?: FindDescriptor | undefined;
  /** Whether an undo follows soon: the pauses that somebody has made tell then how much it takes back. */
  isSoonUndone?: (() => boolean) | undefined;
  /** Hears what a find that takes long looks for, as a sentence for people, and nothing once the find is over. */
  tellAttempt?: ((sentence?: Phrase) => void) | undefined;
  /** Hears what the element of a step of an earlier version is known by now, if it is as it was recorded. */
  tellLearned?: ((selector: ElementSelector) => void) | undefined;
}

export interface ExecutionContext {
  pageFrameContext: PageFrameContext;
  /** By dotted name. Steps read them, and write into the record itself the ones that they create. */
  variables: NamespaceMap<LegacyVariable>;
  conditionalContext: { stepsAreActive: StepsActiveStatus };
  pdfServerContext: PdfServerContext;
  browser: Browser;
}

/** Shows the PDFs of a folder as pages of the test browser. */
export interface PdfServerContext {
  /** Starts it, once. */
  start(): Promise<void>;
  stop(): Promise<void>;
  /** The folder whose PDFs it shows. */
  readonly directoryPath: string;
  /** Takes "?file=/" and the encoded name of a PDF. Empty until the server has started. */
  readonly viewerBaseUrl: string;
}

/** Runs the steps of one session; `BrowserStepExecutor` is the real one. */
export interface StepExecutor {
  /** Nothing: the browser did not start. */
  initializeNewBrowser(): Promise<Browser | undefined>;
  /** Rejects with "ERR_INVALID_AUTH_CREDENTIALS" behind basic authentication without credentials. */
  gotoStartingUrl(): Promise<void>;
  /** Rejects with "ECONNREFUSED" when the browser is gone. */
  reconnectBrowser(): Promise<Browser>;
  getBrowser(): Browser | undefined;
  getPageFrameContext(): PageFrameContext;
  getExecutionContext(): ExecutionContext;
  /** Runs one step in the current page and frame. Rejects only where the step itself cannot be understood. */
  executeSingleStep(step: ExecutableStep, options?: SingleStepOptions): Promise<StepResult>;
  /**
   * For the end of a run: waits for the page that its last step has asked for, and fails as a visit would. A remark is
   * about that step, too.
   */
  finishSteps(): Promise<StepResult>;
  /**
   * Ends the step that runs now: its result is "Skipped". Settles when it has ended. A step that has begun to act on the
   * page goes on to its end and is not waited for.
   */
  cutShortActiveStep(): Promise<void>;
  /** From now on a step is tried once only. */
  shortCircuitStepRetries(): void;
  clearStepRetryShortCircuit(): void;
  /** Ends the browser and all that was started with it. */
  close(): Promise<void>;
}

export interface PageFrameContext {
  /** Open pages by their id; the session's first page is 0. */
  readonly pages: Map<number, Page>;
  /** Its top frame becomes the current one. With `bringToFront` the user sees it, too. */
  setCurrentPageId(id: number, bringToFront: boolean): Promise<void>;
  getCurrentPageId(): number;
  getCurrentPage(): Page;
  /** Names a page by the identifier that tab steps know it by. */
  setPageUuid(page: Page, uuid: string): void;
  /** The newest first. */
  getPageIdsByUuid(uuid: string): number[];
  getCurrentFrame(): Frame;
  currentFrame: Frame;
  getDownloadDirectory(): string;
}

export enum BrowserEvent {
  /** The connection is lost, or the browser has ended. */
  Disconnected = 'disconnected',
  PageOpened = 'pageopened',
  PageClosed = 'pageclosed',
  /** The page shows nothing until it is loaded again. */
  PageCrashed = 'pagecrashed',
  FrameAttached = 'frameattached',
  /** A new document, or the same one under another address. */
  FrameNavigated = 'framenavigated',
  FrameDetached = 'framedetached',
  /** A person has answered a question that a page had asked in a window of the browser. */
  DialogAnswered = 'dialoganswered',
  DownloadStarted = 'downloadstarted',
  DownloadProgress = 'downloadprogress',
  /** Completed or canceled. */
  DownloadFinished = 'downloadfinished',
}

export interface BrowserEventPayloads {
  [BrowserEvent.Disconnected]: undefined;
  [BrowserEvent.PageOpened]: Page;
  [BrowserEvent.PageClosed]: Page;
  [BrowserEvent.PageCrashed]: Page;
  [BrowserEvent.FrameAttached]: Frame;
  [BrowserEvent.FrameNavigated]: Frame;
  [BrowserEvent.FrameDetached]: Frame;
  [BrowserEvent.DialogAnswered]: DialogAnswer;
  [BrowserEvent.DownloadStarted]: Download;
  [BrowserEvent.DownloadProgress]: Download;
  [BrowserEvent.DownloadFinished]: Download;
}

export interface DialogAnswer {
  type: 'alert' | 'beforeunload' | 'confirm' | 'prompt';
  /** As a step would answer it: with "OK", and with the text that the page proposes. */
  isAsProposed: boolean;
}

export interface Download {
  guid: string;
  url: string;
  suggestedFilename: string;
  /** 0 while it is not known. */
  totalBytes: number;
  receivedBytes: number;
  state: 'inProgress' | 'completed' | 'canceled';
  /** Of the finished file. */
  filePath?: string;
  mimeType: string;
  /** In milliseconds since 1970. */
  startTime: number;
  endTime?: number;
  /** The frame that started it, where it is still there. */
  frame?: Frame;
  /** Somebody has started it by hand: no step is about it. */
  isByHand?: boolean;
}

export interface WindowBounds {
  windowId: number;
  windowState: 'normal' | 'minimized' | 'maximized' | 'fullscreen';
  left: number;
  top: number;
  width: number;
  height: number;
}

/** How a frame came to what it shows. */
export interface Navigation {
  kind: 'document' | 'sameDocument' | 'reload' | 'history';
  /** What was asked for; the answer may have come from elsewhere. */
  url: string;
  /** The page did it, by a link, a form or a script; else the browser: its address bar, its buttons, or this process. */
  isByPage: boolean;
}

export type WorldName = 'page' | 'isolated';

/** Who called a binding. */
export interface BindingCaller {
  page: Page;
  frame: Frame;
}

export interface Browser {
  on<Event extends BrowserEvent>(
    event: Event,
    listener: (payload: BrowserEventPayloads[Event]) => void,
  ): void;
  off<Event extends BrowserEvent>(
    event: Event,
    listener: (payload: BrowserEventPayloads[Event]) => void,
  ): void;
  isConnected(): boolean;
  /** Where a page has last given something to its own server within that time, by this process's clock. */
  savedBetween(from: number, to: number): string | undefined;
  pages(): Promise<Page[]>;
  newPage(): Promise<Page>;
  close(): Promise<void>;
  makeCDPCall<Answer = unknown>(method: string, params?: object): Promise<Answer>;
  /**
   * Gives frames, now and later, the global function `name`, which takes and gives what JSON can hold. With "page" it
   * stands in the page's own world from the start of every document, open to the page's scripts; with "isolated" it
   * stands nowhere until `Frame.getExposedFunctionBindingInfo` has made it in the isolated world.
   */
  exposeBinding(
    name: string,
    // biome-ignore lint/suspicious/noExplicitAny: what the page sends is for the binding to check
    handler: (caller: BindingCaller, ...args: any[]) => unknown,
    world: WorldName,
  ): Promise<void>;
  /**
   * Runs the script text in every frame, now and at the start of each later document, before the page's own scripts.
   */
  addInitScript(source: string, world: WorldName): void;
  /** The last one; known when `FrameNavigated` tells of it. */
  navigationOf(frame: Frame): Navigation | undefined;
  getWindowBounds(page: Page): Promise<WindowBounds>;
  getDownloadDirectory(): string;
}

export interface Keyboard {
  down(key: string): Promise<void>;
  up(key: string): Promise<void>;
  press(key: string): Promise<void>;
  type(text: string): Promise<void>;
  insertText(text: string): Promise<void>;
}

interface ScreenSize {
  width: number;
  height: number;
}

/** A page that is larger than its window has room for, and what the window has beside its page. */
export interface WholePage {
  size: ScreenSize;
  frame: ScreenSize;
}

export interface Page {
  mainFrame(): Frame;
  /** Each parent before its children. */
  frames(): Frame[];
  url(): string;
  title(): Promise<string>;
  viewport(): ScreenSize | null;
  /** Set while all of the page is shown in a window that is too small for it. */
  readonly whole: WholePage | undefined;
  /** How large the page is drawn, of 1. */
  readonly scale: number;
  /** Draws the page so small that a window of this size shows all of it. */
  showWhole(whole: WholePage, window: ScreenSize): Promise<void>;
  /** Gives the size of the window to a page that had one of its own; one that is shown as a whole stays so. */
  windowResized(window: ScreenSize): Promise<void>;
  isClosed(): boolean;
  bringToFront(): Promise<void>;
  close(): Promise<void>;
  evaluate<Result, Args extends unknown[]>(
    code: string | ((...args: Args) => Result),
    ...args: Args
  ): Promise<Awaited<Result>>;
  goto(url: string, options?: { waitUntil?: LifecycleEvent; timeout?: number }): Promise<void>;
  makeCDPCall<Answer = unknown>(method: string, params?: object): Promise<Answer>;
  readonly keyboard: Keyboard;
}

export interface Frame {
  /** 20 to 40 characters, the same for the frame's life. */
  readonly id: string;
  url(): string;
  name(): string;
  parentFrame(): Frame | null;
  childFrames(): Frame[];
  page(): Page;
  isDetached(): boolean;
  /** In the page's own world. */
  evaluate<Result, Args extends unknown[]>(
    code: string | ((...args: Args) => Result),
    ...args: Args
  ): Promise<Awaited<Result>>;
  /** The script that makes an exposed binding in another world than the page's own. */
  getExposedFunctionBindingInfo(name: string): { initScript: { source: string } };
  getInjectedScriptInMainWorld(): Promise<ScriptWorld>;
  /** The isolated world, in which the find host runs, too. */
  getInjectedScriptInSecondaryWorld(): Promise<ScriptWorld>;
}

/** One script world of a frame's present document. */
export interface ScriptWorld {
  /** The function is sent as text: it sees its arguments and the page, nothing of where it was written. */
  evaluate<Result, Args extends unknown[]>(
    fn: (engine: SelectorEngine, ...args: Args) => Result,
    ...args: Args
  ): Promise<Awaited<Result>>;
  /** Runs a script text. */
  run(source: string): Promise<void>;
  /** Where on this machine the files lie that the expression gives a list of. */
  pathsOfFiles(expression: string): Promise<string[]>;
}

/** Finds elements by CSS selector or XPath, in open shadow roots, too. */
export interface SelectorEngine {
  parseSelector(text: string): ParsedSelector;
  querySelectorAll(selector: ParsedSelector, root: Document | ShadowRoot | Element): Element[];
}

interface ParsedSelector {
  kind: 'css' | 'xpath';
  text: string;
}
