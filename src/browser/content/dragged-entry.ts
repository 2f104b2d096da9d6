import {
  elementAround,
  elementsAtPoint,
  growthOf,
  membersOf,
  parentElementOf,
  scrolledAround,
} from '../../model/page/dom/index.ts';
import type { PressPlace } from '../../model/page/index.ts';
import { around, holds } from './components.ts';
import { PageBefore } from './page-before.ts';
import { hasOwnText, placeAround } from './press-place.ts';

/** An element's place in its parent may change by rounding. */
const smallestMovePixels = 4;
const thickestLinePixels = 2;
const leastOpacity = 0.5;

export interface DropTarget {
  element: Element;
  /** Not only a place around the dragged entry, or one that the page keeps free for it. */
  isOther: boolean;
}

const largestHandlePixels = 24;

interface Place {
  element: Element;
  x: number;
  y: number;
  /** Before the drag: some are pulled larger or smaller at their edge. */
  size: Size;
  parent: Element | null;
  /** With the element itself, in their order. */
  siblings: Element[];
}

type Size = [width: number, height: number];

/** What the pointer takes along once something is dragged: of a list often the whole entry around its handle. */
export class DraggedEntry {
  private readonly places: Place[] = [];
  private readonly pageBefore: PageBefore;
  private hasBegun = false;
  /** Where the others lay before the drag, or when the pointer came to them: lists make room only then. */
  private readonly boxes = new Map<Element, SeenBox>();

  /** Where the pointer set out. */
  private from: [x: number, y: number] = [0, 0];

  /** Of an editor that draws its text itself. */
  private readonly isText: boolean;

  constructor(private readonly source: Element) {
    this.pageBefore = new PageBefore(source);
    this.isText = getComputedStyle(source).cursor === 'text';
    this.see(source);
    for (let at: Element | null = source; at && at !== document.body; at = elementAround(at)) {
      const [x, y] = placeInParent(at);
      const [parent, siblings] = [parentElementOf(at), siblingsOf(at)];
      this.places.push({ element: at, x, y, size: sizeOf(at), parent, siblings });
    }
  }

  /** Where it is among the others by now. */
  get standing(): { around: Element | null; before: Element | null } {
    return { around: parentElementOf(this.source), before: membersOf(this.source).previousElementSibling };
  }

  /** What the entry would be dropped on there. */
  targetAt(x: number, y: number): DropTarget {
    if (this.isText && !this.hasMoved()) return this.textAt(x, y);
    const entry = this.findMoved();
    const text = membersOf(entry).textContent?.trim();
    const around = this.places.map(({ element }) => element);
    const { size, siblings } = this.places.find(({ element }) => element === entry)!;
    const own = [entry, ...linesOf(entry, siblings)];
    const beneath = elementsAtPoint(x, y).filter(
      element => !own.some(each => holds(each, element)) && this.pageBefore.has(element) && !isCover(element),
    );
    // Nobody drops anything through the dialog that it is dragged in.
    const bottom = beneath.findIndex(element => this.isGroundOf(entry, element));
    const stacked = bottom < 0 ? beneath : beneath.slice(0, bottom + 1);
    // Pages also let a likeness of the entry follow the pointer.
    const isLikeness = (element: Element) =>
      text !== '' &&
      (this.pageBefore.textOf(element).trim() === text ||
        (membersOf(element).textContent?.trim() === text && sharesSide(sizeOf(element), size)));
    const isInLikeness = (element: Element) => {
      let at: Element | null = element;
      while (at && at !== document.body && !around.includes(at) && !isLikeness(at)) at = elementAround(at);
      return at !== null && at !== document.body && !around.includes(at);
    };
    const other = stacked.find(element => {
      // A list that has taken the entry in says nothing of its place there.
      if (around.includes(element) || holds(element, entry) || element === document.documentElement)
        return false;
      const isDrawn = isLine(element) || this.pageBefore.isInMovedFrame(element);
      return !isInLikeness(element) && !isDrawn && !this.isPulled(element) && !this.takesAlong(element, x, y);
    });
    // Nor does all that such lists lie in: what the pointer came to before tells more.
    const list = stacked.find(
      element => holds(element, entry) && !around.includes(element) && hasRoomBeside(element, entry),
    );
    if (list && (other ? encloses(other, list) : bottom >= 0)) return { element: list, isOther: false };
    // On nothing else: what counts is how far it has gone.
    const element = other ? this.entryAround(other, entry) : this.source;
    this.see(element);
    return { element, isOther: other !== undefined };
  }

