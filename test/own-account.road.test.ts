/*
 * Runs the application as an ordinary account has it: with the start script, real processes and
 * the system's own way of opening links. All settings lie in a temporary home, and the processes
 * find it through the XDG variables they inherit, so these are set before anything starts. A
 * script stands in for the person's browser and only writes down the address it is given, which
 * the log-in test then opens in a browser it can steer.
 */
import { execFile, spawn } from 'node:child_process';
import {
  chmodSync,
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { ChromeWindow } from '../src/platform/chrome/chrome-window.ts';
import { startBuiltService } from './built-service.ts';
import { launchChromium } from './chromium.ts';
import { startWalk } from './walk.ts';

/** Root has no browser that would start for it, and sees no warning of one. */
const isOrdinary = process.platform === 'linux' && process.getuid?.() !== 0;

const home = mkdtempSync(join(tmpdir(), 'account-'));
/** The address that the system has given to the person's browser. */
const asked = join(home, 'asked');

/** Settings beside those of the account that runs the tests, with another browser in them. */
beforeAll(() => {
  process.env.XDG_CONFIG_HOME = home;
  process.env.XDG_CACHE_HOME = join(home, 'cache');
  process.env.XDG_DATA_HOME = join(home, 'share');
  const applications = join(home, 'share/applications');
  mkdirSync(applications, { recursive: true });
  const browser = join(home, 'browser');
  // Writes to a second name and then renames, so the file appears only with the whole address in
  // it. The test polls for the file and reads it at once.
  const keepAddress = `#!/bin/sh\nprintf %s "$1" > '${asked}-' && mv '${asked}-' '${asked}'\n`;
  writeFileSync(browser, keepAddress, { mode: 0o755 });
  const entry = `[Desktop Entry]\nType=Application\nName=Own browser\nExec=${browser} %u\n`;
  writeFileSync(join(applications, 'own-browser.desktop'), entry);
  // Makes the script the handler of http links: this list is looked up in the config folder, the
  // entry it names in applications under the data folder.
  const choice = '[Default Applications]\nx-scheme-handler/http=own-browser.desktop\n';
  writeFileSync(join(home, 'mimeapps.list'), choice);
});
// Tries again if a process that is just ending still writes into the folder.
afterAll(() => rmSync(home, { recursive: true, force: true, maxRetries: 10 }));

function start() {
  const child = spawn(process.execPath, ['scripts/start.mjs'], { stdio: ['ignore', 'pipe', 'ignore'] });
  let output = '';
  child.stdout.on('data', data => {
    output += data;
  });
  // Resolves with all the output collected up to the exit, whatever the exit code.
  return { child, ended: new Promise<string>(resolve => child.once('exit', () => resolve(output))) };
}

/** Of each process that runs the program. */
const argumentsOf = (program: string): string[][] =>
  readdirSync('/proc').flatMap(id => {
    // A process may end between the listing and the read, and some entries of /proc are no
    // processes. Both make the read throw and count as no match.
    try {
      // Zero bytes separate the arguments, and includes compares whole ones, so a longer path that
      // contains the program does not match.
      const args = readFileSync(`/proc/${id}/cmdline`, 'utf8').split('\0');
      return args.includes(program) ? [args] : [];
    } catch {
      return [];
    }
  });

test('a second start brings the application that runs to the front, and ends', async () => {
  const first = start();
  // The second start must not come before the first application has taken its place.
  await expect.poll(() => existsSync(join(home, 'vorn/instance'))).toBe(true);
  expect(await start().ended).toContain('vorn runs already');
  // A signal would open a debugger without a password to the whole machine.
  for (const program of ['dist/main/main.js', 'dist/service/main.js']) {
    const all = argumentsOf(program);
    // With an empty list the loop below would pass without having checked anything.
    expect(all.length).toBeGreaterThan(0);
    for (const args of all) expect(args).toContain('--disable-sigusr1');
  }
  first.child.kill('SIGINT');
  await first.ended;
  expect(existsSync(join(home, 'share/vorn/service/service.sqlite'))).toBe(true);
  // The mask leaves the permission bits: 0o40700 becomes 0o700, a folder for its owner alone.
  expect(statSync(join(home, 'vorn')).mode & 0o777).toBe(0o700);
});

test.runIf(isOrdinary)('who may not write to the checkout reads what to do', async () => {
  const checkout = join(home, 'checkout');
  cpSync('scripts', join(checkout, 'scripts'), { recursive: true });
  cpSync('package-lock.json', join(checkout, 'package-lock.json'));
  // May be read and entered but not written to. Root is not bound by this, hence the condition on
  // the test.
  chmodSync(checkout, 0o500);
  const refused = promisify(execFile)(process.execPath, [join(checkout, 'scripts/start.mjs')]);
  const message = `vorn may not write to ${checkout}. Make its folder yours with "sudo chown -R`;
  await expect(refused).rejects.toMatchObject({ code: 1, stderr: expect.stringContaining(message) });
  // Without the right to write, afterAll could not delete what is in the folder.
  chmodSync(checkout, 0o700);
});

/** What stands above a page: tabs, address, and a bar where the browser warns of something. */
const abovePage = 'outerHeight - innerHeight';

/** Of a browser that somebody has started without any wish. */
async function usuallyAbovePage(): Promise<unknown> {
  // Puppeteer's automation switch would bring a bar of its own and falsify the height; without a
  // default viewport the page keeps the size of its window.
  const browser = await launchChromium({
    headless: false,
    defaultViewport: null,
    ignoreDefaultArgs: ['--enable-automation'],
  });
  const [page] = await browser.pages();
  const height = await page!.evaluate(abovePage);
  await browser.close();
  return height;
}

test.runIf(isOrdinary)(
  'the log-in comes back from the own browser, and no page has a warning above it',
  async () => {
    const service = await startBuiltService(home);
    const { addresses } = service;
    const walk = await startWalk({ folder: home, secrets: new Map(), addresses, usesOtherPrograms: true });
    const { webApplication } = walk;
    await webApplication.press('Log in');
    await expect.poll(() => existsSync(asked)).toBe(true);
    const ownBrowser = await launchChromium();
    const page = await ownBrowser.newPage();
    await page.goto(readFileSync(asked, 'utf8'));
    await page.locator('button[value=allow]').click();
    const back = await page.waitForSelector('a[href^="vorn-app:"]');
    // Hands the link to the system, as a click in the person's browser would, and the system has
    // to find the application for its scheme.
    await promisify(execFile)('xdg-open', [await back!.evaluate(link => link.getAttribute('href')!)]);
    await webApplication.says('Sample workspace');
    await ownBrowser.close();

    await webApplication.press('New test');
    await webApplication.says('Window size');
    await webApplication.type('Order');
    await webApplication.key('Enter');
    const { trainer } = await walk.trainer();
    await trainer.endsWith('Visit URL assigned to variable app.url');
    // Compared with a browser started just now instead of a fixed number, since the height of tabs
    // and address depends on the browser and the desktop. With a bar of 40 pixels, 85 would become
    // 125.
    expect(await (await walk.tab('Log in')).evaluate(abovePage)).toBe(await usuallyAbovePage());
    // The application's own windows have neither tabs nor an address, so nothing may stand above
    // their pages; the title tells which window failed.
    for (const window of walk.app.desktop.allWindows()) {
      expect(await (window as ChromeWindow).link.run(abovePage), window.title).toBe(0);
    }
    await walk.end();
    await service.close();
  },
);
