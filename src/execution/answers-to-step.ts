import type { StepRun } from './step-run.ts';

/** Whoever cancels what takes long does so after a while. */
const longestAnswerMs = 2_000;
const periodMs = 20;

/**
 * People go on once the page has done what they asked for; what comes later would lead them away again, or find that
 * they pressed what had no effect yet.
 */
export async function awaitAnswersToLastStep(run: StepRun): Promise<void> {
  const { browser, lastStepAt } = run.session;
  const { scriptRequests } = browser;
  if (!scriptRequests.areRunningSince(lastStepAt)) return;
  const areComing = async () => {
    if (scriptRequests.areRunningSince(lastStepAt)) return true;
    // One answer can lead to the next question, as soon as the page has read it.
    await run.pause(periodMs);
    await run.frame.evaluate(() => true).catch(() => {});
    return scriptRequests.areRunningSince(lastStepAt);
  };
  const areLate = await run.until(areComing, isWaiting => !isWaiting, longestAnswerMs, periodMs);
  if (areLate) scriptRequests.giveUpSince(lastStepAt);
}

/** Pages take a moment until they send what was pressed. */
const sendingMs = 200;

/** Whoever leaves a page lets it finish what they asked for: nothing else holds them up there. */
export async function letPageFinish(run: StepRun): Promise<void> {
  const leftMs = run.session.lastStepAt + sendingMs - performance.now();
  if (leftMs <= 0) return;
  await run.pause(leftMs);
  await awaitAnswersToLastStep(run);
}
