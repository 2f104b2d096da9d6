/*
 * Polls while a frame is leaving its document: one function tells by a boolean whether the wait
 * ended in time, the other turns false into an Undecided failure that names the awaited address.
 */
import { say } from '../../model/page/index.ts';
import type { ChromeFrame } from '../chrome/chrome-frame.ts';
import type { Search } from '../finding/search.ts';
import { Undecided } from '../step-failure.ts';
import { longestAnswerMs, shownAddress } from './open-page.ts';

const periodMs = 10;

/** A page answers nothing while it waits for its next document, and that may never come. */
export async function hasDocument(run: Search, frame: ChromeFrame, patienceMs: number): Promise<boolean> {
  const { session, patience } = run;
  for (const since = performance.now(); session.browser.navigations.isLeaving(frame); ) {
    // With retries off, the run's own patience for finding replaces the caller's limit, 30 s from
    // awaitDocument.
    const longestMs = session.retriesAreOff ? patience.find : patienceMs;
    if (performance.now() - since > longestMs) return false;
    await run.pause(periodMs);
  }
  return true;
}

export async function awaitDocument(run: Search, frame: ChromeFrame): Promise<void> {
  if (await hasDocument(run, frame, longestAnswerMs)) return;
  const address = shownAddress(run.session.browser.navigations.awaited(frame)?.url ?? '');
  throw new Undecided(say`The next page has not come: ${address} gives no answer.`);
}
