import { type FindElementDescriptor, type Phrase, type PressPlace, say } from '../model/page/index.ts';
import type { HoldArgs, ReleaseArgs } from '../model/steps/script/index.ts';
import { unlessGone } from './chrome/script-worlds.ts';
import { compareOutcome, judgeDrag, pictureOf } from './drag-outcome.ts';
import { found } from './finding/finding.ts';
import { impossible, placeInPage, reach } from './finding/reach.ts';
import { type HeldTarget, type Target, TargetGone } from './finding/target.ts';
import type { Point } from './page-host/contract.ts';
import { press } from './pointer.ts';
import { away, flick, goAlong, setOut, stretched } from './pointer-path.ts';
import { StepFailure } from './step-failure.ts';
import type { StepRun } from './step-run.ts';

const glidingMs = 200;
const landingMs = 400;
/** Carousels take a shorter drag for a flick, and go on from it. */
const longestFlickMs = 320;

/** A list that is scrolled by itself comes to its end. */
const mostScrolls = 40;

const doing = 'click and hold';
const at = (place: PressPlace | undefined) => (place ? { place } : {});

/**
 * A drag that was recorded is one movement with its release: pages take a button that stays down in between for a long
 * press, and make room for what is dragged before anybody knows where it is to go.
 */
export async function takeHold(
  run: StepRun,
  target: Target,
  find: FindElementDescriptor,
  how: HoldArgs,
): Promise<void> {
  const held = { ...target, ...at(how.place) };
  if (how.start) {
    await reach(run, target, 'press', doing, { isDragged: true, ...at(how.place) });
    await run.ask(target, 'pressed');
    await run.session.hosts.call(target.frame, 'watchPage', [target.key]);
    run.session.held = { ...held, toPress: { ...how, find } };
    return;
  }
  await press(run, target, doing, { hold: true, ...at(how.place) });
  run.session.held = held;
}

/** For the release, and for whoever looks at the page before that. */
export async function pressHeld(run: StepRun): Promise<void> {
  const { held } = run.session;
  if (!held?.toPress) return;
  const { toPress, ...target } = held;
  const { find } = run;
  const pressOn = async (element: Target) => {
    const from = await press(run, element, doing, { hold: true, ...at(toPress.place) });
    const { start, moves } = toPress;
    run.session.held = { ...target, ...element, from, ...(start && { start }), ...(moves && { moves }) };
  };
  try {
    await pressOn(target);
  } catch (error) {
    if (!(error instanceof TargetGone)) throw error;
    await pressOn(found(await run.look(toPress.find)));
  }
  if (toPress.heldMs) await run.pause(toPress.heldMs);
  run.recall.finishActing();
  // The step is about another one.
  run.find = find;
}

/** An element to let go over, and where that is. */
interface Goal {
  target: Target;
  point: Point;
  /** The same in the element's own frame. */
  inFrame: Point;
}

interface EarlyGoal extends Goal {
  scrolled: Point;
}

/** Nothing where it comes only with the drag, or cannot be seen together with what is dragged. */
async function goalBefore(
  run: StepRun,
  find: FindElementDescriptor,
  place: PressPlace | undefined,
): Promise<EarlyGoal | undefined> {
  const { held, hosts } = run.session;
  const look = async (target: Target): Promise<EarlyGoal | undefined> => {
    const { frame, key, find } = target;
    // Another one that resembles it may be there alone until then.
    if (find.healedSelector) return undefined;
    const inFrame = await hosts.call(frame, 'pointBeside', [key, place, held!.key, held!.place]);
    const point = inFrame && (await placeInPage(run, frame, inFrame, false));
    if (!point || !('x' in point)) return undefined;
    return { target, point, inFrame, scrolled: await hosts.call(frame, 'scrolledAround', [key]) };
  };
  try {
    return await run.onElement(find, look, { patienceMs: 0 });
  } catch (error) {
    if (error instanceof StepFailure) return undefined;
    throw error;
  }
}

