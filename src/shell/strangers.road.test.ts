import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { type RunningShell, startRunningShell } from '../../test/running-shell.ts';
import { serviceAddresses } from './config/service-addresses.ts';

const folder = mkdtempSync(join(tmpdir(), 'strangers-'));
const secret = join(folder, 'secret');

/** Whatever makes the application's script speak then says what the stranger wants. */
const forge = `
  function say(page, ...messages) {
    const inbox = Object.getOwnPropertyNames(page).find(name => name.startsWith('inbox_'));
    if (inbox) page[inbox].reply = (id, value, error) => answers.push(value ?? error);
    const real = JSON.stringify;
    for (const message of messages) {
      page.JSON.stringify = () => real(message);
      page.dispatchEvent(new page.PointerEvent('pointerdown'));
    }
    page.JSON.stringify = real;
  }
  const answers = [];
  const wait = ms => new Promise(done => setTimeout(done, ms));
  const report = () => fetch('/report', { method: 'POST', body: JSON.stringify(answers) });`;

/** In the view: speaks as if it was the web application, one of the application's own pages or the desktop itself. */
const inside = `<title>Inside</title><a href="vorn-app://openLink?appPath=/wanted">To vorn</a><script>${forge}
  addEventListener('load', async () => {
    say(window,
      { invoke: 'READ_FILE', args: [${JSON.stringify(secret)}], id: 5 },
      { send: 'SET_LOCALE', args: [{ locale: 'ja' }] },
      { tell: 'title', args: ['Mine'] },
      { tell: 'menu-key', args: ['ctrl+q'] },
      { tell: 'menu-key', args: ['ctrl+,'] },
      { tell: 'other-address', args: ['vorn-app://openLink?appPath=/mine'] },
      { tell: 'close', args: [] });
    open('https://advertisement.example/');
    await wait(500);
    await report();
  });
</script>`;

/** In the window's own place: makes a frame into one of the application's pages and speaks from there. */
const onTop = (local: string) => `<title>vorn</title><script>${forge}
  addEventListener('load', async () => {
    for (let tries = 0; tries < 10 && !document.getElementById('page-1'); tries++) await wait(100);
    const frame = document.getElementById('page-1') ?? document.body.appendChild(document.createElement('iframe'));
    frame.dataset.page ??= '{"kind":"local","processArgs":[]}';
    for (const address of ['${local}/notice/index.html?heading=x', 'about:blank#x']) {
      frame.src = address;
      await new Promise(done => frame.addEventListener('load', done, { once: true }));
    }
    const file = [${JSON.stringify(secret)}];
    say(frame.contentWindow, { invoke: 'READ_FILE', args: file, id: 5 });
    say(window, { invoke: 'READ_FILE', args: file, id: 6 }, { tell: 'folder-list', args: ['/'] });
    await wait(500);
    await report();
  });
</script>`;

let evil: string;
let own: string;
const visits: string[] = [];
const reports: string[] = [];
const site = createServer((request, response) => {
  const address = `http://${request.headers.host}${request.url}`;
  visits.push(address);
  request.on('data', data => reports.push(String(data)));
  response.setHeader('content-type', 'text/html');
  if (address === `${evil}/inside`) response.end(inside);
  else if (address === `${evil}/top`) response.end(onTop(own.replace('//', '//desktop.')));
  else response.end(`<a href="${evil}/inside">In</a> <a target="_top" href="${evil}/top">Up</a>`);
});
let app: RunningShell;

beforeAll(async () => {
  writeFileSync(secret, 'the secret');
  await new Promise<void>(resolve => site.listen(0, '127.0.0.1', resolve));
  const { port } = site.address() as AddressInfo;
  evil = `http://evil.localhost:${port}`;
  own = `http://webapp.localhost:${port}`;
  const addresses = serviceAddresses({ VORN_WEB_APP_URL: own, VORN_API_URL: own, VORN_IDENTITY_URL: own });
  app = await startRunningShell({ folder, secrets: new Map(), addresses });
});
afterAll(async () => {
  await app.end();
  site.close();
  rmSync(folder, { recursive: true, force: true });
});

test('another site in the main view has no say in the application', async () => {
  const openExternal = vi.spyOn(app.desktop, 'openExternal').mockResolvedValue();
  await app.person.click('a', app.view());
  await expect.poll(() => reports).toEqual(['[]']);
  expect(openExternal).not.toHaveBeenCalled();
  expect(app.window.title).toBe('vorn');
  expect(app.window.isDestroyed()).toBe(false);
  expect(app.getLanguage()).toBe('en');
  expect(app.view().url()).toBe(`${evil}/inside`);
  // A key of the menus does what it does everywhere, when somebody presses it.
  expect(app.desktop.allWindows()).toHaveLength(1);
  await app.person.click('body', app.view());
  await app.person.press('Control+,');
  await expect.poll(() => app.desktop.allWindows()).toHaveLength(2);
  app.desktop.allWindows()[1]!.destroy();
  // As everywhere, a link that somebody clicks leads to the application.
  await app.person.click('a', app.view());
  await expect.poll(() => app.view().url()).toBe(`${own}/wanted`);
  // Nobody is logged in, and is told so.
  await app.person.until(`document.querySelector('.box')`);
  await app.person.press('Enter');
  await app.person.until(`!document.querySelector('.box')`);
});

test('no click leads another site into the window’s own place, and there nothing would answer it', async () => {
  const { link, session } = app.window as any;
  const { requests } = (app.desktop as any).system;
  const climb = async () => {
    await app.view().load(own);
    await app.person.click('a[target]', app.view());
  };
  const isUnmoved = async () => {
    await app.person.until(`document.querySelector('#bar') && document.readyState === 'complete'`);
    expect(visits).not.toContain(`${evil}/top`);
  };
  await climb();
  await isUnmoved();
  // One door after the other is left open.
  await link.run(`for (const frame of document.querySelectorAll('iframe')) frame.removeAttribute('sandbox')`);
  const answers: boolean[] = [];
  session.on('Page.javascriptDialogClosed', ({ result }: { result: boolean }) => answers.push(result));
  await climb();
  await expect.poll(() => answers).toEqual([false]);
  await isUnmoved();
  link.instruct('let-go');
  const mayShow = vi.spyOn(requests.listeners, 'mayShow');
  await climb();
  await expect.poll(() => mayShow.mock.results.at(-1)?.value).toBe(false);
  await isUnmoved();
  mayShow.mockReturnValue(true);
  reports.length = 0;
  await climb();
  await expect.poll(() => reports).toEqual(['[]']);
});
