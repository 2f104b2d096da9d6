import { chromium, type Page } from 'playwright-core';
import { type Bench, type Figure, median } from '../../test/bench.ts';
import { findChrome } from '../chrome/find-chrome.ts';
import { TestContext } from './test-context.ts';
import { pages } from './testing/pages.ts';
import { buildPageScripts, openStage, servePages } from './testing/stage.ts';

const rounds = 21;

/** What a tester's step and a programmer's line do to the same element. */
const pairs: [name: string, step: string, plain: (page: Page) => Promise<unknown>][] = [
  ['Click', '«#save».click()', page => page.getByRole('button', { name: 'Save' }).click()],
  ['Click after scrolling', '«#far».click()', page => page.getByRole('button', { name: 'Far away' }).click()],
  ['Hover', '«#over».hover()', page => page.locator('#over').hover()],
  [
    'Type a text of 20 characters',
    '«#name».enter_text("twenty characters ok")',
    async page => {
      await page.getByLabel('Name').clear();
      await page.getByLabel('Name').pressSequentially('twenty characters ok');
    },
  ],
  [
    'Choose an option',
    '«#color».select({value: "b"}, "exact")',
    page => page.getByLabel('Color').selectOption('b'),
  ],
  [
    'Press a key',
    '«#name».send_keys({"key":"ArrowDown"})',
    page => page.getByLabel('Name').press('ArrowDown'),
  ],
  [
    'Assert a text',
    '«#heading».extract_attribute("innerText").evaluate_condition("equals", "Order 12").assert()',
    async page => (await page.getByRole('heading').innerText()) === 'Order 12',
  ],
  [
    'Drag and release',
    '«#place».release()',
    async page => {
      await page.mouse.move(...(await middleOf(page, '#place')), { steps: 8 });
      await page.mouse.up();
    },
  ],
];

const middleOf = async (page: Page, css: string): Promise<[number, number]> => {
  const { x, y, width, height } = (await page.locator(css).boundingBox())!;
  return [x + width / 2, y + height / 2];
};

/** What comes before the measured part, by its name. */
const holds: Record<string, { step: string; plain: (page: Page) => Promise<unknown> }> = {
  'Drag and release': {
    step: '«#handle».click_and_hold()',
    async plain(page) {
      await page.mouse.move(...(await middleOf(page, '#handle')));
      await page.mouse.down();
    },
  },
};

const bench: Bench = async () => {
  const site = await servePages(pages);
  const scripts = await buildPageScripts();
  const context = new TestContext({
    journey: { organization_id: 'sample-workspace' },
    startUrl: `${site.url}/`,
  });
  const stage = await openStage(`${site.url}/`, scripts.folder, {}, context);
  Object.assign(context, { pageInteractionSpeed: 'NORMAL' });
  const beside = await chromium.launch({
    executablePath: findChrome()!,
    headless: false,
    chromiumSandbox: false,
  });
  try {
    const page = await beside.newPage({ viewport: { width: 1000, height: 600 } });
    await page.goto(`${site.url}/`);
    // A plain script would fail on what the bar covers.
    for (const removeBar of [(code: string) => stage.value(code), (code: string) => page.evaluate(code)]) {
      await removeBar('bar.remove()');
    }
    const figures: Figure[] = [];
    for (const [name, line, plain] of pairs) {
      const step = await stage.record(line);
      const hold = holds[name];
      const take = hold && (await stage.record(hold.step));
      const [steps, plains]: [number[], number[]] = [[], []];
      for (let round = 0; round < rounds; round++) {
        await stage.value('scrollTo(0, 0)');
        if (take) await stage.executor.executeSingleStep(take);
        steps.push(await timed(() => stage.executor.executeSingleStep(step)));
        await page.evaluate('scrollTo(0, 0)');
        await hold?.plain(page);
        plains.push(await timed(() => plain(page)));
      }
      figures.push({ name, ms: median(steps), besideMs: median(plains) });
    }
    const ratio = ({ ms, besideMs }: Figure) => ms / besideMs;
    const middle = figures.toSorted((a, b) => ratio(a) - ratio(b))[figures.length >> 1]!;
    figures.push({ ...middle, name: `The median step of a replay (${middle.name})`, atMost: { times: 1.5 } });
    return {
      title: 'Steps of a test, at normal speed',
      beside: 'the same line of a Playwright script on the same page',
      aim: 'the median step takes at most 1.5 times as long as the line',
      figures,
    };
  } finally {
    await Promise.all([stage.close(), beside.close()]);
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
