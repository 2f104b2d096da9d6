/*
 * Starts, prepares, watches and closes the browser that a training session tests in. A launch
 * gathers the test context, closes the earlier browser, starts a new one and sets up window
 * tracking, recording and the first tab before the page goes to the start address. The parts share
 * testBrowser, which holds the session's executor, browser, window poller and run id. After a lost
 * connection the same preparation runs again, unless another executor has taken over there in the
 * meantime. Closing takes the session out of that state first and then marks its run as complete.
 */
import type { Protocol } from 'puppeteer-core';
import { isMissing } from '../../api/client/failure-status.ts';
import type { DeviceEmulation } from '../../api/models/index.ts';
import { BrowserStepExecutor } from '../../execution/browser-step-executor.ts';
import {
  type Browser,
  BrowserEvent,
  BrowserType,
  type FeatureFlags,
  Headmode,
  type LaunchOptions,
  type Page,
  type StepExecutor,
  type TestCredentials,
  type TestJourney,
} from '../../execution/contract.ts';
import { fitWindowToPage } from '../../execution/pages/viewport.ts';
import { TestContext } from '../../execution/test-context.ts';
import { STARTING_TAB_SELECTOR } from '../../find/selectors/index.ts';
import { messageOf, RollbarUtil, reasonOfError, uuidV4 } from '../../model/page/index.ts';
import { determinePathFromBuildDir } from '../../shell/config/build-folder.ts';
import { getCurrentApiClient } from '../../shell/http/service-client.ts';
import { getProxyForTestBrowser } from '../../shell/http/test-browser-proxy.ts';
import { fetchForTest } from '../../shell/http/test-requests.ts';
import {
  getBrowserBypassContentSecurityPolicy,
  getBrowserExtensionsSetting,
  getBrowserPath,
  getExtraHttpHeadersAsObject,
  getLocalizationOptions,
  getPageInteractionSpeed,
  getRunTrainerInApplicationContext,
  getTrainerSettings,
} from '../../shell/settings/settings.ts';
import { updateTabSelectorsInTrainingContext } from '../../trainer/host/tab-selectors.ts';
import { told } from '../../trainer/store/replay-response.ts';
import { getMailboxContextId } from '../../trainer/store/selectors.ts';
import {
  LocalRunStatus,
  setCurrentTrainingSessionParentRunId,
  setLocalRunStatus,
} from '../../trainer/store/slices/output.ts';
import { setReplayResponse } from '../../trainer/store/slices/replay.ts';
import { dispatch, getState } from '../../trainer/store/store.ts';
import { worldNameFor } from '../frames/content-script.ts';
import { razarevoTrainingContext } from '../pages/current-context.ts';
import { tellWhenDrawnSmaller } from '../pages/drawn-smaller.ts';
import { holdNavigations, withoutRecording } from '../pages/navigation-listener.ts';
import { setUpRecording } from '../pages/set-up-recording.ts';
import { relocateTrainingWindow } from '../session/training-window.ts';
import { forgetOnceUnseen } from '../session/unseen-output.ts';
import { getDownloadListener, resetDownloadListener } from './download-listener.ts';
import { getCurrentBrowser, testBrowser } from './test-browser.ts';
import {
  DEVICE_EMULATION_PADDING,
  getTestBrowserBoundsForSession,
  roomForTestBrowser,
} from './window-bounds.ts';
import { WindowLocationPoller } from './window-location-poller.ts';

/**
 * In milliseconds; it reaches the browser as visitUrlTimeout through settingsOfTestBrowsers.
 */
const visitUrlMs = 5000;

interface TestBrowserLaunch {
  startUrl: string;
  /** The test's record; it names the workspace. */
  journey: TestJourney;
  /**
   * Height and width are those of the page, not of the window around it.
   */
  height: number;
  width: number;
  deviceEmulation?: DeviceEmulation | undefined;
  credentials?: TestCredentials | undefined;
  /** In place of the test's own. */
  environmentId?: string | undefined;
  /** Called when the browser has gone and cannot be reached any more. */
  onLost?: () => void;
}

