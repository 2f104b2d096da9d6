import {
  type ElementSelector,
  type FindElementDescriptor,
  isCustomFindType,
} from '../../model/page/index.ts';
import { isGone, unlessGone } from '../chrome/script-worlds.ts';
import type { Point } from '../page-host/contract.ts';
import { awaitDocument } from '../pages/next-document.ts';
import type { StepRun } from '../step-run.ts';
import { placeInPage } from './reach.ts';
import { type Target, TargetGone } from './target.ts';

/** Menus open in menus. */
const deepestMenu = 4;
/** Menus leave the pointer some time to pass them by. */
const openingMs = 600;
/** A menu that is known to have opened another one may come late. */
const fillingMs = 2_000;
const movePeriodMs = 40;
/** Nothing is taken away sooner from somebody who does nothing. */
const restingMs = 1_000;
/** What comes by itself is there by then. */
const drawingMs = 250;

const glidingMs = 500;

/** Handles and toolbars that serve many entries come to the one under the pointer a moment later. */
const followingMs = 300;
/** Menus wait so long for a pointer that may only pass. */
const stayingMs = 250;

/**
 * Acts on an element that may show only while the pointer is on what it belongs to. Without the pointer there, another
 * one like it would be found that does show.
 */
export async function onShownElement<Result>(
  run: StepRun,
  find: FindElementDescriptor,
  act: (target: Target) => Promise<Result>,
): Promise<Result> {
  await wake(run);
  await goWhereItOpens(run, find);
  if (await showByHover(run, find)) await stayOnOwner(run, find);
  return run.onElement(find, async target => {
    // The page may have drawn it only while it was looked for.
    if (await showByHover(run, find)) throw new TargetGone();
    await letFollow(run, target);
    if (find.findTarget.selector?.shown_by) await restOn(run, target);
    return act(target);
  });
}

/** Cards of a page that has just come may still glide to their places, away from the pointer. */
async function stayOnOwner(run: StepRun, find: FindElementDescriptor): Promise<void> {
  await unlessGone(run.session.hosts.call(run.frame, 'rest', [glidingMs]));
  await showByHover(run, find);
}

/** A menu that still waits whether the pointer stays would open once more after the press that closes it. */
async function restOn(run: StepRun, target: Target): Promise<void> {
  const middle = await restingPlaceOf(run, target);
  const point = middle && (await placeInPage(run, target.frame, middle, false));
  if (!point || 'problem' in point) return;
  run.goOn();
  await target.frame.page().mouse.move(point.x, point.y);
  await run.pause(stayingMs);
}

async function letFollow(run: StepRun, { frame, key }: Target): Promise<void> {
  const { hoveredAt, hosts } = run.session;
  const leftMs = () => hoveredAt + followingMs - performance.now();
  if (leftMs() > 0 && (await hosts.call(frame, 'isFloating', [key]))) await run.pause(Math.max(leftMs(), 0));
}

/** Editors take their toolbars away while somebody writes, and players their controls, until the mouse moves. */
async function wake({ session, frame }: StepRun): Promise<void> {
  const pressedAt = session.pressed?.at ?? 0;
  const hasRested = session.wroteAt > pressedAt || performance.now() - pressedAt > restingMs;
  if (hasRested && !session.held) await frame.page().stirMouse();
}

/**
 * Menus may lie elsewhere in the page than what they belong to, or be drawn only when they open: the pointer goes where
 * it was when the element appeared.
 */
async function goWhereItOpens(
  run: StepRun,
  { findTarget: { selector, shadowParents } }: FindElementDescriptor,
): Promise<void> {
  const { session, frame, find } = run;
  const openers: ElementSelector[] = selector?.shown_by ?? [];
  if (!openers.length || session.retriesAreOff) return;
  const isThere = () => session.hosts.call(frame, 'isShown', [selector]);
  try {
    await awaitDocument(run, frame);
    if (await run.until(isThere, Boolean, drawingMs, drawingMs / 5)) return;
    for (const end = performance.now() + fillingMs; ; ) {
      for (const opener of openers) await rest(run, opener, shadowParents);
      if ((await run.until(isThere, Boolean, openingMs)) || performance.now() >= end) return;
      // A page that has only just come may not have listened yet, and hears when the pointer comes anew.
      await frame.page().mouse.move(0, 0);
    }
  } catch (error) {
    if (!isGone(error)) throw error;
  } finally {
    // The step is about another one.
    run.find = find;
  }
}

/** The next one may show although this one does not. */
async function rest(
  run: StepRun,
  opener: ElementSelector,
  known: readonly ElementSelector[] | undefined,
): Promise<void> {
  const findTarget = { selector: opener, ...componentsOf(opener, known) };
  const wanted = { findType: 'find_one', findTarget } as FindElementDescriptor;
  const finding = await run.look(wanted, { patienceMs: fillingMs });
  const middle = 'target' in finding && (await restingPlaceOf(run, finding.target));
  const point = middle && (await placeInPage(run, run.frame, middle, false));
  if (!point || 'problem' in point) return;
  run.goOn();
  await run.frame.page().mouse.move(point.x, point.y);
}

/** The components around an opener: those around what it opens, or fewer. */
function componentsOf({ shadow_path }: ElementSelector, known: readonly ElementSelector[] = []) {
  const paths = shadow_path?.split(' in ').reverse();
  const shadowParents = paths?.map(xpath => known.find(host => host.xpath === xpath) ?? { xpath });
  return shadowParents && { shadowParents };
}

/**
 * An entry of a menu that is just opening is found before it shows, moves until the menu is open, and may let the pointer
 * through to what lies below until then.
 */
async function restingPlaceOf(run: StepRun, { frame, key }: Target): Promise<Point | undefined> {
  const { hosts } = run.session;
  let before: Point | undefined;
  const look = async () => {
    const last = before;
    before = await hosts.call(frame, 'middleOf', [key]);
    const isStill = last && last.x === before?.x && last.y === before.y;
    return isStill && (await hosts.call(frame, 'isReached', [key, last])) ? last : undefined;
  };
  return (await run.until(look, Boolean, openingMs, movePeriodMs)) ?? before;
}

/** Whether the element did not show and does now. */
async function showByHover(run: StepRun, { findType, findTarget }: FindElementDescriptor): Promise<boolean> {
  const { session, frame } = run;
  if (isCustomFindType(findType) || session.retriesAreOff) return false;
  const hiddenAt = () => session.hosts.call(frame, 'placeToShow', [findTarget.selector]);
  try {
    await awaitDocument(run, frame);
    let place = await hiddenAt();
    const wasHidden = place !== undefined;
    for (let level = 0; place && level < deepestMenu; level++) {
      const from: Point = place;
      const point = await placeInPage(run, frame, from, false);
      if ('problem' in point) return false;
      run.goOn();
      await frame.page().mouse.move(point.x, point.y);
      const hasHelped = (next: Point | undefined) => next?.x !== from.x || next.y !== from.y;
      place = await run.until(hiddenAt, hasHelped, openingMs);
      if (!hasHelped(place)) return false;
    }
    return wasHidden && !place;
  } catch (error) {
    // The page is just changing: the find that follows waits for the new one.
    if (isGone(error)) return false;
    throw error;
  }
}
