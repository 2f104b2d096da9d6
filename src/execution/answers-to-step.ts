import { say } from '../model/page/index.ts';
import { isUnattended } from './chrome/session-settings.ts';
import type { StepResult } from './contract.ts';
import { awaitDocument, hasDocument } from './pages/next-document.ts';
import { judgePage, longestAnswerMs as longestPageMs, remarkOn } from './pages/open-page.ts';
import { StepFailure } from './step-failure.ts';
import type { StepOutcome, StepRun } from './step-run.ts';

/** Whoever cancels what takes long does so after a while. */
const longestAnswerMs = 2_000;
const periodMs = 20;

/** Until the page has drawn what its scripts have asked for since then. What has taken long already may never come. */
export async function awaitAnswers(run: StepRun, time: number, longestMs = longestAnswerMs): Promise<void> {
  const { browser, hosts } = run.session;
  const { scriptRequests } = browser;
  const since = Math.max(time, performance.now() - longestMs);
  if (!scriptRequests.areRunningSince(since)) return;
  const areComing = async () => {
    if (scriptRequests.areRunningSince(since)) return true;
    // One answer can lead to the next question, as soon as the page has read it.
    await run.pause(periodMs);
    await hosts.call(run.frame, 'drawn', []).catch(() => {});
    return scriptRequests.areRunningSince(since);
  };
  const areLate = await run.until(areComing, isWaiting => !isWaiting, longestMs, periodMs);
  // Somebody in a hurry has not waited for them.
  if (areLate && !run.session.retriesAreOff) scriptRequests.giveUpSince(since);
}

/**
 * People go on once the page has done what they asked for; what comes later would lead them away again, or find that
 * they pressed what had no effect yet.
 */
export const awaitAnswersToLastStep = (run: StepRun, longestMs?: number): Promise<void> =>
  awaitAnswers(run, run.session.lastStep.begunAt, longestMs);

/** Pages that save by themselves wait until somebody has done nothing for so long. */
export const longestBeforeSaveMs = 3_000;

/** Whoever leaves a page before it has saved what they changed loses that, or is asked about it. */
export async function awaitSave(run: StepRun, to: string): Promise<void> {
  const { browser, lastStep } = run.session;
  const hasSaved = async () => browser.scriptRequests.hasSavedSince(lastStep.begunAt, to);
  await run.until(hasSaved, Boolean, lastStep.endedAt + longestBeforeSaveMs - performance.now(), periodMs);
  await awaitAnswersToLastStep(run);
}

/** Pages take a moment until they send what was pressed. */
const sendingMs = 200;

/**
 * Whoever leaves a page lets it finish what they asked for, such as to log them in: nothing else holds them up there. What
 * steps have led to and no step has looked at is judged, as nobody else will.
 */
export async function letPageFinish(run: StepRun): Promise<void> {
  const { navigations } = run.session.browser;
  const leftMs = run.session.lastStep.endedAt + sendingMs - performance.now();
  if (leftMs > 0) {
    await run.pause(leftMs);
    await awaitAnswersToLastStep(run);
  }
  try {
    if (navigations.awaited(run.frame)?.isOfStep) await awaitDocument(run, run.frame);
    else await hasDocument(run, run.frame, longestPageMs);
    const main = run.frame.page().mainFrame();
    if (navigations.isUnsettled(main)) await judgePage(run.session.browser, main);
  } catch (error) {
    if (error instanceof StepFailure) error.result.isOfStepBefore = true;
    throw error;
  }
}

/** What the last step has led to, where no step follows that would find it out. Fails as visits do. */
export async function awaitOutcome(run: StepRun): Promise<StepOutcome> {
  const { browser, lastStep, options } = run.session;
  if (lastStep.hasActed) {
    await run.pause(Math.max(lastStep.endedAt + sendingMs - performance.now(), 0));
    // People who train a test go on themselves as soon as they can.
    if (isUnattended(options)) await awaitAnswersToLastStep(run);
  }
  let remark: Pick<StepResult, 'remark'> = {};
  for (const page of await browser.pages()) {
    const main = page.mainFrame();
    if (browser.navigations.awaited(main)?.isOfStep) await awaitDocument(run, main);
    if (!browser.navigations.isUnsettled(main)) continue;
    await judgePage(browser, main);
    remark = { ...remarkOn(browser, main), ...remark };
  }
  return { said: say`Nothing more is to come.`, ...remark };
}