/** Starts the test browser of a session; its first page goes to the start address by itself. */
export async function launchNewTestBrowser(launch: TestBrowserLaunch): Promise<StepExecutor> {
  const service = getCurrentApiClient();
  // Comes before anything is closed: when the workspace is missing or a request fails, the launch
  // rejects here and an earlier browser stays as it was.
  const context = await createTestContext(launch, service);
  const executor = new BrowserStepExecutor(context, launchOptions(launch), service);
  // A failure to close the earlier browser is only logged, so it cannot keep the new session from
  // starting.
  await testBrowser.executor?.close().catch(error => console.warn('An old test browser is left', error));
  testBrowser.executor = executor;
  testBrowser.context = context;
  testBrowser.browser = undefined;
  const browser = await executor.initializeNewBrowser();
  // The executor is already in testBrowser at this point, so closeTestBrowser or the next launch
  // can still close it after this error.
  if (!browser) throw new Error('Browser not initialized properly during launch');
  testBrowser.browser = browser;
  const [firstPage] = await browser.pages();
  // A session's size is that of its page: with the window's bars it would be another one in each replay.
  if (firstPage && !launch.deviceEmulation)
    await fitWindowToPage(browser, firstPage, launch, roomForTestBrowser());

  const trainingContext = razarevoTrainingContext();
  // Has to precede the set-up below, which enters the first page into this context as the starting
  // tab; a reset after it would work against that.
  trainingContext.reset(getRunTrainerInApplicationContext());
  await setUpLaunchedTestBrowser(launch.deviceEmulation);
  trainingContext.setCurrentTab(STARTING_TAB_SELECTOR);
  dispatch(updateTabSelectorsInTrainingContext());
  watchTestBrowserDisconnect(executor, launch.onLost);
  // Announcements left from an earlier session go with the old listener, so they cannot hide a
  // download of this browser.
  resetDownloadListener();
  getDownloadListener().addListenerToBrowser(browser);
  holdNavigations();
  // Not awaited: the caller gets the executor while the page may still be loading, and a failed
  // visit ends in tellOfFailedStart instead of rejecting the launch.
  void withoutRecording(firstPage!, launch.startUrl, () => executor.gotoStartingUrl())
    .then(() => tellWhenDrawnSmaller(firstPage!))
    .catch(error => tellOfFailedStart(error, firstPage!));
  return executor;
}

/** What the steps of a session know of it. Its run begins with that. */
export async function createTestContext(
  {
    startUrl,
    journey,
    deviceEmulation,
    credentials,
    environmentId,
  }: Omit<TestBrowserLaunch, 'height' | 'width' | 'onLost'>,
  service: ReturnType<typeof getCurrentApiClient>,
): Promise<TestContext> {
  const workspaceId = journey.organization_id;
  if (!workspaceId) throw new Error('Cannot start training session. Workspace ID is required.');
  // An environment given for the launch wins over the one in the test's record; with neither, no
  // environment is requested.
  const id = environmentId ?? journey.environment_id;
  // The requests run side by side, and one that rejects ends the whole launch. They finish before
  // the store is touched, so a failure here leaves no run marked as running.
  const [accountFeatures, labsFeatures, environment]: [FeatureFlags, FeatureFlags, unknown] =
    await Promise.all([
      service.getEnabledAccountFeaturesByWorkspaceId(workspaceId),
      service.getEnabledLabsFeaturesForWorkspace(workspaceId),
      id ? environmentOf(id, workspaceId, service) : undefined,
    ]);
  const parentRunId = uuidV4();
  // Read before the dispatch below replaces it with the new run's id; otherwise the new run would
  // be the one handed to forgetOnceUnseen.
  const { currentTrainingSessionParentRunId: lastRunId } = getState().output;
  // Kept outside the store as well, because closeTestBrowser takes the id from here to mark the
  // run as complete.
  testBrowser.parentRunId = parentRunId;
  dispatch(setCurrentTrainingSessionParentRunId(parentRunId));
  dispatch(setLocalRunStatus(parentRunId, LocalRunStatus.Running, true));
  if (lastRunId) forgetOnceUnseen(lastRunId);

  const context = new TestContext({
    journey,
    startUrl,
    deviceEmulation,
    parentRunId,
    findImplementationVersion: accountFeatures.find_implementation_version,
    pageInteractionSpeed: getPageInteractionSpeed(),
    accountFeatures,
    labsFeatures,
    credentials,
    environment: environment as never,
  });
  // The trainer's mailbox is taken over if the store has one; otherwise the context keeps its own.
  context.mailboxContextId = getMailboxContextId(getState()) ?? context.mailboxContextId;
  context.setHighlightElements(true);
  context.setShadowUserConsoleLogs(false);
  context.setExtraHttpHeaders(getExtraHttpHeadersAsObject());
  return context;
}

