import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { askForToken } from '../../test/log-in.ts';
import { startPasswordProxy } from '../../test/password-proxy.ts';
import { type RunningShell, type ShellOptions, startRunningShell } from '../../test/running-shell.ts';
import { type RunningService, startService } from '../service/service.ts';
import {
  b64EncodeUnicodeNodeOrBrowser,
  encodeTestConfigAsParamsForParsedUrlProtocol,
} from './channels/test-config-links.ts';
import type { TestBrowserSessions } from './surroundings.ts';

const build = join(import.meta.dirname, '../../dist');
const folder = mkdtempSync(join(tmpdir(), 'shell-'));
const secrets = new Map<string, string>();
const lifetimes = { accessSeconds: 3600, refreshSeconds: 86_400 };
const startSession = vi.fn(async () => {});
const testBrowser = {
  startSession,
  getTrainingWindow: () => undefined,
  isTrainingWindowActive: () => false,
  disableTrainingWindow: () => {},
  enableTrainingWindow: () => {},
} as unknown as TestBrowserSessions;

let service: RunningService;
let app: RunningShell;

const serve = (port?: number) =>
  startService({
    dataFolder: join(folder, 'service'),
    webApplicationFolder: join(build, 'web-application'),
    staticFolder: join(build, 'static'),
    sampleShopFolder: join(build, 'sample-shop'),
    lifetimes,
    ...(port && { port }),
  });

async function start(more: Partial<ShellOptions> = {}): Promise<void> {
  app = await startRunningShell({
    folder,
    secrets,
    addresses: service.addresses,
    surroundings: { testBrowser },
    ...more,
  });
}

/** Waits until the web application shows the text. */
const shows = (text: string) =>
  app.person.until(`document.body.innerText.includes(${JSON.stringify(text)})`, app.view());
/** Waits until a message box of the main window does. */
const tells = (text: string) =>
  app.person.until(`document.querySelector('.box')?.innerText.includes(${JSON.stringify(text)})`);

async function logIn(decision = 'allow'): Promise<void> {
  await app.person.click('.log-in button.primary', app.view());
  await app.clickInBrowser('/identity/authorize', `button[value=${decision}]`);
}

/** The application's files in which a text stands, as bytes of either encoding that browsers write. */
const filesWith = (text: string) =>
  readdirSync(join(folder, 'vorn'), { recursive: true, encoding: 'utf8' }).filter(name => {
    const path = join(folder, 'vorn', name);
    if (!statSync(path).isFile()) return false;
    const content = readFileSync(path);
    return content.includes(text) || content.includes(Buffer.from(text, 'utf16le'));
  });

beforeAll(async () => {
  service = await serve();
  await start();
});
afterAll(async () => {
  await app.end();
  await service.close();
  if (!process.env.VORN_SCREENSHOTS) rmSync(folder, { recursive: true, force: true });
});
afterEach(async () => {
  // Shown when a test fails, and of use to whoever looks at the screens.
  if (process.env.VORN_SCREENSHOTS) {
    const name = expect.getState().currentTestName!.replace(/\W+/g, '-').slice(0, 60);
    await app.person.screenshot(join(process.env.VORN_SCREENSHOTS, `${name}.png`));
  }
});

test('who refuses the log-in in the browser is told so, and one click logs in', async () => {
  await shows('Log in');
  await logIn('refuse');
  await tells('The log-in was not granted');
  await app.person.press('Enter');
  await app.person.until(`!document.querySelector('.box')`);
  await logIn();
  await shows('Sample workspace');
  expect(await app.getAccessToken()).toMatch(/^ey/);
});

