import type { Fetch } from '../../api/client/index.ts';
import { isThisMachine } from '../channels/proxy.ts';
import { getConfiguredProxySslVerify } from '../settings/secret-settings.ts';
import { ownFetch } from './own-fetch.ts';
import { getTestProxyAddress } from './test-browser-proxy.ts';

/** Carries the requests of a test's own steps on the road that the test browser takes, as the settings are now. */
export const fetchForTest: Fetch = async (url, init) => {
  if (!/^https?:\/\//i.test(url)) throw new Error('its address has to begin with http:// or https://');
  // Browsers reach their own machine without a proxy.
  const proxyUrl = isThisMachine(URL.parse(url)?.hostname) ? undefined : getTestProxyAddress()?.href;
  return ownFetch(proxyUrl, getConfiguredProxySslVerify())(url, init);
};
