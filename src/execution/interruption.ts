import { say } from '../model/page/index.ts';
import { BrowserEvent, type Page } from './contract.ts';
import type { Search } from './finding/search.ts';
import { longestSilenceMs, silence } from './patience.ts';
import { Undecided } from './step-failure.ts';

/** As `longestSilenceMs`, for somebody who wants the test to stop. */
const hurriedSilenceMs = 5_000;
const askingPeriodMs = 2_000;

/** Rejects when nothing more can be expected of the page. */
export function interruptionOf({ session, signal }: Pick<Search, 'session' | 'signal'>) {
  const { browser, pageFrameContext } = session;
  const { promise: happens, reject } = Promise.withResolvers<never>();
  // Most steps end before any of it happens.
  happens.catch(() => {});
  const current = () => pageFrameContext.pages.get(pageFrameContext.getCurrentPageId());

  const stopped = () => reject(signal.reason);
  const ended = () => reject(new Undecided(say`The test browser was closed while the step ran.`));
  const crashed = (page: Page) => {
    if (page === current())
      reject(new Undecided(say`The page crashed while the step ran. Load it again to go on.`));
  };
  let heardAt = performance.now();
  const hear = () => {
    heardAt = performance.now();
  };
  /** A press, a key or a question is answered only when the page has time for it, and that may never be. */
  const listen = () => {
    if (!current()) return;
    const { currentFrame } = pageFrameContext;
    // A frame that is leaving answers nothing until it has its next document.
    if (browser.navigations.isLeaving(currentFrame)) hear();
    const longestMs = session.retriesAreOff ? hurriedSilenceMs : longestSilenceMs;
    if (performance.now() - heardAt > longestMs) reject(new Undecided(silence));
    currentFrame.worlds.ask(currentFrame.driver).then(hear, hear);
  };

  signal.addEventListener('abort', stopped, { once: true });
  browser.on(BrowserEvent.Disconnected, ended);
  browser.on(BrowserEvent.PageCrashed, crashed);
  const timer = setInterval(listen, askingPeriodMs);
  if (!browser.isConnected()) reject(new Undecided(say`The test browser has been closed.`));
  const forget = () => {
    signal.removeEventListener('abort', stopped);
    browser.off(BrowserEvent.Disconnected, ended);
    browser.off(BrowserEvent.PageCrashed, crashed);
    clearInterval(timer);
  };
  return { happens, forget };
}
