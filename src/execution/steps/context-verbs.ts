import type { PropertyPreferences, TabSelector } from '../../model/page/index.ts';
import { compareStrings } from '../../model/page/index.ts';
import { getEmailUrl, STARTING_TAB_SELECTOR } from '../../model/steps/index.ts';
import { type AwaitedTab, isSwitchTab } from '../../model/steps/script/index.ts';
import type { ChromeFrame } from '../chrome/chrome-frame.ts';
import type { ChromePage } from '../chrome/chrome-page.ts';
import { findEmail } from '../emails.ts';
import { phraseOf } from '../finding.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import type { Target } from '../target.ts';
import type { Verbs } from './verbs.ts';

export const contextVerbs: Verbs<'switch_context_to' | 'await_tab' | 'open_email'> = {
  switch_context_to: async (descriptor, run) => {
    const { pageFrameContext } = run.session;
    const where = descriptor.switch;
    if (isSwitchTab(where)) {
      const page = await findTab(run, where.tab);
      await pageFrameContext.setCurrentPageId(pageFrameContext.idOf(page)!, true);
      return `Went to the tab "${await page.title()}".`;
    }
    if (where.frame === 'root') {
      pageFrameContext.currentFrame = run.frame.page().mainFrame();
      return 'Went to the page around all frames.';
    }
    return run.onElement(where.frame, async target => {
      const frame = await frameInside(run, target);
      if (!frame) throw new StepFailure(`Could not go into ${target.phrase}: it is no frame.`);
      pageFrameContext.currentFrame = frame;
      return `Went into ${target.phrase}.`;
    });
  },

  await_tab: async ({ tab }, run) => {
    const page = await findTab(run, run.value(tab), true);
    if (tab.uuid) run.session.pageFrameContext.setPageUuid(page, tab.uuid);
    return `The tab "${await page.title()}" is open.`;
  },

  open_email: async ({ selector, configuration, tab }, run) => {
    const mail = await findEmail(run, { selector, ...(configuration && { configuration }) });
    const phrase = phraseOf({ findType: 'email', findTarget: { emailSelector: selector } });
    if (!mail) throw new StepFailure(`Could not open ${phrase}: it has not arrived.`);
    const address = getEmailUrl(mail);
    if (!address) throw new StepFailure(`Could not open ${phrase}: it has no content.`);
    run.goOn();
    const page = await run.session.browser.newPage();
    if (tab) run.session.pageFrameContext.setPageUuid(page, tab);
    await page.goto(address);
    return `Opened ${phrase}.`;
  },
};

/** The document inside a frame element. */
async function frameInside({ session }: StepRun, { frame, key }: Target): Promise<ChromeFrame | undefined> {
  const { session: connection, objectId } = await session.hosts.elementHandle(frame, key);
  const { node } = await connection.send('DOM.describeNode', { objectId: objectId! });
  return frame.childFrames().find(({ id }) => id === node.frameId);
}

/** By its identifier first; then by what the user insists on; then by its address or title. The newest one wins. */
async function findTab(
  run: StepRun,
  tab: 'initial' | TabSelector | AwaitedTab,
  isNew = false,
): Promise<ChromePage> {
  const selector = typeof tab === 'string' ? { uuid: tab } : tab;
  const found = await run.until(
    () => lookForTab(run, selector, isNew),
    page => page !== undefined,
    run.patience.find,
  );
  if (found) return found;
  const { title, url } = selector as TabSelector;
  const name = title ? ` "${title}"` : url ? ` with the address ${url}` : '';
  throw new StepFailure(`The tab${name} did not open.`);
}

async function lookForTab(
  { session }: StepRun,
  selector: Partial<AwaitedTab>,
  isNew: boolean,
): Promise<ChromePage | undefined> {
  const { pageFrameContext } = session;
  const { uuid } = selector;
  if (uuid === STARTING_TAB_SELECTOR) return pageFrameContext.pages.get(0);
  const newestFirst = [...pageFrameContext.pages.values()].reverse();
  const known = pageFrameContext.getPageIdsByUuid(uuid ?? '').map(id => pageFrameContext.pages.get(id)!);
  if (!isNew && known[0]) return known[0];
  const candidates = newestFirst.filter(
    (page, at) => at < newestFirst.length - 1 && !pageFrameContext.hasUuid(page),
  );
  const preferences = selector.configuration?.propertyPreferences;
  const fitting: ChromePage[] = [];
  for (const page of candidates) {
    const facts = { title: await page.title().catch(() => ''), url: page.url() };
    if (preferences && Object.keys(preferences).length) {
      if (meets(facts, preferences, selector)) fitting.push(page);
    } else if (facts.url === selector.url || facts.title === selector.title) fitting.unshift(page);
    // Addresses and titles change from run to run: any new tab may be the one.
    else if (isNew && facts.url !== 'about:blank') fitting.push(page);
  }
  return fitting[0] ?? (isNew ? known[0] : undefined);
}

function meets(
  facts: Record<string, string>,
  preferences: PropertyPreferences,
  recorded: Record<string, any>,
): boolean {
  return Object.entries(preferences)
    .filter(([, { intended }]) => intended)
    .every(([name, { value, comparator }]) =>
      compareStrings(value ?? recorded[name], facts[name], comparator),
    );
}
