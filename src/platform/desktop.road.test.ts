/*
 * Runs a desktop application from its start to its last process, with a small HTTP service in the
 * part of the web application. One window holds a local page and, as a view below it, the web
 * page; a Person clicks and types there, and the tests read the outcome from the pages, the main
 * process or the disk. The tests share the window, the view and the application's menu, language
 * and clipboard, so they depend on their order: some use what an earlier one has set or loaded.
 * The last one closes the window and with it the application, so nothing that needs either can
 * follow it.
 */
import { once } from 'node:events';
import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  readlinkSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { ChromeWindow } from './chrome/chrome-window.ts';
import type { DesktopApp, DesktopView, DesktopWindow } from './desktop.ts';
import { startDesktop } from './index.ts';
import { Person } from './testing/person.ts';

/**
 * The folder's random name does more than hold data: processes() finds the application's processes
 * by this path in their command lines.
 */
const folder = mkdtempSync(join(tmpdir(), 'desktop-'));
/**
 * The title is put together while the page loads, from a synchronous answer of the main process
 * and the arguments of the window. It comes out right only if the bridge is there before the
 * page's own script runs.
 */
const localPage = `<!doctype html><title>Local</title><input id="field"><a href="vorn-app://open?x=1">link</a>
<script>document.title = desktopApi.sendSync('read state', '日本') + desktopApi.processArgs</script>`;
const pages: Record<string, string> = {
  '/': `<title>Web</title><button onclick="say('clicked')">Go</button><a href="/file" download>file</a>
    <a id="other" href="/elsewhere" target="_blank">other</a><textarea>text</textarea>`,
  '/file': 'the whole file',
};
/**
 * The answers forbid being framed, although a view is an iframe in its window. A view that shows
 * its page therefore also shows that these headers don't keep it away.
 */
const service = createServer((request, response) => {
  const { pathname } = new URL(request.url!, 'http://localhost');
  // The connection ends without a single byte of an answer, which the browser has to report as an
  // error.
  if (pathname === '/dropped') return void request.socket.destroy();
  // The request stays open without an answer, and the test gets the socket to see when the other
  // side closes it.
  if (pathname === '/silent') return void service.emit('silent', request.socket);
  const body = pages[pathname] ?? 'nothing';
  const types: Record<string, string> = {
    '/file': 'application/octet-stream',
    '/file.pdf': 'application/pdf',
  };
  response.setHeader('content-type', types[pathname] ?? 'text/html');
  response.setHeader('x-frame-options', 'DENY');
  const rules = pathname === '/file.pdf' ? '' : "; object-src 'none'";
  response.setHeader('content-security-policy', `frame-ancestors 'none'${rules}`);
  // Ten minutes of allowed caching give the test of repeated requests its meaning: a stored answer
  // would be used again if the browser kept one.
  response.setHeader('cache-control', 'max-age=600');
  // Sends back what arrived, such as "PATCH Bearer 1". Without an authorization header the second
  // word is "undefined".
  response.setHeader('x-method', `${request.method} ${request.headers.authorization}`);
  response.end(body);
});

let desktop: DesktopApp;
let window: DesktopWindow;
let view: DesktopView;
let person: Person;
let address: string;
let ended: Promise<number>;

/**
 * Returns before the page is there, so callers wait for something in it. A failed load is
 * swallowed here because it would otherwise be an unhandled rejection.
 */
function showWebApplication(at = `${address}/`): DesktopView {
  const created = desktop.createView({ bridge: 'webApp', language: 'en' });
  window.addView(created);
  const { width, height } = window.contentSize();
  // The upper 60 pixels stay free for the local page, which lies beneath the view.
  created.setBounds({ x: 0, y: 60, width, height: height - 60 });
  created.page.load(at).catch(() => {});
  return created;
}

