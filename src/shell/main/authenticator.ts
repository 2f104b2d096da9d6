import { decodeJwt } from 'jose/jwt/decode';
import { Authenticator } from '../auth/authenticator.ts';
import type { AuthTokens } from '../channels/web-application.ts';
import type { TokenAccessor } from '../http/access-token.ts';
import type { AuthSession } from '../settings/secret-settings.ts';
import { surroundings } from '../surroundings.ts';
import { handleAccessTokenChanged } from './access-token-change.ts';
import { createLoadingAnimation, destroyLoadingAnimation } from './loading-window.ts';
import { getVornAppView, shell } from './state.ts';
import { emitCustomEventToVornApp } from './web-app-messages.ts';

const checkIntervalSeconds = 10;
const timeLeftWarnAtSeconds = 5 * 60;

/** The one keeper of the log-in. */
export const mainAuthenticator = new Authenticator(
  checkIntervalSeconds,
  timeLeftWarnAtSeconds,
  handleAccessTokenChanged,
  createLoadingAnimation,
  destroyLoadingAnimation,
  getVornAppView,
  () => surroundings().testBrowser?.disableTrainingWindow(),
  emitCustomEventToVornApp,
);

/** Whose log-in the web application has told last. */
let toldSubject: string | undefined;
export const hasLoginBeenTold = (): boolean => toldSubject !== undefined;
export const currentPerson = (): string => toldSubject ?? '';

/**
 * A log-in that the web application tells. It says the tokens back that it was given, and a page that was loaded
 * anew does so again: the same person's training goes on.
 */
export async function createAndCacheAuthSession(tokens: AuthTokens): Promise<AuthSession> {
  const held = mainAuthenticator.authSession;
  const isReplaced = mainAuthenticator.isReplaced(tokens);
  const isCurrent = isReplaced || held?.accessToken === tokens.accessToken;
  const isKnown = held !== undefined && isCurrent && shell.vornToken === held.accessToken;
  const session = held && (isKnown || isReplaced) ? held : mainAuthenticator.processAuthTokens(tokens, true);
  if (isReplaced) mainAuthenticator.notifyAuthChangeToWebApp(session);
  const subject = decodeJwt(session.accessToken).sub;
  const isLoginRefresh = session.isLoginRefresh || subject === toldSubject;
  toldSubject = subject;
  if (!isKnown) await handleAccessTokenChanged(session, true);
  return { ...session, isLoginRefresh };
}

export const clearAuthSession = (): void => mainAuthenticator.clearAuthSession();
export const getAccessToken: TokenAccessor = refused => mainAuthenticator.getAccessToken(refused);
export const authTimeLeftInSeconds = (): number => mainAuthenticator.getAuthTimeLeftInSeconds();
