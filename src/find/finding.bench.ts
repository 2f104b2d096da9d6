/*
 * Measures how long the engine takes to find an unchanged element in pages of growing size, beside
 * a plain loop of queries. For each target and size, one page records a descriptor and fresh tabs
 * then look for it, each in two documents one after the other. The times are kept apart as first
 * finds, first finds after a navigation and later ones, and their medians become the figures. The
 * engine is bundled once, in Node, and put as script text into each document, where it is reached
 * through `__find`.
 */
import type { Browser, Page } from 'puppeteer-core';
import { build, type Rolldown } from 'vite';
import { pageScript } from '../../bundles.config.ts';
import { type Bench, type Figure, median } from '../../test/bench.ts';
import { launchChromium } from '../../test/chromium.ts';
import type { FindDescriptor } from '../model/page/index.ts';

/**
 * A name of the page, not of Node: it can be used only within functions that are handed to
 * `evaluate`.
 */
declare const __find: typeof import('./index.ts');

const sizes = [50, 500, 5_000, 50_000];
/**
 * Figures of the other sizes carry no limit, nor does the first find after a navigation, even at
 * this size.
 */
const headline = { size: 5_000, atMost: { ms: 5, times: 2 } };
/** By what people know an element, and the middle one of those that are found so. */
const targets = {
  'a button with an id': 'button.buy',
  'a link known by its text': 'a.about',
  '"Edit" in its row': 'button.edit',
};
/**
 * The first round of a measurement is kept apart, so it gives one first time and seven later ones.
 */
const rounds = 8;
/** A replay mostly looks for one or two elements in each page. */
const freshPages = 8;

