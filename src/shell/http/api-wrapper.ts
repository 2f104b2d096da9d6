import { type Fetch, VornApiWrapper } from '../../api/client/index.ts';
import { BASE_API_URL } from '../config/constants.ts';
import { currentAccessToken } from './access-token.ts';
import { getCurrentApiClient } from './service-client.ts';

class SessionExpiredError extends Error {
  override readonly name = 'SessionExpiredError';
  /** As the service would refuse the request. */
  readonly statusCode = 401;

  constructor() {
    super('No access token provided');
  }
}

/** For hosts that ask for a new log-in themselves. */
export const isSessionExpiredError = (error: unknown): error is SessionExpiredError =>
  error instanceof SessionExpiredError;

let held: { token: string; wrapper: VornApiWrapper } | undefined;

/** The service's REST client in the name of the person who is logged in; held for as long as the token stays the same. */
export async function getApiWrapper(): Promise<VornApiWrapper> {
  const token = await currentAccessToken();
  if (!token) throw new SessionExpiredError();
  if (held?.token !== token) {
    const options = { authType: 'public', apiBaseUrl: BASE_API_URL, fetch: sendInName } as const;
    held = { token, wrapper: new VornApiWrapper(options) };
  }
  return held.wrapper;
}

/** With the token and the settings as they are then: whoever holds the client may do so for hours. */
const sendInName: Fetch = (url, init) => getCurrentApiClient().httpRequestConfig.fetch(url, init);
