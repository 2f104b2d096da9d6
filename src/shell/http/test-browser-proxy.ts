import { isTestTrafficProxied, proxyCredentials, proxyOrigin } from '../channels/proxy.ts';
import { getProxyHostAsUrl } from '../settings/secret-settings.ts';
import { getApplyProxyTo } from '../settings/settings.ts';

interface BrowserProxy {
  url: string;
  username?: string;
  password?: string;
}

/** The proxy that a test browser is started with, when the settings want one for tests. */
export function getProxyForTestBrowser(): BrowserProxy | undefined {
  const target = getApplyProxyTo();
  const address = target && isTestTrafficProxied(target) ? getProxyHostAsUrl() : undefined;
  if (!address) return undefined;
  const { username, password } = proxyCredentials(address);
  return { url: proxyOrigin(address), ...(username && { username }), ...(password && { password }) };
}