beforeAll(async () => {
  process.env.XDG_DOWNLOAD_DIR = join(folder, 'saved');
  mkdirSync(join(folder, 'pages'));
  writeFileSync(join(folder, 'pages', 'index.html'), localPage);
  // Port 0 lets the system choose a free port, so the address can be put together only once the
  // service listens.
  await new Promise<void>(resolve => service.listen(0, '127.0.0.1', resolve));
  address = `http://app.localhost:${(service.address() as AddressInfo).port}`;
  let end: (code: number) => void;
  // The function given to a Promise runs at once, so end is set before startDesktop can call
  // onEnd. Both the last test and the cleanup wait for this promise.
  ended = new Promise(resolve => {
    end = resolve;
  });
  desktop = await startDesktop({
    name: 'desktop under test',
    version: '1.2.3',
    dataFolder: join(folder, 'data'),
    localPages: join(folder, 'pages'),
    webApplication: address,
    bridges: {
      local: 'window.desktopApi = desktopTransport',
      webApp: 'window.say = text => desktopTransport.send("say", text)',
    },
    argv: [],
    isAlone: true,
    onEnd: code => end(code),
  });
  await desktop.whenReady();
  // This has to be in place before the window loads its page, which asks for the state
  // synchronously while loading.
  desktop.channels.on('read state', 'local', (event, text) => {
    event.returnValue = `state for ${text} `;
  });
  desktop.registerUrlScheme('vorn-app');
  window = desktop.createWindow({
    width: 900,
    height: 600,
    title: 'Test',
    bridge: 'local',
    processArgs: ['lang=ja'],
  });
  person = new Person(window);
  await window.page.load('/main/start', { page: 'x' });
  view = showWebApplication();
  await person.until(`document.querySelector('button')`, view.page);
});

afterAll(async () => {
  // Destroying doesn't ask the handlers of close requests, so a test that failed halfway can't
  // hold up the end.
  for (const open of desktop.allWindows()) open.destroy();
  await ended;
  service.close();
  // The data folder lies in here too, so it goes only after the application has ended.
  rmSync(folder, { recursive: true, force: true });
});

/** The processes that were started with the test's own data folder. */
const processes = (kind = '') =>
  readdirSync('/proc').filter(id => {
    // A process can end between the listing and the reading, and /proc also has entries that are
    // no processes. Both count as no match.
    try {
      const line = readFileSync(`/proc/${id}/cmdline`, 'utf8');
      // An empty kind is part of every line and so leaves out nothing; "type=renderer" narrows the
      // list to the renderers.
      return /^\d+$/.test(id) && line.includes(folder) && line.includes(kind);
    } catch {
      return false;
    }
  });

/**
 * Makes a promise of the first value a listener hears; later ones change nothing. Call it before
 * the step that causes the event, or the event may pass unheard.
 */
const next = <T>(listen: (heard: (value: T) => void) => unknown) =>
  new Promise<T>(resolve => listen(resolve));

test('a page reads state while it loads, and the window shows its title', async () => {
  // Without a page, the person looks at the window's own document, which holds the bar, the menus,
  // the boxes and the iframes. What stands inside a page needs that page as the second argument.
  expect(await person.until('document.title !== "Test" && document.title')).toBe('state for 日本 lang=ja');
  expect(window.title).toBe('state for 日本 lang=ja');
  expect(window.page.url()).toMatch(/^http:\/\/desktop\.app\.localhost:\d+\/main\/start\?page=x$/);
});

test('a click in the web application reaches the main process', async () => {
  const said = next<string>(heard => desktop.channels.on('say', 'webApp', (_, text) => heard(text)));
  await person.click('button', view.page);
  expect(await said).toBe('clicked');
});

test('the main process answers, refuses and tells', async () => {
  desktop.channels.handle('add', 'local', (_, a: number, b: number) => {
    // What is thrown here is no Error, only an object with a message, and the page must still be
    // told that message.
    if (b === 0) throw Object.assign(new Response(), { message: 'Nothing to add' });
    return { sum: a + b };
  });
  expect(await window.page.run(`desktopApi.invoke('add', 1, 2)`)).toEqual({ sum: 3 });
  await expect(window.page.run(`desktopApi.invoke('add', 1, 0)`)).rejects.toThrow('Nothing to add');

  // What was sent before the state was read is part of that state.
  window.page.send('change', 'old');
  await window.page.run(
    `desktopApi.sendSync('read state'); heard = []; desktopApi.on('change', x => heard.push(x))`,
  );
  desktop.channels.toAllWindows('change', '新');
  // The list has to be exactly this one: "old" was sent before the state was read and must not
  // turn up late.
  expect(await person.until('heard.length && heard', window.page)).toEqual(['新']);
});

