import type { Browser, Page } from 'puppeteer-core';
import { build, type Rolldown } from 'vite';
import { pageScript } from '../../bundles.config.ts';
import { type Bench, type Figure, median } from '../../test/bench.ts';
import { launchChromium } from '../../test/chromium.ts';

declare const __find: typeof import('./index.ts');

const sizes = [50, 500, 5_000, 50_000];
const headline = { size: 5_000, atMost: { ms: 5, times: 2 } };
const rounds = 8;
/** A replay mostly looks for one or two elements in each page. */
const freshPages = 4;

/** Finds an unchanged element through the whole engine, as a replayed step does. */
const bench: Bench = async () => {
  const browser = await launchChromium();
  try {
    const engine = await bundleEngine();
    const figures: Figure[] = [];
    for (const size of sizes) {
      const first = { found: [] as number[], loop: [] as number[] };
      const inNextPage = { found: [] as number[], loop: [] as number[] };
      const later = { found: [] as number[], loop: [] as number[] };
      let count = 0;
      for (let at = 0; at < freshPages; at++) {
        const page = await openPage(browser, engine);
        const times = await measure(page, size);
        await openDocument(page, engine);
        const next = await measure(page, size);
        await page.close();
        count = times.count;
        for (const key of ['found', 'loop'] as const) {
          first[key].push(times[key][0]!);
          inNextPage[key].push(next[key][0]!);
          later[key].push(...times[key].slice(1));
        }
      }
      const name = `${count.toLocaleString('en')} elements`;
      const besideMs = median(first.loop);
      const atMost = size === headline.size ? headline.atMost : undefined;
      const [firstMs, laterMs] = [median(first.found), median(later.found)];
      figures.push({ name: `Find among ${name}, the first in a page`, ms: firstMs, besideMs, atMost });
      figures.push({
        name: `Find among ${name}, the first in the next page of a tab`,
        ms: median(inNextPage.found),
        besideMs: median(inNextPage.loop),
      });
      figures.push({
        name: `Find among ${name}, later ones`,
        ms: laterMs,
        besideMs: median(later.loop),
        atMost,
      });
    }
    return {
      title: 'Finding an unchanged element',
      beside: 'a plain loop of queries over the same properties',
      aim: 'under 5 ms on 5,000 elements, within 2 times of the loop, growing no faster than the page',
      figures,
    };
  } finally {
    await browser.close();
  }
};

export default bench;

/** A new tab has a process of its own, which has yet to compile the engine. */
async function openPage(browser: Browser, engine: string): Promise<Page> {
  const page = await browser.newPage();
  await openDocument(page, engine);
  return page;
}

async function openDocument(page: Page, engine: string): Promise<void> {
  await page.goto('about:blank');
  await page.setContent('<!doctype html><title>Shop</title><button>Start</button>');
  const script = await page.addScriptTag({ content: engine });
  // Steps bring the engine into a page without leaving a trace of it there.
  await script.evaluate(element => element.remove());
  // As the host of the steps does while a page loads: what a find calls is compiled before the first step needs it.
  await page.evaluate(async () => {
    const descriptor = { selector: __find.elementToSelector(document.querySelector('button')!) };
    await new __find.FindAction(__find.createUnifiedExecutionStrategy(), 1).execute(
      descriptor,
      undefined,
      true,
    );
  });
}

async function bundleEngine(): Promise<string> {
  const config = pageScript('src/find/index.ts', 'find');
  const bundles = await build({ ...config, build: { ...config.build, write: false } });
  const [{ output }] = bundles as [Rolldown.RolldownOutput];
  return output[0].code;
}

function measure(page: Page, size: number) {
  return page.evaluate(
    async (size, rounds) => {
      const article = (n: number) => `
        <section class="card shade-${n % 7}">
          <header><h3>Article ${n}</h3><span class="price">${(n * 37) % 500} EUR</span></header>
          <div class="body">
            <p>Some words about article ${n}, which is <b>good</b> and <i>cheap</i>.</p>
            <label for="amount-${n}">Amount</label><input id="amount-${n}" name="amount" placeholder="Amount">
            <a href="/articles/${n}">More about it</a>
            <button id="buy-${n}" name="buy" class="buy wide" data-testid="buy-${n}" title="Buy now">Buy ${n} now</button>
          </div>
        </section>`;
      const articles = Math.ceil(size / 13);
      document.body.innerHTML = Array.from({ length: articles }, (_, n) => article(n)).join('');
      const target = document.getElementById(`buy-${articles >> 1}`)!;
      const selector = { ...__find.elementToSelector(target), uuid: 'target' };

      const times = {
        count: document.querySelectorAll('*').length,
        found: [] as number[],
        loop: [] as number[],
      };

      // One for all finds in a page, as there.
      const strategy = __find.createUnifiedExecutionStrategy();
      const findOnce = async () => {
        const descriptor = { selector };
        const start = performance.now();
        const result = await new __find.FindAction(strategy, 30_000).execute(descriptor, undefined, true);
        if (result.foundElement !== target || result.isHeal) throw new Error('Found another element');
        times.found.push(performance.now() - start);
      };
      const attributes = {
        id: 'id',
        name: 'name',
        class_name: 'class',
        data_testid: 'data-testid',
        title_attr: 'title',
      };
      const loopOnce = () => {
        const found = new Set<Element>();
        for (const [key, attribute] of Object.entries(attributes)) {
          const value = selector[key as keyof typeof attributes];
          const query = `button[${attribute}="${value}"]`;
          for (const element of document.querySelectorAll(query)) found.add(element);
        }
        for (const element of document.querySelectorAll('button')) {
          // biome-ignore lint/performance/useDomNodeTextContent: recorded texts are rendered ones.
          if (element.innerText === selector.text) found.add(element);
        }
        if (!found.has(target)) throw new Error('Found another element');
      };

      for (let round = 0; round < rounds; round++) {
        const start = performance.now();
        loopOnce();
        times.loop.push(performance.now() - start);
        await findOnce();
      }
      return times;
    },
    size,
    rounds,
  );
}
