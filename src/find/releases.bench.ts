/*
 * Measures how well recorded elements are recognised once an application has changed: a trial
 * records an element in the older release, looks for it in the younger one, and its verdict is
 * counted into the rows of a table. tryApplication visits the two releases one after the other and
 * carries the recorded elements from the first page to the second, while visit opens and closes
 * what a single release needs. Calls, recordings and results are matched by position alone, so
 * their order has to survive each step.
 */
import type { Browser, Page } from 'puppeteer-core';
import type { TableBench } from '../../test/bench.ts';
import { launchChromium } from '../../test/chromium.ts';
import { open } from './bench/applications.ts';
import { bundlePage } from './bench/bundle-page.ts';
import type { Verdict } from './bench/page.ts';
import { type Application, applications, type Release } from './bench/releases.ts';

/**
 * A declaration for the type checker alone. The callbacks given to page.evaluate run inside the
 * page, where this name must exist by then, so visit evaluates the script before it acts.
 */
declare const __recognition: typeof import('./bench/page.ts');

const viewport = { width: 1280, height: 900 };

interface Trial {
  call: string;
  isGone: boolean;
  verdict: Verdict;
  isHeal: boolean;
  found: string;
}

/** Records elements in an old release of public applications and looks for them in one that is years younger. */
const bench: TableBench = async () => {
  const browser = await launchChromium({
    args: ['--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1, EXCLUDE localhost'],
  });
  try {
    const script = await bundlePage();
    const rows: string[][] = [];
    for (const isTunedOn of [true, false]) {
      const some = applications.filter(application => application.isTunedOn === isTunedOn);
      const trials: Trial[] = [];
      rows.push([isTunedOn ? 'Tuned on' : 'Never tuned on']);
      // The applications run side by side in one browser. Promise.all keeps their order, so the
      // index below still leads back to the right application.
      const tried = await Promise.all(some.map(application => tryApplication(browser, script, application)));
      for (const [at, its] of tried.entries()) {
        const application = some[at]!;
        trials.push(...its);
        rows.push([application.name, ...toCells(its)]);
        const misses = its.filter(({ verdict, isGone }) => verdict !== (isGone ? 'none' : 'right'));
        rows.push(...misses.map(({ call, found }) => [`    "${call}": ${found || 'nobody'}`]));
      }
      rows.push(['all', ...toCells(trials)]);
    }
    return {
      title: 'Elements recorded in one release of an application and looked for in another, years younger',
      columns: ['', 'right', 'none', 'wrong', 'healed', 'gone: none', 'wrong'],
      rows,
      aim: 'at least 95 of 100 found, and never somebody else',
    };
  } finally {
    await browser.close();
  }
};

export default bench;

async function tryApplication(browser: Browser, script: string, application: Application): Promise<Trial[]> {
  const { same, gone } = application;
  // An entry "Save = Store" is recorded as Save and expected as Store; an entry without " = "
  // serves both releases. Calls that are gone get null, which makes 'none' the verdict hoped for.
  const pairs = [
    ...toCalls(same)
      .map(call => call.split(' = '))
      .map(([before, after = before]) => ({ before: before!, after: after! })),
    ...toCalls(gone).map(before => ({ before, after: null })),
  ];
  const recorded = await visit(browser, script, application.before, page =>
    page.evaluate(
      calls => __recognition.recordCalled(calls),
      pairs.map(({ before }) => before),
    ),
  );
  const results = await visit(browser, script, application.after, page =>
    page.evaluate(
      (elements, calls) => __recognition.findRecorded(elements, calls),
      recorded,
      pairs.map(({ after }) => after),
    ),
  );
  return results.map((result, at) => {
    const { before: call, after } = pairs[at]!;
    return { ...result, call, isGone: after === null };
  });
}

const toCalls = (list: string): string[] =>
  list
    .split(/\n| \| /)
    .map(call => call.trim())
    .filter(Boolean);

async function visit<Result>(
  browser: Browser,
  script: string,
  release: Release,
  act: (page: Page) => Promise<Result>,
): Promise<Result> {
  const { url, close } = await open(release);
  const page = await browser.newPage();
  try {
    await page.setViewport(viewport);
    await page.goto(url);
    // Has to follow goto, because a navigation discards whatever was evaluated in the page before.
    await page.evaluate(script);
    return await act(page);
  } finally {
    await page.close();
    await close();
  }
}

function toCells(trials: Trial[]): string[] {
  const [there, gone] = [trials.filter(({ isGone }) => !isGone), trials.filter(({ isGone }) => isGone)];
  const count = (some: Trial[], verdict: Verdict) =>
    String(some.filter(trial => trial.verdict === verdict).length);
  // The healed column counts right and wrong finds alike, so it overlaps the three columns before
  // it and must not be added to them.
  return [
    ...(['right', 'none', 'wrong'] as const).map(verdict => count(there, verdict)),
    String(there.filter(({ verdict, isHeal }) => verdict !== 'none' && isHeal).length),
    count(gone, 'none'),
    count(gone, 'wrong'),
  ];
}