test('a page can do work beside its window', async () => {
  // The worker answers as soon as it starts. Nothing is lost, because onmessage is set in the same
  // turn in which the worker is made.
  const worker = `new Worker(URL.createObjectURL(new Blob(['postMessage("done")'])))`;
  const answer = `new Promise(resolve => { ${worker}.onmessage = ({ data }) => resolve(data); })`;
  for (const page of [window.page, view.page]) expect(await page.run(answer)).toBe('done');
});

test('message boxes are answered by keyboard, one after another', async () => {
  const box = {
    type: 'question',
    message: 'Go on?',
    buttons: ['Cancel', 'Later', 'Go on'],
    defaultId: 2,
  } as const;
  // Both questions are asked at once, but the second box comes up only after the first is
  // answered. The buttons are copied because "as const" makes their list readonly.
  const answers = [
    desktop.messageBox({ ...box, buttons: [...box.buttons] }),
    desktop.messageBox({ ...box, buttons: [...box.buttons] }),
  ];
  await person.until(`document.activeElement.textContent === 'Go on'`);
  // The focus starts on the default, button 2. One step to the left is "Later", so Enter answers
  // 1.
  await person.press('ArrowLeft');
  await person.press('Enter');
  expect(await answers[0]).toBe(1);
  await person.until(`document.activeElement.textContent === 'Go on'`);
  // The focus moves into the page of the view, out of the box. A click on the heading, which is no
  // button, has to bring it back to the default button.
  await view.page.run(`document.querySelector('textarea').focus()`);
  await person.click('.box h1');
  await person.until(`document.activeElement.textContent === 'Go on'`);
  // Escape answers 0, here the place of "Cancel".
  await person.press('Escape');
  expect(await answers[1]).toBe(0);

  // There is nothing left to decide.
  const over = new AbortController();
  // One of the two is shown and the other still waits its turn. The signal must settle both with
  // 0, or the waiting one would appear after the first has gone.
  const [first, second] = [1, 2].map(() =>
    desktop.messageBox({ ...box, buttons: [...box.buttons], signal: over.signal }),
  );
  await person.until(`document.querySelector('.box')`);
  over.abort();
  expect([await first, await second]).toEqual([0, 0]);
  await person.until(`!document.querySelector('.box')`);
});

test('a window waits until the question in another one has been answered', async () => {
  const question = desktop.createWindow({
    width: 300,
    height: 200,
    title: 'Close?',
    bridge: 'local',
    processArgs: [],
  });
  await question.page.load('/main/question');
  window.waitFor(question);
  // The title of the web page now records whether a click got through to it.
  await view.page.run(`onclick = () => { document.title = 'pressed'; }`);
  await person.until(`document.querySelector('.shade')`);
  // The page beneath gets what is pressed before the shade is painted, and the question gets the keys all the same.
  await person.clickAt(300, 300);
  await expect.poll(() => question.isFocused()).toBe(true);
  // Wipes out what the early click may have left, so that the next check speaks only of the click
  // on the painted shade.
  await view.page.run(`document.title = 'Web'`);
  await person.click('.shade');
  await expect.poll(() => question.isFocused()).toBe(true);
  expect(await view.page.run('document.title')).toBe('Web');

  // Keys are for the page, which needs no field for that, and then again for the window that was there before.
  await person.until('document.hasFocus()', question.page);
  question.close();
  await person.until(`!document.querySelector('.shade')`);
  await expect.poll(() => window.isFocused()).toBe(true);
});

test('what follows a notice keeps its place in front of older windows', async () => {
  const notice = desktop.createWindow({
    width: 300,
    height: 200,
    title: 'Loading',
    isNotice: true,
    bridge: 'local',
    processArgs: [],
  });
  await notice.page.load('/main/question');
  // Only a window that has the focus leaves it to another when it goes, so the check below would
  // mean little without this wait.
  await expect.poll(() => notice.isFocused()).toBe(true);
  const focus = vi.spyOn(window, 'focus');
  notice.destroy();
  // Looked at right after destroy, without waiting: calling the older window to the front at this
  // moment would put it before the window that follows the notice.
  expect(focus).not.toHaveBeenCalled();
  focus.mockRestore();
});

