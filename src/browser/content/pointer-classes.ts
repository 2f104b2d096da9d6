import {
  elementAround,
  leaveOut,
  membersOf,
  parentElementOf,
  readWithClasses,
  readWithout,
} from '../../model/page/dom/index.ts';
import { holds, rootsAround, watchPage } from './components.ts';
import { isSmall } from './hover-openers.ts';
import { readWithoutHover } from './pointer-styles.ts';

const toNames = (classes: string | null): string[] => (classes ?? '').split(/\s+/).filter(Boolean);

const classesOf = (element: Element): string[] => toNames(membersOf(element).getAttribute('class'));

interface Lit {
  element: Element;
  /** Its classes before the page heard of the pointer. */
  before: string[];
  /** Those that it has got since, known once the pointer has rested. */
  brought?: string[];
  /** It lies in this, which the pointer has come to: the knob of a switch, the box before a label. */
  within?: Element;
}

/** What the pointer is on, with all that it lies in, and what has changed its looks with that. */
let lit: Lit[] = [];
/** The largest that the pointer has just come to. */
let entered: Element | undefined;
let isArriving = false;
/** What the page has put in as the pointer came to something, and has not taken away yet. */
let parts: Element[] = [];
const observer = new MutationObserver(note);

/** `from`: what the pointer was on. */
export function seeArrival(element: Element, from: EventTarget | null): void {
  if (from instanceof Node && membersOf(element).contains(from)) return;
  const before = lit;
  lit = [];
  for (let at: Element | null = element; at; at = elementAround(at))
    lit.push(before.find(each => each.element === at) ?? { element: at, before: classesOf(at) });
  const path = lit.map(each => each.element);
  entered = path.findLast(each => !before.some(known => known.element === each) && isSmall(each));
  lit.push(...before.filter(each => path.includes(each.within!) && !path.includes(each.element)));
  isArriving = true;
  parts = parts.filter(each => membersOf(each).isConnected);
  watchPage(observer, arriving, rootsAround(element));
}

const arriving = { childList: true, subtree: true, attributeFilter: ['class'], attributeOldValue: true };

function note(changes: MutationRecord[]): void {
  for (const { type, target, oldValue, addedNodes } of changes) {
    for (const node of addedNodes) if (node instanceof Element) parts.push(node);
    const element = target as Element;
    const isKnown = type !== 'attributes' || lit.some(each => each.element === element);
    if (!isKnown && entered && holds(entered, element))
      lit.push({ element, before: toNames(oldValue), within: entered });
  }
}

const seenWords = '[role=option] > [aria-hidden=true]';

/**
 * Some lists hide the words of their entries from screen readers, and tell these of the one that lights up, as "Rome,
 * selected, 3 of 5". That stays there, and says nothing of the entry.
 */
function wordsForReaders(element: Element): Element[] {
  const list = membersOf(element).closest('[role=option]') && membersOf(element).closest('[role=listbox]');
  const seen = list ? [...membersOf(list).querySelectorAll(seenWords)] : [];
  return seen
    .filter(each => membersOf(each).textContent?.trim())
    .flatMap(each => [...(parentElementOf(each)?.children ?? [])].filter(isOutOfSight));
}

function isOutOfSight(element: Element): boolean {
  const { width, height, right, bottom } = membersOf(element).getBoundingClientRect();
  const isHidden = Math.min(width, height) <= 1 || right < 0 || bottom < 0;
  return isHidden && getComputedStyle(element).position === 'absolute';
}

/** Diagrams draw the tools of a line or a shape beside it, in the same drawing. */
function partsBroughtBeside(element: Element): Element[] {
  if (!(element instanceof SVGElement) || parts.some(each => membersOf(each).contains(element))) return [];
  let drawing: SVGElement = element;
  while (drawing.ownerSVGElement) drawing = drawing.ownerSVGElement;
  return parts.filter(each => drawing.contains(each));
}

/**
 * What lies in the element only as long as the pointer is there. One that says nothing else has just been drawn, but for a
 * tip that lies over the page.
 */
function partsBroughtInto(element: Element): Element[] {
  const inside = parts.filter(each => each !== element && membersOf(element).contains(each));
  const saysMore = leaveOut(inside, () => membersOf(element).textContent?.trim());
  return saysMore ? inside : inside.filter(each => getComputedStyle(each).position === 'absolute');
}

/** The pointer rests there, or something is pressed: the page has answered its coming, and nothing else so far. */
export function endArrival(): void {
  if (!isArriving) return;
  isArriving = false;
  note(observer.takeRecords());
  observer.disconnect();
  for (const each of lit)
    each.brought ??= classesOf(each.element).filter(name => !each.before.includes(name));
}

/** The pointer has gone on, maybe out of the page: what it has left looks as before. */
export function passBy(): void {
  endArrival();
  lit = lit.filter(({ element, within = element }) => membersOf(within).matches(':hover'));
}

/** As a replay sees the page, which looks for the element while the pointer is elsewhere. */
export function readWithoutPointer<Read>(element: Element, read: () => Read): Read {
  const classes = lit.flatMap(({ element, brought = [] }) => {
    const others = classesOf(element).filter(name => !brought.includes(name));
    return brought.length ? [[element, others.join(' ')] as const] : [];
  });
  const passing = [partsBroughtInto, partsBroughtBeside, wordsForReaders].flatMap(find => find(element));
  return readWithout(passing, () => readWithClasses(new Map(classes), () => readWithoutHover(element, read)));
}
