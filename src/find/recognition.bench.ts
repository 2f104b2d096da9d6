/*
 * Measures how well recorded elements are recognised after their page has changed, on public
 * templates in a real browser. The templates are served from node_modules on a local port, each
 * page opens in a tab of its own, and the trials run inside it through a bundled script. Their
 * verdicts come back and are tallied into one table, by kind of change and in total.
 */
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname } from 'node:path';
import type { Browser } from 'puppeteer-core';
import type { TableBench } from '../../test/bench.ts';
import { launchChromium } from '../../test/chromium.ts';
import { bundlePage } from './bench/bundle-page.ts';
import type { Trial, Verdict } from './bench/page.ts';

/**
 * A global of the page, declared here for its types: it exists there once the bundle has been
 * added, and not in this process.
 */
declare const __recognition: typeof import('./bench/page.ts');

/** The weights and limits were tried out on the first ones. The others are only looked at. */
const pages = {
  'tuned on': ['index', 'forms', 'tables', 'notifications', 'panels-wells'].map(
    name => `startbootstrap-sb-admin-2/pages/${name}.html`,
  ),
  'never tuned on': [
    ...['index', 'tables', 'login', 'register'].map(name => `startbootstrap-sb-admin/dist/${name}.html`),
    'startbootstrap-creative/dist/index.html',
  ],
};
const elementsPerChange = 4;
/** Pages lay themselves out by scripts. */
const settleMs = 500;

/** Finds recorded elements of public templates after something has changed in the page. */
const bench: TableBench = async () => {
  const server = await serveTemplates();
  // Host names do not resolve, so what a template loads from elsewhere cannot sway the result.
  const browser = await launchChromium({
    args: ['--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1'],
  });
  try {
    const script = await bundlePage();
    const rows: string[][] = [];
    for (const [name, paths] of Object.entries(pages)) {
      const trials = await Promise.all(paths.map(path => tryOn(browser, `${server.url}/${path}`, script)));
      rows.push([`Pages ${name}`], ...toRows(trials.flat()));
    }
    return {
      title: 'Recorded elements after a change to their page: the element, nobody, or somebody else',
      columns: ['', 'vorn', 'told as healed', 'one strict locator', 'first that fits'],
      rows,
      aim: 'at least 97 of 100 found, everybody gone missed, and never somebody else',
    };
  } finally {
    await browser.close();
    server.close();
  }
};

export default bench;

const types: Record<string, string> = { '.html': 'text/html', '.css': 'text/css', '.js': 'text/javascript' };

async function serveTemplates() {
  const server = createServer(async ({ url }, response) => {
    const { pathname } = new URL(url!, 'http://127.0.0.1');
    // Relative to the working directory, so the bench has to start where node_modules lies. A file
    // that cannot be read becomes a 404 with no body.
    const file = await readFile(`node_modules${pathname}`).catch(() => undefined);
    response.writeHead(file ? 200 : 404, { 'content-type': types[extname(pathname)] ?? '' }).end(file);
  });
  // Port 0 lets the system pick a free one, which is known once the server listens.
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  return { url: `http://127.0.0.1:${port}`, close: () => server.close() };
}

async function tryOn(browser: Browser, url: string, script: string): Promise<Trial[]> {
  const page = await browser.newPage();
  await page.goto(url);
  await new Promise(resolve => setTimeout(resolve, settleMs));
  // After the wait, as the scripts have to lay the page out first, and before the bundle, whose
  // own tag would go too.
  await page.evaluate(() => {
    for (const each of document.querySelectorAll('script')) each.remove();
  });
  await page.addScriptTag({ content: script });
  // The function runs in the page and sees no variable from here, so the number goes in as an
  // argument.
  const trials = await page.evaluate(count => __recognition.tryChanges(count), elementsPerChange);
  await page.close();
  return trials;
}

function toRows(trials: Trial[]): string[][] {
  const changes = Map.groupBy(trials, ({ change }) => change);
  const all: [string, Trial[]][] = [
    ['all that are there', trials.filter(({ isGone }) => !isGone)],
    ['all that have gone', trials.filter(({ isGone }) => isGone)],
  ];
  // Each trial counts twice, under its change and in one of the two totals.
  return [...changes, ...all].map(([name, some]) => [
    name,
    count(some.map(({ verdict }) => verdict)),
    String(some.filter(({ verdict, isHeal }) => verdict !== 'none' && isHeal).length),
    count(some.map(({ strict }) => strict)),
    count(some.map(({ firstFit }) => firstFit)),
  ]);
}

/**
 * Twelve right, one none and no wrong give 12, 1 and 0 in this order, each padded to three
 * characters so that the rows line up.
 */
const count = (verdicts: Verdict[]): string =>
  (['right', 'none', 'wrong'] as const)
    .map(verdict => String(verdicts.filter(each => each === verdict).length).padStart(3))
    .join(' ');
