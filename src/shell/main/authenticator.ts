import { Authenticator } from '../auth/authenticator.ts';
import type { AuthTokens } from '../channels/web-application.ts';
import type { AuthSession } from '../settings/secret-settings.ts';
import { surroundings } from '../surroundings.ts';
import { handleAccessTokenChanged } from './access-token-change.ts';
import { createLoadingAnimation, destroyLoadingAnimation } from './loading-window.ts';
import { getVornAppView } from './state.ts';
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

/** A log-in that the web application tells. */
export async function createAndCacheAuthSession(tokens: AuthTokens): Promise<AuthSession> {
  const held = mainAuthenticator.authSession;
  // It says the tokens back that it was given: the same log-in, which is known already.
  if (held?.accessToken === tokens.accessToken) return held;
  const session = mainAuthenticator.processAuthTokens(tokens, true);
  await handleAccessTokenChanged(session, true);
  return session;
}

export const clearAuthSession = (): void => mainAuthenticator.clearAuthSession();
export const getAccessToken = (): Promise<string | undefined> => mainAuthenticator.getAccessToken();
export const authTimeLeftInSeconds = (): number => mainAuthenticator.getAuthTimeLeftInSeconds();
