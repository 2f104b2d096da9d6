import { type Browser, BrowserEvent, type Navigation, type Page } from '../../execution/contract.ts';
import type { WebNavigationEvent } from '../../trainer/host/listeners/web-navigation-event-handler.ts';
import { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';
import { isReplayActive } from '../../trainer/store/selectors.ts';
import { getState } from '../../trainer/store/store.ts';
import type { FrameContextTracker } from '../frames/frame-context-tracker.ts';
import { warnWhileRecording } from './not-recorded.ts';
import { savedBefore } from './saved-before.ts';

/** Pages that the system itself sends somewhere, and where to: nobody typed that address. */
const driven = new WeakMap<Page, string>();

/** Any other address that the page goes to meanwhile is the user's. */
export async function withoutRecording<Result>(
  page: Page,
  url: string,
  go: () => Promise<Result>,
): Promise<Result> {
  driven.set(page, url);
  // After a failure the page, or the browser's word that there is none, is still to come.
  const result = await go();
  driven.delete(page);
  return result;
}

function isDriven(page: Page, { url }: Navigation): boolean {
  const wanted = driven.get(page);
  driven.delete(page);
  return wanted !== undefined && withoutScheme(wanted) === withoutScheme(url);
}

/** The browser may prefer another one. */
const withoutScheme = (url: string): string => (URL.parse(url)?.href ?? url).replace(/^\w+:/, '');

let begun: Promise<void> = Promise.resolve();
let begin = () => {};

/** An address can be typed as soon as the browser shows: it becomes a step once the session records. */
export function holdNavigations(): void {
  begun = new Promise(resolve => {
    begin = resolve;
  });
}
export const recordHeldNavigations = (): void => begin();

/** What led to an address that did not open. When people load it again until it does, that is the step. */
const unopened = new WeakMap<Page, Described | undefined>();

/** Tells the trainer of addresses that the user has typed, and of pages that the user has loaded again. */
export function followNavigations(browser: Browser, tracker: () => FrameContextTracker): void {
  const sites = new WeakMap<Page, string | undefined>();
  browser.on(BrowserEvent.FrameNavigated, frame => {
    const url = frame.url();
    const navigation = browser.navigationOf(frame);
    const isUnopened = url.startsWith('chrome-error:');
    if (!navigation || frame.parentFrame() || !(isUnopened || /^https?:/.test(url))) return;
    const page = frame.page();
    const site = URL.parse(url)?.origin;
    const isSameSite = sites.get(page) === site;
    sites.set(page, site);
    const isRetry = navigation.kind === 'reload' && unopened.has(page);
    const described = isRetry ? unopened.get(page) : describeNavigation(navigation);
    const event = described && (isRetry || !isDriven(page, navigation)) ? described : undefined;
    unopened.delete(page);
    if (isUnopened) {
      unopened.set(page, isReplayActive(getState()) ? undefined : event);
      return;
    }
    // A detour from a guided tour is no part of its test.
    if (!event || getState().walkthrough.isInProgress) return;
    // Within a site the page that is left tells of it, and who it was.
    if (event.transitionQualifiers.includes('forward_back') && !isSameSite)
      warnWhileRecording('trainer:history.not.recorded', page);
    const tabId = tracker().getPageId(page);
    const savedTo = event.transitionType === 'reload' ? savedBefore() : undefined;
    void begun.then(() =>
      CoreTrainerApis.webNavigation.onCommitted.dispatchEvent({ ...event, url, tabId, frameId: 0, savedTo }),
    );
  });
}

type Described = Pick<WebNavigationEvent, 'transitionType' | 'transitionQualifiers'>;

function describeNavigation({ kind, isByPage }: Navigation): Described | undefined {
  if (isByPage) return undefined;
  switch (kind) {
    case 'reload':
      return { transitionType: 'reload', transitionQualifiers: [] };
    case 'history':
      return { transitionType: 'link', transitionQualifiers: ['forward_back'] };
    case 'document':
      return { transitionType: 'typed', transitionQualifiers: ['from_address_bar'] };
    default:
      return undefined;
  }
}
