import type { Fetch } from '../../api/client/index.ts';
import { getConfiguredProxySslVerify } from '../settings/secret-settings.ts';
import { ownFetch } from './own-fetch.ts';
import { getTestProxyAddress } from './test-browser-proxy.ts';

/** Browsers reach their own machine without a proxy. */
const isThisMachine = (url: string): boolean =>
  /^(localhost|.+\.localhost|127(\.\d+){3}|\[::1\])\.?$/.test(URL.parse(url)?.hostname ?? '');

/** Carries the requests of a test's own steps on the road that the test browser takes, as the settings are now. */
export const fetchForTest: Fetch = async (url, init) => {
  if (!/^https?:\/\//i.test(url)) throw new Error('its address has to begin with http:// or https://');
  const proxyUrl = isThisMachine(url) ? undefined : getTestProxyAddress()?.href;
  return ownFetch(proxyUrl, getConfiguredProxySslVerify())(url, init);
};
