/*
 * Measures the API test editor in the running application: opening, typing, sending, and running a
 * long test, each beside a smaller or plainer case. A local server gives the answers, and two
 * tests are saved through the application's own client before any window opens. Some times begin
 * in this process and others in the page, but all end with a frame painted in the page, so both
 * sides must count from the same clock.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { type Bench, median, now, painted } from '../../../../test/bench.ts';
import { prepareApiFlowForSave, prepareApiTestForSave } from '../../../api-tests/document/saved-form.ts';
import { saveApiTest } from '../../../api-tests/saving/save-test.ts';
import { startTraining, type Training } from '../../../browser/testing/training.ts';
import type { DesktopPage } from '../../../platform/index.ts';
import type { Person } from '../../../platform/testing/person.ts';
import { flow, step, testOf } from './testing/sample-test.ts';

const manyRequests = 500;
const rounds = 5;
const letters = 40;
const workspaceId = 'sample-workspace';

/** 10 MB of customers, and one. */
const customers = (count: number) =>
  JSON.stringify(
    Array.from({ length: count }, (_, id) => ({ id, name: `Customer ${id}`, address: { city: 'Kyoto' } })),
  );
/**
 * Built once in advance, so that no request waits for the making of its answer.
 */
const answers: Record<string, string> = { '/long': customers(150_000), '/short': customers(1) };

interface Editor {
  person: Person;
  page: DesktopPage;
  /** Until its list was painted. */
  ms: number;
  close(): Promise<void>;
}

/** The editor in the running application, with its service and its runner. */
const bench: Bench = async () => {
  // Port 0 lets the system pick a free one, which is why the address is read only after the server
  // listens.
  const site = createServer((request, response) =>
    response.setHeader('content-type', 'application/json').end(answers[request.url!]),
  ).listen(0, '127.0.0.1');
  await once(site, 'listening');
  const address = `http://127.0.0.1:${(site.address() as AddressInfo).port}`;
  const application = await startTraining();
  try {
    const [long, short] = [
      await save(application, manyRequests, address),
      await save(application, 1, address),
    ];
    const opened = { long: [] as number[], short: [] as number[] };
    for (let round = 0; round < rounds; round++) {
      // Long and short take turns within each round, so that an application growing slower or
      // faster affects both alike.
      for (const [key, testId] of [['long', long] as const, ['short', short] as const]) {
        const editor = await open(application, testId);
        opened[key].push(editor.ms);
        await editor.close();
      }
    }
    const editor = await open(application, long);
    const typed = await typeBesidePlainField(editor);
    // Both are sent from the same window, the long one first.
    const sent = {
      long: await send(editor, `${address}/long`),
      short: await send(editor, `${address}/short`),
    };
    await editor.close();
    // A fresh window, which runAll closes itself.
    const run = await runAll(await open(application, long));
    // As many requests as the long test makes, to the same short answer.
    const loop = await askInLoop(`${address}/short`);
    return {
      title: 'Writing an API test in a real window',
      beside: 'a test of one request, a plain field, an answer of one line, and a plain loop of requests',
      aim: 'open within a second, a letter within a frame, and no pause that people feel',
      figures: [
        {
          name: `Open a test of ${manyRequests} requests`,
          ms: median(opened.long),
          besideMs: median(opened.short),
          atMost: { ms: 1000 },
        },
        {
          name: 'Letter in the address, until it is painted',
          ms: median(typed.field),
          besideMs: median(typed.plain),
        },
        { name: 'Send, until an answer of 10 MB is shown', ms: sent.long.ms, besideMs: sent.short.ms },
        {
          name: 'The longest time without a frame meanwhile',
          ms: sent.long.pause,
          besideMs: sent.short.pause,
        },
        {
          name: `Run a test of ${manyRequests} requests`,
          ms: run.ms,
          besideMs: loop,
          // The loop knows no variables, cookies or checks.
          atMost: { times: 6 },
        },
        { name: 'The longest time without a frame while its list is scrolled', ms: run.pause, besideMs: 17 },
      ],
    };
  } finally {
    // Also reached when a step fails, so that neither the application nor the server outlives the
    // measurement.
    await application.end();
    site.close();
  }
};

export default bench;

/**
 * Saves a test of one flow with the given number of steps, all asking for the short answer, and
 * returns the id under which it can be opened.
 */
async function save({ getCurrentApiClient }: Training, count: number, address: string): Promise<string> {
  const steps = Array.from({ length: count }, (_, at) =>
    step({ name: `Request ${at}`, url: `${address}/short` }),
  );
  const workspace = { workspace_id: workspaceId, organization_id: workspaceId };
  // The id is left undefined here and read from the saved test below.
  const values = testOf([flow(workspace, ...steps)], {
    ...workspace,
    invariant_id: undefined,
    name: `${count}`,
  });
  const { updatedTest } = await saveApiTest({
    newTest: prepareApiTestForSave(values),
    newFlowsById: Object.fromEntries(
      Object.entries(values.flows).map(([key, one]) => [key, prepareApiFlowForSave(one)]),
    ),
    branch: 'master',
    getApiWrapper: async () => getCurrentApiClient().api as never,
  });
  return updatedTest.invariant_id!;
}

