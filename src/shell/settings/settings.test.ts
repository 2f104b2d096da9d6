import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setErrorReporter } from '../../model/page/reporting.ts';
import { LoggingType } from '../channels/settings.ts';
import type { CredentialStore } from './credential-store.ts';
import {
  getApplyProxySettingsToRendererWithRetries,
  getAuthSession,
  getProxyHostAsUrl,
  setApplyProxySettingsToRenderer,
  setAuthSession,
  setProxyHost,
} from './secret-settings.ts';
import {
  getBrowserPath,
  getExtraHttpHeadersAsObject,
  getLanguage,
  getLoggingSettings,
  getMainWindowConfig,
  getTrainerSettings,
  setExtraHttpHeaders,
  setMainWindowConfig,
  setNetworkLogging,
  setTrainerSettings,
} from './settings.ts';
import { failureOf } from './settings-store.ts';
import { configStore, encryptedConfigStore, openSettings } from './stores.ts';

let folder: string;
let warnings: string[];
const reported = vi.fn();

/** The system's store for as long as `isOpen` says so. */
class Credentials implements CredentialStore {
  isOpen = true;
  private readonly secrets = new Map<string, string>();

  async get(service: string, account: string) {
    if (!this.isOpen) throw new Error('locked');
    return this.secrets.get(`${service} ${account}`);
  }
  async set(service: string, account: string, secret: string) {
    if (!this.isOpen) throw new Error('locked');
    this.secrets.set(`${service} ${account}`, secret);
  }
}

const session = {
  accessToken: 'access',
  isLoginRefresh: false,
  accessTokenIssuedAtSeconds: 1,
  accessTokenExpiresAtSeconds: 2,
  refreshToken: 'refresh-me',
};

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vorn-settings-'));
  warnings = [];
  for (const name of ['log', 'warn', 'error'] as const) {
    vi.spyOn(console, name).mockImplementation(text => void (name === 'log' || warnings.push(text)));
  }
  setErrorReporter({ critical: reported, error: reported, warning: reported, info: reported });
});
afterEach(() => {
  rmSync(folder, { recursive: true });
  setErrorReporter();
  vi.useRealTimers();
  vi.restoreAllMocks();
  reported.mockReset();
});

test('settings survive a restart, the secrets among them unreadable on disk', async () => {
  const credentials = new Credentials();
  await openSettings(folder, credentials);
  setMainWindowConfig({ width: 1200, height: 700 });
  setNetworkLogging('networkRequests', LoggingType.verbose);
  setAuthSession(session);
  setProxyHost('http://ann:pass@proxy:8080');

  const files = readdirSync(folder).map(name => readFileSync(join(folder, name), 'utf8'));
  expect(files).toHaveLength(2);
  expect(files.join()).not.toMatch(/refresh-me|ann|pass|8080/);

  await openSettings(folder, credentials);
  expect(getMainWindowConfig()).toEqual({ width: 1200, height: 700 });
  expect(getLoggingSettings()).toEqual({ networkRequests: 'verbose' });
  expect(await getAuthSession()).toEqual(session);
  expect(getProxyHostAsUrl()?.host).toBe('proxy:8080');
  expect(warnings).toEqual([]);

  setAuthSession(undefined);
  setProxyHost('');
  await openSettings(folder, credentials);
  expect(await getAuthSession()).toBeUndefined();
  expect(getProxyHostAsUrl()).toBeUndefined();
});

test('without a credential store secrets last as long as the run, and the log says so', async () => {
  vi.useFakeTimers();
  const credentials = new Credentials();
  await openSettings(folder, credentials);
  setAuthSession(session);

  credentials.isOpen = false;
  await openSettings(folder, credentials);
  expect(warnings).toEqual([expect.stringContaining('credential store is not available')]);
  setAuthSession({ ...session, accessToken: 'second log-in' });
  const held = getAuthSession();
  await vi.runAllTimersAsync();
  expect((await held)?.accessToken).toBe('second log-in');

  // The first log-in must not come back when the store does.
  credentials.isOpen = true;
  await openSettings(folder, credentials);
  expect(await getAuthSession()).toBeUndefined();
});

