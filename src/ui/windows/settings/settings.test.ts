import { expect, test } from 'vitest';
import { ApplyProxyToList, NetworkSetting, type SettingsValues } from '../../../shell/channels/settings.ts';
import { buildProxyValidationRequest } from './proxy-validation-request.ts';
import { settingsRules } from './settings-rules.ts';

const values = (applyProxyTo: ApplyProxyToList, networkConfig: NetworkSetting) =>
  ({
    applyProxyTo,
    networkConfig,
    proxyConfig: { url: 'proxy.corp:8080', username: 'ann@corp', password: '50%', sslVerify: false },
  }) as SettingsValues;

test.each([
  [ApplyProxyToList.both, NetworkSetting.node, true, true, 'http://ann%40corp:50%25@proxy.corp:8080/'],
  [ApplyProxyToList.vorn, NetworkSetting.browser, true, false, undefined],
  [ApplyProxyToList.none, NetworkSetting.node, false, false, expect.any(String)],
])('a check of "%s" in the mode "%s"', (target, mode, proxyAppTraffic, proxyTestTraffic, proxyUrlString) => {
  expect(buildProxyValidationRequest(values(target, mode), true, false, 'https://shop.example/')).toEqual({
    validateAppConnectivity: true,
    validateTestConnectivity: false,
    testServerUrl: 'https://shop.example/',
    sslVerify: false,
    proxyAppTraffic,
    proxyTestTraffic,
    ...(proxyUrlString && { proxyUrlString }),
  });
});

test('what a browser would not take is not saved', () => {
  const check = (url: string, locale: string, timezone: string, key: string, networkConfig = 'node') =>
    settingsRules
      .safeParse({
        networkConfig,
        proxyConfig: { url },
        browserSettings: { locale, timezone },
        extraHttpHeaders: [{ key }],
        mobileSettings: { iosPageSourceTimeoutSeconds: 0, androidPageSourceTimeoutSeconds: '60' },
      })
      .error?.issues.map(({ path }) => path.at(-1));
  expect(check('', '', '', '')).toEqual(['iosPageSourceTimeoutSeconds']);
  expect(check('proxy.corp', 'ja-JP', 'Asia/Tokyo', 'x-api-key')).toHaveLength(1);
  expect(check('socks5://proxy.corp:1080', '', '', '')).toHaveLength(1);
  expect(check('ftp://proxy.corp', '', '', '')).toHaveLength(2);
  expect(check('http://a b', 'japanese language', 'Tokyo', 'a: b')).toHaveLength(5);
  expect(check('http://a b', '', '', 'Host', 'browser')).toEqual(['key', 'iosPageSourceTimeoutSeconds']);
});
