import { expect, test } from 'vitest';
import { ApplyProxyToList, NetworkSetting } from '../channels/settings.ts';
import { SupportedPlatforms } from '../config/platform.ts';
import { latestVersionPath } from './latest-version.ts';
import { type ClientOptions, chooseRoute, type NetworkSettings } from './proxy-rules.ts';

const proxyUrl = 'http://proxy/';
const { node, browser } = NetworkSetting;
const { vorn, test: tests, both, none } = ApplyProxyToList;

test.each<[string, Partial<NetworkSettings>, ClientOptions, string]>([
  ['nothing set', {}, {}, 'browser'],
  ['only a proxy', { proxyUrl }, {}, 'own http://proxy/'],
  ['own client, no proxy', { networkMode: node }, {}, 'own'],
  ['own client and proxy', { networkMode: node, proxyUrl, applyProxyTo: both }, {}, 'own http://proxy/'],
  ['the browser despite a proxy', { networkMode: browser, proxyUrl, applyProxyTo: vorn }, {}, 'browser'],
  ['proxy for tests alone', { networkMode: browser, proxyUrl, applyProxyTo: tests }, {}, 'own'],
  ['proxy for nothing', { proxyUrl, applyProxyTo: none }, {}, 'own'],
  ['no proxy wanted', { networkMode: browser, proxyUrl }, { skipProxy: true }, 'own'],
  [
    'another proxy wanted',
    { networkMode: browser },
    { proxyUrlOverride: 'http://other/' },
    'own http://other/',
  ],
])('%s', (_, settings, options, expected) => {
  const route = chooseRoute(
    { networkMode: undefined, applyProxyTo: undefined, proxyUrl: undefined, ...settings },
    options,
  );
  expect([route.stack, ...('proxyUrl' in route && route.proxyUrl ? [route.proxyUrl] : [])].join(' ')).toBe(
    expected,
  );
});

test('the newest version is asked for by platform, installer, processor and packaging', () => {
  const path = (platform: SupportedPlatforms, packaging = '') =>
    latestVersionPath(platform, { architecture: 'arm64', isAdvancedInstaller: true, packaging });
  expect(path(SupportedPlatforms.windows)).toBe('/razarevo/latest?platform=windows-advanced');
  expect(path(SupportedPlatforms.macos)).toBe('/razarevo/latest?platform=macos-arm64');
  expect(path(SupportedPlatforms.linux, 'deb')).toBe('/razarevo/latest?platform=linux&packaging=deb');
});
