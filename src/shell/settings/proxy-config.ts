import { RollbarUtil } from '../../model/page/reporting.ts';
import { parseProxyAddress, proxyCredentials, proxyOrigin, setProxyCredentials } from '../channels/proxy.ts';
import type { ProxyConfig } from '../channels/settings.ts';
import {
  getApplyProxySettingsToRenderer,
  getConfiguredProxySslVerify,
  getProxyHostAsUrl,
  setApplyProxySettingsToRenderer,
  setConfiguredProxySslVerify,
  setProxyHost,
} from './secret-settings.ts';

/** The stored address, taken apart for the settings window's form. */
export function hydrateProxyConfig(): ProxyConfig {
  const config: ProxyConfig = {
    url: '',
    username: '',
    password: '',
    sslVerify: getConfiguredProxySslVerify(),
    applyToRenderer: getApplyProxySettingsToRenderer(),
  };
  try {
    const address = getProxyHostAsUrl();
    if (!address) return config;
    return { ...config, url: proxyOrigin(address), ...proxyCredentials(address) };
  } catch (error) {
    RollbarUtil.error('Could not produce values for proxy config in settings form', error);
    return config;
  }
}

/** Without an address the proxy is removed. Certificates are verified or not without a proxy, too. */
export function updateProxySettingsFromConfig(config: ProxyConfig): void {
  if (!config.url) {
    setConfiguredProxySslVerify(config.sslVerify);
    setApplyProxySettingsToRenderer(config.applyToRenderer);
    setProxyHost('');
    return;
  }
  try {
    const address = parseProxyAddress(config.url);
    setProxyCredentials(address, config.username, config.password);
    setConfiguredProxySslVerify(config.sslVerify);
    setApplyProxySettingsToRenderer(config.applyToRenderer);
    setProxyHost(address.href);
  } catch (error) {
    RollbarUtil.error('Error saving changes to the Proxy settings', error);
  }
}
