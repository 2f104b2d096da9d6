import { isAppTrafficProxied } from '../channels/proxy.ts';
import { ApplyProxyToList, NetworkSetting } from '../channels/settings.ts';

export interface ClientOptions {
  /** In place of the stored certificate setting. */
  sslVerifyOverride?: boolean;
  /** In place of the configured proxy. */
  proxyUrlOverride?: string;
  skipProxy?: boolean;
}

export interface NetworkSettings {
  networkMode: NetworkSetting | undefined;
  applyProxyTo: ApplyProxyToList | undefined;
  proxyUrl: string | undefined;
}

export type Route = { stack: 'browser' } | { stack: 'own'; proxyUrl: string | undefined };

/** Which network stack carries the application's own requests, and through which proxy. */
export function chooseRoute(
  { networkMode, applyProxyTo = ApplyProxyToList.vorn, proxyUrl }: NetworkSettings,
  { proxyUrlOverride, skipProxy }: ClientOptions = {},
): Route {
  if (skipProxy) return { stack: 'own', proxyUrl: undefined };
  if (proxyUrlOverride) return { stack: 'own', proxyUrl: proxyUrlOverride };
  if (!isAppTrafficProxied(applyProxyTo)) return { stack: 'own', proxyUrl: undefined };
  const mode = networkMode ?? (proxyUrl ? NetworkSetting.node : NetworkSetting.browser);
  return mode === NetworkSetting.browser ? { stack: 'browser' } : { stack: 'own', proxyUrl };
}