test('what is typed for a window that comes stands in its first field, wherever it was typed', async () => {
  const options = { width: 300, height: 200, title: 'Later', bridge: 'local' } as const;
  await person.click('textarea', view.page);
  await person.type('!');
  await person.press('Control+k');
  // The old window still has the keyboard when "Ear" is typed, "ly" goes to the new window before
  // its page is loaded, and " 2" comes after that. Together they are "Early 2", and Backspace
  // leaves "Early ".
  const later = desktop.createWindow({ ...options, processArgs: [] });
  await person.type('Ear');
  const typist = new Person(later);
  await typist.until(`document.querySelector('#stage')`);
  await typist.type('ly');
  await later.page.load('/');
  await typist.type(' 2');
  await typist.press('Backspace');
  // From here on the field has the focus itself, so the "3" must arrive once, as ordinary typing.
  await later.page.run(`document.querySelector('#field').focus()`);
  const value = () => later.page.run(`document.querySelector('#field').value`);
  await expect.poll(value).toBe('Early ');
  await typist.type('3');
  expect(await value()).toBe('Early 3');
  // Only the length is compared, since the click may have put the caret anywhere in "text". Five
  // characters mean that nothing of "Ear" fell into the old field.
  expect(await view.page.run(`document.querySelector('textarea').value.length`)).toBe('text!'.length);
  later.destroy();
});

test('texts grow in all windows, those that open later too', async () => {
  desktop.setApplicationMenu([{ label: 'View', submenu: [{ role: 'zoomIn' }, { role: 'resetZoom' }] }], 'ja');
  const measures = `[getComputedStyle(document.querySelector('#bar')).height, document.querySelector('iframe').clientWidth]`;
  // The bar belongs to the window's own document, not to a page, so the measuring goes through the
  // link of the ChromeWindow.
  const lookAt = async (at: DesktopWindow) =>
    (await (at as ChromeWindow).link.run(measures)) as [string, number];
  const [, before] = await lookAt(window);
  const choose = async (place: number) => {
    await person.click('#bar button');
    await person.click(`[role=menu] [role=menuitem]:nth-child(${place})`);
  };
  // Three steps up from 1 are 1.1, 1.25 and 1.5. The bar grows from 28 to 42 pixels, and the page
  // has its former width divided by 1.5.
  for (let step = 0; step < 3; step++) await choose(1);
  await expect.poll(() => lookAt(window)).toEqual(['42px', Math.floor(before / 1.5)]);
  const later = desktop.createWindow({
    width: 400,
    height: 300,
    title: 'Later',
    bridge: 'local',
    processArgs: [],
  });
  await later.page.load('/');
  expect((await lookAt(later))[0]).toBe('42px');
  later.destroy();
  // Besides being checked, the way back matters to the tests that follow, which share this window
  // and its size.
  await choose(2);
  await expect.poll(() => lookAt(window)).toEqual(['28px', before]);
});

test('screen readers know the language, the parts and the pages of a window', async () => {
  const { link } = window as ChromeWindow;
  // The library runs in the window's own document, and iframes are left out, since what the pages
  // contain is not the window's doing.
  await link.run(readFileSync(fileURLToPath(import.meta.resolve('axe-core/axe.min.js')), 'utf8'));
  const found = await link.run(`axe.run(document, { iframes: false }).then(({ violations }) =>
    violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => id + ': ' + html)))`);
  expect(found).toEqual([]);
  const names = `[document.documentElement.lang, ...[...document.querySelectorAll('iframe')].map(({ ariaLabel }) => ariaLabel)]`;
  // The language comes from the menu set in the test before. The first iframe is the local page,
  // named after the window's title, and the second is the view, named after the application.
  expect(await link.run(names)).toEqual(['ja', window.title, 'desktop under test']);
});

test('a page that is loaded again hears in which language the application speaks by now', async () => {
  desktop.setApplicationMenu([], 'ja');
  // The view was created with "en", and a page keeps its language until it is loaded anew.
  view.page.reload();
  await person.until(`navigator.language === 'ja' && document.querySelector('button')`, view.page);
});

