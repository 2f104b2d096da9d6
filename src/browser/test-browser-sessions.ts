import type { Protocol } from 'puppeteer-core';
import type { PageCookie } from '../execution/values/cookies.ts';
import type { TrainingSessionMessage } from '../shell/channels/web-application.ts';
import { isRunningInDevServer } from '../shell/config/platform.ts';
import { mainAuthenticator } from '../shell/main/authenticator.ts';
import { onTrainerSettingsSaved } from '../shell/settings/settings-values.ts';
import type { SessionKind, TestBrowserSessions } from '../shell/surroundings.ts';
import { TrainingSessionMessageType } from '../shell/training-events.ts';
import type { TestBrowserPort } from '../trainer/host/ports.ts';
import { answer } from '../trainer/store/background-requests.ts';
import { logInAgain, setLoginOver } from '../trainer/store/slices/main-ui.ts';
import { dispatch } from '../trainer/store/store.ts';
import { currentFrameOf } from './control/execution-place.ts';
import { bringFocusToBrowser } from './control/focus.ts';
import { closeTestBrowser } from './control/launch.ts';
import {
  finishStepsOnCurrentTestBrowser,
  runSingleStepOnCurrentTestBrowser,
  setShortCircuitingOfStepExecution,
  shortCircuitActiveStepsToPauseFaster,
  shortCircuitStepRetries,
} from './control/run-step.ts';
import { getCurrentBrowser, getCurrentExecutor, testBrowser } from './control/test-browser.ts';
import { readChosenFile } from './pages/chosen-files.ts';
import { razarevoTrainingContext } from './pages/current-context.ts';
import { recordStepWithOpenTabAction } from './pages/open-tab.ts';
import { RazarevoTrainingContext } from './pages/razarevo-training-context.ts';
import { getLastTrainingSessionPayload, setLastTrainingSessionPayload } from './session/last-payload.ts';
import { createBrowserTest, editBrowserTest, tellOfSession } from './session/start-session.ts';
import { parseTestPayloadToTrainingSessionPayload } from './session/test-payload.ts';
import {
  getTrainingWindow,
  holdSession,
  isTrainingWindowActive,
  setTrainingWindow,
} from './session/training-window.ts';
import { raiseWalkthroughEvents } from './walkthrough/events.ts';

/** Of the current tab. */
function currentPage() {
  const executor = getCurrentExecutor();
  return executor && currentFrameOf(executor)?.page();
}

/** The cookies that the page would send. */
async function readCookies(): Promise<PageCookie[]> {
  const page = currentPage();
  return page
    ? (await page.makeCDPCall<Protocol.Network.GetCookiesResponse>('Network.getCookies')).cookies
    : [];
}

const testBrowserPort: TestBrowserPort = {
  runStep: runSingleStepOnCurrentTestBrowser,
  finishSteps: finishStepsOnCurrentTestBrowser,
  shortCircuitActiveStepsToPauseFaster,
  shortCircuitStepRetries,
  setShortCircuitingOfStepExecution,
  recordStepWithOpenTabAction,
  address: async () => currentPage()?.url() ?? '',
  cookies: readCookies,
  readFromPage: readChosenFile,
};

async function closeSession(): Promise<void> {
  const window = getTrainingWindow();
  setTrainingWindow(undefined);
  window?.destroy();
  const isRunning = window !== undefined || testBrowser.browser !== undefined;
  await closeTestBrowser();
  if (isRunning) tellOfSession(TrainingSessionMessageType.closed);
}

async function startSession(kind: SessionKind, message: TrainingSessionMessage): Promise<void> {
  const payload = parseTestPayloadToTrainingSessionPayload({ ...(message as object), sessionType: kind });
  if (isRunningInDevServer()) setLastTrainingSessionPayload(payload, kind);
  await (kind === 'edit' ? editBrowserTest : createBrowserTest)(payload);
}

const sessions: TestBrowserSessions = {
  startSession,
  closeSession,
  getLastTrainingSessionPayload,
  createBrowserTest,
  editBrowserTest,
  getTrainingWindow,
  isTrainingWindowActive,
  enableTrainingWindow: () => dispatch(setLoginOver(false)),
  disableTrainingWindow: () => dispatch(setLoginOver(true)),
  holdSession,
  updateAutoRelocateTrainingWindow: isWanted =>
    testBrowser.windowLocationPoller?.updateAutoRelocateTrainingWindow(isWanted),
  getCurrentBrowser: getCurrentBrowser as TestBrowserSessions['getCurrentBrowser'],
  bringFocusToBrowser,
  addScriptTagToFrame: frame =>
    razarevoTrainingContext().frameContextTracker.addScriptTagToFrame(frame as never, true),
};

/**
 * Training in a real browser, for whoever puts the application together: the trainer core takes the context and the
 * port, the shell the sessions. Once, after the desktop has started.
 */
export function createTestBrowserSessions() {
  // A change in the settings window applies to the session that runs.
  onTrainerSettingsSaved(({ alwaysOnTop, autoRelocateWindow }) => {
    sessions.updateAutoRelocateTrainingWindow(autoRelocateWindow);
    getTrainingWindow()?.setAlwaysOnTop(alwaysOnTop);
  });
  raiseWalkthroughEvents();
  answer(logInAgain, () => () => mainAuthenticator.openAuthenticationInBrowser());
  return {
    context: new RazarevoTrainingContext(),
    testBrowser: testBrowserPort,
    sessions,
  };
}
