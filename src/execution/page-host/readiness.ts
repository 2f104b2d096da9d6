import { elementToSelector, selectorPhrase } from '../../find/index.ts';
import { nextFrame, parentElementOf } from '../../model/page/dom/index.ts';
import { inEnglish, type Phrase, type PressPlace, say } from '../../model/page/index.ts';
import { boxAround, canvasAround, hasOnlyContent, pictureOf, shownBy } from './boxes.ts';
import type { Box, Point, ReadyAnswer, ReadyProblem, ReadyRequest } from './contract.ts';
import { fadingMs } from './fading.ts';
import { takesKeyboardFromField } from './keyboard.ts';
import { showPlace } from './place-in-view.ts';
import {
  elementAt,
  freePoint,
  ignoresPointer,
  isMadeByPage,
  parentOf,
  pointInView,
  pointsInView,
  pointsOn,
} from './points.ts';

/** People do not wait for what never stands still, as a button that pulses. */
const longestMoveMs = 1_500;

/** Lists and calendars that have just been scrolled take no choice: a finger may only have stopped them. */
const scrolledMs = 350;

/** Waits for what a person would wait for: the element is to be seen, stands still, is enabled and can be reached. */
export async function makeReady(
  element: Element,
  { timeoutMs, needs, place, mayBeHidden, isDragged = false, coveredMs = timeoutMs }: ReadyRequest,
): Promise<ReadyAnswer> {
  if (document.hidden && !mayBeHidden) return { problem: 'background' };
  const since = performance.now();
  const until = since + timeoutMs;
  let before: Box | undefined;
  let movesSince: number | undefined;
  let hasScrolled = false;
  let hasShownPlace = false;
  let restsAt = since;
  for (;;) {
    const mayMove = movesSince !== undefined && performance.now() - movesSince > longestMoveMs;
    const isOverdue = performance.now() - since > longestMoveMs;
    const answer = look(element, { needs, place, isOverdue }, before, mayMove);
    const isReady = 'point' in answer && performance.now() >= restsAt;
    const isGone = 'problem' in answer && answer.problem === 'gone';
    if (isReady && place && !hasShownPlace && !pointInView(element, place)) showPlace(element, place);
    // Whether an element moves takes a second look.
    else if (isReady || isGone || (before && performance.now() >= until)) return answer;
    hasShownPlace ||= isReady;
    if ('comesUpAt' in answer && performance.now() - since > coveredMs) return answer;
    const mayComeItself = performance.now() - since < longestMoveMs && isCutOff(element);
    const problem = 'problem' in answer ? answer.problem : undefined;
    if ((problem === 'outside' || problem === 'covered') && !mayComeItself) {
      bringIntoView(element, hasScrolled, isDragged);
      hasScrolled = true;
      if (needs === 'press' && isInPopup(element)) restsAt = performance.now() + scrolledMs;
    }
    movesSince = problem === 'moving' ? (movesSince ?? performance.now()) : undefined;
    before = boxOf(element);
    await nextFrame();
  }
}

function look(
  element: Element,
  {
    needs,
    place,
    isOverdue,
  }: Pick<ReadyRequest, 'needs'> & { place: PressPlace | undefined; isOverdue: boolean },
  before: Box | undefined,
  mayMove: boolean,
): ReadyAnswer {
  if (!element.isConnected) return { problem: 'gone' };
  const box = boxOf(element);
  if (!isVisible(element, box)) return { problem: 'hidden' };
  const problem = needs === 'place' ? undefined : disabling(element, needs);
  if (problem) return { problem };
  const dialog = needs === 'typing' ? dialogOver(element) : undefined;
  if (dialog) return { problem: 'covered', by: describe(dialog) };
  // Keys follow the caret wherever it goes.
  const mustStandStill = needs !== 'typing' && !mayMove;
  if (mustStandStill && !(before && isSameBox(before, box) && !isComingIn(element))) {
    return { problem: 'moving' };
  }
  const points = pointsOn(element, place);
  // A slider whose page draws it has no room, and takes keys and values.
  const hasNoRoom = needs === 'typing' && !(box.width && box.height);
  if (!points.length) return hasNoRoom ? { point: box, box } : { problem: 'outside' };
  if (needs !== 'press') return { point: points[0]!, box };
  const free = freePoint(element, points, place !== undefined, isOverdue);
  if (free)
    return {
      point: free,
      box,
      ...(takesTime(element) && { takesTime: true }),
      ...(element.matches('canvas') && { isDrawn: true }),
    };
  if (ignoresPointer(element)) return { problem: 'disabled' };
  const covering = elementAt(points[0]!);
  return {
    problem: 'covered',
    ...(covering && { by: describe(covering) }),
    // Tips go when the pointer leaves what they belong to.
    ...(covering && covering !== document.body && { comesUpAt: points[0]! }),
  };
}

export const describe = (element: Element): Phrase => {
  const phrase = selectorPhrase(elementToSelector(element));
  return inEnglish(phrase).startsWith('<') ? phrase : say`the ${phrase}`;
};

const takesTime = (element: Element): boolean =>
  element.matches(openers) || isMadeByPage(element) || takesKeyboardFromField(element);

const openers = 'input:not([type=checkbox], [type=radio]), [aria-haspopup], [aria-expanded], [role=combobox]';

const boxOf = (element: Element): Box => {
  const { x, y, width, height } = boxAround(element);
  return { x, y, width, height };
};

const movingProperties = ['transform', 'translate', 'scale'];

const isLayer = (element: Element): boolean =>
  ['absolute', 'fixed'].includes(getComputedStyle(element).position);

