import { isTestTrafficProxied, proxyCredentials, proxyOrigin } from '../channels/proxy.ts';
import { getProxyHostAsUrl } from '../settings/secret-settings.ts';
import { getApplyProxyTo } from '../settings/settings.ts';

interface BrowserProxy {
  url: string;
  username?: string;
  password?: string;
}

/** The proxy of what tests send, when the settings want one for them. */
export function getTestProxyAddress(): URL | undefined {
  const target = getApplyProxyTo();
  return target && isTestTrafficProxied(target) ? getProxyHostAsUrl() : undefined;
}

/** The same as a test browser is started with. */
export function getProxyForTestBrowser(): BrowserProxy | undefined {
  const address = getTestProxyAddress();
  if (!address) return undefined;
  const { username, password } = proxyCredentials(address);
  return { url: proxyOrigin(address), ...(username && { username }), ...(password && { password }) };
}