/**
 * Opens a test and measures from the call until its first row is painted, so the making of the
 * window is included.
 */
async function open({ desktop, Person, ApiTestEditorWindows }: Training, testId: string): Promise<Editor> {
  // The new window is known only by not having been there before, so this list has to be taken
  // first.
  const before = new Set(desktop.allWindows());
  const started = now();
  await new ApiTestEditorWindows().editApiTest({ workspaceId, testId });
  const window = desktop.allWindows().find(one => !before.has(one))!;
  const person = new Person(window);
  // The row is awaited first, and only then the time of its painting is asked for.
  await person.until(`Boolean(document.querySelector('[data-row]'))`, window.page);
  const ms = (await window.page.run(painted(`document.querySelector('[data-row]')`))) as number;
  return { person, page: window.page, ms: ms - started, close: () => person.closeWindow() };
}

/** From the key to the frame after it, in the address and in a field that nothing listens to. */
async function typeBesidePlainField({ person, page }: Editor) {
  // A timeout set within an animation frame normally runs after that frame was painted, so the
  // difference covers key, rendering and painting. Listening in the capture phase hears the key
  // before the field does. The plain input is added by hand, outside of what React renders.
  await page.run(`{
    window.times = [];
    addEventListener('keydown', ({ timeStamp }) =>
      requestAnimationFrame(() => setTimeout(() => times.push(performance.now() - timeStamp))), true);
    document.querySelector('header').append(Object.assign(document.createElement('input'), { id: 'plain' }));
  }`);
  const typeInto = async (field: string): Promise<number[]> => {
    await person.click(field, page);
    // Drops what was measured in the field before, since both share one list.
    await page.run('times.length = 0');
    for (let at = 0; at < letters; at++) {
      await person.type('a');
      // Each letter waits until the one before it was measured, so that none queue up and count
      // the delay of others.
      await person.until(`times.length === ${at + 1}`, page);
    }
    return page.run('[...times]') as Promise<number[]>;
  };
  return { field: await typeInto('#url'), plain: await typeInto('#plain') };
}

/** From now on `pause` holds the longest time between two frames, and `pressedAt` the time of the last press. */
const watchFrames = `{
  window.pause = 0;
  addEventListener('pointerdown', ({ timeStamp }) => { pressedAt = performance.timeOrigin + timeStamp; }, true);
  let last = performance.now();
  const look = time => {
    pause = Math.max(pause, time - last);
    last = time;
    requestAnimationFrame(look);
  };
  requestAnimationFrame(look);
}`;

/**
 * Measures from the press on the button until the first customer is shown, along with the longest
 * gap between frames meanwhile.
 */
async function send({ person, page }: Editor, address: string) {
  await person.click('#url', page);
  // Selects the address with the letters typed earlier, so that the new one replaces it.
  await person.press('Control+a');
  await person.type(address);
  // Begins only after the typing, whose pauses would otherwise count too.
  await page.run(watchFrames);
  await person.click('//button[@aria-label="Send"]', page);
  // Taken from the press itself, as the page saw it, so the way of the click to the page is left
  // out.
  const started = await page.run('pressedAt');
  const ms = (await page.run(
    painted(`document.querySelector('pre')?.innerText.includes('Customer 0')`),
  )) as number;
  return { ms: ms - (started as number), pause: (await page.run('pause')) as number };
}

/** Until the last result is shown, while somebody looks through the list. */
async function runAll({ person, page, close }: Editor) {
  await page.run(watchFrames);
  await person.click('//button[.="Run test"]', page);
  const started = await page.run('pressedAt');
  // Scrolling begins once the first answer is in the list.
  await page.run(painted(`document.querySelector('nav li')?.innerText.includes('Answered 200')`));
  // Moves the list by 60 pixels a frame and starts over near the top at the end: with 1000 to
  // scroll, 980 is followed by 40. It stops by itself when the header no longer offers "Stop", and
  // the run counts as over once "Run test" is painted again.
  const ms = (await page.run(`{
    const list = document.querySelector('[data-virtuoso-scroller]');
    const scroll = () => {
      if (!document.querySelector('header').innerText.includes('Stop')) return;
      list.scrollTop = (list.scrollTop + 60) % (list.scrollHeight - list.clientHeight);
      requestAnimationFrame(scroll);
    };
    scroll();
    ${painted(`document.querySelector('header').innerText.includes('Run test')`)};
  }`)) as number;
  // Has to be read before the window closes, as it lives in the page.
  const pause = (await page.run('pause')) as number;
  await close();
  return { ms: ms - (started as number), pause };
}

/**
 * One request after the other, each body read to its end before the next begins.
 */
async function askInLoop(address: string): Promise<number> {
  const started = now();
  for (let at = 0; at < manyRequests; at++) await (await fetch(address)).arrayBuffer();
  return now() - started;
}