/** One that was deleted locks nobody out of the trainer, which says so. */
const environmentOf = (id: string, workspaceId: string, service: ReturnType<typeof getCurrentApiClient>) =>
  service.getEnvironment(id, workspaceId).catch(error => {
    // Only a missing environment turns into none. Other failures are thrown on, so that a test
    // does not quietly run without the environment it asked for.
    if (!isMissing(error)) throw error;
    return undefined;
  });

/** What the settings say of every browser in which tests run. */
export const settingsOfTestBrowsers = (): Partial<LaunchOptions> => ({
  browserPath: getBrowserPath(),
  resourcePathOverride: determinePathFromBuildDir(''),
  bypassContentSecurityPolicy: getBrowserBypassContentSecurityPolicy(),
  localizationOptions: getLocalizationOptions(),
  proxy: getProxyForTestBrowser(),
  fetch: fetchForTest,
  scriptWorld: worldNameFor(getRunTrainerInApplicationContext()),
  visitUrlTimeout: visitUrlMs,
});

function launchOptions({ width, height, deviceEmulation }: TestBrowserLaunch): LaunchOptions {
  // The padding counts only towards where the window is placed; the height in the options stays
  // that of the page. A place beyond the left or top edge is moved to it: a left of -40 becomes 0.
  const { left, top } = getTestBrowserBoundsForSession({ width, height: height + DEVICE_EMULATION_PADDING });
  return {
    ...settingsOfTestBrowsers(),
    width,
    height,
    left: Math.max(left, 0),
    top: Math.max(top, 0),
    room: roomForTestBrowser(),
    headmode: Headmode.Headful,
    browserName: 'chrome',
    browserType: BrowserType.Chrome,
    disableFocusEmulation: true,
    minimizeScrollIntoView: true,
    enableExtensions: getBrowserExtensionsSetting(),
    deviceEmulationConfig: deviceEmulation,
  };
}

function tellOfFailedStart(error: Error, page: Page): void {
  // Chrome's network error is looked for in the cause, not in the error itself. A site that
  // refuses the log-in leaves the session usable, so this is neither reported nor shown to the
  // user.
  if (messageOf(error.cause).includes('ERR_INVALID_AUTH_CREDENTIALS')) {
    console.debug('Basic auth issue on navigating to starting URL, continuing on');
    return;
  }
  RollbarUtil.error('Issue going to starting url on session initialization', error);
  // The browser has a page of its own for sites that cannot be reached, but none for addresses that it does not try.
  const isEmpty = page.url() === 'about:blank';
  if (isEmpty) dispatch(setReplayResponse({ level: 'error', ...told(reasonOfError(error)) }));
}

/**
 * Runs at launch and again after a reconnect, and works on whatever testBrowser holds: executor
 * and browser must be in place there before the call.
 */
async function setUpLaunchedTestBrowser(deviceEmulation?: DeviceEmulation): Promise<void> {
  // Not awaited, and a failure is only logged: the session opens even if the PDF server does not
  // start.
  testBrowser.executor
    ?.getExecutionContext()
    .pdfServerContext.start()
    .catch(error =>
      console.error('Error starting the PDF server when building out the training session', error),
    );
  const browser = getCurrentBrowser();
  if (!browser) throw new Error('Failed to launch browser for training session');
  // The badge is mere decoration, so a browser that does not know this call is accepted.
  await browser
    .makeCDPCall('Browser.setDockTile', { badgeLabel: 'vorn' })
    .catch(error => console.debug('The test browser has no badge', error));
  followWindow(browser, deviceEmulation !== undefined);
  await setUpRecording(browser);
  const pages = await browser.pages();
  if (!pages[0]) throw new Error('No page open in browser');
  await razarevoTrainingContext().overridePageInfo(pages[0], STARTING_TAB_SELECTOR);
  testBrowser.isDeviceEmulated = deviceEmulation !== undefined;
  if (deviceEmulation) await fitWindowToEmulatedViewport(pages);
}

