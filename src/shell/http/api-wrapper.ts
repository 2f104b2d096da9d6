import { VornApiWrapper, type VornApiWrapperOptions } from '../../api/client/index.ts';
import { BASE_API_URL } from '../config/constants.ts';
import { currentAccessToken } from './access-token.ts';
import { fetchAddress } from './fetch-address.ts';

class SessionExpiredError extends Error {
  override readonly name = 'SessionExpiredError';

  constructor() {
    super('No access token provided');
  }
}

/** For hosts that ask for a new log-in themselves. */
export const isSessionExpiredError = (error: unknown): error is SessionExpiredError =>
  error instanceof SessionExpiredError;

let held: { token: string | undefined; wrapper: VornApiWrapper } | undefined;

/** The service's REST client in the name of the person who is logged in. */
export async function getApiWrapper(): Promise<VornApiWrapper> {
  const token = await currentAccessToken();
  if (!token) throw new SessionExpiredError();
  return getApiWrapperForTheToken(token, BASE_API_URL);
}

/** One client is held for as long as the token stays the same. */
function getApiWrapperForTheToken(token: string | undefined, baseUrl: string): VornApiWrapper {
  if (held?.token !== token || !held) {
    const wrapper = new VornApiWrapper({ ...getConfiguration(token, baseUrl), fetch: fetchAddress });
    held = { token, wrapper };
  }
  return held.wrapper;
}

const getConfiguration = (token: string | undefined, baseUrl: string): VornApiWrapperOptions => ({
  apiBaseUrl: baseUrl,
  authToken: token,
  authType: token ? 'id_token' : 'api_key',
});
