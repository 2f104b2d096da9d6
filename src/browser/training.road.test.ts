import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { servePages } from '../execution/testing/stage.ts';
import { MILLISECONDS_BETWEEN_STEPS } from '../trainer/replay/run.ts';
import { startTraining, type Training } from './testing/training.ts';
import { late, workshop } from './testing/workshop.ts';

let site: Awaited<ReturnType<typeof servePages>>;
let training: Training;
/** The first tab. */
let page: Page;
/** The steps that the deeds so far have given. */
const expected: string[] = [];

beforeAll(async () => {
  site = await servePages(workshop);
  training = await startTraining();
  page = await training.begin(`${site.url}/`);
  expected.push('Set viewport size to width 1000 and height 800', 'Visit URL assigned to variable "app.url"');
  await vi.waitFor(() => expect(sentences()).toEqual(expected));
});
afterAll(async () => {
  await training?.end();
  site?.close();
});

const sentences = () => training.sentences().map(sentence => sentence!.replaceAll(site.url, 'SITE'));
const pages = async () =>
  (await training.testBrowser.browser!.pages()).map(({ driver }: any) => driver as Page);

/** What a person does with the mouse takes its time. */
const press = { delay: 60 };
const click = (selector: string) => page.click(selector, press);
const type = (text: string) => page.keyboard.type(text);
const go = (path: string) => page.goto(site.url + path, { waitUntil: 'load' });

async function clickIn(path: string, selector: string): Promise<void> {
  const place = await vi.waitUntil(() => page.frames().find(each => each.url().endsWith(path)));
  await (await place.waitForSelector(selector))!.click(press);
}

async function drag(from: string, to: string): Promise<void> {
  const [start, end] = await Promise.all([from, to].map(async each => (await page.$(each))!.boundingBox()));
  await page.mouse.move(start!.x + 20, start!.y + 10);
  await page.mouse.down();
  await page.mouse.move(end!.x + 20, end!.y + 10, { steps: 10 });
  await page.mouse.up();
}

async function choose(selector: string, text: string): Promise<void> {
  const path = join(training.folder, 'notes.txt');
  writeFileSync(path, text);
  const [chooser] = await Promise.all([page.waitForFileChooser(), click(selector)]);
  await chooser.accept([path]);
}

async function newTab(open: () => Promise<void>): Promise<Page> {
  const before = (await pages()).length;
  await open();
  await vi.waitUntil(async () => (await pages()).length > before);
  return (await pages()).at(-1)!;
}

const near = ['Switch context to the "near" frame'];
const outside = 'Switch context to the root frame';

