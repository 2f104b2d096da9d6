import { execFileSync } from 'node:child_process';
import { resolve } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type RunningServer, startAutomationServer } from './automation-server.ts';
import { parsePageSource } from './page-source.ts';
import { ServerConnection } from './server-connection.ts';
import { WebDriver } from './webdriver.ts';

/** Its drivers are among the packages of this project: one for an app that is described in XML. */
const home = resolve('.');

let server: RunningServer;
let connection: ServerConnection;
let driver: WebDriver;
let sessionId: string;

const alwaysMatch = {
  platformName: 'Fake',
  'appium:automationName': 'Fake',
  'appium:deviceName': 'Fake',
  'appium:app': resolve('src/execution/mobile/notes-app.xml'),
};
const wish = { capabilities: { alwaysMatch, firstMatch: [{}] } };

beforeAll(async () => {
  server = await startAutomationServer(home);
  connection = new ServerConnection({ url: server.url });
  const session = await connection.call<{ sessionId: string }>('POST', '/session', wish);
  sessionId = session.sessionId;
  driver = new WebDriver(connection, sessionId, false);
});
afterAll(() => server.stop());

test('reads the screen, finds what is on it and types', async () => {
  expect(
    Buffer.from(await driver.takeScreenshot(), 'base64')
      .subarray(1, 4)
      .toString(),
  ).toBe('PNG');
  const elements = Object.values(parsePageSource(await driver.getPageSource()));
  const save = elements.find(({ id }) => id === 'save')!;
  expect(save).toMatchObject({ type: 'MockButton', x: 20, y: 150, width: 360, height: 50 });

  const field = (await driver.findElement('xpath', '//MockInputField'))!;
  await field.sendKeys('Milk');
  expect(await field.getAttribute('value')).toBe('Milk');
  await field.clear();
  expect(await field.getAttribute('value')).toBe('');
  expect(await driver.findElement('xpath', '//MockSlider')).toBeUndefined();
  expect(await driver.findElements('xpath', '//MockSlider')).toEqual([]);
});

test('only who knows the server’s path can use it, and no command line tells it', async () => {
  const { origin, pathname } = new URL(server.url);
  const stranger = new ServerConnection({ url: origin });
  await expect(stranger.call('POST', '/session', wish)).rejects.toMatchObject({ kind: 'unknown command' });
  const lines = execFileSync('sh', ['-c', 'cat /proc/[0-9]*/cmdline 2> /dev/null; true'], {
    encoding: 'utf8',
  });
  expect(lines).toContain('appium');
  expect(lines).not.toContain(pathname);
});

test('turns, touches and looks into web views', async () => {
  expect(await driver.getOrientation()).toBe('PORTRAIT');
  await driver.setOrientation('LANDSCAPE');
  expect(await driver.getOrientation()).toBe('LANDSCAPE');
  await driver.touch({
    points: [
      { x: 200, y: 600 },
      { x: 200.4, y: 200 },
    ],
    restMs: 100,
  });
  expect(await driver.getContexts()).toContain('WEBVIEW_1');
  await driver.switchContext('WEBVIEW_1');
  await driver.switchContext('NATIVE_APP');
});

test('a refusal keeps the words of the server; one that has gone is told from it', async () => {
  await expect(driver.execute('mobile: doesNotExist')).rejects.toMatchObject({
    kind: 'unsupported operation',
  });
  await connection.call('DELETE', `/session/${sessionId}`);
  await expect(driver.takeScreenshot()).rejects.toThrow('ECONNREFUSED');
  await server.stop();
  await expect(driver.takeScreenshot()).rejects.toThrow('ECONNREFUSED');
});