/** A popup lies over a part of the page only. */
function isInPopup(element: Element): boolean {
  for (let at = parentOf(element); at; at = parentOf(at)) {
    if (!(at instanceof Element) || !isLayer(at)) continue;
    const { width, height } = at.getBoundingClientRect();
    if (width && height) return width * height < (innerWidth * innerHeight) / 2;
  }
  return false;
}

const dialogs = 'dialog, [role=dialog], [role=alertdialog], [aria-modal=true]';

const isEndless = (effect: KeyframeEffect): boolean =>
  effect.getComputedTiming().endTime === Number.POSITIVE_INFINITY;

/** A dialog that is still on its way stands still for a moment, too, and some cannot be closed until they are there. */
function isComingIn(element: Element): boolean {
  const dialog = element.closest(dialogs);
  return document.getAnimations().some(({ playState, effect }) => {
    if (playState !== 'running' || !(effect instanceof KeyframeEffect)) return false;
    const { target } = effect;
    if (!target?.contains(element) && !(target && dialog?.contains(target))) return false;
    // Lists that fade in take no choice before they stand.
    const telling = isLayer(target!) ? ['opacity', ...movingProperties] : movingProperties;
    return !isEndless(effect) && effect.getKeyframes().some(frame => telling.some(name => name in frame));
  });
}

/** Many dialogs and lists hand on what was chosen in them once they have faded away. */
const longestClosingMs = 400;

/** For whoever goes on elsewhere. `pressed`: what was chosen. */
export async function awaitClosing(pressed: Element, next: Element): Promise<void> {
  const isClosing = ({ playState, effect }: Animation): boolean => {
    if (playState !== 'running' || !(effect instanceof KeyframeEffect)) return false;
    const { target } = effect;
    if (!target?.contains(pressed) || target.contains(next) || !isLayer(target)) return false;
    if (isEndless(effect)) return false;
    return Number(effect.getKeyframes().at(-1)?.opacity ?? 1) === 0;
  };
  const until = performance.now() + longestClosingMs;
  while (document.getAnimations().some(isClosing) && performance.now() < until) await nextFrame();
}

/** The keyboard is for what is there: many dialogs listen for keys, and select what a field holds, once they are. */
export async function hasComeIn(element: Element): Promise<void> {
  const leftMs = fadingMs(element);
  if (leftMs) await new Promise(resolve => setTimeout(resolve, leftMs));
  else if (!isComingIn(element)) return;
  const until = performance.now() + longestMoveMs;
  while (isComingIn(element) && performance.now() < until) await nextFrame();
  // The page hears of it between two frames.
  await nextFrame();
}

/** Nobody can scroll there: a carousel shows it by itself, and would be out of place after a scroll. */
function isCutOff(element: Element): boolean {
  const { left, right, top, bottom } = element.getBoundingClientRect();
  for (let at = parentElementOf(element); at && at !== document.body; at = parentElementOf(at)) {
    const { overflowX, overflowY } = getComputedStyle(at);
    const box = at.getBoundingClientRect();
    const isBeside = overflowX === 'hidden' && (left >= box.right || right <= box.left);
    const isBelow = overflowY === 'hidden' && (top >= box.bottom || bottom <= box.top);
    if (isBeside || isBelow) return true;
  }
  return false;
}

const isSameBox = (a: Box, b: Box) =>
  a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;

/** Transparent elements count: pages lay their real inputs invisibly over drawn ones. */
function isVisible(element: Element, { width, height }: Box): boolean {
  if (hasOnlyContent(element)) return width > 0 && height > 0;
  const canvas = canvasAround(element);
  if (canvas) return isVisible(canvas, boxOf(canvas));
  const shown = pictureOf(element) ?? element;
  const isShown = shown.checkVisibility?.({ visibilityProperty: true }) ?? true;
  return isShown && (width > 0 || height > 0 || element.getClientRects().length > 0);
}

function disabling(element: Element, needs: ReadyRequest['needs']): ReadyProblem | undefined {
  // Links and the fields of its legend work in a disabled group.
  if (element.closest(':disabled:not(fieldset), [inert]')) return 'disabled';
  const isReadonly = needs === 'typing' && (element as HTMLInputElement).readOnly === true;
  return isReadonly ? 'readonly' : undefined;
}

/** As long as it is open, the keyboard writes nowhere but in it. */
export function dialogOver(element: Element): Element | undefined {
  const open = [...document.querySelectorAll('dialog:modal')];
  let at: Node | null = element;
  while (at && !open.includes(at as Element)) at = parentOf(at);
  return at || element === document.body ? undefined : open.at(-1);
}

/**
 * As little as needed. Where a bar that stays in place hides the element then, the page's middle is free of it; and lists
 * scroll by themselves while something is held near their edge.
 */
function bringIntoView(element: Element, again: boolean, isDragged: boolean): void {
  const [point] = pointsInView(element);
  if (again && !(point && isUnderBar(element, point))) return;
  const place = again || isDragged ? 'center' : 'nearest';
  shownBy(element).scrollIntoView({ block: place, inline: place, behavior: 'instant' });
}

/** What covers the element there stays in its place while the page scrolls, and leaves room beside it. */
export function isUnderBar(element: Element, point: Point): boolean {
  let covering: Element | null | undefined = elementAt(point);
  while (covering && !covering.contains(element)) {
    const { width, height } = covering.getBoundingClientRect();
    const isFixed = ['fixed', 'sticky'].includes(getComputedStyle(covering).position);
    if (isFixed) return height < innerHeight / 2 || width < innerWidth / 2;
    covering = parentElementOf(covering);
  }
  return false;
}