  /** Marked up to there: the mark itself lies over the words, or below them. Beside them, what counts is how far that is. */
  private textAt(x: number, y: number): DropTarget {
    const word = elementsAtPoint(x, y).find(element => hasOwnText(element) && this.pageBefore.has(element));
    const element = word ?? this.source;
    this.see(element);
    return { element, isOther: true };
  }

  /** What lies below it in the same part of the page, as the track of a slider does. */
  groundAt({ clientX, clientY }: MouseEvent): Element[] {
    const { source } = this;
    const beneath = elementsAtPoint(clientX, clientY);
    const end = beneath.findIndex(each => holds(each, source) && hasRoomBeside(each, source));
    return beneath.slice(0, Math.max(end, 0)).filter(each => !holds(each, source) && !holds(source, each));
  }

  /** Whether it hides what lies below, and neither goes along nor is pulled larger. */
  private isGroundOf(entry: Element, element: Element): boolean {
    if (isWholePage(element) || !isOpaque(element)) return false;
    const place = this.places.find(each => each.element === element);
    return place ? !isElsewhere(place) && !hasNewSize(place) : holds(element, entry);
  }

  /** Pages lay an empty element over the place where something would be dropped. */
  belowMark(hit: Element, { clientX, clientY }: MouseEvent): Element {
    if (membersOf(hit).textContent?.trim() || this.pageBefore.has(hit)) return hit;
    return elementsAtPoint(clientX, clientY).find(element => this.pageBefore.has(element)) ?? hit;
  }

  scrolledAround(element: Element): string {
    return Object.values(scrolledAround(element)).join();
  }

  /** The press becomes a drag: whatever stands beside the entry is about to move. */
  begin({ clientX, clientY }: MouseEvent): void {
    if (this.hasBegun) return;
    this.hasBegun = true;
    this.from = [clientX, clientY];
    // A photo lies below the layer that is pressed, and goes along.
    for (const element of elementsAtPoint(clientX, clientY)) this.see(element);
    for (const [x, y] of this.cornersOfHandle())
      for (const element of elementsAtPoint(x, y)) this.see(element);
    for (const { element, siblings } of this.places) {
      const scrolled = scrolledAround(element);
      for (const sibling of siblings) this.see(sibling, scrolled);
    }
  }

  /** What is pulled larger by its corner lies under a part of the handle there, maybe not under the pointer. */
  private cornersOfHandle(): [x: number, y: number][] {
    const { left, top, right, bottom, width, height } = membersOf(this.source).getBoundingClientRect();
    if (Math.max(width, height) > largestHandlePixels) return [];
    return [left, right].flatMap(x => [top, bottom].map((y): [number, number] => [x, y]));
  }

  /** The pointer has come to it. */
  see(element: Element, scrolled = scrolledAround(element)): void {
    if (this.boxes.has(element)) return;
    const { x, y, width, height } = membersOf(element).getBoundingClientRect();
    const [left, top] = this.movedSinceSeen(element);
    const box = new DOMRect(x - left, y - top, width, height);
    const isHovered = membersOf(element).matches(':hover');
    this.boxes.set(element, { box, growth: growthOf(element), scrolled, isHovered });
  }

  /** What lies in an entry goes along with it. */
  private movedSinceSeen(element: Element): [x: number, y: number] {
    const around = this.seenAround(element);
    if (!around) return [0, 0];
    const { box, scrolled } = this.boxes.get(around)!;
    const now = membersOf(around).getBoundingClientRect();
    const { x, y } = scrolledAround(around);
    return [now.x - box.x + x - scrolled.x, now.y - box.y + y - scrolled.y];
  }

  private seenAround(element: Element): Element | undefined {
    let around: Element | null = element;
    while (around && !this.boxes.has(around)) around = elementAround(around);
    return around ?? undefined;
  }

  /** What the drag pulls larger or smaller lay elsewhere before it, with all that lies in it. */
  private isPulled(element: Element): boolean {
    const around = this.seenAround(element);
    const before = around && this.boxes.get(around)!.box;
    return before !== undefined && isOtherSize(sizeOf(around!), [before.width, before.height]);
  }

  /** What moves with the pointer is no place to let go on. */
  takesAlong(element: Element, x: number, y: number): boolean {
    const [across, down] = this.movedSinceSeen(element);
    const [left, top] = [x - this.from[0], y - this.from[1]];
    const way = Math.hypot(across, down);
    return way > smallestMovePixels && Math.hypot(left - across, top - down) < Math.hypot(left, top) / 2;
  }

  /** Of a point in an element, as the replay will find it before the drag. */
  placeIn(element: Element, event: MouseEvent): PressPlace {
    this.see(element);
    this.seeAtRest(element);
    return placeAround(this.boxBefore(element), this.boxes.get(element)!.growth, event);
  }

