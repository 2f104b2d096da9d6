import type { DesktopWindow } from '../platform/index.ts';
import type { EditApiTestMessage, TrainingSessionMessage } from './channels/web-application.ts';

/**
 * The parts of the application that the shell calls without knowing them. Whoever puts the application together
 * hands them in; what is missing is missing in this build, and the user is told so when they ask for it.
 */
export interface Surroundings {
  store: TrainerStore;
  actions: TrainerActions;
  testBrowser?: TestBrowserSessions;
  mobile?: MobileTrainer;
  localRuns?: LocalRuns;
  apiTestEditor?: ApiTestEditor;
}

/** The application's state, as far as the shell reads it. */
interface ShellState {
  main: { appUpdateAvailable: boolean; appVersionAvailable?: string | undefined };
  walkthrough: { isInProgress: boolean };
  training: { mobile: object };
  output?: { currentTrainingSessionParentRunId?: string };
}

export interface TrainerStore {
  dispatch(action: unknown): unknown;
  getState(): ShellState;
  subscribe(listener: () => void): () => void;
}

/** Creators of the store's actions that the shell dispatches; some give deferred actions. */
interface TrainerActions {
  handleLoginResult(error: unknown, result: { idToken: string }, isNewLogin: boolean): unknown;
  setCurrentWorkspace(workspaceId: string): unknown;
  setSystemOS(system: string): unknown;
  updateAvailableAction(
    updateInfo: { installUpdate: boolean; version: string },
    downloaded: boolean,
  ): unknown;
  resetUpdateAvailableAction(): unknown;
  /** Ends the running session and forgets it. */
  closeAndResetTraining(): unknown;
  cancelSelection(): unknown;
}

export type SessionKind = 'new' | 'edit';

/** Training in a real browser. */
export interface TestBrowserSessions {
  /** What the web application or a link asks for; asks the user first when a session is running. */
  startSession(kind: SessionKind, message: TrainingSessionMessage): Promise<void>;
  /** Closes the trainer window and the test browser. */
  closeSession(): Promise<void>;
  /** What was started last, for starting it again while developing. */
  getLastTrainingSessionPayload(): { payload: unknown; sessionType: SessionKind } | undefined;
  createBrowserTest(payload: unknown): Promise<unknown>;
  editBrowserTest(payload: unknown): Promise<unknown>;

  getTrainingWindow(): DesktopWindow | undefined;
  isTrainingWindowActive(): boolean;
  enableTrainingWindow(): void;
  /** Nothing can be recorded or saved until somebody logs in again. */
  disableTrainingWindow(): void;
  /** Until the window of the question is closed, neither the trainer nor the page goes on with the test. */
  holdSession(question: DesktopWindow): void;
  updateAutoRelocateTrainingWindow(isWanted: boolean): void;

  getCurrentBrowser(): TestBrowser | undefined;
  /** Without a tab: the one page that is visible. */
  bringFocusToBrowser(tabId?: string): Promise<void>;
  /** Puts the content script into the frame again. */
  addScriptTagToFrame(frame: unknown): Promise<void>;
}

export interface TestBrowser {
  isConnected(): boolean;
  pages(): Promise<TestBrowserPage[]>;
}

export interface TestBrowserPage {
  evaluate<Result>(script: () => Result): Promise<Result>;
  frames(): unknown[];
  makeCDPCall(command: 'Page.captureSnapshot'): Promise<{ data: string }>;
}

/** Training on a phone or tablet, real or emulated. */
export interface MobileTrainer {
  startSession(kind: SessionKind, message: TrainingSessionMessage): Promise<void>;
  /** Lets the device go, if there is one. */
  closeSession(): Promise<void>;
  isMobileTestLocalTrainingPayload(payload: unknown): boolean;
  isMobileTestCloudTrainingPayload(payload: unknown): boolean;
  startLocalTrainingNewMobileTest(payload: unknown, flag: boolean): Promise<unknown>;
  editMobileTestLocal(payload: unknown, flag: boolean): Promise<unknown>;
  startCloudTrainingNewMobileTest(payload: unknown): Promise<unknown>;
  editMobileTestCloud(payload: unknown): Promise<unknown>;

  answerLocalMobileDevicesCheck(): Promise<void>;
  /** Tell the person in a dialog what this machine has, and what it lacks. */
  checkForEmulatorReadiness(): Promise<void>;
  checkForSimulatorReadiness(): Promise<void>;
  /** Lets the user choose an application's file and tells the web application. */
  selectMobileApp(message: object): Promise<void>;
  /** The next two give actions of the store. */
  activateSelectionOverlayUI(selection: { testType: string; type: string }): unknown;
  setMobileElementSelectionState(selecting: boolean, element: string, candidates: string): unknown;

  getActiveMobileTestEnvironment(): MobileTestEnvironment | undefined;
  getPageSource(level: 'full' | 'iOSXCTestDebugDescription'): Promise<string>;
  parsePageSource(xml: string): object;
}

export interface MobileTestEnvironment {
  getDriver(): { takeScreenshot(): Promise<string> } | undefined;
  getConfig(): { app: { platformName: string } };
}

/** Tests that run on this machine, without training. */
export interface LocalRuns {
  startLocalRun(message: object): Promise<void>;
  /** The run that the window at this address shows. */
  stopLocalRun(windowAddress?: string): void;
}

export interface ApiTestEditor {
  editApiTest(message: EditApiTestMessage): Promise<void>;
  /** Goes on with what a window has left unsaved. */
  takeUpApiTest(id: string, content: unknown): Promise<void>;
  /** Whether somebody works at it in a window: nothing of it has been left. */
  isOpen(id: string): boolean;
  closeAllApiTestWindows(): void;
  /** Each window may ask about its unsaved work; false when somebody keeps one open. */
  askToCloseApiTestWindows(): Promise<boolean>;
}

let current: Surroundings | undefined;

export function setSurroundings(surroundings: Surroundings): void {
  current = surroundings;
}

export function surroundings(): Surroundings {
  if (!current) throw new Error('The shell has not been given its surroundings yet.');
  return current;
}
