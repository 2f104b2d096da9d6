/*
 * Compares the time `runTest` takes for ten recorded steps with that of a plain Puppeteer script
 * doing the same on the same site. The steps are recorded once on a stage, and the resulting
 * script serves all rounds. A round times the run first and the plain script second, both from the
 * start of a browser to its end, and the medians are what is reported.
 */
import { setTimeout as delay } from 'node:timers/promises';
import type { Page } from 'puppeteer-core';
import { type Bench, median } from '../../../test/bench.ts';
import { launchChromium } from '../../../test/chromium.ts';
import { Headmode } from '../contract.ts';
import { TestContext } from '../test-context.ts';
import { pages } from '../testing/pages.ts';
import { buildPageScripts, openStage, servePages } from '../testing/stage.ts';
import { runTest } from './run-test.ts';

const rounds = 9;

/** Ten steps of a test, and the line of a script that does the same. */
const steps: [step: string, plain: (page: Page) => Promise<unknown>][] = [
  ['«#name».click()', page => page.click('#name')],
  ['«#name».enter_text("Ann")', page => page.type('#name', 'Ann')],
  ['«#color».select({value: "b"}, "exact")', page => page.select('#color', 'b')],
  ['«#save».click()', page => page.click('#save')],
  ['«#over».hover()', page => page.hover('#over')],
  ['«#twice».click()', page => page.click('#twice')],
  ['«#heading».click()', page => page.click('#heading')],
  ['«#name».click()', page => page.click('#name')],
  ['«#name».enter_text("Ben")', page => page.type('#name', 'Ben')],
  [
    '«#heading».extract_attribute("innerText").evaluate_condition("equals", "Order 12").assert()',
    page => page.$eval('#heading', heading => heading.textContent === 'Order 12'),
  ],
];

const bench: Bench = async () => {
  const site = await servePages(pages);
  const scripts = await buildPageScripts();
  try {
    const stage = await openStage(`${site.url}/`, scripts.folder);
    const lines: string[] = [];
    // Recorded one after another on the same page, since a step may build on what the one before
    // has done there.
    for (const [step] of steps) lines.push(await stage.record(step));
    await stage.close();
    const flow = { id: 'flow', script: lines.join('\n') };

    const [runs, plains]: [number[], number[]] = [[], []];
    for (let round = 0; round < rounds; round++) {
      let started = performance.now();
      const context = new TestContext({ startUrl: `${site.url}/`, flows: [flow] });
      const launch = { headmode: Headmode.Headless, resourcePathOverride: scripts.folder };
      // The empty journey names no flows, so `runTest` takes those of the context: the one
      // recorded flow.
      const { outcome, message } = await runTest({}, context, { launch });
      // `runTest` reports a failure in its result and does not reject. Without this check, a run
      // that broke off early would count as a fast one.
      if (outcome !== 'passed') throw new Error(message);
      runs.push(performance.now() - started);
      // The pause lies outside both timings, as does the one after the plain script.
      await delay(100);

      started = performance.now();
      const browser = await launchChromium({ pipe: true });
      const page = await browser.newPage();
      await page.goto(`${site.url}/`);
      for (const [, plain] of steps) await plain(page);
      await browser.close();
      plains.push(performance.now() - started);
      await delay(100);
    }
    // The limit is relative: if the plain script takes 1000 ms, the run may take 1300 ms.
    return {
      title: 'A run of ten recorded steps, from the start of its browser to its end',
      beside: 'a script that does the same in the same browser',
      aim: 'at most 1.3 times as long',
      figures: [
        {
          name: 'Run of ten recorded steps, its browser’s start included',
          ms: median(runs),
          besideMs: median(plains),
          atMost: { times: 1.3 },
        },
      ],
    };
  } finally {
    scripts.remove();
    site.close();
  }
};

export default bench;
