/*
 * Lets the web application steer the trainer through external runtime messages: log in, start or
 * clear a session, ask for an update. The listener finds the handler by the message's action, then
 * checks the sender's origin against the configured base address, and only then runs it. Handlers
 * work on the store or call the session starter that was passed in. Those that answer later return
 * true, and the listener passes that on to the runtime.
 */
import type { ContentMessageHandler, MessageSender, SendResponse } from '../host/content-messages.ts';
import type { StoreAction } from '../store/action.ts';
import { resetTrainingSessionRecording } from '../store/action.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { trainerConfiguration } from '../store/configuration.ts';
import { historyActions } from '../store/history.ts';
import {
  handleLoginResult,
  isAuthResultValid,
  logoutUser,
  requestLoginWithAppToken,
} from '../store/slices/auth.ts';
import { destroyWindowAction } from '../store/slices/main-ui.ts';
import type { TrainingSessionPayload } from '../store/slices/training.ts';
import { TrainingContextActionTypes } from '../store/slices/training-context.ts';
import type { TrainerStore } from '../store/store.ts';

enum ExternalMessageAction {
  AUTH_TOKEN = 'auth-token',
  FORCE_UPDATE = 'force-update-extension-now',
  SET_UNINSTALL_SURVEY_URL = 'set-uninstall-survey-url',
  CLEAR_SESSION = 'clear-session',
  LAUNCH_TRAINING_SESSION = 'launch-training-session',
  LAUNCH_QUICK_EDIT_SESSION = 'launch-quick-edit-session',
}

/**
 * The sender speaks of scripts where the session payload speaks of journeys; launch translates
 * between the two.
 */
interface Launch extends TrainingSessionPayload {
  scriptName?: string;
  scriptDescription?: string;
}

type StartSession = (payload: TrainingSessionPayload) => Promise<unknown>;

/** Somebody outside may start a session or clear it. A sender with an address must be the web application. */
export function createExternalMessagingListener(store: TrainerStore, startSession: StartSession): void {
  const handlers = externalMessageHandlers(store, startSession);
  CoreTrainerApis.runtime.onMessageExternal.addListener(
    (message: { action?: string }, sender: MessageSender = {}, sendResponse: SendResponse = () => {}) => {
      // A message that is null or has no action becomes the key 'undefined', which has no handler.
      const handler = handlers.get(String(message?.action));
      // Unknown actions leave before the sender is checked, so the warning below appears only for
      // actions that exist here.
      if (!handler) return undefined;
      if (isWebApplication(sender)) return handler(message, sender, sendResponse);
      console.warn(`Ignored "${message.action}" from ${originOf(sender)}`);
      return undefined;
    },
  );
}

const originOf = ({ origin, url }: MessageSender): string | undefined => {
  const address = origin ?? url;
  return address && URL.canParse(address) ? new URL(address).origin : address;
};

function isWebApplication(sender: MessageSender): boolean {
  const origin = originOf(sender);
  return origin === undefined || origin === originOf({ url: trainerConfiguration.BASE_URL });
}

function authWithTokenFromApp(token: string, store: TrainerStore): void {
  // The order counts: the former login ends first, then the new one is announced, and only then
  // does its result arrive.
  store.dispatch(logoutUser());
  store.dispatch(requestLoginWithAppToken());
  store.dispatch(handleLoginResult(undefined, { idToken: token }));
}

/** For hosts that log in outside the trainer. */
export const isLoggedIn = (store: TrainerStore): boolean =>
  isAuthResultValid(store.getState().auth.authResult);

/**
 * The history is cleared along with the recording, so that no undo step of the old session
 * remains.
 */
function forgetSession({ dispatch }: TrainerStore): void {
  dispatch(historyActions.clearHistory() as StoreAction);
  dispatch(resetTrainingSessionRecording());
}

function externalMessageHandlers(store: TrainerStore, startSession: StartSession) {
  // Failures of the start end here as an answer with their message, which is why the callers
  // needn't await the promise.
  const launch = async (message: Launch, changes: object, sendResponse: SendResponse) => {
    try {
      // Whatever isn't renamed travels on in the rest, including the message's own action.
      const { scriptName, scriptDescription, trainingSession, ...more } = message;
      await startSession({
        ...more,
        journeyName: scriptName,
        journeyDescription: scriptDescription,
        trainingSession: { ...trainingSession, ...changes },
      });
      sendResponse({ sessionStatus: 'success' });
    } catch (error) {
      sendResponse({ sessionStatus: 'fail', error: (error as Error).message });
    }
  };
  const rememberTab = (tabId: unknown) =>
    store.dispatch({ type: TrainingContextActionTypes.SET_LAUNCHED_FROM_TAB, tabId });

  return new Map<string, ContentMessageHandler>([
    [ExternalMessageAction.AUTH_TOKEN, ({ token }: { token: string }) => authWithTokenFromApp(token, store)],
    [
      ExternalMessageAction.FORCE_UPDATE,
      (_, __, sendResponse) => {
        CoreTrainerApis.runtime.requestUpdateCheck((updateStatus, details) => {
          // The session is given up only when an update is waiting; with another status it stays,
          // and the sender is told the status either way.
          if (updateStatus === 'update_available') forgetSession(store);
          sendResponse({ updateStatus, details });
        });
        // True keeps the response channel open until the callback above has answered.
        return true;
      },
    ],
    [
      ExternalMessageAction.SET_UNINSTALL_SURVEY_URL,
      ({ uninstallURL }: { uninstallURL: string }) => CoreTrainerApis.runtime.setUninstallURL(uninstallURL),
    ],
    [
      ExternalMessageAction.CLEAR_SESSION,
      () => {
        // The session is forgotten before the window is asked to close.
        forgetSession(store);
        store.dispatch(destroyWindowAction());
      },
    ],
    [
      ExternalMessageAction.LAUNCH_TRAINING_SESSION,
      (message: Launch, { tab }, sendResponse) => {
        // A sender without a tab may launch too; the store then keeps whatever tab it had. The tab
        // is noted before the start, so it is known while the session is being set up.
        if (tab) rememberTab(tab.id);
        // Not awaited, because the handler must return true at once rather than a promise.
        void launch(message, { trainFromApp: true }, sendResponse);
        return true;
      },
    ],
    [
      ExternalMessageAction.LAUNCH_QUICK_EDIT_SESSION,
      (message: Launch, { tab }, sendResponse) => {
        // A quick edit takes place in the sender's own tab, so without one there is nothing to
        // start and no answer is sent.
        if (!tab) return undefined;
        rememberTab(tab.id);
        // The script is requested for every frame of the tab, blank ones included, and the launch
        // goes ahead without waiting for it.
        CoreTrainerApis.tabs.executeScript({ tabId: tab.id, allFrames: true, matchAboutBlank: true });
        void launch(message, { editInApp: true, appTab: tab }, sendResponse);
        return true;
      },
    ],
  ]);
}
