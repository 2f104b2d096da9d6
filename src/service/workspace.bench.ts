/*
 * Times in a browser how long people wait for the tests after a log-in, for another test and for
 * another branch, once in a small workspace and once in a grown one. Each measurement starts a
 * service and a browser of its own, repeats the waits for several rounds and keeps the best time
 * of each. The two results are then set side by side as figures, together with the longest time
 * that the page was blocked.
 */
import type { Page } from 'puppeteer-core';
import { type Bench, best, now } from '../../test/bench.ts';
import { launchChromium } from '../../test/chromium.ts';
import { startLocalService } from '../../test/local-service.ts';
import {
  TrainerMessageToUiAction,
  VORN_DESKTOP_ENVIRONMENT_ACTIVE,
} from '../shell/channels/web-application.ts';
import { growWorkspace } from './testing/grown-workspace.ts';

/**
 * The best of the rounds counts, which keeps a chance delay in one of them out of the result.
 */
const rounds = 5;
/** Waits that nobody feels are no matter, however many times longer than others they are. */
const feltMs = 100;
/** The browser tells of no shorter ones. */
const shortestToldMs = 50;

/** What people wait for in a workspace of years, and how long its page could do nothing meanwhile. */
const bench: Bench = async () => {
  // One after the other, so that the two do not compete for the same processor.
  const small = await measure(false);
  const grown = await measure(true);
  return {
    title: 'A workspace with 3,000 tests, 3,300 flows and 20,000 runs',
    beside: 'a new one',
    aim: 'within twice of a new one, and no page frozen for over 0.1 s',
    figures: [
      ...Object.entries(grown.waits).map(([name, ms]) => ({
        name,
        ms: Math.max(ms, feltMs),
        besideMs: Math.max(small.waits[name]!, feltMs),
        atMost: { times: 2 },
      })),
      {
        name: 'Longest time that the page was frozen',
        ms: grown.frozen,
        besideMs: small.frozen,
        atMost: { ms: 100 },
      },
    ],
  };
};

async function measure(isGrown: boolean) {
  const service = await startLocalService('dist/web-application');
  const browser = await launchChromium();
  try {
    // Two tests are the least that will do, because the rounds choose the first and the second row
    // in turn.
    for (const name of ['One', 'Two']) {
      const flow = {
        organization_id: 'sample-workspace',
        flow_type: 'zerezuzezo' as const,
        script_description: 'Click',
      };
      const { id } = await service.api.flows.createFlow(flow);
      await service.api.tests.createTest({ organization_id: 'sample-workspace', name, flows: [id!] });
    }
    // Without a second branch, changeBranch would find no other option to choose.
    await service.api.branches.createBranch({
      organization_id: 'sample-workspace',
      name: 'other',
      status: 'open',
    });
    // Comes after the tests and the branch are made and before the page first asks for anything.
    if (isGrown) growWorkspace(service.dataFolder);
    const page = await browser.newPage();
    // Runs before the scripts of the page, so that the tasks of its start are seen too. The list
    // hangs on the window because it is read from outside at the end.
    await page.evaluateOnNewDocument(name => {
      const frozen: number[] = [];
      Object.assign(window, { [name]: true, frozen });
      new PerformanceObserver(list =>
        frozen.push(...list.getEntries().map(({ duration }) => duration)),
      ).observe({
        type: 'longtask',
      });
    }, VORN_DESKTOP_ENVIRONMENT_ACTIVE);
    const waits: Record<string, number[]> = {};
    const wait = async (name: string, act: () => Promise<unknown>) => {
      const started = now();
      await act();
      waits[name] = [...(waits[name] ?? []), now() - started];
    };
    // Loading the page is not timed. It brings the log-in back, so that each round begins from the
    // same screen.
    for (let round = 0; round < rounds; round++) {
      await page.goto(service.addresses.webApplication);
      await wait('From the log-in until the tests are listed', () => logInTo(page, service.accessToken));
      await wait('Another test is chosen', () => choose(page, round % 2));
      await wait('Another branch is chosen', () => changeBranch(page));
    }
    const frozen = await page.evaluate(() => (window as unknown as { frozen: number[] }).frozen);
    return {
      waits: Object.fromEntries(Object.entries(waits).map(([name, taken]) => [name, best(taken)])),
      frozen: Math.max(shortestToldMs, ...frozen),
    };
  } finally {
    // Closes both even when a wait has timed out, so no browser or service outlives the
    // measurement.
    await browser.close();
    await service.close();
  }
}

async function logInTo(page: Page, accessToken: string): Promise<void> {
  const message = { action: TrainerMessageToUiAction.AUTHENTICATE_WEB_APP, accessToken };
  await page.evaluate(login => window.postMessage(login, location.origin), message);
  await page.waitForSelector('.row');
}

async function choose(page: Page, at: number): Promise<void> {
  // The name is read in the same step as the click, so it belongs to the clicked row even if the
  // list is drawn again afterwards.
  const name = await page.evaluate(index => {
    const row = document.querySelectorAll<HTMLElement>('.row')[index]!;
    row.click();
    return row.querySelector('b')!.textContent;
  }, at);
  // This function is sent to the browser and cannot see variables from here, so the name is passed
  // as an argument. Heading and steps are both required, as the heading alone would end the wait
  // too early.
  const isShown = (wanted: string) =>
    document.querySelector('main h1')?.textContent === wanted &&
    document.querySelector('main .steps') !== null;
  await page.waitForFunction(isShown, {}, name);
}

async function changeBranch(page: Page): Promise<void> {
  await page.evaluate(() => {
    // Rows of both branches look alike, so the present ones are marked. The list has the branch as
    // its key and is built anew, and a row without the mark must be a new one.
    for (const row of document.querySelectorAll('.row')) row.classList.add('old');
    const choice = document.querySelector<HTMLSelectElement>('select[aria-label=Branch]')!;
    const other = [...choice.options].find(({ value }) => value !== choice.value)!;
    // React watches the value through a property on the element itself and ignores a change event
    // if it already knows the value. The setter of the prototype goes past that. The event has to
    // bubble because React listens further up.
    Object.getOwnPropertyDescriptor(HTMLSelectElement.prototype, 'value')!.set!.call(choice, other.value);
    choice.dispatchEvent(new Event('change', { bubbles: true }));
  });
  await page.waitForSelector('.row:not(.old)');
}

export default bench;