/** Finds where to let go, and does. */
export async function releaseOn(
  run: StepRun,
  find: FindElementDescriptor,
  how: Omit<ReleaseArgs, 'isHtml5'>,
): Promise<{ target: Target; remark: Phrase | undefined }> {
  const { place } = how;
  const early = run.session.held?.toPress && (await goalBefore(run, find, place));
  await pressHeld(run);
  if (early)
    return { target: early.target, remark: await release(run, await asScrolledNow(run, early), how) };
  return run.onElement(find, async target => {
    const goal = await reach(run, target, 'place', 'release the mouse button on', at(place));
    return { target, remark: await release(run, { target, ...goal }, how) };
  });
}

/** The page may still have been on its way to a place, or has been scrolled to what is dragged. */
async function asScrolledNow(run: StepRun, { scrolled, ...goal }: EarlyGoal): Promise<Goal> {
  const { frame, key } = goal.target;
  const now = await run.session.hosts.call(frame, 'scrolledAround', [key]);
  const shift = ({ x, y }: Point): Point => ({ x: x + scrolled.x - now.x, y: y + scrolled.y - now.y });
  return { ...goal, point: shift(goal.point), inFrame: shift(goal.inFrame) };
}

/** Lets go of the button there. Gives what is to be said of a page that has not done what it did before. */
async function release(
  run: StepRun,
  { target, point, inFrame }: Goal,
  how: Omit<ReleaseArgs, 'isHtml5'>,
): Promise<Phrase | undefined> {
  const {
    steps,
    start: earlier,
    turns = [],
    moves: onwards,
    restMs,
    tookMs = 0,
    late,
    hasMoved,
    outcome,
  } = how;
  run.beginToAct();
  const { hosts } = run.session;
  const held = run.session.held!;
  const { start = earlier, moves } = held;
  const { mouse } = target.frame.page();
  const begunAt = performance.now();
  const [{ isDrawn, isUnreadable }, scrolled] = await Promise.all([
    hosts.call(held.frame, 'watchDrag', [held.key]),
    hosts.call(target.frame, 'scrolledAround', [target.key]),
  ]);
  const picture = isUnreadable ? await pictureOf(held) : undefined;
  const from = held.from ?? (await placeByNow(run, held));
  const first = from && (moves ?? (start ? [start] : [])).map(move => away(from, move));
  const begun = first?.at(-1);
  const way = from && onwards ? stretched(onwards, { x: point.x - from.x, y: point.y - from.y }) : turns;
  const corners = from ? [begun ?? from, ...way.map(each => away(from, each))] : [point];
  const isFlick = tookMs > 0 && (restMs === 0 || tookMs < longestFlickMs) && !turns.length;
  const endsAt = (run.session.pressed?.at ?? 0) + (isFlick ? tookMs : Math.min(tookMs, longestFlickMs));
  if (isFlick) await flick(run, mouse, [corners[0]!, point], endsAt, late);
  else {
    if (from && !moves) await setOut(mouse, from, begun ?? point);
    for (const { x, y } of first ?? []) await mouse.move(x, y);
    await goAlong(mouse, [...corners, point], steps);
    // Lists that have made room meanwhile look again where the pointer is. Others would take it for one more move.
    const [hasMadeRoom, atArrival] = await Promise.all([
      hosts.call(target.frame, 'makesRoom', [inFrame]),
      hosts.call(target.frame, 'scrolledAround', [target.key]),
    ]);
    if (hasMadeRoom) await target.frame.page().stirMouse();
    const last = from && isPulledAlong(from, point, scrolled, atArrival) ? atArrival : scrolled;
    await followScrolling(run, { target, point, inFrame }, scrolled, last);
  }
  // Steps of earlier versions tell nothing of it, and maps glide on from a pointer that has not rested.
  const restingMs = restMs ?? (isDrawn && !start ? glidingMs : 0);
  const pauseMs = Math.max(restingMs, endsAt - performance.now());
  if (pauseMs > 0) await run.pause(pauseMs);
  const isInFrame = held.frame === target.frame;
  const aim: [Point, string?] = isInFrame ? [inFrame, target.key] : [inFrame];
  const [, hasFollowed] = await Promise.all([
    isFlick || hosts.call(held.frame, 'letTimePass', []),
    hosts.call(held.frame, 'hasFollowedDrag', aim),
  ]);
  await mouse.up();
  run.session.held = undefined;
  // Many lists let what was dropped glide into its place, and take it over only there.
  if (hasMoved !== false) await unlessGone(hosts.call(target.frame, 'rest', [landingMs]));
  return judgeDrag(run, held, { hasMoved, ...(isInFrame && { outcome }) }, { begunAt, picture, hasFollowed });
}

