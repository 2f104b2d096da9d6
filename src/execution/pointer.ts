import type { MouseButton } from 'puppeteer-core';
import { type PressPlace, say } from '../model/page/index.ts';
import type { PressArgs } from '../model/steps/script/index.ts';
import { bringSelection } from './caret.ts';
import { isGone, unlessGone } from './chrome/script-worlds.ts';
import { soon } from './chrome/waiting.ts';
import { impossible, reach } from './finding/reach.ts';
import type { Target } from './finding/target.ts';
import { withHeldKeys } from './held-keys.ts';
import { keepPause } from './kept-pauses.ts';
import type { Point, PressAnswer } from './page-host/contract.ts';
import type { StepRun } from './step-run.ts';

const maxAttempts = 3;
const closingMs = 2_000;
const finishingMs = 700;
const doubleClickMs = 300;

export interface Press extends PressArgs {
  button?: MouseButton;
  count?: number;
  /** The button is not let go. */
  hold?: boolean;
}

/** Presses a mouse button on the element, as a hand would, and gives the place. `doing`: "click". */
export async function press(run: StepRun, target: Target, doing: string, how: Press = {}): Promise<Point> {
  await letGo(run);
  await keepPause(run, how);
  if (how.caret) await bringSelection(run, target.frame, how.caret);
  for (let attempt = 1; ; attempt++) {
    const { place, button } = how;
    const ready = { ...(place && { place }), keepsMenuClosed: button === 'right' };
    const { point, box, takesTime, isDrawn } = await reach(run, target, 'press', doing, ready);
    target.find.rectangle = box;
    await letFinish(run, target, point, isDrawn);
    run.beginToAct();
    await withHeldKeys(target.frame.page(), how, () => pressAt(run, target, point, how, takesTime));
    run.session.pressed = { point, at: performance.now() };
    const { missed, isUnfelt } = await answerOf(run, target);
    // To press once more could press twice: some pages keep what they feel to themselves.
    if (isUnfelt) throw impossible(doing, target.phrase, say`a window of the browser lies over the page`);
    if (!missed) return point;
    if (how.hold) await target.frame.page().mouse.up();
    run.recall.finishActing();
    if (attempt === maxAttempts) throw impossible(doing, target.phrase, say`${missed} covers it`);
  }
}

/**
 * Whoever presses the same again has seen what it did: many carousels and maps hear nothing while they move. And what draws
 * itself takes two quick presses for a double click, wherever they are.
 */
async function letFinish(run: StepRun, { frame }: Target, { x, y }: Point, isDrawn = false): Promise<void> {
  const { pressed, hosts } = run.session;
  const passedMs = performance.now() - (pressed?.at ?? 0);
  if (!pressed || passedMs > finishingMs) return;
  if (pressed.point.x === x && pressed.point.y === y) await hosts.call(frame, 'rest', [finishingMs]);
  else if (isDrawn && passedMs < doubleClickMs) await run.pause(doubleClickMs - passedMs);
}

/** A drag that came to no release, as its step has failed, would make every further press a part of it. */
async function letGo({ session }: StepRun): Promise<void> {
  const { held } = session;
  session.held = undefined;
  if (held && !held.toPress && !held.frame.page().isClosed()) await held.frame.page().mouse.reset();
}

async function pressAt(
  run: StepRun,
  { frame }: Target,
  { x, y }: Point,
  { button = 'left', count = 1, hold, heldMs }: Press,
  takesTime = false,
) {
  const { mouse } = frame.page();
  /** Also where the press has led to another page. */
  const letPassBy = () => unlessGone(run.session.hosts.call(frame, 'letPassBy', []));
  try {
    if (count > 1) {
      await mouse.click(x, y, { button });
      // What a page does a moment after the first click would else undo what the second one opens.
      await letPassBy();
      const again = { button, clickCount: count };
      await Promise.all([mouse.down(again), mouse.up(again)]);
      return;
    }
    if (!hold && !heldMs && !takesTime) return await mouse.click(x, y, { button });
    await mouse.move(x, y);
    await mouse.down({ button });
    if (hold) return;
    // Some buttons go on counting for as long as they are held.
    await Promise.all([letPassBy(), heldMs && run.pause(heldMs)]);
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

export async function hover(run: StepRun, target: Target, place?: PressPlace): Promise<void> {
  const { point, box } = await reach(run, target, 'place', 'move the pointer over', place && { place });
  target.find.rectangle = box;
  run.goOn();
  await target.frame.page().mouse.move(point.x, point.y);
  run.session.hoveredAt = performance.now();
}