test('menus open by key and by pointer, and their keys work in every page', async () => {
  const chosen: string[] = [];
  const entry = (label: string, more = {}) => ({ label, click: () => chosen.push(label), ...more });
  // "Hidden" can't be seen in the menu, yet its keys have to work, so it comes first in the list
  // of what was chosen.
  desktop.setApplicationMenu([
    {
      label: 'File',
      submenu: [
        entry('New'),
        { type: 'separator' },
        entry('Hidden', { visible: false, accelerator: 'Ctrl+Shift+H' }),
      ],
    },
    {
      label: 'Edit',
      submenu: [{ role: 'selectAll' }, { role: 'cut' }, { label: 'More', submenu: [entry('Inner')] }],
    },
  ]);
  // The second click finds the focus there.
  await person.click('textarea', view.page);
  await person.click('textarea', view.page);
  await person.press('Control+Shift+h');
  await person.click('#bar button:nth-child(2)');
  // The third entry only opens the submenu "More" and chooses nothing. The click also leaves the
  // pointer where the next menus will open.
  await person.click('[role=menu] [role=menuitem]:nth-child(3)');
  await person.press('Escape');
  await person.press('Alt');
  await person.until(`document.activeElement.textContent.startsWith('New')`);
  // The next menu opens beneath the pointer, which still rests there and chooses nothing.
  await person.press('ArrowRight');
  await person.until(`document.querySelector('[role=menu] :hover')`);
  expect(await person.until(`document.activeElement.textContent`)).toMatch(/^Select All/);
  // The letter m leads to "More", ArrowRight opens its submenu and Enter chooses "Inner".
  for (const key of ['m', 'ArrowRight', 'Enter']) await person.press(key);
  await expect.poll(() => chosen).toEqual(['Hidden', 'Inner']);

  // The page's text keeps its focus, so that editing commands reach it.
  const choose = async (place: number, effect: string) => {
    await person.click('#bar button:nth-child(2)');
    await person.click(`[role=menu] [role=menuitem]:nth-child(${place})`);
    await person.until(`(field => ${effect})(document.querySelector('textarea'))`, view.page);
  };
  // Selecting comes first because cutting needs a selection. The field has its four letters "text"
  // again since the reload in the test before.
  await choose(1, 'field.selectionStart === 0 && field.selectionEnd === 4');
  await choose(2, 'field.value === ""');
  expect(await desktop.clipboard.readText()).toBe('text');

  view.page.onContextMenu(({ isEditable }) =>
    desktop.popupMenu([entry(`editable: ${isEditable}`)], view.page),
  );
  await person.click('textarea', view.page, { button: 'right' });
  await person.click('[role=menu] [role=menuitem]');
  await expect.poll(() => chosen.at(-1)).toBe('editable: true');
});

test('a download lands where the application puts it', async () => {
  // Nobody has made the folder "chosen", so the download has to make it, and the name with a space
  // must arrive unchanged.
  const path = join(folder, 'chosen', 'my file.txt');
  const done = next<string>(heard =>
    view.page.session.onDownload(download => {
      download.saveAs(path);
      download.done.then(heard);
    }),
  );
  await person.click('a', view.page);
  expect(await done).toBe('completed');
  expect(readFileSync(path, 'utf8')).toBe('the whole file');
});

test('files and folders are chosen by their paths', async () => {
  const files = [join(folder, 'pages', 'index.html')];
  const ask = () => desktop.openDialog({ properties: ['openFile', 'multiSelections'] });
  expect(await person.chooseFiles(files, ask)).toEqual(files);

  mkdirSync(join(folder, 'outer', 'inner'), { recursive: true });
  const chosen = desktop.openDialog({ properties: ['openDirectory', 'createDirectory'] });
  await person.click('.folders input');
  await person.press('Control+a');
  await person.type(join(folder, 'outer'));
  await person.press('Enter');
  // Enter lists what the typed folder contains. Tab and Enter go to the selected entry, so they
  // have to wait until "inner" is selected.
  await person.until(`document.querySelector('[aria-selected=true]').textContent === 'inner'`);
  await person.press('Tab');
  await person.press('Enter');
  // Entering "inner" changes the path in the field, and the main button answers with the folder
  // that stands there.
  await person.until(`document.querySelector('.folders input').value.endsWith('inner')`);
  await person.click('.folders .main');
  expect(await chosen).toEqual([join(folder, 'outer', 'inner')]);
});

