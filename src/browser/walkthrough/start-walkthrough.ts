import { BrowserEvent, type Page } from '../../execution/contract.ts';
import { desktop } from '../../shell/desktop.ts';
import { answer } from '../../trainer/store/background-requests.ts';
import { returnToWalkthrough } from '../../trainer/store/requests/walkthrough.ts';
import { WalkthroughMessage } from '../../trainer/store/walkthrough-messages.ts';
import { getCurrentBrowser } from '../control/test-browser.ts';
import type { GuideConfig } from './guided-tour.ts';
import { WalkthroughExperience } from './walkthrough-experience.ts';

/** Leads a new user through the session that has just got its test browser. */
export function startWalkthrough(config: GuideConfig, page: Page | undefined): WalkthroughExperience {
  const tour = new WalkthroughExperience(config, page);
  answer(returnToWalkthrough, () => () => tour.returnToTour());
  const browser = getCurrentBrowser();
  browser?.on(BrowserEvent.FrameNavigated, frame => {
    if (frame === page?.mainFrame()) desktop().channels.emit(WalkthroughMessage.WALKTHROUGH_NAVIGATED);
  });
  // Without its page there is nothing to lead through; session and steps stay.
  browser?.on(BrowserEvent.PageClosed, closed => closed === page && tour.handleTeardown());
  browser?.on(BrowserEvent.Disconnected, () => tour.handleTeardown());
  tour.start();
  return tour;
}
