import type { Page } from 'puppeteer-core';
import { type Bench, median } from '../../test/bench.ts';
import { leaveOutPausesBetweenSteps } from '../../test/without-pauses.ts';
import { servePages } from '../execution/testing/stage.ts';
import {
  pauseTrainingSessionRecording,
  unpauseTrainingSessionRecording,
} from '../trainer/recording/recording-toggle.ts';
import { duplicateFlowItem } from '../trainer/store/slices/recording-state/actions.ts';
import { startTraining, type Training } from './testing/training.ts';

const shortTest = 30;
const longTest = 1000;
const rounds = 15;
const undoSteps = 9;

const articles = Array.from({ length: 100 }, (_, at) => `<button id="buy-${at}">Buy article ${at}</button>`);

/** What a programmer would write; recorded, it becomes the test. */
async function visitByScript(page: Page): Promise<void> {
  await page.click('#email');
  await page.keyboard.type('ann@example.test');
  await page.click('#password');
  await page.keyboard.type('secret');
  await page.click('#submit');
  await (await page.waitForSelector('main .button'))!.click();
  await (await page.waitForSelector('[name=sent]'))!.click();
  await page.click('header a');
  await page.waitForSelector('#invoices');
}

/** The running application with its windows, the test browser and the trainer. */
const bench: Bench = async () => {
  const site = await servePages({ '/': `<!doctype html><title>Articles</title>${articles.join(' ')}` });
  leaveOutPausesBetweenSteps();
  const training = await startTraining();
  try {
    const shop = `${training.addresses.sampleShop}/`;
    const page = await training.begin(shop);
    const visit = await replayBesideScript(training, page, shop);
    await page.goto(site.url);
    const short = await measureList(training, page, shortTest);
    const long = await measureList(training, page, longTest);
    const inLongTest = (name: string, key: 'clicks' | 'undos' | 'scrolls') => ({
      name: `${name}, with ${longTest.toLocaleString('en')} steps and with ${shortTest}`,
      ms: median(long[key]),
      besideMs: median(short[key]),
      atMost: { times: 2 },
    });
    return {
      title: 'Training in real windows',
      beside: 'a plain script that does the same on the same page, or the same in a short test',
      aim: 'a step is there within two frames of its click, and a long test takes at most 2 times as long as a short one',
      figures: [
        { name: `Replay of ${visit.steps} steps`, ms: median(visit.replays), besideMs: median(visit.plain) },
        {
          name: 'Click, until its step is shown',
          ms: median(short.clicks),
          besideMs: median(short.plain),
          atMost: { ms: 33 },
        },
        inLongTest('Click, until its step is shown', 'clicks'),
        inLongTest('Undo, until the list shows it', 'undos'),
        inLongTest('Scroll, until other steps are shown', 'scrolls'),
      ],
    };
  } finally {
    await training.end();
    site.close();
  }
};

export default bench;

async function replayBesideScript({ store, steps, replay }: Training, page: Page, shop: string) {
  await visitByScript(page);
  store.dispatch(pauseTrainingSessionRecording());
  const times = { steps: steps().length, replays: [] as number[], plain: [] as number[] };
  for (let round = 0; round < 5; round++) {
    const started = performance.now();
    const { at, message } = await replay();
    if (at?.[0] !== times.steps)
      throw new Error(`The replay stopped at step ${(at?.[0] ?? 0) + 1}: ${message}`);
    times.replays.push(performance.now() - started);
    times.plain.push(await timed(() => page.goto(shop).then(() => visitByScript(page))));
  }
  store.dispatch(unpauseTrainingSessionRecording());
  return times;
}

/** Runs in the trainer window: settles with the time at which a frame shows the row of a step, or has lost it. */
const seen = (step: number, isThere: boolean) => `new Promise(done => {
  const look = () => Boolean(document.querySelector('[aria-label="Actions for step ${step}"]')) === ${isThere}
    ? done(performance.timeOrigin + performance.now()) : requestAnimationFrame(look);
  look();
})`;

async function measureList({ store, steps, sessions }: Training, page: Page, length: number) {
  const trainer = sessions.getTrainingWindow()!.page;
  while (steps().length < length) store.dispatch(duplicateFlowItem([steps().length - 1]));
  await trainer.run(seen(steps().length, true));
  await page.evaluate(() => {
    addEventListener('click', ({ timeStamp }) => {
      document.title = String(performance.timeOrigin + timeStamp);
    });
  });
  const times = {
    clicks: [] as number[],
    plain: [] as number[],
    undos: [] as number[],
    scrolls: [] as number[],
  };
  for (let round = 0; round < rounds; round++) {
    const step = steps().length + 1;
    const shownAt = trainer.run(seen(step, true));
    times.plain.push(await timed(() => page.click(`#buy-${round}`)));
    times.clicks.push(Number(await shownAt) - Number(await page.title()));
  }
  for (let round = 0; round < undoSteps; round++) {
    const undo = `(async () => {
      const started = performance.timeOrigin + performance.now();
      document.querySelector('[aria-label=Undo]').click();
      return await ${seen(steps().length, false)} - started;
    })()`;
    times.undos.push((await trainer.run(undo)) as number);
  }
  times.scrolls = (await trainer.run(scroll)) as number[];
  return times;
}

/** Goes through the list in the trainer window, and settles with the time that each part took to appear. */
const scroll = `(async () => {
  const list = document.querySelector('[data-virtuoso-scroller]');
  const times = [];
  list.scrollTop = 0;
  for (let part = 0; part < ${rounds}; part++) {
    const { bottom, left } = list.getBoundingClientRect();
    const started = performance.now();
    list.scrollTop += (list.scrollHeight - list.clientHeight) / ${rounds};
    do await new Promise(requestAnimationFrame);
    while (!document.elementFromPoint(left + 60, bottom - 20)?.closest('li'));
    times.push(performance.now() - started);
  }
  return times;
})()`;

async function timed(work: () => Promise<unknown>): Promise<number> {
  const started = performance.now();
  await work();
  return performance.now() - started;
}
