import type { Mouse, MouseButton } from 'puppeteer-core';
import { say } from '../model/page/index.ts';
import type { PressArgs, ReleaseArgs } from '../model/steps/script/index.ts';
import { bringCaret } from './caret.ts';
import { isGone } from './chrome/script-worlds.ts';
import { soon } from './chrome/waiting.ts';
import { impossible, placeInPage, reach } from './finding/reach.ts';
import type { HeldTarget, Target } from './finding/target.ts';
import { withHeldKeys } from './held-keys.ts';
import type { Point, PressAnswer } from './page-host/contract.ts';
import type { StepRun } from './step-run.ts';

const maxAttempts = 3;
const closingMs = 2_000;
const finishingMs = 700;
/** One in each frame that the browser draws, as of a quick hand. Who needs more says so in the step. */
const defaultMoves = 8;

export interface Press extends PressArgs {
  button?: MouseButton;
  count?: number;
  /** The button is not let go. */
  hold?: boolean;
}

/** Presses a mouse button on the element, as a hand would. `doing`: "click". */
export async function press(run: StepRun, target: Target, doing: string, how: Press = {}): Promise<void> {
  await letGo(run);
  if (how.caret) await bringCaret(run, target.frame, how.caret);
  for (let attempt = 1; ; attempt++) {
    const { place, button } = how;
    const ready = { ...(place && { place }), keepsMenuClosed: button === 'right' };
    const { point, box, opens } = await reach(run, target, 'press', doing, ready);
    target.find.rectangle = box;
    await letFinish(run, target, point);
    run.beginToAct();
    await withHeldKeys(target.frame.page(), how, () => pressAt(run, target, point, how, opens));
    run.session.pressed = { point, at: performance.now() };
    const { missed, isUnfelt } = await answerOf(run, target);
    // To press once more could press twice: some pages keep what they feel to themselves.
    if (isUnfelt) throw impossible(doing, target.phrase, say`a window of the browser lies over the page`);
    if (!missed) return;
    run.recall.finishActing();
    if (attempt === maxAttempts) throw impossible(doing, target.phrase, say`${missed} covers it`);
  }
}

/** Whoever presses the same again has seen what it did: many carousels and maps hear nothing while they move. */
async function letFinish({ session }: StepRun, { frame }: Target, { x, y }: Point): Promise<void> {
  const { pressed } = session;
  if (!pressed || performance.now() - pressed.at > finishingMs) return;
  if (pressed.point.x === x && pressed.point.y === y) await session.hosts.call(frame, 'rest', [finishingMs]);
}

/** A drag that came to no release, as its step has failed, would make every further press a part of it. */
async function letGo({ session }: StepRun): Promise<void> {
  const { held } = session;
  session.held = undefined;
  if (held && !held.frame.page().isClosed()) await held.frame.page().mouse.reset();
}

async function pressAt(
  { session }: StepRun,
  { frame }: Target,
  { x, y }: Point,
  { button = 'left', count = 1, hold }: Press,
  opens = false,
) {
  const { mouse } = frame.page();
  try {
    if (!hold && !(opens && count === 1)) return await mouse.click(x, y, { button, count });
    await mouse.move(x, y);
    await mouse.down({ button });
    if (hold) return;
    // Where the press has led to another page, the button is still to be let go.
    await session.hosts.call(frame, 'letPassBy', []).catch(error => {
      if (!isGone(error)) throw error;
    });
    await mouse.up({ button });
  } catch (error) {
    // The press has closed the page, as it was meant to; the browser says so a moment later.
    const isClosed = isGone(error) && (await soon(() => frame.page().isClosed() || undefined, closingMs));
    if (!isClosed) throw error;
  }
}

/** A press that took its page away has reached what it was meant for. */
async function answerOf(run: StepRun, target: Target): Promise<PressAnswer> {
  if (target.frame.page().isClosed()) return {};
  try {
    return await run.ask(target, 'pressed');
  } catch (error) {
    if (isGone(error)) return {};
    throw error;
  }
}

export async function hover(run: StepRun, target: Target): Promise<void> {
  const { point, box } = await reach(run, target, 'place', 'move the pointer over');
  target.find.rectangle = box;
  run.goOn();
  await target.frame.page().mouse.move(point.x, point.y);
}

/** Pages measure a drag from where they first take it for one: a hand is hardly under way by then. */
async function setOut(mouse: Mouse, from: Point, to: Point): Promise<void> {
  const length = Math.hypot(to.x - from.x, to.y - from.y);
  for (const pixels of [1, 3, 6].filter(each => each < length)) {
    await mouse.move(
      from.x + ((to.x - from.x) * pixels) / length,
      from.y + ((to.y - from.y) * pixels) / length,
    );
  }
}

/**
 * Lets go of the button over the element, after a way in many small moves: pages follow them. False: what was dragged has
 * stayed where it was, other than when the step was recorded.
 */
export async function release(
  run: StepRun,
  held: HeldTarget,
  target: Target,
  { steps = defaultMoves, place, start: first, hasMoved }: Omit<ReleaseArgs, 'isHtml5'>,
): Promise<boolean> {
  const wanted = place ? { place } : {};
  const { point } = await reach(run, target, 'place', 'release the mouse button on', wanted);
  run.beginToAct();
  const { mouse } = target.frame.page().driver;
  const { hosts } = run.session;
  if (hasMoved) await hosts.call(held.frame, 'watchDrag', [held.key]);
  // The page may have been scrolled to the target: the way there begins at the dragged element.
  const taken = await run.session.hosts.call(held.frame, 'middleOf', [held.key, held.place]);
  const start = taken && (await placeInPage(run, held.frame, taken, false));
  if (start && 'x' in start) {
    await mouse.move(start.x, start.y);
    const begun = first && { x: start.x + first.x, y: start.y + first.y };
    await setOut(mouse, start, begun ?? point);
    if (begun) await mouse.move(begun.x, begun.y);
    for (let at = 1; at < steps; at++) {
      // Slower towards the end, like a hand: some lists ask which way the pointer goes over the last entry.
      const way = 1 - (1 - at / steps) ** 2;
      await mouse.move(start.x + (point.x - start.x) * way, start.y + (point.y - start.y) * way);
    }
  }
  await mouse.move(point.x, point.y);
  // Lists that have made room meanwhile look again where the pointer is. Others would take it for one more move.
  if (await run.session.hosts.call(target.frame, 'rest', [])) {
    await mouse.move(point.x + 1, point.y);
    await mouse.move(point.x, point.y);
  }
  const hasFollowed = !hasMoved || (await hosts.call(held.frame, 'hasFollowedDrag', []));
  await mouse.up();
  if (hasMoved && !(await hasAnswered(run, held))) {
    run.session.held = undefined;
    throw impossible('drag', held.phrase, say`the page has not answered`);
  }
  return hasFollowed;
}

/** A drag that took its page away was answered by that. */
async function hasAnswered({ session: { hosts } }: StepRun, { frame }: HeldTarget): Promise<boolean> {
  try {
    await hosts.call(frame, 'rest', []);
    return await hosts.call(frame, 'hasAnsweredDrag', []);
  } catch (error) {
    if (isGone(error)) return true;
    throw error;
  }
}