test('a PDF in a view is offered to the person’s own browser', async () => {
  const file = `${address}/file.pdf`;
  const asked = next<string>(heard => view.page.onNewWindow(heard));
  await view.page.load(file);
  const press = async () => {
    // The button lies in a page of the browser's own, a little below its middle. The window may still get its size.
    const { x, y } = await person.until(`(() => {
      const { left, top, width, height } = document.getElementById('page-${view.page.id}').getBoundingClientRect();
      return { x: left + width / 2, y: top + height / 2 + 22 };
    })()`);
    await person.clickAt(x, y);
    // Gives up after a tenth of a second with undefined, and the poll measures and clicks again.
    // Once the address has been heard, the promise stays resolved and wins the race.
    return Promise.race([asked, new Promise(resolve => setTimeout(resolve, 100))]);
  };
  await expect.poll(press).toBe(file);
  // The tests after this one expect the ordinary page in the view.
  await view.page.load(`${address}/`);
});

test('new windows and links of other schemes go to the application', async () => {
  const asked = next<string>(heard => view.page.onNewWindow(heard));
  await person.click('#other', view.page);
  expect(await asked).toBe(`${address}/elsewhere`);
  const opened = next<string>(heard => desktop.onOpenUrl(heard));
  await window.page.run(`document.querySelector('a').click()`);
  expect(await opened).toBe('vorn-app://open?x=1');
  // The link with its own target must not have opened a window by itself; the application is only
  // told the address.
  expect(desktop.allWindows()).toHaveLength(1);
});

test('requests of the main process go through the browser', async () => {
  const session = desktop.session();
  const { status, headers, body } = await session.fetch(`${address}/file`, {
    method: 'PATCH',
    headers: { authorization: 'Bearer 1' },
    body: '{}',
  });
  expect([status, headers['x-method'], Buffer.from(body).toString()]).toEqual([
    200,
    'PATCH Bearer 1',
    'the whole file',
  ]);
  // They may hold secrets: the browser keeps no copy of the answers.
  for (const authorization of ['Bearer 2', 'Bearer 3']) {
    // Both requests differ in nothing but this header. With a stored answer, the second would get
    // "GET Bearer 2" back.
    const answer = await session.fetch(`${address}/file`, { method: 'GET', headers: { authorization } });
    expect(answer.headers['x-method']).toBe(`GET ${authorization}`);
  }
  await expect(session.fetch('http://127.0.0.1:9/', { method: 'GET' })).rejects.toThrow('ERR_');
  await expect(session.fetch(`${address}/dropped`, { method: 'GET' })).rejects.toThrow(/ERR_(FAILED|EMPTY)/);

  // Who gives up ends the request itself, not only the wait for it.
  const stop = new AbortController();
  // Listening starts before the request, and waiting for the socket makes sure that the request
  // has reached the service before it is given up.
  const asked = once(service, 'silent');
  const given = session.fetch(`${address}/silent`, { method: 'PUT', body: 'x', signal: stop.signal });
  const [socket] = (await asked) as [Socket];
  // The close may follow the abort at once, so it is listened for beforehand.
  const closed = once(socket, 'close');
  stop.abort(new Error('Enough'));
  await expect(given).rejects.toThrow('Enough');
  await closed;
});

test('a page that fails to load says so, and one whose process is killed comes back at its address', async () => {
  const failed = next<{ code: number; isMainFrame: boolean }>(heard => view.page.on('load-failed', heard));
  await expect(view.page.load('http://127.0.0.1:9/')).rejects.toThrow('ERR_');
  expect(await failed).toMatchObject({ url: 'http://127.0.0.1:9/', isMainFrame: true });

  // The second load overtakes the first, whose promise must still settle and must not reject, or
  // the wait for it would fail.
  const overtaken = view.page.load(`${address}/`);
  await view.page.load(`${address}/?again`);
  await overtaken;
  // Only the part after # differs, so the browser stays in the same document and there is no new
  // page to wait for. The load must settle all the same.
  await view.page.load(`${address}/?again#place`);
  // A variable lives as long as its document, so its absence proves that the page was really
  // loaded again.
  await view.page.run('isOld = true');
  view.page.reload();
  await person.until(`typeof isOld === 'undefined' && location.hash === '#place'`, view.page);
  const gone = next(heard => view.page.on('renderer-gone', heard));
  person.crash(view.page);
  await gone;
  // The address outlives the process that showed it. The new view takes the place of the old one
  // in the shared variable, for the tests that follow.
  const lastAddress = view.page.url();
  view.destroy();
  view = showWebApplication(lastAddress);
  await person.until(`location.search === '?again' && document.querySelector('button')`, view.page);
});

