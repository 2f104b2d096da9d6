import type { Page } from 'puppeteer-core';
import { type Bench, median } from '../../test/bench.ts';
import type { ChromePage } from './chrome/chrome-page.ts';
import { pages } from './testing/pages.ts';
import { buildPageScripts, openStage, servePages } from './testing/stage.ts';

const rounds = 21;

/** What a tester's step and a programmer's line do to the same element. */
const pairs: [name: string, step: string, plain: (page: Page) => Promise<unknown>][] = [
  ['Click', '«#save».click()', page => page.click('#save')],
  ['Click after scrolling', '«#far».click()', page => page.click('#far')],
  ['Hover', '«#over».hover()', page => page.hover('#over')],
  [
    'Replace a text of 20 characters',
    '«#name».enter_text("twenty characters ok")',
    async page => {
      await page.$eval('#name', field => (field as HTMLInputElement).select());
      await page.type('#name', 'twenty characters ok');
    },
  ],
  ['Choose an option', '«#color».select({value: "b"}, "exact")', page => page.select('#color', 'b')],
  [
    'Assert a text',
    '«#heading».extract_attribute("innerText").evaluate_condition("equals", "Order 12").assert()',
    page => page.$eval('#heading', heading => heading.textContent === 'Order 12'),
  ],
];

const bench: Bench = async () => {
  const site = await servePages(pages);
  const scripts = await buildPageScripts();
  const stage = await openStage(`${site.url}/`, scripts.folder);
  try {
    const page = stage.executor.getPageFrameContext().getCurrentPage() as ChromePage;
    // The plain script would fail on what the bar covers.
    await stage.value('bar.remove()');
    const figures = [];
    for (const [name, line, plain] of pairs) {
      const step = await stage.record(line);
      const [steps, plains]: [number[], number[]] = [[], []];
      for (let round = 0; round < rounds; round++) {
        await stage.value('scrollTo(0, 0)');
        steps.push(await timed(() => stage.executor.executeSingleStep(step)));
        await stage.value('scrollTo(0, 0)');
        plains.push(await timed(() => plain(page.driver)));
      }
      figures.push({ name, ms: median(steps), besideMs: median(plains) });
    }
    return {
      title: 'Steps of a test',
      beside: 'a script that acts on the same element by its id',
      aim: 'a step that finds its element again, waits until it can be used and reports takes under 50 ms',
      figures,
    };
  } finally {
    await stage.close();
    scripts.remove();
    site.close();
  }
};

export default bench;

async function timed(work: () => Promise<unknown>): Promise<number> {
  const started = performance.now();
  await work();
  return performance.now() - started;
}
