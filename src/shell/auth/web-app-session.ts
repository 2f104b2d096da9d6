import type { DesktopView } from '../../platform/index.ts';
import {
  type AuthTokens,
  type TrainerMessageToUiAction,
  WEB_APP_SESSION_KEY,
} from '../channels/web-application.ts';
import { BASE_WEB_APP_URL } from '../config/constants.ts';
import { awaitResult } from '../config/retries.ts';
import type { AuthSession } from '../settings/secret-settings.ts';

const longestWaitMs = 1500;

/** The session as the web application takes it. */
export const sessionMessage = (
  action: TrainerMessageToUiAction,
  { accessToken, refreshToken, refreshTokenExpiresAtSeconds }: AuthSession,
) => ({ action, accessToken, refreshToken, expiresAt: refreshTokenExpiresAtSeconds });

/** The tokens that the web application's page has kept; nothing when it does not answer soon. */
export async function readWebAppTokens(view: DesktopView | undefined): Promise<AuthTokens | undefined> {
  if (!view) return undefined;
  const origin = JSON.stringify(BASE_WEB_APP_URL);
  const key = JSON.stringify(WEB_APP_SESSION_KEY);
  const script = `location.origin === ${origin} ? sessionStorage.getItem(${key}) : null`;
  const text = await awaitResult(() => view.page.run(script), longestWaitMs).catch(() => undefined);
  const tokens = typeof text === 'string' ? JSON.parse(text) : undefined;
  return tokens?.accessToken ? tokens : undefined;
}
