import { setTimeout as delay } from 'node:timers/promises';
import {
  compareStrings,
  fieldsOf,
  type PropertyPreferences,
  quoted,
  say,
  type TabSelector,
} from '../../model/page/index.ts';
import { STARTING_TAB_SELECTOR } from '../../model/steps/index.ts';
import { type AwaitedTab, isSwitchTab } from '../../model/steps/script/index.ts';
import type { ChromeFrame } from '../chrome/chrome-frame.ts';
import type { ChromePage } from '../chrome/chrome-page.ts';
import { impossible } from '../finding/reach.ts';
import type { Target } from '../finding/target.ts';
import { openPage } from '../pages/open-page.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import { findOpenableEmail } from '../values/emails.ts';
import type { Verbs } from './verbs.ts';

export const contextVerbs: Verbs<'switch_context_to' | 'await_tab' | 'open_email'> = {
  switch_context_to: async (descriptor, run) => {
    const { pageFrameContext } = run.session;
    const where = descriptor.switch;
    if (isSwitchTab(where)) {
      const page = await findTab(run, where.tab);
      await pageFrameContext.setCurrentPageId(pageFrameContext.idOf(page)!, true);
      return say`Went to the tab ${quoted(await titleOf(page))}.`;
    }
    if (where.frame === 'root') {
      pageFrameContext.currentFrame = run.frame.page().mainFrame();
      return say`Went to the page around all frames.`;
    }
    return run.onElement(where.frame, async target => {
      const frame = await frameInside(run, target);
      if (!frame) throw impossible('go into', target.phrase, say`it is no frame`);
      pageFrameContext.currentFrame = frame;
      return say`Went into ${target.phrase}.`;
    });
  },

  await_tab: async ({ tab }, run) => {
    // Title and address are what the page said.
    const page = await findTab(run, { ...tab, configuration: run.value(tab.configuration) }, true);
    if (tab.uuid) run.session.pageFrameContext.setPageUuid(page, tab.uuid);
    return say`The tab ${quoted(await titleOf(page))} is open.`;
  },

  open_email: async ({ tab, ...wanted }, run) => {
    const { address, phrase } = await findOpenableEmail(run, wanted);
    run.beginToAct();
    const page = await run.session.browser.newPage();
    if (tab) run.session.pageFrameContext.setPageUuid(page, tab);
    await openPage({ browser: run.session.browser, page, address });
    return say`Opened ${phrase}.`;
  },
};

const titleMs = 2_000;

/** Nothing where the page has no time to tell it: any tab may be the one that hangs. */
const titleOf = (page: ChromePage): Promise<string> =>
  Promise.race([page.title().catch(() => ''), delay(titleMs, '', { ref: false })]);

/** The document inside a frame element. */
async function frameInside({ session }: StepRun, { frame, key }: Target): Promise<ChromeFrame | undefined> {
  const { session: connection, objectId } = await session.hosts.elementHandle(frame, key);
  const { node } = await connection.send('DOM.describeNode', { objectId: objectId! });
  return frame.childFrames().find(({ id }) => id === node.frameId);
}

/** A tab that a run before has opened may still be there, and the one of this run on its way. */
const newTabMs = 3_000;

/** By its identifier first; then by what the user insists on; then by its address or title. The newest one wins. */
async function findTab(
  run: StepRun,
  tab: 'initial' | TabSelector | AwaitedTab,
  isNew = false,
): Promise<ChromePage> {
  const selector = typeof tab === 'string' ? { uuid: tab } : tab;
  const earlier = isNew ? tabByUuid(run, selector.uuid) : undefined;
  const found = await run.until(
    () => lookForTab(run, selector, isNew),
    page => page !== undefined,
    earlier ? Math.min(run.patience.find, newTabMs) : run.patience.find,
  );
  if (found ?? earlier) return (found ?? earlier)!;
  const { title, url } = selector as TabSelector;
  if (title) throw new StepFailure(say`The tab ${quoted(title)} did not open.`);
  throw new StepFailure(
    url ? say`The tab with the address ${url} did not open.` : say`The tab did not open.`,
  );
}

function tabByUuid({ session }: StepRun, uuid = ''): ChromePage | undefined {
  const [newest] = session.pageFrameContext.getPageIdsByUuid(uuid);
  return newest === undefined ? undefined : session.pageFrameContext.pages.get(newest);
}

async function lookForTab(
  run: StepRun,
  selector: Partial<AwaitedTab>,
  isNew: boolean,
): Promise<ChromePage | undefined> {
  const { pageFrameContext } = run.session;
  const { uuid } = selector;
  if (uuid === STARTING_TAB_SELECTOR) return pageFrameContext.pages.get(0);
  const newestFirst = [...pageFrameContext.pages.values()].reverse();
  const known = isNew ? undefined : tabByUuid(run, uuid);
  if (known) return known;
  const candidates = newestFirst.filter(
    (page, at) => at < newestFirst.length - 1 && !pageFrameContext.hasUuid(page),
  );
  const preferences = selector.configuration?.propertyPreferences;
  let any: ChromePage | undefined;
  for (const page of candidates) {
    const facts = { title: await titleOf(page), url: page.url() };
    if (preferences && Object.keys(preferences).length) {
      if (meets(facts, preferences, selector)) return page;
    } else if (facts.url === selector.url || facts.title === selector.title) return page;
    // Addresses and titles change from run to run: any new tab may be the one.
    else if (isNew && facts.url !== 'about:blank') any ??= page;
  }
  return any;
}

function meets(
  facts: Record<string, string>,
  preferences: PropertyPreferences,
  recorded: Partial<AwaitedTab>,
): boolean {
  return Object.entries(preferences)
    .filter(([, { intended }]) => intended)
    .every(([name, { value, comparator }]) =>
      compareStrings(value ?? fieldsOf(recorded)[name], facts[name], comparator),
    );
}