function followWindow(browser: Browser, isDeviceEmulated: boolean): void {
  // After a reconnect the poller of the lost connection may still be running; without this stop,
  // two of them would follow the window.
  testBrowser.windowLocationPoller?.stop();
  // An emulated device sets the size of the viewport, so the window must not resize it then.
  const options = {
    autoRelocateTrainingWindow: getTrainerSettings().autoRelocateWindow,
    autoResizeViewport: !isDeviceEmulated,
  };
  testBrowser.windowLocationPoller = new WindowLocationPoller(browser, options, relocateTrainingWindow);
  testBrowser.windowLocationPoller.start();
}

async function fitWindowToEmulatedViewport([page]: Page[]): Promise<void> {
  if (!page) return;
  try {
    const { windowId } = await page.makeCDPCall<Protocol.Browser.GetWindowForTargetResponse>(
      'Browser.getWindowForTarget',
    );
    // A viewport of 390 by 844 gives a width of 390 and a height of 844 plus the padding. An
    // unknown width is left out of the bounds, which leaves the window's width unchanged.
    const { width, height = 0 } = page.viewport() ?? {};
    const bounds = { ...(width && { width }), height: height + DEVICE_EMULATION_PADDING };
    await page.makeCDPCall('Browser.setWindowBounds', { windowId, bounds });
  } catch (error) {
    // The session goes on with the window as it is.
    console.error(`Error setting window bounds for device emulation: ${error}`);
  }
}

/**
 * Each call watches the browser held at that moment for a single disconnect. The handler takes
 * itself off, tries to reconnect and then calls this function again for the browser held by then,
 * so the watch lasts until the browser is gone or another executor has taken over.
 */
function watchTestBrowserDisconnect(executor: StepExecutor, onLost?: () => void): void {
  const browser = getCurrentBrowser();
  const reconnect = async () => {
    browser?.off(BrowserEvent.Disconnected, listener);
    // A newer session has a browser of its own.
    if (testBrowser.executor !== executor) return;
    console.warn('Browser has been disconnected, an attempt to reestablish the connection will be made');
    try {
      testBrowser.browser = await executor.reconnectBrowser();
    } catch (error) {
      // A refused connection means that nothing listens at the browser's debugging port any more.
      // The state is cleared before onLost is called, so the callback no longer finds a browser
      // there.
      if ((error as Error).message.includes('ECONNREFUSED')) {
        console.debug('Browser is gone, not attempting a reconnect');
        forgetTestBrowser(executor);
        onLost?.();
        return;
      }
      RollbarUtil.error('There was an issue reconnecting to a the disconnected browser', error);
    }
    try {
      await setUpLaunchedTestBrowser();
      const context = razarevoTrainingContext();
      const currentTab = context.getCurrentTab();
      // Null means that the trainer had no tab chosen, so there is none to make active again.
      if (currentTab !== null) context.setActiveTab(currentTab);
    } catch (error) {
      // Reported but not thrown on, so that the watch below starts even when the preparation
      // failed.
      RollbarUtil.error('The test browser could not be prepared after a lost connection', error);
    }
    watchTestBrowserDisconnect(executor, onLost);
  };
  const listener = () => void reconnect();
  browser?.on(BrowserEvent.Disconnected, listener);
}

/**
 * Leaves the state alone if it belongs to another executor by now, as can happen while a reconnect
 * is awaited. The executor itself stays in place; closeTestBrowser removes it.
 */
function forgetTestBrowser(executor: StepExecutor): void {
  if (testBrowser.executor !== executor) return;
  testBrowser.windowLocationPoller?.stop();
  testBrowser.windowLocationPoller = undefined;
  testBrowser.browser = undefined;
}

/** Ends the session's browser; nobody is told that it is gone. */
export async function closeTestBrowser(): Promise<void> {
  const { executor } = testBrowser;
  if (!executor) return;
  // Must come before the executor is cleared: the check inside compares the two, and would return
  // early and leave the poller running.
  forgetTestBrowser(executor);
  // Cleared before the close, so that the disconnect it causes finds another value here and leads
  // neither to a reconnect nor to onLost.
  testBrowser.executor = undefined;
  testBrowser.offerAgain = undefined;
  await executor.close();
  const runId = testBrowser.parentRunId;
  if (runId) dispatch(setLocalRunStatus(runId, LocalRunStatus.Complete));
}
