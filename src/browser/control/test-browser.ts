import type { Browser, StepExecutor } from '../../execution/contract.ts';
import type { TestContext } from '../../execution/test-context.ts';
import type { WindowLocationPoller } from './window-location-poller.ts';

/** The test browser of the running session; there is one at a time, and a new launch takes its place. */
interface TestBrowserState {
  /** There from before its browser has started; a failed start leaves it. */
  executor?: StepExecutor | undefined;
  /** What the executor's steps know of the session. */
  context?: TestContext;
  browser?: Browser | undefined;
  /** Asks once more whether a lost browser is wanted back; there while the user does without it. */
  offerAgain?: (() => Promise<void>) | undefined;
  parentRunId?: string;
  windowLocationPoller?: WindowLocationPoller | undefined;
  /** The window has the size of an emulated device. */
  isDeviceEmulated: boolean;
  /** The replay is to pause: the step that runs now ends as passed. */
  isShortCircuited: boolean;
}

export const testBrowser: TestBrowserState = { isDeviceEmulated: false, isShortCircuited: false };

export const getCurrentBrowser = (): Browser | undefined => testBrowser.browser;
export const getCurrentParentRunId = (): string | undefined => testBrowser.parentRunId;
export const getCurrentExecutor = (): StepExecutor | undefined => testBrowser.browser && testBrowser.executor;

export function getTestBrowserExecutorOrThrow(): StepExecutor {
  const { executor } = testBrowser;
  if (!executor) throw new Error('There is no test browser: no training session runs.');
  return executor;
}

export const getPdfServerDirectoryPath = (): string =>
  getTestBrowserExecutorOrThrow().getExecutionContext().pdfServerContext.directoryPath;
export const getPdfViewerBaseUrl = (): string =>
  getTestBrowserExecutorOrThrow().getExecutionContext().pdfServerContext.viewerBaseUrl;
