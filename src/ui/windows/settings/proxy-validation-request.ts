import {
  isAppTrafficProxied,
  isTestTrafficProxied,
  parseProxyAddress,
  setProxyCredentials,
} from '../../../shell/channels/proxy.ts';
import {
  NetworkSetting,
  type ProxyValidationRequest,
  type SettingsValues,
} from '../../../shell/channels/settings.ts';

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
    proxyAppTraffic: isAppTrafficProxied(values.applyProxyTo),
    proxyTestTraffic: isTestTrafficProxied(values.applyProxyTo),
    sslVerify,
  };
  if (values.networkConfig !== NetworkSetting.node || !url) return request;
  const address = parseProxyAddress(url);
  setProxyCredentials(address, username, password);
  return { ...request, proxyUrlString: address.href };
}
