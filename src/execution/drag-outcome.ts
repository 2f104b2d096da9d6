import { type DragOutcome, type Phrase, say } from '../model/page/index.ts';
import type { ReleaseArgs } from '../model/steps/script/index.ts';
import { awaitAnswers } from './answers-to-step.ts';
import { isGone } from './chrome/script-worlds.ts';
import { impossible } from './finding/reach.ts';
import type { HeldTarget, Target } from './finding/target.ts';
import type { StepRun } from './step-run.ts';

/** Pages may wait for an answer of their server before they show what has become of a drag. */
const longestOutcomeMs = 2_000;
/** How long a page may take to put back what was dragged, once that answer is there. */
const longestWayBackMs = 200;

/** A page may take along what is dragged, and not take it where it is dropped. */
export async function compareOutcome(
  run: StepRun,
  held: HeldTarget,
  recorded: DragOutcome,
  since: number,
): Promise<Phrase | undefined> {
  const compare = (longestMs: number) =>
    run.session.hosts.call(held.frame, 'compareDrag', [recorded, longestMs]).catch(error => {
      // The drag has led to another page.
      if (isGone(error)) return 'same';
      throw error;
    });
  const remarks = {
    done: say`The page has left ${held.phrase} as it was before the drag.`,
    elsewhere: say`The page has put ${held.phrase} in another place than when the step was recorded.`,
  };
  const fail = (reason: Phrase) => impossible('drag', held.phrase, reason);
  const misplaced = say`the page has put it in another place than when the step was recorded`;
  const repeat = await compare(longestOutcomeMs);
  if (repeat === 'done' || repeat === 'elsewhere') return remarks[repeat];
  if (repeat === 'misplaced') throw fail(misplaced);
  if (repeat === 'back') {
    const isTarget = recorded.changed === 'target';
    throw fail(isTarget ? say`the page takes nothing there` : say`the page has put it back`);
  }
  // When it was recorded nobody has looked for as long.
  if (!run.session.browser.scriptRequests.areRunningSince(since)) return undefined;
  await awaitAnswers(run, since);
  const last = await compare(longestWayBackMs);
  if (last === 'same') return undefined;
  if (last === 'misplaced') throw fail(misplaced);
  return remarks[last === 'elsewhere' ? last : 'done'];
}

/** A picture of the whole window: for a part of it the browser moves the page. Nothing where it has none to give. */
export const pictureOf = ({ frame }: Target): Promise<string | undefined> =>
  frame
    .page()
    .makeCDPCall<{ data: string }>('Page.captureScreenshot', { optimizeForSpeed: true })
    .then(
      ({ data }) => data,
      () => undefined,
    );

/** A drag that took its page away was answered by that. `picture`: of something that is drawn, as it was before. */
async function hasAnswered(
  run: StepRun,
  held: HeldTarget,
  since: number,
  picture: string | undefined,
): Promise<boolean> {
  const hasChanged = () => run.session.hosts.call(held.frame, 'hasAnsweredDrag', []);
  try {
    if (await hasChanged()) return true;
    if (picture && picture !== (await pictureOf(held))) return true;
    if (!run.session.browser.scriptRequests.areRunningSince(since)) return false;
    await awaitAnswers(run, since);
    return await hasChanged();
  } catch (error) {
    if (isGone(error)) return true;
    throw error;
  }
}

/** What is to be said of a page that has not done with a drag what it did when the step was recorded. */
export async function judgeDrag(
  run: StepRun,
  held: HeldTarget,
  { hasMoved, outcome }: Pick<ReleaseArgs, 'hasMoved' | 'outcome'>,
  seen: { begunAt: number; picture: string | undefined; hasFollowed: boolean },
): Promise<Phrase | undefined> {
  // Nothing answered then: nobody waits for it.
  if (hasMoved === false) return undefined;
  if (!(await hasAnswered(run, held, seen.begunAt, seen.picture))) {
    if (hasMoved) throw impossible('drag', held.phrase, say`the page has not answered`);
    return say`Nothing on the page has changed with it.`;
  }
  const remark = outcome && (await compareOutcome(run, held, outcome, seen.begunAt));
  if (remark) return remark;
  return hasMoved && !seen.hasFollowed
    ? say`The page has not moved ${held.phrase}, as it did when the step was recorded.`
    : undefined;
}