test('a window whose every process is killed comes back whole', async () => {
  const gone = next(heard => window.page.on('renderer-gone', heard));
  // This takes the window's own document along with the pages in it, so the three waits below look
  // at the view, the local page and the window in turn.
  for (const renderer of processes('type=renderer')) process.kill(Number(renderer), 'SIGKILL');
  await gone;
  await person.until(`location.search === '?again' && document.querySelector('button')`, view.page);
  await person.until(`location.pathname === '/main/start' && document.querySelector('#field')`, window.page);
  // The page has to ask the main process for its state again to get this title, so the bridge must
  // be back as well.
  await person.until(`document.title === 'state for 日本 lang=ja'`);
  await desktop.clipboard.writeText('still there');
  expect(await desktop.clipboard.readText()).toBe('still there');
});

test('quitting stops at a window that asks first', async () => {
  const options = { width: 300, height: 200, title: 'Asks', bridge: 'local', processArgs: [] } as const;
  const open = () => desktop.createWindow({ ...options, processArgs: [] });
  const asking = open();
  let question: DesktopWindow | undefined;
  // The first window has no such handler at this point. It must stay open nevertheless, because
  // quitting stops as a whole once one window refuses.
  asking.onCloseRequest(event => {
    event.preventDefault();
    expect(event.isQuitting).toBe(true);
    question = open();
  });
  desktop.setApplicationMenu([{ label: 'File', submenu: [{ role: 'quit' }] }]);
  await asking.page.load('/main/work');
  // The menu names no key for quitting; Control+q comes with the role.
  await new Person(asking).press('Control+q');
  await expect.poll(() => question).toBeDefined();
  await question!.page.load('/main/question');
  expect(desktop.allWindows()).toEqual([window, asking, question]);
  // A close would be refused by the handler above, so both windows are destroyed, which leaves the
  // shared one alone again.
  question!.destroy();
  asking.destroy();
});

test('nothing listens on a port', () => {
  // In these tables the fourth field is the state, 0A for listening, and the tenth is the inode.
  // An open socket's descriptor links to "socket:[inode]", so both sides can be compared as text.
  const listening = ['tcp', 'tcp6'].flatMap(kind =>
    readFileSync(`/proc/net/${kind}`, 'utf8')
      .split('\n')
      .map(line => line.trim().split(/\s+/))
      .filter(fields => fields[3] === '0A')
      .map(fields => `socket:[${fields[9]}]`),
  );
  /** Processes end and files close while they are looked at. */
  const unlessGone = <Found>(look: () => Found[]): Found[] => {
    try {
      return look();
    } catch {
      return [];
    }
  };
  const open = processes().flatMap(id =>
    unlessGone(() => readdirSync(`/proc/${id}/fd`)).flatMap(fd =>
      unlessGone(() => [readlinkSync(`/proc/${id}/fd/${fd}`)]),
    ),
  );
  // With no descriptors found, the next check would pass without having looked at anything.
  expect(open).not.toEqual([]);
  // The tables name the sockets of other programs too, including the test's own service, so only
  // those held by the application's processes count.
  expect(open.filter(socket => listening.includes(socket))).toEqual([]);
});

test('the application is asked before a window closes, and the last one ends every process', async () => {
  // The returned function takes the handler away again, after which the same closing goes through.
  const allow = window.onCloseRequest(event => event.preventDefault());
  await person.closeWindow();
  expect(window.isDestroyed()).toBe(false);
  allow();
  await person.closeWindow();
  expect(await ended).toBe(0);
  expect(window.isDestroyed()).toBe(true);
  // The exit code can arrive while child processes are still ending, so the list is read until it
  // is empty.
  await expect.poll(() => processes()).toEqual([]);
});