/** A map or a list that is scrolled by its own drag goes no further than the pointer, and the same way. */
function isPulledAlong(from: Point, to: Point, before: Point, now: Point): boolean {
  const goesAlong = (pointer: number, scrolled: number) =>
    scrolled === 0 || (scrolled > 0 === pointer < 0 && Math.abs(scrolled) <= Math.abs(pointer) + 1);
  return goesAlong(to.x - from.x, now.x - before.x) && goesAlong(to.y - from.y, now.y - before.y);
}

/**
 * Lists scroll by themselves while something is held near their edge: the target goes along, and away from there. Those that
 * are pulled along stand still with the pointer. `known`: how far it was scrolled when the pointer had gone to its target.
 */
async function followScrolling(
  run: StepRun,
  { target: { frame, key }, point }: Goal,
  before: Point,
  known: Point,
): Promise<void> {
  const { hosts } = run.session;
  for (let last = known, count = 0; count < mostScrolls; count++) {
    const now = await hosts.call(frame, 'scrolledAround', [key]);
    if (now.x === last.x && now.y === last.y) return;
    last = now;
    await frame.page().mouse.move(point.x + before.x - now.x, point.y + before.y - now.y);
    await hosts.call(frame, 'rest', []);
  }
}

/** The page may have been scrolled to the target: the way there begins at the dragged element. */
async function placeByNow(run: StepRun, { frame, key, place }: HeldTarget): Promise<Point | undefined> {
  const taken = await run.session.hosts.call(frame, 'middleOf', [key, place]);
  const from = taken && (await placeInPage(run, frame, taken, false));
  if (!from || !('x' in from)) return undefined;
  await frame.page().bringMouse(from);
  return from;
}

/** Elements that the page lets the browser drag hear of it by events and not by the pointer. */
export async function dragByEvents(
  run: StepRun,
  held: HeldTarget,
  target: Target,
  { place, hasMoved, outcome }: Pick<ReleaseArgs, 'place' | 'hasMoved' | 'outcome'>,
): Promise<Phrase | undefined> {
  const { hosts } = run.session;
  run.beginToAct();
  let isTaken: boolean;
  const begunAt = performance.now();
  const isInFrame = held.frame === target.frame;
  if (isInFrame) {
    isTaken = await hosts.call(target.frame, 'simulateDrag', [held.key, target.key, place, held.place]);
  } else {
    const data = await hosts.call(held.frame, 'dragAway', [held.key, held.place]);
    isTaken = await hosts.call(target.frame, 'dropFromOutside', [target.key, data, place]);
    await hosts.call(held.frame, 'endDrag', [held.key]);
  }
  run.session.held = undefined;
  if (isTaken && outcome && isInFrame) {
    // The browser's own drags leave the pointer there, and some pages say more below it.
    if (outcome.changed === 'target') await placeByNow(run, { ...target, ...at(place) });
    return compareOutcome(run, held, outcome, begunAt);
  }
  if (isTaken) return undefined;
  if (hasMoved) throw impossible('drag', held.phrase, say`the page takes nothing there`);
  // The page took nothing when the step was recorded, either.
  if (hasMoved === false) return undefined;
  return say`The page takes nothing there.`;
}
