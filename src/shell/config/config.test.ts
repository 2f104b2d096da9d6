/*
 * Checks how addresses are derived, how development is told from release, what pages learn at
 * their start, how long scripts and results are retried, and when Chrome counts as present. One
 * fake desktop stands behind the tests, and fake timers let waits of many seconds pass at once.
 * Environment, timers and console are put back after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeDesktop } from '../../platform/testing/fake-desktop.ts';
import { setDesktop } from '../desktop.ts';
import { getBrowserSettings, setBrowserSettings, setLanguage } from '../settings/settings.ts';
import { hasChrome } from './chrome-check.ts';
import { buildProcessArgs, isRunningInDevServer } from './platform.ts';
import { awaitResult, executeJavaScriptWithRetry } from './retries.ts';
import { addressVariables, serviceAddresses } from './service-addresses.ts';

const desktop = new FakeDesktop();

beforeEach(() => {
  setDesktop(desktop);
  vi.useFakeTimers();
  for (const name of ['log', 'error'] as const) vi.spyOn(console, name).mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

test('three addresses lead to a hosted service, and what a local service tells leads to it', () => {
  const hosted = serviceAddresses({
    VORN_API_URL: 'https://api.corp/v1/',
    VORN_IDENTITY_URL: 'https://login.corp',
    VORN_WEB_APP_URL: 'https://app.corp',
  });
  // The slash at the end is cut off, and the updates address is built in two steps: web
  // application, then "/static", then "/updates".
  expect(hosted).toMatchObject({ api: 'https://api.corp/v1', updates: 'https://app.corp/static/updates' });
  expect(serviceAddresses(addressVariables(hosted))).toEqual(hosted);
});

test.each([
  ['1', true, true],
  ['01', true, true],
  ['true', false, false],
  [undefined, true, false],
  [undefined, false, true],
])('DESKTOP_IS_DEV %s, packaged %s: in development %s', (flag, isPackaged, expected) => {
  // The flag is read as a number: "01" becomes 1, "true" becomes NaN and so is not 1. Undefined
  // unsets the variable, and then isPackaged decides.
  vi.stubEnv('DESKTOP_IS_DEV', flag);
  desktop.isPackaged = isPackaged;
  expect(isRunningInDevServer()).toBe(expected);
});

test('a page is told its language, then what kind of window it is in', () => {
  setLanguage('ja');
  expect(buildProcessArgs()).toEqual(['lang=ja']);
  expect(buildProcessArgs(true, true)).toEqual([
    'lang=ja',
    '_vornDesktopTrainer',
    '_vornTrainerGuidedWalkthrough',
  ]);
});

test('scripts are tried again for 30 seconds', async () => {
  const { page } = desktop.createWindow({ width: 1, height: 1, title: '', bridge: 'local', processArgs: [] });
  let failures = 3;
  page.answer = () => {
    if (failures-- > 0) throw new Error('loading');
    return 'done';
  };
  const done = executeJavaScriptWithRetry(page, 'x');
  // Tries at 0, 1000 and 2000 ms fail; the one at 3000 ms succeeds.
  await vi.advanceTimersByTimeAsync(3000);
  expect(await done).toBe('done');

  failures = 1000;
  const started = Date.now();
  // The expectation is attached before the clock moves, or the rejection would for a while have
  // nobody to handle it.
  const failed = expect(executeJavaScriptWithRetry(page, 'x')).rejects.toThrow('loading');
  await vi.runAllTimersAsync();
  await failed;
  // Thirty pauses of 1000 ms make up the 30,000, and then the task's own last error is thrown.
  expect(Date.now() - started).toBe(30_000);
});

test('a result is awaited until its time is over, and no failure ends the waiting earlier', async () => {
  let tries = 0;
  const third = awaitResult(() => (++tries < 3 ? Promise.reject(new Error('not yet')) : 'here'), 5000);
  // The pauses double from 200 ms, so the third try comes at 200 + 400 = 600 ms.
  await vi.advanceTimersByTimeAsync(600);
  expect(await third).toBe('here');

  tries = 0;
  const never = vi.fn();
  const fail = () => Promise.reject(new Error(`try ${++tries}`));
  // For 20,000 ms there are 23 retries, whose pauses add up to 21,400 ms, so the time runs out
  // before the tries do.
  const late = awaitResult(fail, 20_000).catch(never);
  await vi.advanceTimersByTimeAsync(19_999);
  expect(never).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  await late;
  expect(never).toHaveBeenCalledWith(new Error('Timeout waiting for result'));
});

test('Chrome is there when the user has named one or one is installed', () => {
  // Where nothing is installed in the usual places.
  vi.stubGlobal('process', { ...process, platform: 'aix', env: { PATH: '' } });
  expect(hasChrome()).toBe(false);
  // Node's own executable serves as a file that surely exists.
  process.env.CHROME_PATH = process.execPath;
  expect(hasChrome()).toBe(true);
  // Emptied first, so that the path in the settings alone can account for the answer.
  process.env.CHROME_PATH = '';
  setBrowserSettings({ ...getBrowserSettings(), path: '/nowhere' });
  expect(hasChrome()).toBe(true);
  setBrowserSettings();
  vi.unstubAllGlobals();
});
