/*
 * Runs the real logging against a temporary folder and reads back the files it wrote. Each test
 * calls the start helper, which catches what still reaches the console, then logs and compares
 * lines. The last test also calls the functions that remove secrets directly. Console, log level
 * and folder are shared, so they are put back after each test.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeDesktop } from '../../platform/testing/fake-desktop.ts';
import { setDesktop } from '../desktop.ts';
import { logRunnerLine, logsDir, mobileConnectionLogger, setCliLogLevel, startLogging } from './logging.ts';
import { recordWithoutSecrets, withoutSecrets } from './secrets.ts';

const desktop = new FakeDesktop();
let stop: () => void;
let echo: string[];

const lines = (name = 'vornApp.log') => readFileSync(join(logsDir(), name), 'utf8').trimEnd().split('\n');
/**
 * Cuts off time and version, which differ between runs, and keeps the level.
 */
const told = () => lines().map(line => line.replace(/^\[.*?\] \(.*?\) /, ''));

function start() {
  echo = [];
  for (const name of ['debug', 'info', 'warn', 'error'] as const) {
    // The spies have to be in place before logging starts, so that they catch what it passes on to
    // the console.
    vi.spyOn(console, name).mockImplementation(line => void echo.push(line));
  }
  stop = startLogging();
}

beforeEach(() => {
  // A fresh folder for each test, set before logging starts, keeps earlier lines out of the
  // counts.
  desktop.paths.userData = mkdtempSync(join(tmpdir(), 'vorn-log-'));
  desktop.isPackaged = true;
  setDesktop(desktop);
});
afterEach(() => {
  // Logging stops before the spies are restored and the folder is removed, so nothing writes there
  // afterwards.
  stop();
  setCliLogLevel('debug');
  vi.restoreAllMocks();
  vi.useRealTimers();
  rmSync(desktop.paths.userData, { recursive: true });
});

test('the console writes to the log, each line once, with time, version and level', () => {
  // Months count from 0, so 3 is April; the single digits and the 92 milliseconds show the padding
  // with zeros.
  vi.useFakeTimers({ now: new Date(2025, 3, 9, 14, 3, 7, 92) });
  start();
  console.log('Page %s has', 'A', { steps: 3 });
  console.debug('not in a packaged build');
  console.error('Failed', new Error('no page'));
  expect(lines()[0]).toBe('[2025-04-09 14:03:07.092] (1.0.0) [info] App starting...');
  expect(told().slice(1, 3)).toEqual(['[info] Page A has { steps: 3 }', '[error] Failed Error: no page']);
  // Whoever started the application in a terminal reads there only what went wrong.
  expect(echo).toEqual([expect.stringContaining('[error] Failed Error: no page')]);
  mobileConnectionLogger.warn('slow device');
  // The second line is the greeting that opening a log writes.
  expect(lines('mobileConnection.log')).toHaveLength(2);
});

test('in development the log takes debug lines, and goes on where the last run ended', () => {
  desktop.isPackaged = false;
  start();
  console.debug('detail');
  // Stopping leaves the file in place, and the next start appends to it.
  stop();
  start();
  expect(told()).toEqual(['[info] App starting...', '[debug] detail', '[info] App starting...']);
});

test('lines of test runs pass from the chosen level on', () => {
  start();
  logRunnerLine('no level');
  setCliLogLevel('warn');
  logRunnerLine('info', { logLevel: 'info' });
  logRunnerLine('error', { logLevel: 'error' });
  // An unknown level passes even though "warn" is set, and is written as info.
  logRunnerLine('odd', { logLevel: 'loud' });
  expect(told().slice(1)).toEqual([
    '[info] *** Runner log line *** - no level - metadata: {}',
    '[error] *** Runner log line *** - error - metadata: {"logLevel":"error"}',
    '[info] ** Runner log line ** - odd - metadata: {"logLevel":"loud"}',
  ]);
});

test('secrets do not reach a log', () => {
  start();
  const token = 'eyJhbGciOi.eyJzdWIiOi.c2ln';
  // The password contains an @ itself, so the removal has to reach the last one before the host.
  // Of the query only the code goes; the page number stays.
  console.log(`to http://ann:p@%24s@proxy:80/?code=abc&page=2`, {
    accessToken: token,
    authorization: 'Basic YTpi',
  });
  // The escaped quote must not end the password early, or its rest would stay in the line.
  console.log(token, 'Bearer 0123456789', '{"password":"a\\"b","name":"Ann"}');
  // Here the secret's key is an ordinary word, "value", so its neighbour decides: X-Api-Key and
  // Cookie are hidden, Accept is not.
  console.log('{"headers":[{"name":"X-Api-Key","value":"a1"},{"name":"Accept","value":"b2"}]}', [
    { key: 'Cookie', value: 'c=3' },
  ]);
  expect(told().slice(1)).toEqual([
    "[info] to http://proxy:80/?code=[removed]&page=2 { accessToken: '[removed]', authorization: '[removed]' }",
    '[info] [removed] Bearer [removed] {"password":"[removed]","name":"Ann"}',
    `[info] {"headers":[{"name":"X-Api-Key","value":"[removed]"},{"name":"Accept","value":"b2"}]} [ { key: 'Cookie', value: '[removed]' } ]`,
  ]);
  // The plural "tokens" is a mere count and stays.
  expect(recordWithoutSecrets({ Cookie: 'a=b', body: [{ api_key: 1, tokens: 3 }] })).toEqual({
    Cookie: '[removed]',
    body: [{ api_key: '[removed]', tokens: 3 }],
  });
  // Credentials and variables have names of their owners' choice.
  const given = {
    name: 'Ann',
    properties: { pin: '1234' },
    inputs: [{ name: 'card', default_value: '4111' }],
  };
  // Everything under properties and each default value goes, whatever its name; the plain names
  // stay.
  expect(recordWithoutSecrets({ data: [given] })).toEqual({
    data: [
      {
        name: 'Ann',
        properties: { pin: '[removed]' },
        inputs: [{ name: 'card', default_value: '[removed]' }],
      },
    ],
  });
  const started = performance.now();
  // About 800,000 letters of beginnings that look like secrets but are never completed.
  withoutSecrets(
    `${'token'.repeat(50_000)}${'eyJ'.repeat(50_000)}${'?a'.repeat(50_000)}${'name:"'.repeat(50_000)}`,
  );
  // Patterns that go back over what they have read would take minutes.
  expect(performance.now() - started).toBeLessThan(10_000);
});