  /** A column has less room for its title while the pointer is on it and shows what can be done there. */
  private seeAtRest(element: Element): void {
    const seen = this.boxes.get(element)!;
    if (!seen.isHovered || membersOf(element).matches(':hover')) return;
    const [before, now] = [this.boxBefore(element), membersOf(element).getBoundingClientRect()];
    if (before.x !== now.x || before.y !== now.y) return;
    const box = new DOMRect(seen.box.x, seen.box.y, now.width, now.height);
    Object.assign(seen, { box, growth: growthOf(element), isHovered: false });
  }

  private boxBefore(element: Element): DOMRect {
    const { box, scrolled } = this.boxes.get(element)!;
    const { x, y } = scrolledAround(element);
    return new DOMRect(box.x + scrolled.x - x, box.y + scrolled.y - y, box.width, box.height);
  }

  /** What had this place before its list has sorted itself under the pointer, which is on `hit` now. */
  laidAt({ clientX, clientY }: MouseEvent, hit: Element): Element | undefined {
    const isThere = (element: Element) => {
      if (!membersOf(element).isConnected || !this.boxes.has(element)) return false;
      const { left, top, right, bottom } = this.boxBefore(element);
      return clientX >= left && clientX < right && clientY >= top && clientY < bottom;
    };
    if (isThere(this.source)) return this.source;
    const list = this.places.find(
      ({ element, siblings }) =>
        siblings.some(each => holds(each, hit)) && isSorted(siblings, siblingsOf(element)),
    );
    return list?.siblings.find(isThere);
  }

  /** Whether that is a part of the entry itself, which the page has drawn anew elsewhere. */
  isDrawnAnew(element: Element): boolean {
    const { localName, textContent } = membersOf(this.source);
    if (membersOf(this.source).isConnected || !textContent?.trim()) return false;
    return around(element).some(
      each => membersOf(each).localName === localName && membersOf(each).textContent === textContent,
    );
  }

  /** Whether the page takes it along. */
  hasMoved(): boolean {
    return (
      !membersOf(this.source).isConnected || this.places.some(each => isElsewhere(each) || hasNewSize(each))
    );
  }

  /** Whether the page has moved it with the pointer, for most of the way: not by scrolling, nor to make room. */
  hasFollowed(x: number, y: number): boolean {
    const { box } = this.boxes.get(this.source)!;
    const { left, top } = membersOf(this.source).getBoundingClientRect();
    const behind = Math.hypot(box.left + x - left, box.top + y - top);
    return membersOf(this.source).isConnected && this.hasMoved() && behind < Math.hypot(x, y) / 2;
  }

  /** By its own corner, as the browser lets people do with fields of several lines. */
  isResized(): boolean {
    const own = this.places.find(({ element }) => element === this.source);
    return own !== undefined && getComputedStyle(this.source).resize !== 'none' && hasNewSize(own);
  }

  /** The page has put it there meanwhile: its text is a part of the other's. */
  isIn(element: Element): boolean {
    return holds(element, this.findMoved());
  }

  forget(): void {
    this.pageBefore.forget();
  }

  /** Pages mark where something may be dropped. */
  classBefore(element: Element): string {
    return this.pageBefore.classOf(element);
  }

  /** Reads the page without what the drag has put into it, or brought from elsewhere. */
  readAsBefore<Read>(element: Element, read: () => Read): Read {
    const brought = this.places.filter(place => parentElementOf(place.element) !== place.parent);
    return this.pageBefore.readWithoutAdded(
      element,
      brought.map(place => place.element),
      read,
    );
  }

  /** A path to the element as it was before the drag: meanwhile lists change their order, and get places to drop on. */
  pathBefore(element: Element, path: string): string {
    const steps = path.split('/');
    let at: Element | null = element;
    for (let level = steps.length - 1; at && level > 0; level--, at = parentElementOf(at)) {
      const place = this.placeBefore(at);
      if (place) steps[level] = steps[level]!.replace(/\[\d+\]$/, `[${place}]`);
    }
    return steps.join('/');
  }

  /** Among those of its name. */
  private placeBefore(element: Element): number {
    const { localName } = membersOf(element);
    const known = this.places.find(({ siblings }) => siblings.includes(element))?.siblings;
    const around = this.places.map(place => place.element);
    const siblings =
      known ?? siblingsOf(element).filter(each => !this.pageBefore.isAdded(each) && !around.includes(each));
    return siblings.filter(each => membersOf(each).localName === localName).indexOf(element) + 1;
  }

