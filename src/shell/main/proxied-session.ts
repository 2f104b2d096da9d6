import type { DesktopSession, LoginRequest } from '../../platform/index.ts';
import { isThisMachine, proxyCredentials, proxyPort } from '../channels/proxy.ts';
import { NetworkSetting } from '../channels/settings.ts';
import { desktop } from '../desktop.ts';
import {
  getApplyProxySettingsToRendererWithRetries,
  getProxyHostForAppAsUrl,
} from '../settings/secret-settings.ts';
import { getNetworkMode } from '../settings/settings.ts';
import { retryNavigation } from './connection.ts';
import { isNoticePage } from './notice-page.ts';
import { getVornAppView } from './state.ts';

const PROXIED_SESSION = 'persist:configuredProxy';

let isAnsweringLogins = false;
let rulesInUse = '';

/** The rules for the web application's view; an empty text when it has to go through no proxy of the settings. */
async function savedRules(): Promise<string> {
  const isWanted = await getApplyProxySettingsToRendererWithRetries();
  if (!isWanted || getNetworkMode() !== NetworkSetting.node) return '';
  if (!isAnsweringLogins) desktop().onLogin(answerProxyLogin);
  isAnsweringLogins = true;
  const address = getProxyHostForAppAsUrl();
  if (!address) return '';
  const { protocol, hostname } = address;
  // Without a scheme the browser speaks plain HTTP to a proxy.
  const scheme = protocol === 'http:' ? '' : `${protocol}//`;
  const host = `${scheme}${hostname}:${proxyPort(address)}`;
  return `http=${host};https=${host}`;
}

async function applyRules(session: DesktopSession, proxyRules: string): Promise<void> {
  const proxy = getProxyHostForAppAsUrl();
  await session.setProxy({ proxyRules, forThisMachine: isThisMachine(proxy?.hostname) });
  rulesInUse = proxyRules;
}

/** A view that is open already takes saved settings at once; one that could not be reached is tried again. */
export async function applySavedProxy(): Promise<void> {
  const page = getVornAppView()?.page;
  const proxyRules = await savedRules();
  if (!page) return;
  if (proxyRules !== rulesInUse) await applyRules(page.session, proxyRules);
  if (isNoticePage(page.url())) retryNavigation();
}

/** The browsing session for the web application's view when it has to go through the configured proxy. */
export async function maybeGetProxiedSessionForWebAppView(): Promise<DesktopSession | undefined> {
  try {
    const proxyRules = await savedRules();
    if (!proxyRules) return undefined;
    const session = desktop().session(PROXIED_SESSION);
    await applyRules(session, proxyRules);
    console.log("The web application's session was created with the configured proxy settings");
    return session;
  } catch (error) {
    console.error('Could not apply the proxy settings to the web application', error);
    return undefined;
  }
}

function answerProxyLogin(
  { isProxy, host, port, scheme, realm }: LoginRequest,
  answer: (user?: string, password?: string) => void,
): void {
  const address = getProxyHostForAppAsUrl();
  if (!address) {
    console.log(
      '[App proxy login] Proxy auth not supplied due to mismatch in proxy config hostname and auth requesting hostname',
    );
    answer();
    return;
  }
  console.log(
    `[App proxy login] Proxy auth event detected and proxy auth may be used - [isProxy: ${isProxy} - host: ${host} - port: ${port} - scheme: ${scheme} -  realm: ${realm}]`,
  );
  if (isProxy && host === address.hostname) {
    console.log('[App proxy login] Proxy auth event matched config, supplying configured auth credentials');
    const { username, password } = proxyCredentials(address);
    answer(username, password);
    return;
  }
  console.log('[App proxy login] Proxy config did not match incoming event, no auth info supplied to event');
  answer();
}
