import { elementToSelector, selectorPhrase } from '../../find/index.ts';
import { growthOf, isIdle, parentElementOf } from '../../model/page/dom/index.ts';
import { inEnglish, isInside, type Phrase, type PressPlace, say } from '../../model/page/index.ts';
import { boxAround, boxesOf, hasOnlyContent, pictureOf, shownBy } from './boxes.ts';
import type { Box, Point, ReadyAnswer, ReadyProblem, ReadyRequest } from './contract.ts';

/** People do not wait for what never stands still, as a button that pulses. */
const longestMoveMs = 1_500;

/** What comes up by itself is there by then. */
const drawingMs = 250;

/** Waits for what a person would wait for: the element is to be seen, stands still, is enabled and can be reached. */
export async function makeReady(
  element: Element,
  { timeoutMs, needs, place, mayBeHidden, isPointerThere }: ReadyRequest,
): Promise<ReadyAnswer> {
  if (document.hidden && !mayBeHidden) return { problem: 'background' };
  const since = performance.now();
  const until = since + timeoutMs;
  let before: Box | undefined;
  let movesSince: number | undefined;
  let hasScrolled = false;
  for (;;) {
    const mayMove = movesSince !== undefined && performance.now() - movesSince > longestMoveMs;
    const isOverdue = performance.now() - since > longestMoveMs;
    const answer = look(element, { needs, place, isOverdue }, before, mayMove);
    if ('point' in answer || answer.problem === 'gone' || performance.now() >= until) return answer;
    const staysUnder = 'comesUpAt' in answer && performance.now() - since > drawingMs;
    if (staysUnder && !isPointerThere) return answer;
    const mayComeItself = performance.now() - since < longestMoveMs && isCutOff(element);
    if ((answer.problem === 'outside' || answer.problem === 'covered') && !mayComeItself) {
      bringIntoView(element, hasScrolled);
      hasScrolled = true;
    }
    movesSince = answer.problem === 'moving' ? (movesSince ?? performance.now()) : undefined;
    before = boxOf(element);
    await nextFrame();
  }
}

const isWord = (text: string | null = ''): boolean => /[\p{L}\p{N}]/u.test(text ?? '');

/** In the middle of a tab or a chip there may be the cross that takes it away: people press the words. */
function onWords(element: Element, point: Point | undefined): Point | undefined {
  if (!point || isWord(elementAt(point)?.textContent)) return point;
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const { currentNode: text } = texts;
    if (!isWord(text.textContent) || belongsToOther(text.parentElement!, element)) continue;
    const range = new Range();
    range.selectNodeContents(text);
    const { left, top, width, height } = range.getBoundingClientRect();
    // A word for screen readers alone.
    if (!width || !height) continue;
    const middle = { x: left + width / 2, y: top + height / 2 };
    return elementAt(middle)?.contains(text) ? middle : point;
  }
  return point;
}

/** Cards hold links and buttons of their own, which lead elsewhere. */
const belongsToOther = (part: Element, whole: Element): boolean =>
  !whole.role && isMadeByPage(whole) && !isMadeByPage(part);

/** Such as a card or an event of a calendar: what becomes of a press there is decided by the page alone. */
export const isMadeByPage = (element: Element): boolean =>
  !element.closest('a, button, input, select, textarea, label, summary, [role=button], [role=option]');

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
  const points = [...pointsInView(element, place), ...(isBarePage(element) ? pointsOfWindow() : [])];
  if (!points.length) return { problem: 'outside' };
  if (needs !== 'press') return { point: points[0]!, box };
  const free = freePoint(element, points, place !== undefined, isOverdue);
  if (free)
    return { point: free, box, ...((element.matches(openers) || isMadeByPage(element)) && { opens: true }) };
  if (ignoresPointer(element)) return { problem: 'disabled' };
  const covering = elementAt(points[0]!);
  return {
    problem: 'covered',
    ...(covering && { by: describe(covering) }),
    // Tips go when the pointer leaves what they belong to.
    ...(covering && covering !== document.body && { comesUpAt: points[0]! }),
  };
}

function freePoint(
  element: Element,
  points: readonly Point[],
  isFirstWanted: boolean,
  isOverdue: boolean,
): Point | undefined {
  const [first] = points;
  if (isFirstWanted && receivesEvents(element, elementAt(first!))) return first;
  // Another place may mean something else: it counts only when this one stays covered.
  if (isFirstWanted && !isOverdue) return undefined;
  // What closes a dialog around it does so only where it is pressed itself.
  return (
    points.find(point => elementAt(point) === element) ??
    onWords(
      element,
      points.find(point => receivesEvents(element, elementAt(point))),
    )
  );
}

export const describe = (element: Element): Phrase => {
  const phrase = selectorPhrase(elementToSelector(element));
  return inEnglish(phrase).startsWith('<') ? phrase : say`the ${phrase}`;
};

const openers = 'input:not([type=checkbox], [type=radio]), [aria-haspopup], [aria-expanded], [role=combobox]';

const boxOf = (element: Element): Box => {
  const { x, y, width, height } = boxAround(element);
  return { x, y, width, height };
};

const middle: PressPlace = { x: 50, y: 50 };

/** Or another place of it. */
export function middleOf(element: Element, place?: PressPlace | null): Point | undefined {
  const { width, height } = boxOf(element);
  if (!width && !height) return undefined;
  const { x, y } = placeOf(element, place ?? middle);
  const within = (at: number, end: number) => Math.min(Math.max(at, 0), end - 1);
  return { x: within(x, innerWidth), y: within(y, innerHeight) };
}

const movingProperties = ['transform', 'translate', 'scale'];

const dialogs = 'dialog, [role=dialog], [role=alertdialog], [aria-modal=true]';