test('the web application starts a training session, and so does a link', async () => {
  await app.person.click('aside button.primary', app.view());
  await app.person.click('input[name=name]', app.view());
  await app.person.type('Order');
  await app.person.click('form button.primary', app.view());
  await expect.poll(() => startSession.mock.calls.length).toBe(1);
  const wanted = { testType: 'browser', testName: 'Order', url: `${service.addresses.sampleShop}/` };
  expect(startSession).toHaveBeenCalledWith('new', expect.objectContaining(wanted));

  const config = { testId: 't1', organizationId: 'o1', url: 'https://shop.example/', testName: '注文' };
  const query = encodeTestConfigAsParamsForParsedUrlProtocol(config, b64EncodeUnicodeNodeOrBrowser);
  await app.view().run(`location.assign(${JSON.stringify(`vorn-app://editTest?${query}`)})`);
  await tells('https://shop.example/');
  expect(startSession).toHaveBeenCalledOnce();
  await app.person.click('.box button:last-child');
  await expect.poll(() => startSession.mock.calls.at(-1)).toEqual(['edit', config]);
});

test('a link opens its page in the application that runs already', async () => {
  const path = '/workspaces/w1/train/tests/t1/current?branch=a%26b';
  const handOver = (path: string) =>
    app.handOver(join(folder, 'vorn'), [`vorn-app://openLink?${new URLSearchParams({ appPath: path })}`]);
  await handOver(path);
  await expect.poll(() => app.view().url()).toBe(`${service.addresses.webApplication}${path}`);
  await handOver('.evil.example/');
  await shows('Sample workspace');
  expect(app.view().url()).toBe(`${service.addresses.webApplication}${path}`);
});

test('the web application comes back after its process has died', async () => {
  const before = app.view();
  app.person.crash(before);
  await expect.poll(() => app.view() === before).toBe(false);
  await shows('Sample workspace');
  expect(app.view().url()).toBe(before.url());
  expect(await app.getAccessToken()).toMatch(/^ey/);
});

test('a download never takes the place of another file', async () => {
  const target = join(folder, 'downloads', 'notes (1).txt');
  const openFolder = vi.spyOn(app.desktop, 'openFolder').mockResolvedValueOnce(false);
  writeFileSync(join(folder, 'downloads', 'notes.txt'), 'mine');
  await app.view().run(`Object.assign(document.createElement('a'), {
    href: URL.createObjectURL(new Blob(['new'])), download: 'notes.txt' }).click()`);
  await expect.poll(() => existsSync(target) && readFileSync(target, 'utf8')).toBe('new');
  expect(readFileSync(join(folder, 'downloads', 'notes.txt'), 'utf8')).toBe('mine');
  await expect.poll(() => openFolder.mock.calls.length).toBe(1);
  // Where nothing shows folders, the person reads where the file is.
  await tells('notes (1).txt');
  await app.person.press('Enter');
  await app.person.until(`!document.querySelector('.box')`);
});

test('an update is told of above the web application, until the user puts it off', async () => {
  await app.autoUpdater.announce(app.buildFakeUpdateInfo(true, {}));
  const { page } = app.window;
  await app.person.until(`document.body.innerText.includes('1.1.0')`, page);
  await app.person.click('main > :last-child', page);
  await expect.poll(() => app.shell.notificationBarShown).toBe(false);
});

test('after a restart the user is still logged in, and settings are as they were', async () => {
  await app.view().run(`document.querySelector('header [aria-label=Language]').focus()`);
  await app.person.press('ArrowDown');
  await expect.poll(() => app.getLanguage()).toBe('ja');
  // A hosted web application may keep its log-in where browsers keep things.
  await app.view().run(`localStorage.kept = sessionStorage.kept = 'what a page keeps'`);
  const { accessToken, refreshToken } = app.mainAuthenticator.authSession!;
  await app.end();
  for (const secret of [accessToken, refreshToken!, 'what a page keeps']) {
    expect(filesWith(secret)).toEqual([]);
  }
  // So little is worth a warning.
  Object.assign(lifetimes, { refreshSeconds: 240 });
  await start();
  await shows('ログアウト');
});

test('the user is warned once before the session ends, and then logs in again', async () => {
  await tells('セッションの有効期限が近づいています');
  await app.mainAuthenticator.checkAuthAndWarn();
  await app.person.press('Escape');
  await app.person.until(`!document.querySelector('.box')`);
  app.mainAuthenticator.authSession!.refreshTokenExpiresAtSeconds = 1;
  await app.mainAuthenticator.checkAuthAndWarn();
  await shows('ログイン');
  Object.assign(lifetimes, { refreshSeconds: 86_400 });
  await logIn();
  await shows('ログアウト');
});

test('who logs out stays logged out, and a damaged settings file is told of', async () => {
  const { refreshToken } = app.mainAuthenticator.authSession!;
  await app.person.click('header button:last-child', app.view());
  await shows('ログイン');
  await expect.poll(() => app.mainAuthenticator.authSession).toBeUndefined();
  await app.end();
  expect(filesWith(refreshToken!)).toEqual([]);
  const renewal = { grant_type: 'refresh_token', refresh_token: refreshToken! };
  expect(await askForToken(service.addresses, renewal)).toMatchObject({ error: 'invalid_grant' });
  writeFileSync(join(folder, 'vorn', 'vorn-app-1.json'), '{"language":');
  await start();
  await shows('Log in');
  expect(await app.getAccessToken()).toBeUndefined();
  await tells('vorn-app-1.json.damaged');
  await app.person.press('Enter');
  await app.person.until(`!document.querySelector('.box')`);
});

async function openPreferences(tab: number) {
  await app.person.press('Control+,');
  await expect.poll(() => app.desktop.allWindows().at(-1)?.title).toBe('Preferences');
  const window = app.desktop.allWindows().at(-1)!;
  const person = new app.Person(window);
  await person.click(`[role=tab]:nth-of-type(${tab})`, window.page);
  const click = (selector: string) => person.click(selector, window.page);
  return { window, click, type: (text: string) => person.type(text) };
}

test('all of it goes through a proxy that asks for a password', async () => {
  const proxy = await startPasswordProxy('ann@corp', '50%');
  const { window, click, type } = await openPreferences(2);
  await click('[name=networkConfig][value=node]');
  for (const [name, text] of [
    ['url', proxy.url],
    ['username', 'ann@corp'],
    ['password', '50%'],
  ]) {
    await click(`[name="proxyConfig.${name}"]`);
    await type(text!);
  }
  await click('button[type=submit]');
  await expect.poll(() => app.hydrateProxyConfig().password).toBe('50%');
  window.close();
  // The browser itself asks before a page's first request to an address elsewhere: the proxy may ask it first of all.
  let asked = 0;
  const passed = async () => {
    const address = JSON.stringify(`${service.addresses.api}/self?${++asked}`);
    await app.view().run(`fetch(${address}, { headers: { 'x-first': '1' } }).catch(() => {})`);
    return proxy.passed.join();
  };
  await expect.poll(passed).toMatch(/OPTIONS .*GET /);
  proxy.passed.length = 0;
  await app.end();
  expect(readFileSync(join(folder, 'vorn', 'vorn-app-1-encrypted.json'), 'utf8')).not.toContain('ann');

  await start();
  await shows('Log in');
  await logIn();
  await shows('Log out');
  const { webApplication, identity, api } = service.addresses;
  const sent = proxy.passed.join('\n');
  for (const address of [`${webApplication}/`, `${identity}/token`, `${api}/self`]) {
    expect(sent).toContain(address);
  }
  // The browser has nothing to ask of its maker.
  expect(proxy.passed.filter(line => !/localhost|127\.0\.0\.1/.test(line))).toEqual([]);

  const preferences = await openPreferences(1);
  await preferences.click('[role=tabpanel]:not([hidden]) > :last-child button');
  await preferences.click('button[type=submit]');
  await expect.poll(() => app.hydrateProxyConfig().url).toBe('');
  proxy.close();
  await expect
    .poll(() =>
      app
        .view()
        .load(service.addresses.webApplication)
        .then(() => 'there', String),
    )
    .toBe('there');
  await shows('Log out');
});

test('when the service is lost the user is told, and can try again', async () => {
  const port = Number(new URL(service.addresses.api).port);
  await service.close();
  app.view().reload();
  await shows("vorn can't be reached");
  service = await serve(port);
  await app.person.click('button', app.view());
  await shows('Log out');
});
