import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startPasswordProxy } from '../../../test/password-proxy.ts';
import { setErrorReporter } from '../../model/page/reporting.ts';
import { FakeDesktop } from '../../platform/testing/fake-desktop.ts';
import { SettingsChannel, type SettingsMessage, SettingsMessageTypes } from '../channels/settings.ts';
import { setDesktop } from '../desktop.ts';
import { setMainWindow } from '../main/state.ts';
import { readTexts, writeTexts } from '../texts/text-files.ts';
import { startTexts } from '../texts/texts.ts';
import {
  getConfiguredProxySslVerify,
  getProxyHostAsUrl,
  setConfiguredProxySslVerify,
  setProxyHost,
} from './secret-settings.ts';
import { getNetworkMode, getTrainerSettings, setLanguage } from './settings.ts';
import { registerSettingsChannel } from './settings-channel.ts';
import { onTrainerSettingsSaved } from './settings-values.ts';
import { showSettingsWindow } from './settings-window.ts';

let desktop: FakeDesktop;
const reported = vi.fn();

function openWindow() {
  const window = desktop.createWindow({
    width: 9,
    height: 5,
    title: 'Preferences',
    bridge: 'local',
    processArgs: [],
  });
  const ask = (message: SettingsMessage) => window.page.bridge.sendSync(SettingsChannel, message);
  return { window, ask, get: () => JSON.parse(ask({ type: SettingsMessageTypes.get })) };
}

beforeEach(() => {
  desktop = new FakeDesktop();
  setDesktop(desktop);
  setErrorReporter({ critical: reported, error: reported, warning: reported, info: reported });
  registerSettingsChannel();
});
afterEach(() => {
  setProxyHost('');
  setConfiguredProxySslVerify();
  setErrorReporter();
  reported.mockReset();
});

test('the proxy comes in parts as it was typed, and is stored as one address', () => {
  const { ask, get } = openWindow();
  const values = get();
  const typed = { url: 'proxy.corp:8080/path', username: 'ann@corp', password: '50%/x', sslVerify: false };
  ask({
    type: SettingsMessageTypes.update,
    values: { ...values, proxyConfig: { ...values.proxyConfig, ...typed } },
  });
  expect(get().proxyConfig).toEqual({ ...typed, url: 'http://proxy.corp:8080', applyToRenderer: true });
  expect(getNetworkMode()).toBe('browser');

  const store = (proxyConfig: object) =>
    ask({
      type: SettingsMessageTypes.update,
      values: { ...values, proxyConfig: { ...values.proxyConfig, ...proxyConfig } },
    });
  store({ url: 'http://bob:pw@other/' });
  expect(get().proxyConfig).toMatchObject({ url: 'http://other', username: 'bob', password: 'pw' });
  store({ url: 'http://[', sslVerify: false });
  expect(reported).toHaveBeenCalledWith(
    'Error saving changes to the Proxy settings',
    expect.any(Error),
    undefined,
  );
  expect(getProxyHostAsUrl()?.host).toBe('other');
  setConfiguredProxySslVerify(false);
  store({ url: '', sslVerify: true });
  expect(getProxyHostAsUrl()).toBeUndefined();
  expect(getConfiguredProxySslVerify()).toBe(true);
});

test('a single setting is read and stored by its name, and an open training session hears of it', () => {
  const { ask } = openWindow();
  const heard = vi.fn();
  const off = onTrainerSettingsSaved(heard);
  const field = 'trainerSettings.autoscroll';
  ask({ type: SettingsMessageTypes.updateField, values: { field, value: false } });
  expect(ask({ type: SettingsMessageTypes.getField, values: { field } })).toBe('false');
  expect(getTrainerSettings()).toMatchObject({ autoscroll: false, autoRelocateWindow: true });
  expect(heard).toHaveBeenCalledWith(getTrainerSettings());
  off();
});

test('reset forgets the proxy, cancel closes the window, foreign pages get nothing', async () => {
  const { window, ask, get } = openWindow();
  setProxyHost('http://proxy');
  ask({ type: SettingsMessageTypes.reset });
  expect(get().proxyConfig.url).toBe('');
  expect(get()).toMatchObject(JSON.parse(ask({ type: SettingsMessageTypes.getFirst })));
  await window.page.load('https://elsewhere.example/');
  expect(ask({ type: SettingsMessageTypes.get })).toBe('');
  await window.page.load('/main/settings');
  ask({ type: SettingsMessageTypes.cancel });
  expect(window.isDestroyed()).toBe(true);
});

test('there is one settings window, a child of the main window', () => {
  const mainWindow = desktop.createWindow({
    width: 9,
    height: 5,
    title: 'vorn',
    bridge: 'local',
    processArgs: [],
  });
  setMainWindow(mainWindow);
  showSettingsWindow();
  showSettingsWindow();
  expect(desktop.windows).toHaveLength(2);
  expect(desktop.windows[1]!.settings.parent).toBe(mainWindow);
});

test('the proxy check makes a real request and says in the language of the user what is wrong', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vorn-texts-'));
  writeTexts(readTexts('resources/texts'), [folder]);
  setLanguage('ja');
  await startTexts(folder);
  rmSync(folder, { recursive: true });
  const target = createServer((_, response) => response.end('here'));
  await new Promise<void>(resolve => target.listen(0, '127.0.0.1', resolve));
  const testServerUrl = `http://127.0.0.1:${(target.address() as AddressInfo).port}/`;
  const proxy = await startPasswordProxy('ann', 'right');
  const { ask, window } = openWindow();
  const check = async (password: string) => {
    const request = { validateAppConnectivity: false, proxyAppTraffic: false, sslVerify: true };
    const proxyUrlString = proxy.url.replace('//', `//ann:${password}@`);
    const values = {
      ...request,
      validateTestConnectivity: true,
      proxyTestTraffic: true,
      testServerUrl,
      proxyUrlString,
    };
    const count = desktop.messageBoxes.length;
    ask({ type: SettingsMessageTypes.testProxy, values });
    await vi.waitFor(() => expect(desktop.messageBoxes).toHaveLength(count + 1));
    return desktop.messageBoxes.at(-1)!;
  };
  expect(await check('right')).toMatchObject({ type: 'info', parent: window, message: '接続できました。' });
  expect(proxy.passed).toEqual([`GET ${testServerUrl}`]);
  expect((await check('wrong')).detail).toContain('ユーザー名またはパスワード');
  target.close();
  proxy.close();
});
