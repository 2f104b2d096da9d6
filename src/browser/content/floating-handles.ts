import { elementsAtPoint, membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import { isInside, type PressPlace } from '../../model/page/index.ts';
import { around, holds } from './components.ts';
import { placeInBox } from './press-place.ts';

/** Where the page has laid something, in the numbers of its style. */
const places = /(?:^|[\s;])(?:top|left|right|bottom|inset|transform|translate)\s*:([^;]*)/g;
/** What comes up with an animation moves a little, too. */
const nearestMovePixels = 8;
const farthestBesidePixels = 24;
/** A handle is no higher than so many of its buttons: menus have more than one line. */
const largestHandle = 2;
const floating = ['absolute', 'fixed'];
const entries = 'tr, li, [role=row], [role=listitem], [role=option]';
const ofAnotherKind =
  '[role=menu], [role=listbox], [role=dialog], [role=alertdialog], [role=alert], [role=status]';

type Point = Pick<MouseEvent, 'clientX' | 'clientY'>;

interface Choice {
  hit: Element;
  pointer: Point;
  at: number;
}

/**
 * Many editors, lists and tables have one handle or toolbar for all of their entries, and lay it beside the one that the
 * pointer comes to. It lies elsewhere in the page, and nothing in it tells which entry a press is about.
 */
export class FloatingHandles {
  /** What the pointer is on, and where it is. */
  private hit: Element | undefined;
  private pointer: Point = { clientX: 0, clientY: 0 };
  /** Where it has come out of a frame, which says nothing of what the pointer was on there. */
  private left: Point | undefined;
  /** What the pointer was on when the page last laid the element somewhere, in the order of these times. */
  private readonly chosen = new WeakMap<Element, Choice>();
  private readonly shared = new WeakSet<Element>();
  /** Where a class has last laid floating elements. */
  private readonly boxes = new WeakMap<Element, DOMRect>();
  private count = 0;
  /** What the pointer has come to since somebody last pressed something. */
  private passed = new Set<Element>();
  /** What the page does now is its answer to that. */
  private isPressing = false;
  /** What was pressed last, and when. */
  private pressed: { hit: Element | undefined; at: number } | undefined;

  /** The pointer has come to an element. */
  pass(hit: EventTarget | undefined, pointer = this.pointer): void {
    if (!(hit instanceof Element)) return;
    if (this.hit && this.hit !== hit && membersOf(this.hit).matches('iframe, frame')) this.left = pointer;
    this.pointer = pointer;
    this.hit = hit;
    this.isPressing = false;
    this.passed.add(hit);
  }

  /** The pointer has moved on the element that it is on. */
  move(pointer: Point): void {
    this.pointer = pointer;
    this.isPressing = false;
  }

  /** Somebody presses something. */
  press(): void {
    this.isPressing = true;
    this.pressed = { hit: this.hit, at: this.count };
    this.passed = new Set();
  }

  note(changes: readonly MutationRecord[]): void {
    const { hit } = this;
    if (!hit) return;
    const seen = new Set<Node>();
    for (const { target, addedNodes, oldValue, attributeName } of changes) {
      const isPlaced =
        (attributeName === 'style' && !seen.has(target) && hasMoved(target as Element, oldValue)) ||
        (attributeName === 'class' && this.isLaidByClass(target as Element));
      if (attributeName === 'style') seen.add(target);
      for (const node of isPlaced ? [target] : addedNodes) {
        if (!(node instanceof Element) || holds(node, hit)) continue;
        const before = this.chosen.get(node);
        if (before && before.hit !== hit) this.shared.add(node);
        if (this.isPressing) this.chosen.delete(node);
        else this.chosen.set(node, { hit, pointer: this.pointer, at: ++this.count });
      }
    }
  }

  private isLaidByClass(element: Element): boolean {
    if (!floating.includes(getComputedStyle(element).position)) return false;
    const [before, now] = [this.boxes.get(element), boxOf(element)];
    this.boxes.set(element, now);
    return !before || Math.hypot(now.left - before.left, now.top - before.top) >= nearestMovePixels;
  }

  /** Whether it belongs to such a handle or toolbar. */
  isIn(pressed: Element): boolean {
    const laid = this.laid(pressed);
    if (!laid || isInSameEntry(pressed, laid.hit)) return false;
    return isHandle(laid.part, pressed, this.shared.has(laid.part));
  }

  /** Where the pointer has to go first, for the press to be about the same entry, or the same half of it. */
  entryOf(pressed: Element): { entry: Element; place?: PressPlace } | undefined {
    const laid = this.laid(pressed);
    if (!laid || [...this.passed].every(each => holds(laid.whole, each))) return undefined;
    // A menu that was opened there keeps it beside its entry, whatever the pointer crosses on its way.
    const { hit: opener, at = 0 } = this.pressed ?? {};
    if (opener && holds(laid.whole, opener) && laid.at <= at) return undefined;
    const hit = lineIn(laid.hit, pressed) ?? laid.hit;
    const isEntry = hit.isConnected && isBeside(pressed, hit) && !isInSameEntry(pressed, hit);
    if (!isEntry) return undefined;
    const entry = withWords(hit, pressed);
    const isFrame = membersOf(entry).matches('iframe, frame');
    const place = isFrame ? lineOf(entry, this.left) : placeInBox(boxOf(entry), laid.pointer);
    return { entry, ...(place && isInside(place) && { place }) };
  }

  /** The part of it that the page has laid somewhere last, and what the pointer was on. */
  private laid(pressed: Element) {
    const parts = around(pressed).filter(each => this.chosen.has(each));
    const whole = parts.at(-1);
    if (!whole) return undefined;
    const laid = parts.map(part => ({ whole, part, ...this.chosen.get(part)! }));
    return laid.filter(({ hit }) => !holds(whole, hit)).sort((one, other) => other.at - one.at)[0];
  }
}

const boxOf = (element: Element): DOMRect => membersOf(element).getBoundingClientRect();
const isLarge = (element: Element): boolean => boxOf(element).height >= innerHeight / 3;

const numbersIn = (style: string): number[] =>
  [...style.matchAll(places)].flatMap(([, value]) => (value!.match(/-?\d+(\.\d+)?/g) ?? []).map(Number));

function hasMoved(element: Element, before: string | null): boolean {
  const [from, to] = [before ?? '', membersOf(element).getAttribute('style') ?? ''].map(numbersIn) as [
    number[],
    number[],
  ];
  return to.some((each, at) => Math.abs(each - (from[at] ?? 0)) >= nearestMovePixels);
}

const layerOf = (pressed: Element): Element | undefined =>
  around(pressed).find(each => floating.includes(getComputedStyle(each).position));

/** One line of buttons above the page, or whatever has served several entries. */
function isHandle(handle: Element, pressed: Element, isShared: boolean): boolean {
  if (membersOf(pressed).closest(ofAnotherKind)) return false;
  const layer = layerOf(pressed);
  if (!layer || !(holds(handle, layer) || holds(layer, handle))) return false;
  const [{ width, height }, own] = [boxOf(layer), boxOf(pressed)];
  const isLine =
    height <= largestHandle * own.height || width <= largestHandle * Math.min(own.width, own.height);
  const isOneOfMany = [...(parentElementOf(handle)?.children ?? [])].some(
    each =>
      each !== handle &&
      isAlike(each, handle) &&
      membersOf(each).checkVisibility({ visibilityProperty: true }),
  );
  return (isLine || isShared) && !isOneOfMany;
}

export const isAlike = (one: Element, other: Element): boolean =>
  one.localName === other.localName &&
  membersOf(one).classList[0] === membersOf(other).classList[0] &&
  getComputedStyle(one).position === getComputedStyle(other).position;

/** In a frame with lines, the one beside which the pointer was then. */
function lineOf(frame: Element, left: Point | undefined): PressPlace | undefined {
  const place = left && placeInBox(boxOf(frame), left);
  return place && !isInside(place) ? { x: 50, y: place.y } : place;
}

const middleOf = ({ left, top, width, height }: DOMRect) => [left + width / 2, top + height / 2] as const;

/** Where the pointer was on the list itself, beside an entry, that is the one at the height of the handle. */
function lineIn(list: Element, pressed: Element): Element | undefined {
  const [x] = middleOf(boxOf(list));
  const { top } = boxOf(layerOf(pressed) ?? pressed);
  const y = top + boxOf(pressed).height / 2;
  const [hit] = elementsAtPoint(x, y).filter(each => each !== list && holds(list, each));
  return hit && around(hit).some(each => each !== list && holds(list, each) && isStacked(each))
    ? hit
    : undefined;
}

/** In its line, or over its column. Messages of the page come up elsewhere. */
function isBeside(pressed: Element, entry: Element): boolean {
  const [x] = middleOf(boxOf(pressed));
  const layer = boxOf(layerOf(pressed) ?? pressed);
  const { left, right, top, bottom, width } = boxOf(entry);
  const isInLine = layer.bottom >= top - farthestBesidePixels && layer.top <= bottom + farthestBesidePixels;
  const isOver = x >= left - farthestBesidePixels && x <= right + farthestBesidePixels;
  return isInLine || (isOver && width < innerWidth / 3);
}

/** What lies in an entry is known by it. */
const isInSameEntry = (pressed: Element, hit: Element): boolean =>
  around(pressed).some(
    each => holds(each, hit) && !isLarge(each) && (membersOf(each).matches(entries) || isStacked(each)),
  );

function isStacked(element: Element): boolean {
  const { top, bottom } = boxOf(element);
  const others = [...(parentElementOf(element)?.children ?? [])].filter(
    each => each !== element && isAlike(each, element),
  );
  return others.some(each => {
    const box = boxOf(each);
    return box.height > 0 && (box.top >= bottom || box.bottom <= top);
  });
}

/** The smallest part of the entry that no other one looks like: a word in bold or a name may stand in each of them. */
function withWords(hit: Element, pressed: Element): Element {
  const parts = around(hit).filter(each => !getComputedStyle(each).display.startsWith('inline'));
  const isOver = boxOf(pressed).bottom <= boxOf(parts[0] ?? hit).top;
  const entry = parts.find(each => !isLarge(each) && !holds(each, pressed) && isOnlyOne(each));
  const isList = entry && parts[0] !== entry && namesakesOf(parts[0]!).some(each => holds(entry, each));
  // The whole row stands in no column.
  return (isOver || isList ? undefined : entry) ?? parts[0] ?? hit;
}

const isOnlyOne = (element: Element): boolean =>
  Boolean(membersOf(element).textContent?.trim()) && !namesakesOf(element).length;

/** Others with the same words, if it has any. */
function namesakesOf(element: Element): Element[] {
  const text = membersOf(element).textContent?.trim();
  const page = element.getRootNode() as Document | ShadowRoot;
  const isNamesake = (each: Element) =>
    membersOf(each).textContent?.trim() === text && !holds(each, element) && !holds(element, each);
  return text ? [...page.querySelectorAll(element.localName)].filter(isNamesake) : [];
}