test.each<[deed: string, act: () => Promise<unknown>, steps: string[]]>([
  ['the icon of a button', () => click('#cart path'), ['Click on the "Cart" button']],
  ['a word of a link', () => click('#details b'), ['Click on the link "Details"']],
  [
    'a link that is opened beside the test',
    async () => {
      const beside = await newTab(() => page.click('#details', { button: 'middle' }));
      await beside.close();
    },
    [],
  ],
  ['what goes away as soon as it is pressed', () => click('#tip'), ['Click on the "Got it" button']],
  ['a double click', () => page.click('#twice', { count: 2 }), ['Double-click on the "Open twice" button']],
  [
    'the other button',
    () => page.click('#context', { button: 'right' }),
    ['Right click on the "Context" button'],
  ],
  [
    'texts in fields',
    async () => {
      await click('#q');
      await type('lamp');
      await page.keyboard.press('Tab');
      await type('hunter2');
      await click('#note');
      await type('a\nb');
    },
    [
      'Click on the "Search" text field',
      'Enter "lamp" in the "Search" text field',
      'Press [TAB] in the "Search" text field',
      'Enter password in the "Secret" text field',
      'Click on the "Note" text field',
      'Enter "a b" in the "Note" text field',
    ],
  ],
  [
    'entries that the page takes out of their field',
    async () => {
      await page.focus('#tags');
      await type('red,blue,');
    },
    [
      'Enter "red" in the "Tags" text field',
      'Press , in the "Tags" text field',
      'Enter "blue" in the "Tags" text field',
      'Press , in the "Tags" text field',
    ],
  ],
  [
    'values that the browser has controls for',
    async () => {
      await page.focus('#day');
      await type('02032024');
      await page.focus('#size');
      await page.keyboard.press('ArrowDown');
      await click('#news');
    },
    [
      'Enter "2024-02-03" in the "Day" text field',
      'Select "Large" from the "Size" list',
      'Click on the "Newsletter" checkbox',
    ],
  ],
  [
    'another choice in a list that takes several',
    async () => {
      await click('#colors option');
      await click('#colors option + option');
    },
    [
      'Select "Red" from the "Colors" list',
      'Clear the selected value from the "Colors" list',
      'Select "Blue" from the "Colors" list',
    ],
  ],
  ['a file', () => choose('#attach', 'hello'), ['Set file input to "notes.txt"']],
  [
    'a file for a field that is never put into the page',
    () => choose('#picture', 'hello'),
    ['Click on the "Choose picture" button', 'Set file input to "notes.txt"'],
  ],
  [
    'a file for a page that has no field for it',
    () => choose('#notes', 'hello'),
    ['Click on the "Open notes" button', 'Set file input to "notes.txt"'],
  ],
  [
    'an editor',
    async () => {
      await click('#editor');
      await type('Once upon\na time');
    },
    ['Click on the "Story" text field', 'Enter "Once upon a time" in the "Story" text field'],
  ],
  [
    'a drag',
    () => drag('#one', '#three'),
    ['Simulate click and hold on "First task"', 'Simulate release on "Third task"'],
  ],
  [
    'the bar by which a text is scrolled',
    async () => {
      const terms = (await page.$('#terms'))!;
      await terms.scrollIntoView();
      const { x, y, width } = (await terms.boundingBox())!;
      await page.mouse.move(x + width - 6, y + 25);
      await page.mouse.down();
      await page.mouse.move(x + width - 6, y + 60, { steps: 5 });
      await page.mouse.up();
      await vi.waitFor(async () => expect(await terms.evaluate(text => text.scrollTop)).toBeGreaterThan(0));
    },
    [],
  ],
  [
    'what lies in shadow roots',
    () => page.click('shop-card >>> #buy', press),
    ['Click on the "Buy now" button'],
  ],
  [
    'frames in frames, one of another site',
    async () => {
      await go('/frames');
      await clickIn('/near', '#here');
      await clickIn('/far', '#city');
      await type('Ulm');
      await clickIn('/near', '#words');
      await type('Dear all');
      await click('h1');
    },
    [
      'Visit URL "SITE/frames"',
      ...near,
      'Click on the "Near button" button',
      outside,
      ...near,
      'Switch context to the "far" frame',
      'Click on the "City" text field',
      'Enter "Ulm" in the "City" text field',
      outside,
      ...near,
      'Switch context to the "words" frame',
      'Click on the page',
      'Enter "Dear all" in the page',
      outside,
      'Click on the "Frames" heading',
    ],
  ],
  [
    'a login that leads on at once, on pages that allow no foreign script',
    async () => {
      await go('/login');
      await click('#user');
      await type('ann');
      await click('#password');
      await type('pw');
      await page.keyboard.press('Enter');
      await page.waitForSelector('#out');
      await click('#out');
    },
    [
      'Visit URL "SITE/login"',
      'Click on the "User" text field',
      'Enter "ann" in the "User" text field',
      'Click on the "Password" text field',
      'Enter password in the "Password" text field',
      'Press [ENTER] in the "Password" text field',
      'Click on the "Log out" button',
    ],
  ],
  [
    'an address that opens only when it is loaded again',
    async () => {
      await expect(go('/late')).rejects.toThrow('ERR_');
      await vi.waitUntil(() => page.url().startsWith('chrome-error:'));
      await page.mouse.click(300, 200);
      late.isThere = true;
      await page.reload();
      await page.locator('#there').click();
    },
    ['Visit URL "SITE/late"', 'Click on the "Here at last" button'],
  ],
  [
    'tabs',
    async () => {
      await go('/tabs');
      const found = await newTab(() => click('#link'));
      await found.click('a', press);
      await page.bringToFront();
      const far = await newTab(() => click('#popup'));
      await far.click('#there', press);
      await far.click('#done', press).catch(() => {});
      await click('h1');
    },
    [
      'Visit URL "SITE/tabs"',
      'Click on the link "Open in a tab" to SITE/found',
      'Wait for the tab "Found"',
      'Switch context to the tab "Found"',
      'Click on the link "Back to the workshop" to SITE/',
      'Switch context to the initial tab',
      'Click on the "Open a window" button',
      'Wait for the tab "Far"',
      'Switch context to the tab "Far"',
      'Click on the "Far button" button',
      'Click on the "Done" button',
      'Switch context to the initial tab',
      'Click on the "Tabs" heading',
    ],
  ],
])('%s', async (_, act, steps) => {
  await act();
  expected.push(...steps);
  await vi.waitFor(() => expect(sentences()).toEqual(expected));
});

