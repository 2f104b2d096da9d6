import { type Browser, BrowserEvent, type Frame } from '../../execution/contract.ts';
import type { WebNavigationEvent } from '../../trainer/host/listeners/web-navigation-event-handler.ts';
import { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';
import { getState } from '../../trainer/store/store.ts';
import type { FrameContextTracker } from '../frames/frame-context-tracker.ts';
import { warnWhileRecording } from './not-recorded.ts';

/** Pages that the system itself has sent somewhere: nobody typed that address. */
const driven = new WeakSet<object>();

/** The next navigation is the system's own doing; another one while that page still loads is the user's. */
export async function withoutRecording<Result>(page: object, go: () => Promise<Result>): Promise<Result> {
  driven.add(page);
  try {
    return await go();
  } finally {
    driven.delete(page);
  }
}

/** Tells the trainer of addresses that the user has typed, and of pages that the user has loaded again. */
export function followNavigations(browser: Browser, tracker: () => FrameContextTracker): void {
  browser.on(BrowserEvent.FrameNavigated, frame => {
    const event = describeNavigation(browser, frame);
    if (!event || driven.delete(frame.page())) return;
    // A detour from a guided tour is no part of its test.
    if (getState().walkthrough.isInProgress) return;
    if (event.transitionQualifiers.includes('forward_back'))
      warnWhileRecording('trainer:history.not.recorded');
    const tabId = tracker().getPageId(frame.page());
    CoreTrainerApis.webNavigation.onCommitted.dispatchEvent({ ...event, tabId, frameId: 0 });
  });
}

type Described = Pick<WebNavigationEvent, 'url' | 'transitionType' | 'transitionQualifiers'>;

function describeNavigation(browser: Browser, frame: Frame): Described | undefined {
  const navigation = browser.navigationOf(frame);
  const url = frame.url();
  if (frame.parentFrame() || !navigation || navigation.isByPage || !/^https?:/.test(url)) return undefined;
  switch (navigation.kind) {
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
