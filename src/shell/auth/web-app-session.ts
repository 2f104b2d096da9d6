import type { DesktopView } from '../../platform/index.ts';
import {
  type AuthTokens,
  type TrainerMessageToUiAction,
  WEB_APP_SESSION_KEY,
} from '../channels/web-application.ts';
import { awaitResult } from '../config/retries.ts';
import type { AuthSession } from '../settings/secret-settings.ts';

const longestWaitMs = 1500;

/** The session as the web application takes it. */
export const sessionMessage = (
  action: TrainerMessageToUiAction,
  { accessToken, refreshToken, refreshTokenExpiresAtSeconds }: AuthSession,
) => ({ action, accessToken, refreshToken, expiresAt: refreshTokenExpiresAtSeconds });

/** The tokens that the web application's page has; nothing when it does not answer soon. */
export async function readWebAppTokens(view: DesktopView | undefined): Promise<AuthTokens | undefined> {
  if (!view) return undefined;
  const script = `window[${JSON.stringify(WEB_APP_SESSION_KEY)}]`;
  const read = () => view.page.run(script, 'webApp') as Promise<AuthTokens | undefined>;
  const tokens = await awaitResult(read, longestWaitMs).catch(() => undefined);
  return tokens?.accessToken ? tokens : undefined;
}