test('all of it can be played again, and nothing more was recorded', async () => {
  const { setTimeout: wait } = globalThis;
  // The pause after a step is for people who watch.
  const hurried = vi
    .spyOn(globalThis, 'setTimeout')
    .mockImplementation(((done: () => void, ms: number, ...args: []) =>
      wait(done, ms === MILLISECONDS_BETWEEN_STEPS ? 0 : ms, ...args)) as never);
  expect(await training.replay()).toMatchObject({ at: [expected.length], status: 'Passed' });
  hurried.mockRestore();
  // The tab that has opened meanwhile is the one that the steps know, and the one of the recording is closed.
  await vi.waitFor(async () => expect(await pages()).toHaveLength(2));
  const again = (await pages()).at(-1)!;
  await again.bringToFront();
  await again.click('#cart', press);
  expected.push('Switch context to the tab "Found"', 'Click on the "Cart" button');
  await vi.waitFor(() => expect(sentences()).toEqual(expected));
});

test('who runs an accessibility check sees its report, and the output of the session leads to it', async () => {
  const { saveAccessibilityCheckStep } = await import('../trainer/store/actions/accessibility.ts');
  const { store, desktop } = training;
  await store.dispatch(saveAccessibilityCheckStep({ runInMainFrame: true }) as never);
  const report = () => desktop.allWindows().find(({ title }) => title.startsWith('Accessibility report - '));
  await expect.poll(report, { timeout: 20_000 }).toBeTruthy();
  const { output } = training.state();
  const run = output.localRuns[output.currentTrainingSessionParentRunId!]!;
  const [line] = run.logOutput.filter(({ pathLink }) => pathLink);
  expect(line!.logLine).toBe('View accessibility check results');
  expect(report()!.page.url()).toContain(line!.pathLink!.link);
  report()!.close();
  await expect.poll(() => training.state().replay.running).toBe(false);
});

test('a page that was left while nothing was recorded is recorded when somebody goes back to it', async () => {
  await page.bringToFront();
  await go('/found');
  training.store.dispatch({ type: 'PAUSE_ACTIVE_RECORDING' });
  await vi.waitFor(() => expect(training.state().recordingState.present.activeRecording).toBe(false));
  await click('h1');
  await go('/');
  training.store.dispatch({ type: 'UNPAUSE_ACTIVE_RECORDING' });
  await page.goBack();
  await vi.waitFor(async () => expect(await page.title()).toBe('Found'));
  await click('a');
  await vi.waitFor(() => expect(sentences().at(-1)).toContain('Click on the link "Back to the workshop"'));
});

test('after a crash of the page the session goes on', async () => {
  await page.bringToFront();
  page.goto('chrome://crash').catch(() => {});
  const { message } = await vi.waitUntil(() => {
    const response = training.state().replay.replayResponse;
    return response.level === 'error' && response;
  });
  expect(message).toBe('The page has crashed. Load it again in the test browser to go on.');
  await go('/');
  await click('#cart');
  await vi.waitFor(() => expect(sentences().at(-1)).toBe('Click on the "Cart" button'));
});

test('a browser that has gone can be opened again, and closing the trainer asks about the steps', async () => {
  const trainer = training.sessions.getTrainingWindow()!;
  const person = new training.Person(trainer);
  const gone = training.testBrowser.browser!;
  gone.makeCDPCall('Browser.crash').catch(() => {});
  const isOffered = `document.querySelector('.box')?.innerText.includes('The test browser has been closed')`;
  await person.until(isOffered);
  await person.press('Escape');
  // Who does without it gets it as soon as a step needs it.
  await person.click('//button[starts-with(@aria-label, "Play ")]', trainer.page);
  await person.until(isOffered);
  await person.press('Enter');
  const browser = await vi.waitUntil(
    () => training.testBrowser.browser !== gone && training.testBrowser.browser,
  );
  await vi.waitUntil(async () => (await browser.pages())[0]?.url() === `${site.url}/`);
  [page] = (await pages()) as [Page];
  await page.waitForSelector('#twice');
  const recorded = () => sentences().filter(sentence => sentence === 'Click on the "Open twice" button');
  const steps = recorded().length;
  await click('#twice');
  await vi.waitFor(() => expect(recorded()).toHaveLength(steps + 1));

  await person.closeWindow();
  const question = () =>
    training.desktop.allWindows().find(({ title }) => title.includes('Close the trainer'));
  await vi.waitUntil(question);
  expect(trainer.isDestroyed()).toBe(false);
});
