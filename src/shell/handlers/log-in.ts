import { RefusedRenewalError } from '../auth/authenticator.ts';
import { RazarevoAuthActions } from '../channels/local-pages.ts';
import { type LoginUserMessage, VornAppAction } from '../channels/web-application.ts';
import { maybeActOnCachedCreateEditSession } from '../links/deep-links.ts';
import {
  clearAuthSession,
  createAndCacheAuthSession,
  currentPerson,
  getAccessToken,
  mainAuthenticator,
} from '../main/authenticator.ts';
import { surroundings } from '../surroundings.ts';
import { handleLocalPage } from './local-page-channels.ts';
import { offerUnsavedWork } from './unsaved-work.ts';
import { onWebApp } from './web-app-channels.ts';

/** Who has been asked about their unsaved work since they logged in. */
let askedPerson: string | undefined;

/** A log-out that still asks about unsaved work. Whoever logs in meanwhile stays logged in. */
let asking: object | undefined;

/**
 * The web application may tell a log-in twice. The first word of it ends what somebody else has left, and must not come
 * to that when the second one has let people go on.
 */
let lastLogIn: Promise<unknown> = Promise.resolve();

async function logIn(message: LoginUserMessage): Promise<void> {
  const turn = lastLogIn.then(() => takeLogIn(message));
  lastLogIn = turn.catch(() => {});
  if (!(await turn)) return;
  await maybeActOnCachedCreateEditSession().catch(error =>
    console.error('Could not act on the link that waited for the log-in', error),
  );
  if (askedPerson === currentPerson()) return;
  askedPerson = currentPerson();
  await offerUnsavedWork().catch(error => console.error('Unsaved work could not be taken up', error));
}

/** False for one that has ended already. */
async function takeLogIn(message: LoginUserMessage): Promise<boolean> {
  if (mainAuthenticator.hasEnded(message)) return false;
  asking = undefined;
  const { isLoginRefresh } = await createAndCacheAuthSession(message);
  const { store, actions, testBrowser, apiTestEditor } = surroundings();
  if (isLoginRefresh) {
    testBrowser?.enableTrainingWindow();
  } else {
    if (testBrowser?.isTrainingWindowActive()) await store.dispatch(actions.closeAndResetTraining());
    apiTestEditor?.closeAllApiTestWindows();
  }
  return true;
}

async function logOut(): Promise<void> {
  const { store, actions, apiTestEditor } = surroundings();
  const question = {};
  asking = question;
  askedPerson = undefined;
  const isWorkDone = (await apiTestEditor?.askToCloseApiTestWindows()) ?? true;
  if (asking !== question) return;
  const { authSession } = mainAuthenticator;
  if (!isWorkDone && authSession) {
    // The web application has forgotten the log-in already.
    mainAuthenticator.notifyAuthChangeToWebApp(authSession, true);
    return;
  }
  try {
    await store.dispatch(actions.closeAndResetTraining());
    apiTestEditor?.closeAllApiTestWindows();
  } finally {
    await mainAuthenticator.logOut();
  }
}

/** The web application's token was refused: it gets a new one, or learns that there is none. */
async function renew(): Promise<void> {
  const before = mainAuthenticator.authSession;
  await mainAuthenticator.getAuthSession();
  let isProviderAway = false;
  await mainAuthenticator.maybeAttemptRefreshExchange().catch(error => {
    isProviderAway = !(error instanceof RefusedRenewalError);
    console.warn('The log-in could not be renewed', error);
  });
  const session = mainAuthenticator.authSession;
  if (session && session !== before) return;
  if (session && isProviderAway) {
    // Nobody is logged out by that: the web application goes on with what it has.
    mainAuthenticator.notifyAuthChangeToWebApp(session);
    return;
  }
  clearAuthSession();
  mainAuthenticator.notifyAuthLogoutToWebApp();
}

export function answerLogIns(): void {
  onWebApp(VornAppAction.LOGIN_USER, logIn);
  onWebApp(VornAppAction.LOGOUT_USER, logOut);
  onWebApp(VornAppAction.START_BROWSER_AUTH_LOGIN, () => mainAuthenticator.openAuthenticationInBrowser());
  onWebApp(VornAppAction.REFRESH_ACCESS_TOKEN, renew);
  handleLocalPage(RazarevoAuthActions.GET_ACCESS_TOKEN, getAccessToken);
}
