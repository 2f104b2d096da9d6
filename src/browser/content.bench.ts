import { readFile } from 'node:fs/promises';
import type { Page } from 'puppeteer-core';
import { type Bench, median } from '../../test/bench.ts';
import type { ChromePage } from '../execution/chrome/chrome-page.ts';
import { buildPageScripts, openStage, servePages } from '../execution/testing/stage.ts';

const [loadMs, eventMs] = [5, 1];
const rounds = 15;
/** Between reaching something with the pointer and pressing it. */
const aimingMs = 100;
const events = ['pointerover', 'pointerdown', 'pointermove', 'pointerup', 'keydown', 'input'];

const row = (at: number) => `<tr><td>Order ${at}</td><td><a href="#${at}">Details of ${at}</a></td>
  <td><button><svg width="16" height="16"><path d="M0 0h16v16H0z"/></svg> Remove</button></td><td><input></td></tr>`;
const page = `<!doctype html><title>Orders</title><table>${Array.from({ length: 300 }, (_, at) => row(at)).join('')}`;

/** Times each event from before the script's listeners to after them. */
const around = (source: string) => `{
  const spent = (globalThis.spent = { load: [] });
  const began = {};
  const types = ${JSON.stringify(events)};
  for (const type of types) addEventListener(type, () => { began[type] = performance.now(); }, true);
  // Answers as the main process does while a session records.
  globalThis.__vornSendMessageToMain = async ({ action }) => action === 'check-training-status'
    ? { trainingStatusForTab: true, trainerIsActive: true, recordingStateActive: true } : undefined;
  const start = performance.now();
  (0, eval)(${JSON.stringify(source)});
  spent.load.push(performance.now() - start);
  // Whenever the script has begun to listen to the window, the document comes after it.
  for (const type of types) document.addEventListener(type, () => {
    (spent[type] ??= []).push(performance.now() - began[type]);
  }, true);
}`;

async function work(driver: Page): Promise<void> {
  for (const at of [3, 40, 120]) {
    for (const part of ['a', 'button', 'input']) {
      const selector = `tr:nth-child(${at}) ${part}`;
      await driver.hover(selector);
      await new Promise(resolve => setTimeout(resolve, aimingMs));
      await driver.click(selector);
    }
    await driver.keyboard.type('three');
  }
}

const bench: Bench = async () => {
  const site = await servePages({ '/': page });
  const scripts = await buildPageScripts();
  const stage = await openStage(`${site.url}/`, scripts.folder);
  try {
    const source = await readFile('dist/page/content/content.js', 'utf8');
    stage.executor.getBrowser()!.addInitScript(around(source), 'page');
    const { driver } = stage.executor.getPageFrameContext().getCurrentPage() as ChromePage;
    const spent: Record<string, number[]> = {};
    for (let round = 0; round < rounds; round++) {
      await stage.open('');
      await work(driver);
      const more = (await driver.evaluate('globalThis.spent')) as Record<string, number[]>;
      for (const [name, values] of Object.entries(more)) spent[name] = [...(spent[name] ?? []), ...values];
    }
    return {
      title: 'The script in tested pages',
      beside: 'what it may take',
      aim: 'nobody feels that a page is being recorded',
      figures: Object.entries(spent).map(([name, values]) => ({
        name: name === 'load' ? 'Load' : name,
        ms: median(values),
        besideMs: name === 'load' ? loadMs : eventMs,
      })),
    };
  } finally {
    await stage.close();
    scripts.remove();
    site.close();
  }
};
export default bench;