/** A dialog that is still on its way stands still for a moment, too, and some cannot be closed until they are there. */
function isComingIn(element: Element): boolean {
  const dialog = element.closest(dialogs);
  return document.getAnimations().some(({ playState, effect }) => {
    if (playState !== 'running' || !(effect instanceof KeyframeEffect)) return false;
    const { target } = effect;
    if (!target?.contains(element) && !(target && dialog?.contains(target))) return false;
    const isEndless = effect.getComputedTiming().endTime === Number.POSITIVE_INFINITY;
    return !isEndless && effect.getKeyframes().some(frame => movingProperties.some(name => name in frame));
  });
}

export async function hasComeIn(element: Element): Promise<void> {
  const until = performance.now() + longestMoveMs;
  while (isComingIn(element) && performance.now() < until) await nextFrame();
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

/** The middle of what is in view first, then places around it: something may lie over the middle alone. */
export function pointsInView(element: Element, place?: PressPlace): Point[] {
  const { clientWidth, clientHeight } = document.documentElement;
  const [right, bottom] = [clientWidth || innerWidth, clientHeight || innerHeight];
  const wanted = place && placeOf(element, place);
  const isInView = wanted && wanted.x >= 0 && wanted.y >= 0 && wanted.x < right && wanted.y < bottom;
  const seen = boxesOf(element)
    .map(box => {
      const [left, top] = [Math.max(box.left, 0), Math.max(box.top, 0)];
      return {
        left,
        top,
        width: Math.min(box.right, right) - left,
        height: Math.min(box.bottom, bottom) - top,
      };
    })
    .filter(({ width, height }) => width >= 1 && height >= 1)
    .sort((a, b) => b.width * b.height - a.width * a.height);
  const usual = seen.flatMap(({ left, top, width, height }) =>
    places.map(([x, y]) => ({ x: left + width * x, y: top + height * y })),
  );
  return isInView ? [wanted, ...usual] : usual;
}

function placeOf(element: Element, place: PressPlace): Point {
  const { x, y, width, height } = boxOf(element);
  const growth = isInside(place) ? 1 : growthOf(element);
  const at = (start: number, size: number, share: number) =>
    // A mouse stands on whole pixels, and what it drags would else stop one before.
    Math.round(start + size / 2 + (size * (share - 50)) / 100 / growth);
  return { x: at(x, width, place.x), y: at(y, height, place.y) };
}

const places = [
  [0.5, 0.5],
  [0.25, 0.5],
  [0.75, 0.5],
  [0.5, 0.2],
  [0.5, 0.8],
] as const;

/** Looks into open shadow roots. */
export function elementAt({ x, y }: Point): Element | undefined {
  let found = document.elementFromPoint(x, y);
  while (found?.shadowRoot) {
    const inner = found.shadowRoot.elementFromPoint(x, y);
    if (!inner || inner === found) break;
    found = inner;
  }
  return found ?? undefined;
}

/** Somebody who presses the page itself means nothing that lies on it; an editor may fill a page. */
const isBarePage = (element: Element): boolean =>
  element === document.body && !document.body.isContentEditable;

/** From the edges inwards: it is there that pages are empty. */
function pointsOfWindow(): Point[] {
  const { clientWidth, clientHeight } = document.documentElement;
  const shares = [0.99, 0.01, 0.9, 0.1, 0.75, 0.25, 0.5];
  return shares.flatMap(down =>
    shares.map(across => ({ x: Math.floor(clientWidth * across), y: Math.floor(clientHeight * down) })),
  );
}

/** What is hit passes on what happens to the elements around it, and a label to its control. */
export function receivesEvents(element: Element, hit: Element | undefined): boolean {
  if (!hit) return false;
  // Many applications fill the page with a part of their own, which nobody presses either.
  if (isBarePage(element)) return hit === element || hit === document.documentElement || isIdle(hit);
  for (let at: Node | null = hit; at; at = parentOf(at)) if (at === element) return true;
  if (hit.closest('label')?.control === element || showsTextOf(element, hit)) return true;
  const isPassedOn = getComputedStyle(element).pointerEvents === 'none' && hit.contains(element);
  return isPassedOn && !ignoresPointer(element);
}

const controls = 'a[href], button, input, select, textarea, [role=button], [role=link]';

/** Pages switch off links and buttons so, too. An icon in a button only passes on what the button gets. */
function ignoresPointer(element: Element): boolean {
  const control = element.closest(controls);
  return control !== null && getComputedStyle(control).pointerEvents === 'none';
}

/** The text of a component is found as the component, and yet lies in the part that shows it. */
function showsTextOf(part: Element, component: Element): boolean {
  if ((part.getRootNode() as ShadowRoot).host !== component) return false;
  const shown = [...part.querySelectorAll('slot')].flatMap(slot => slot.assignedNodes());
  return shown.some(node => node.nodeType === Node.TEXT_NODE && node.textContent!.trim() !== '');
}

const parentOf = (node: Node): Node | null =>
  (node as Element).assignedSlot ?? node.parentNode ?? (node as ShadowRoot).host ?? null;

/** As little as needed. Where a bar that stays in place hides the element then, the page's middle is free of it. */
function bringIntoView(element: Element, again: boolean): void {
  const [point] = pointsInView(element);
  if (again && !(point && isUnderBar(element, point))) return;
  const place = again ? 'center' : 'nearest';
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

/** Pages in the background draw no frames. */
const longestFrameMs = 100;

export function nextFrame(): Promise<void> {
  return new Promise(resolve => {
    const timer = setTimeout(resolve, longestFrameMs);
    requestAnimationFrame(() => {
      clearTimeout(timer);
      resolve();
    });
  });
}