  /** Entries of a list are dropped on each other, wherever in them that is. */
  private entryAround(inside: Element, entry: Element): Element {
    const { localName, classList } = membersOf(entry);
    const around = new Set(this.places.map(({ element }) => element));
    for (let at: Element | null = inside; at && !around.has(at); at = elementAround(at)) {
      if (membersOf(at).localName === localName && (!classList.length || sharesClass(at, classList)))
        return at;
    }
    return inside;
  }

  /** What is around it may shift, too, though not as far. */
  private findMoved(): Element {
    const ways = this.places.map(wayGone);
    const longest = Math.max(...ways);
    return longest > smallestMovePixels ? this.places[ways.lastIndexOf(longest)]!.element : this.source;
  }
}

/** Nobody sees what catches the pointer while something is dragged, but what lies below it. */
const isCover = (element: Element): boolean =>
  !membersOf(element).hasChildNodes() && !membersOf(element).checkVisibility({ opacityProperty: true });

const isWholePage = (element: Element): boolean =>
  element === document.body || element === document.documentElement;

/** Some dialogs let a little of the page through. */
function isOpaque(element: Element): boolean {
  const [, alpha = 1] = /(?:^rgba.*, |\/ )([^ ]+)\)$/.exec(getComputedStyle(element).backgroundColor) ?? [];
  return Number(alpha) >= leastOpacity;
}

/** Of a grid, with many like it: what is dropped there means the place below. */
function isLine(element: Element): boolean {
  if (!(element instanceof SVGElement) || membersOf(element).textContent) return false;
  const { width, height } = element.getBoundingClientRect();
  return Math.min(width, height) <= thickestLinePixels;
}

/** As the likeness of something does that is moved, or pulled larger. */
const sharesSide = (one: Size, other: Size): boolean =>
  one.some((length, side) => Math.abs(length - other[side]!) <= smallestMovePixels);

/** Pages also draw an entry's own box anew. */
function hasRoomBeside(list: Element, entry: Element): boolean {
  const [outer, inner] = [sizeOf(list), sizeOf(entry)];
  return outer[0] * outer[1] > 2 * inner[0] * inner[1];
}

function encloses(outer: Element, inner: Element): boolean {
  const [one, other] = [outer, inner].map(each => membersOf(each).getBoundingClientRect());
  return (
    one!.left <= other!.left &&
    one!.top <= other!.top &&
    one!.right >= other!.right &&
    one!.bottom >= other!.bottom
  );
}

function wayGone({ element, x, y, parent }: Place): number {
  if (parentElementOf(element) !== parent) return Number.POSITIVE_INFINITY;
  const [nowX, nowY] = placeInParent(element);
  return Math.hypot(nowX - x, nowY - y);
}

const isElsewhere = (place: Place): boolean => wayGone(place) > smallestMovePixels;

const hasNewSize = ({ element, size }: Place): boolean => isOtherSize(sizeOf(element), size);

const isOtherSize = (one: Size, other: Size): boolean =>
  Math.hypot(one[0] - other[0], one[1] - other[1]) > smallestMovePixels;

function sizeOf(element: Element): Size {
  const { width, height } = membersOf(element).getBoundingClientRect();
  return [width, height];
}

function siblingsOf(element: Element): Element[] {
  const parent = parentElementOf(element);
  return [...(parent ? membersOf(parent) : (membersOf(element).getRootNode() as ParentNode)).children];
}

/** Whether they have come into another order. */
function isSorted(before: readonly Element[], now: readonly Element[]): boolean {
  const places = before.map(each => now.indexOf(each)).filter(at => at >= 0);
  return places.some((place, at) => at > 0 && place < places[at - 1]!);
}

/** Those below it that have come along to its new place. */
function linesOf(entry: Element, before: readonly Element[]): Element[] {
  const now = siblingsOf(entry);
  if (!isSorted(before, now)) return [];
  const [was, at] = [before.indexOf(entry), now.indexOf(entry)];
  const below = now.slice(at + 1);
  const end = below.findIndex((each, line) => each !== before[was + 1 + line]);
  return end < 0 ? below : below.slice(0, end);
}

const sharesClass = (element: Element, classes: DOMTokenList): boolean =>
  [...classes].some(name => membersOf(element).classList.contains(name));

interface SeenBox {
  box: DOMRect;
  growth: number;
  scrolled: ReturnType<typeof scrolledAround>;
  isHovered: boolean;
}

/** Scrolling changes nothing of it. */
function placeInParent(element: Element): [x: number, y: number] {
  const { left, top } = membersOf(element).getBoundingClientRect();
  const around = elementAround(element);
  if (!around) return [left, top];
  const parent = membersOf(around);
  const box = parent.getBoundingClientRect();
  return [left - box.left + parent.scrollLeft, top - box.top + parent.scrollTop];
}
