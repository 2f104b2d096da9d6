import {
  type Browser,
  BrowserEvent,
  type Frame,
  type Navigation,
  type Page,
} from '../../execution/contract.ts';
import type { WebNavigationEvent } from '../../trainer/host/listeners/web-navigation-event-handler.ts';
import { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';
import { getState } from '../../trainer/store/store.ts';
import type { FrameContextTracker } from '../frames/frame-context-tracker.ts';
import { warnWhileRecording } from './not-recorded.ts';

/** Pages that the system itself sends somewhere, and where to: nobody typed that address. */
const driven = new WeakMap<Page, string>();

/** Any other address that the page goes to meanwhile is the user's. */
export async function withoutRecording<Result>(
  page: Page,
  url: string,
  go: () => Promise<Result>,
): Promise<Result> {
  driven.set(page, url);
  try {
    return await go();
  } finally {
    driven.delete(page);
  }
}

function isDriven(page: Page, { url }: Navigation): boolean {
  const wanted = driven.get(page);
  return wanted !== undefined && withoutScheme(wanted) === withoutScheme(url) && driven.delete(page);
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

/** Tells the trainer of addresses that the user has typed, and of pages that the user has loaded again. */
export function followNavigations(browser: Browser, tracker: () => FrameContextTracker): void {
  browser.on(BrowserEvent.FrameNavigated, frame => {
    const navigation = browser.navigationOf(frame);
    const event = navigation && describeNavigation(navigation, frame);
    if (!event || isDriven(frame.page(), navigation)) return;
    // A detour from a guided tour is no part of its test.
    if (getState().walkthrough.isInProgress) return;
    if (event.transitionQualifiers.includes('forward_back'))
      warnWhileRecording('trainer:history.not.recorded', frame.page());
    const tabId = tracker().getPageId(frame.page());
    void begun.then(() =>
      CoreTrainerApis.webNavigation.onCommitted.dispatchEvent({ ...event, tabId, frameId: 0 }),
    );
  });
}

type Described = Pick<WebNavigationEvent, 'url' | 'transitionType' | 'transitionQualifiers'>;

function describeNavigation({ kind, isByPage }: Navigation, frame: Frame): Described | undefined {
  const url = frame.url();
  if (frame.parentFrame() || isByPage || !/^https?:/.test(url)) return undefined;
  switch (kind) {
    case 'reload':
      return { url, transitionType: 'reload', transitionQualifiers: [] };
    case 'history':
      return { url, transitionType: 'link', transitionQualifiers: ['forward_back'] };
    case 'document':
      return { url, transitionType: 'typed', transitionQualifiers: ['from_address_bar'] };
    default:
      return undefined;
  }
}