/** Finds an unchanged element through the whole engine, as a replayed step does. */
const bench: Bench = async () => {
  // Launched ahead of the `try`, so that the browser is closed even when the bundling or a
  // measurement throws.
  const browser = await launchChromium();
  try {
    const engine = await bundleEngine();
    const figures: Figure[] = [];
    for (const [target, query] of Object.entries(targets))
      for (const size of sizes) {
        const first = { found: [] as number[], loop: [] as number[] };
        const inNextPage = { found: [] as number[], loop: [] as number[] };
        const later = { found: [] as number[], loop: [] as number[] };
        // Recorded anew for each size, since the middle element is another one in a longer page.
        const { count, descriptor } = await record(browser, engine, size, query);
        for (let at = 0; at < freshPages; at++) {
          const page = await openPage(browser, engine, size);
          const times = await measure(page, descriptor, query);
          // The tab stays, but its document is replaced, and with it all that the engine kept
          // there.
          await openDocument(page, engine, size);
          const next = await measure(page, descriptor, query);
          await page.close();
          for (const key of ['found', 'loop'] as const) {
            first[key].push(times[key][0]!);
            inNextPage[key].push(next[key][0]!);
            // Eight pages give 56 later times, against 8 in each of the other two lists. Later
            // rounds of the second document are left out.
            later[key].push(...times[key].slice(1));
          }
        }
        const name = `${target} among ${count.toLocaleString('en')} elements`;
        const besideMs = median(first.loop);
        const atMost = size === headline.size ? headline.atMost : undefined;
        const [firstMs, laterMs] = [median(first.found), median(later.found)];
        figures.push({ name: `Find ${name}, the first in a page`, ms: firstMs, besideMs, atMost });
        figures.push({
          name: `Find ${name}, the first in the next page of a tab`,
          ms: median(inNextPage.found),
          besideMs: median(inNextPage.loop),
        });
        figures.push({
          name: `Find ${name}, later ones`,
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
async function openPage(browser: Browser, engine: string, size: number): Promise<Page> {
  const page = await browser.newPage();
  // Has to precede the first navigation. From then on each request is answered with `isolated`, so
  // no server need listen on localhost.
  await page.setRequestInterception(true);
  page.on('request', request => void request.respond(isolated));
  await openDocument(page, engine, size);
  return page;
}

/** Pages of their own process are told the time to 5 µs, others to 100. */
const isolated = {
  status: 200,
  contentType: 'text/html',
  headers: { 'Cross-Origin-Opener-Policy': 'same-origin', 'Cross-Origin-Embedder-Policy': 'require-corp' },
  body: '<!doctype html><title>Shop</title>',
};

/**
 * The order matters: going to the address clears the document, the articles fill it, and only then
 * does the engine come, so that its rehearsal meets a page of full size.
 */
async function openDocument(page: Page, engine: string, size: number): Promise<void> {
  await page.goto('http://localhost/');
  await page.evaluate(size => {
    // Gives each link a text of its own without a digit: article 12 becomes `About bc`.
    const inLetters = (n: number) => String(n).replace(/\d/g, digit => 'abcdefghij'[Number(digit)]!);
    const article = (n: number) => `
      <section class="card shade-${n % 7}">
        <header><h3>Article ${n}</h3><span class="price">${(n * 37) % 500} EUR</span></header>
        <div class="body">
          <p>Some words about article ${n}, which is <b>good</b> and <i>cheap</i>.</p>
          <label for="amount-${n}">Amount</label><input id="amount-${n}" name="amount" placeholder="Amount">
          <a href="/about/${n}" class="about">About ${inLetters(n)}</a> <button class="edit">Edit</button>
          <button id="buy-${n}" name="buy" class="buy wide" data-testid="buy-${n}" title="Buy now">Buy ${n} now</button>
        </div>
      </section>`;
    // Rounded up, so 50 gives 4 articles and 5,000 gives 358. The figures are named by the count
    // that `record` takes in the page, not by `size`.
    const articles = Array.from({ length: Math.ceil(size / 14) }, (_, n) => article(n));
    document.body.innerHTML = articles.join('');
  }, size);
  // The script has run once this resolves, so `__find` outlives the removal of its tag.
  const script = await page.addScriptTag({ content: engine });
  // Steps bring the engine into a page without leaving a trace of it there.
  await script.evaluate(element => element.remove());
  // As the host of the steps does while a page loads.
  await page.evaluate(() => __find.rehearse(__find.createUnifiedExecutionStrategy()));
}

async function bundleEngine(): Promise<string> {
  // With `write: false` the build hands its output back in memory. The cast expects a single
  // bundle, whose first chunk is the whole script.
  const config = pageScript('src/find/index.ts', 'find');
  const bundles = await build({ ...config, build: { ...config.build, write: false } });
  const [{ output }] = bundles as [Rolldown.RolldownOutput];
  return output[0].code;
}

/** In a page of its own: replays find the engine as it is, not as a recording has left it. */
async function record(browser: Browser, engine: string, size: number, query: string) {
  const page = await openPage(browser, engine, size);
  const recorded = await page.evaluate(query => {
    const alike = document.querySelectorAll(query);
    // `measure` picks its target by the same rule, and pages of one size are drawn alike, so both
    // mean the same element. Of 4 matches it is the one at index 2.
    const element = alike[alike.length >> 1]!;
    const { selector } = __find.createFindOneSelector(
      element,
      new __find.Logger(),
    ).chosenElementSelectorCandidate;
    return {
      count: document.querySelectorAll('*').length,
      descriptor: __find.toFindOneDescriptor(selector),
    };
  }, query);
  await page.close();
  return recorded;
}

/**
 * Runs in the page, where variables of this module don't exist; what it needs is passed as
 * arguments and must survive being serialised.
 */
function measure(page: Page, descriptor: FindDescriptor, query: string) {
  return page.evaluate(
    async (descriptor, query, rounds) => {
      const { selector } = descriptor;
      const alike = document.querySelectorAll(query);
      const target = alike[alike.length >> 1]!;
      const times = { found: [] as number[], loop: [] as number[] };

      // One for all finds in a page, as there.
      const strategy = __find.createUnifiedExecutionStrategy();
      const findOnce = async () => {
        const start = performance.now();
        const result = await new __find.FindAction(strategy, 30_000).execute(descriptor, undefined, true);
        // Taken before the check, which so costs no measured time. A wrong or healed element ends
        // the benchmark, as a quick wrong answer is no result.
        times.found.push(performance.now() - start);
        if (result.foundElement !== target || result.isHeal) throw new Error('Found another element');
      };
      const attributes = {
        id: 'id',
        name: 'name',
        class_name: 'class',
        data_testid: 'data-testid',
        title_attr: 'title',
      };
      // Gathers all elements that share at least one recorded property, without weighing them.
      // With a recorded name of `buy`, that query alone adds the button of every article, while
      // the id adds one.
      const loopOnce = () => {
        const found = new Set<Element>();
        for (const [key, attribute] of Object.entries(attributes)) {
          const value = selector[key as keyof typeof attributes];
          // An element needn't have each property; without this, the query would ask for the word
          // `undefined`.
          if (!value) continue;
          const query = `${selector.tag_name}[${attribute}="${value}"]`;
          for (const element of document.querySelectorAll(query)) found.add(element);
        }
        for (const element of document.querySelectorAll<HTMLElement>(selector.tag_name!)) {
          // biome-ignore lint/performance/useDomNodeTextContent: recorded texts are rendered ones.
          if (element.innerText === selector.text) found.add(element);
        }
        if (!found.has(target)) throw new Error('Found another element');
      };

      for (let round = 0; round < rounds; round++) {
        // The loop goes first in each round. Reading `innerText` needs the layout, so whatever
        // layout is still pending is paid for here and not by the find; swapping the two would
        // move that cost.
        const start = performance.now();
        loopOnce();
        times.loop.push(performance.now() - start);
        await findOnce();
      }
      return times;
    },
    descriptor,
    query,
    rounds,
  );
}
