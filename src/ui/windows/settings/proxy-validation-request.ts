import {
  ApplyProxyToList,
  NetworkSetting,
  type ProxyValidationRequest,
  type SettingsValues,
} from '../../../shell/channels/settings.ts';

export const isAppProxied = ({ applyProxyTo }: SettingsValues): boolean =>
  applyProxyTo === ApplyProxyToList.vorn || applyProxyTo === ApplyProxyToList.both;
export const isTestProxied = ({ applyProxyTo }: SettingsValues): boolean =>
  applyProxyTo === ApplyProxyToList.test || applyProxyTo === ApplyProxyToList.both;

/** The form's proxy, to be tried before it is saved. Fails when the address can't be read. */
export function buildProxyValidationRequest(
  values: SettingsValues,
  validateAppConnectivity: boolean,
  validateTestConnectivity: boolean,
  testServerUrl: string,
): ProxyValidationRequest {
  const { url, username, password, sslVerify } = values.proxyConfig;
  const request: ProxyValidationRequest = {
    validateAppConnectivity,
    validateTestConnectivity,
    testServerUrl,
    proxyAppTraffic: isAppProxied(values),
    proxyTestTraffic: isTestProxied(values),
    sslVerify,
  };
  if (values.networkConfig !== NetworkSetting.node || !url) return request;
  const address = new URL(url.includes('://') ? url : `http://${url}`);
  if (username) address.username = encodeURIComponent(username);
  if (password) address.password = encodeURIComponent(password);
  return { ...request, proxyUrlString: address.href };
}
