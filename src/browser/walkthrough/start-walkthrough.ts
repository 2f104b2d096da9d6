/*
 * Ties a tour to the test browser it runs in and carries it over to another browser when the first
 * is gone. Browser events become tour messages or calls, and the trainer's request to return
 * either brings the page back or opens a browser again. After such a reopening continueWalkthrough
 * hands the new page to the latest tour.
 */
import { type Browser, BrowserEvent, type Page } from '../../execution/contract.ts';
import { desktop } from '../../shell/desktop.ts';
import { answer } from '../../trainer/store/background-requests.ts';
import { returnToWalkthrough } from '../../trainer/store/requests/walkthrough.ts';
import { getState } from '../../trainer/store/store.ts';
import { WalkthroughMessage } from '../../trainer/store/walkthrough-messages.ts';
import { getCurrentBrowser } from '../control/test-browser.ts';
import type { GuideConfig } from './guided-tour.ts';
import { WalkthroughExperience } from './walkthrough-experience.ts';

/**
 * Belongs to the tour started last: each start replaces it, and it stays set after the tour has
 * ended.
 */
let goOnIn: ((browser: Browser, page: Page) => Promise<void>) | undefined;

/** Leads a new user through the session that has just got its test browser. */
export function startWalkthrough(
  config: GuideConfig,
  first: Page | undefined,
  openBrowserAgain: () => Promise<void>,
): WalkthroughExperience {
  const tour = new WalkthroughExperience(config, first);
  let page = first;
  answer(
    returnToWalkthrough,
    () => () => (getCurrentBrowser() && !page?.isClosed() ? tour.returnToTour() : openBrowserAgain()),
  );
  const watch = (browser: Browser | undefined, watched: Page | undefined) => {
    browser?.on(BrowserEvent.FrameNavigated, frame => {
      if (frame === watched?.mainFrame()) desktop().channels.emit(WalkthroughMessage.WALKTHROUGH_NAVIGATED);
    });
    browser?.on(BrowserEvent.PageClosed, closed => closed === watched && tour.handlePageClosed());
    // A browser that was already replaced may disconnect late; its page is no longer the current
    // one, so the tour goes on undisturbed.
    browser?.on(BrowserEvent.Disconnected, () => watched === page && tour.handlePageClosed());
  };
  watch(getCurrentBrowser(), first);
  goOnIn = async (browser, next) => {
    // Set before the tour moves on, so that events of the old browser are told apart from here on.
    page = next;
    watch(browser, next);
    await tour.goOnIn(next);
  };
  tour.start();
  return tour;
}

/** In the browser that was opened in place of the tour's own. */
export async function continueWalkthrough(): Promise<void> {
  const browser = getCurrentBrowser();
  const [page] = (await browser?.pages()) ?? [];
  // The check of the state keeps a browser opened after the tour from reviving it.
  if (browser && page && getState().walkthrough.isInProgress) await goOnIn?.(browser, page);
}