test('a credential store that opens late gives what is stored and takes what was set meanwhile', async () => {
  const credentials = new Credentials();
  await openSettings(folder, credentials);
  setApplyProxySettingsToRenderer(false);

  credentials.isOpen = false;
  await openSettings(folder, credentials);
  setProxyHost('proxy:81');
  setTimeout(() => {
    credentials.isOpen = true;
  }, 100);
  expect(await getApplyProxySettingsToRendererWithRetries()).toBe(false);

  await openSettings(folder, credentials);
  expect(getProxyHostAsUrl()?.port).toBe('81');
});

test('a damaged file is kept aside and the application starts anew', async () => {
  const credentials = new Credentials();
  await openSettings(folder, credentials);
  const { path } = configStore;
  writeFileSync(path, '{"mainWindow": {"wid');
  await openSettings(folder, credentials);
  expect(getMainWindowConfig()).toBeUndefined();
  expect(readFileSync(configStore.damagedCopy!, 'utf8')).toBe('{"mainWindow": {"wid');
  expect(existsSync(path)).toBe(true);
});

test('what is of another kind than the setting counts as not set', async () => {
  await openSettings(folder, new Credentials());
  const strange = {
    language: 5,
    browser: 'x',
    extraHttpHeaders: [null, { key: 'x-a', value: '1' }],
    trainer: { autoscroll: 'no', alwaysOnTop: true },
    mainWindow: null,
  };
  writeFileSync(configStore.path, JSON.stringify(strange));
  expect([getLanguage(), getBrowserPath(), getMainWindowConfig()]).toEqual([
    expect.any(String),
    '',
    undefined,
  ]);
  expect(getExtraHttpHeadersAsObject()).toEqual({ 'x-a': '1' });
  expect(getTrainerSettings()).toMatchObject({ autoscroll: true, alwaysOnTop: true });
});

test('a write that fails is reported and logged, and never thrown', async () => {
  await openSettings(folder, new Credentials());
  setMainWindowConfig({ width: 1, height: 1 });
  const path = configStore.path;
  configStore.open(join(path, 'below-a-file.json'));
  expect(failureOf(() => setMainWindowConfig({ width: 2, height: 2 }))).toMatchObject({ code: 'ENOTDIR' });
  const message =
    'Failed to update config file [below-a-file.json] for key: [mainWindow]. Value is undefined: false';
  expect(warnings).toContain(message);
  expect(reported).toHaveBeenCalledWith(message, expect.any(Error), undefined);
  configStore.open(path);
  expect(getMainWindowConfig()).toEqual({ width: 1, height: 1 });
});

test('fields that a form does not know stay as they were; disabled headers are not sent', async () => {
  await openSettings(folder, new Credentials());
  setTrainerSettings({ autoscroll: false });
  setTrainerSettings({ alwaysOnTop: true });
  expect(getTrainerSettings()).toMatchObject({ alwaysOnTop: true, autoscroll: false, ignoreIframes: false });
  const row = { value: '1', description: '' };
  setExtraHttpHeaders([
    { ...row, key: 'x-a', disabled: false },
    { ...row, key: 'x-b', disabled: true },
  ]);
  expect(getExtraHttpHeadersAsObject()).toEqual({ 'x-a': '1' });
});

test('what was written together with a setting that fails is as it was before', async () => {
  await openSettings(folder, new Credentials());
  setMainWindowConfig({ width: 1, height: 1 });
  // Nothing can take the place of a folder.
  rmSync(encryptedConfigStore.path, { force: true });
  mkdirSync(encryptedConfigStore.path);
  const failure = failureOf(() => {
    setMainWindowConfig({ width: 2, height: 2 });
    setProxyHost('http://proxy.example');
  });
  expect(failure).toBeTruthy();
  expect(getMainWindowConfig()).toEqual({ width: 1, height: 1 });
});
