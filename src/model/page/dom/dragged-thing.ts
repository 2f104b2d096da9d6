import type { DragOutcome, DragRepeat } from '../drag-outcome.ts';
import { isOnItsWay } from './animations.ts';
import { elementAround, scrolledAround } from './element-tree.ts';
import { insertedSelector } from './inserted-elements.ts';
import { membersOf } from './members.ts';
import { nextFrame } from './next-frame.ts';
import { comparePlace, isAlike, nameOfList, type Surroundings, sayingOf } from './place-in-list.ts';

/** Pages that move things by themselves may wait for a timer first. */
const framesToSetOut = 4;

/** Less may come from rounding. */
const smallestMovePixels = 4;

type Point = readonly [x: number, y: number];

interface Level {
  element: Element;
  parent: ParentNode | null;
  siblings: readonly Element[];
  /** What stands next to it, and how far away. */
  neighbours: readonly { element: Element; gap: Point }[];
}

const childrenOf = (parent: ParentNode | null): readonly Element[] => [
  ...((parent && membersOf(parent).children) ?? []),
];
const parentOf = (element: Element): ParentNode | null => membersOf(element).parentNode;
const textOf = (element: Element): string | null => membersOf(element).textContent;
const boxOf = (element: Element): DOMRect => membersOf(element).getBoundingClientRect();
const distance = (one: Point, other: Point): number => Math.hypot(one[0] - other[0], one[1] - other[1]);
const isApart = (one: Point, other: Point): boolean => distance(one, other) > smallestMovePixels;

function gapBetween(element: Element, neighbour: Element): Point {
  const [one, other] = [boxOf(element), boxOf(neighbour)];
  return [one.x - other.x, one.y - other.y];
}

/** Scrolling moves the others past what stays in its place. */
function isSteady(element: Element): boolean {
  const { width, height } = boxOf(element);
  const isShown = width > 0 || height > 0;
  return (
    isShown &&
    !membersOf(element).matches(insertedSelector) &&
    !['fixed', 'sticky'].includes(getComputedStyle(element).position)
  );
}

function levelOf(element: Element): Level {
  const parent = parentOf(element);
  const siblings = childrenOf(parent);
  const at = siblings.indexOf(element);
  const before = siblings.findLast((each, place) => place < at && isSteady(each));
  const after = siblings.find((each, place) => place > at && isSteady(each));
  const neighbours = [before, after].filter(each => each !== undefined);
  return {
    element,
    parent,
    siblings,
    neighbours: neighbours.map(each => ({ element: each, gap: gapBetween(element, each) })),
  };
}

/** What comes into a page pushes things away from one neighbour, and not from both. */
function isElsewhere({ element, parent, neighbours }: Level): boolean {
  if (parentOf(element) !== parent) return true;
  const present = neighbours.filter(each => parentOf(each.element) === parent && isSteady(each.element));
  return present.length > 0 && present.every(each => isApart(gapBetween(element, each.element), each.gap));
}

function hasOtherOrder({ element, parent, siblings }: Level): boolean {
  if (!membersOf(element).isConnected) return false;
  if (parentOf(element) !== parent) return true;
  const now = childrenOf(parent);
  const [before, after] = [siblings.indexOf(element), now.indexOf(element)];
  return siblings.some((each, at) => now.includes(each) && at < before !== now.indexOf(each) < after);
}

/** Pages also draw an entry anew. */
const isSameEntry = (entry: Element, earlier: Element | undefined): boolean =>
  entry === earlier ||
  (earlier !== undefined && !membersOf(earlier).isConnected && sayingOf(entry) === sayingOf(earlier));

/** With the entry itself. */
function entriesAround(entry: Element): readonly Element[] {
  const { localName } = membersOf(entry);
  const isEntry = (each: Element) => membersOf(each).localName === localName && isSteady(each);
  return childrenOf(parentOf(entry)).filter(each => each === entry || isEntry(each));
}

/** Where something stands among the others, and what it says, to be compared with that later. */
class Standing {
  private readonly levels: Level[] = [];
  private readonly text: string | null;
  readonly place: Point;
  private readonly box: DOMRect;

  constructor(readonly element: Element) {
    const { body, documentElement } = document;
    for (
      let at: Element | null = element;
      at && at !== body && at !== documentElement;
      at = elementAround(at)
    )
      this.levels.push(levelOf(at));
    this.text = textOf(element);
    this.place = this.placeNow();
    this.box = boxOf(element);
  }

  /** In the window, as it was then. */
  covers({ x, y }: { x: number; y: number }): boolean {
    const { left, top, right, bottom } = this.box;
    return x >= left && x <= right && y >= top && y <= bottom;
  }

  /** Pages also draw anew what stays as it is. */
  saysOther(): boolean {
    const gone = this.levels.findLast(({ element }) => !membersOf(element).isConnected);
    if (!gone) return textOf(this.element) !== this.text;
    const now = childrenOf(gone.parent)[gone.siblings.indexOf(gone.element)];
    return !now || textOf(now) !== textOf(gone.element);
  }

  isElsewhere(): boolean {
    return this.levels.some(level => membersOf(level.element).isConnected && isElsewhere(level));
  }

  /** In the page, however far that is scrolled. */
  hasLeftPlace(): boolean {
    return membersOf(this.element).isConnected && isApart(this.placeNow(), this.place);
  }

  holdsTextOf({ text }: Standing): boolean {
    return Boolean(text?.trim()) && this.text?.includes(text!.trim()) === true;
  }

  /** The entry of a list that has come to another place in it, or the same that the page has drawn anew. */
  movedEntry(): Element | undefined {
    const moved = this.levels.find(hasOtherOrder);
    if (moved) return moved.element;
    const { element, text } = this;
    if (!text?.trim() || (membersOf(element).isConnected && textOf(element) === text)) return undefined;
    const root = this.levels.at(-1)!.element.getRootNode() as ParentNode;
    const same = [...root.querySelectorAll(membersOf(element).localName)].filter(
      each => textOf(each) === text,
    );
    return same.length === 1 ? same[0] : undefined;
  }

  /** As of an entry that has become one of another entry's own. */
  hasOtherList(): boolean {
    const entry = this.movedEntry();
    const level = this.levels.find(({ element }) => element === entry) ?? this.levels[0]!;
    return entry !== undefined && parentOf(entry) !== level.parent;
  }

  /** What it has come between. Lines that have come along are a part of it. */
  surroundings(): Surroundings | undefined {
    const entry = this.movedEntry();
    if (!entry) return undefined;
    const entries = entriesAround(entry);
    const at = entries.indexOf(entry);
    const level = this.levels.find(({ element }) => element === entry) ?? this.levels[0]!;
    const followers = level.siblings.slice(level.siblings.indexOf(level.element) + 1);
    const own = entries.slice(at + 1).findIndex((each, place) => !isSameEntry(each, followers[place]));
    return {
      before: entries.slice(0, at).map(sayingOf),
      after: (own < 0 ? [] : entries.slice(at + 1 + own)).map(sayingOf),
      list: nameOfList(entry),
    };
  }

  /** Between what something new has come into a list around it, as from the palette of a page builder. */
  arrival(): Surroundings | undefined {
    for (const { parent, siblings } of this.levels) {
      const now = childrenOf(parent);
      const [entry, another] = now.filter(each => !siblings.includes(each) && isSteady(each));
      if (!entry) continue;
      // The page has drawn them all anew.
      if (another || !siblings.some(each => now.includes(each) && isAlike(each, entry))) return undefined;
      const entries = entriesAround(entry);
      const at = entries.indexOf(entry);
      const [before, after] = [entries.slice(0, at), entries.slice(at + 1)];
      return { before: before.map(sayingOf), after: after.map(sayingOf), list: nameOfList(entry) };
    }
    return undefined;
  }

  isMoving(): boolean {
    return this.levels.some(({ element }) => membersOf(element).getAnimations().some(isOnItsWay));
  }

  wayTo(other: Element): number {
    const around = new Map<ParentNode | null, Element>();
    for (let at: Element | null = other; at; at = elementAround(at)) {
      if (at === this.element) return 0;
      around.set(parentOf(at), at);
    }
    const at = this.levels.findIndex(({ parent }) => around.has(parent));
    if (at < 0) return 0;
    const { element, parent, siblings } = this.levels[at]!;
    const side = around.get(parent)!;
    return side === element ? 0 : (at + 1) * Math.sign(siblings.indexOf(side) - siblings.indexOf(element));
  }

  placeNow(): Point {
    const [{ x, y }, scrolled] = [boxOf(this.element), scrolledAround(this.element)];
    return [x + scrolled.x, y + scrolled.y];
  }
}

/**
 * Tells what a drag changes for good: a page may take along what is dragged, and put it back as soon as the button is let go.
 */
export class DraggedThing {
  private readonly standing: Standing;
  private target: Standing | undefined;
  private hasFollowed = false;
  private way = 0;
  private isThere = false;
  private releasedAt: Point = [0, 0];

  /** Before the page has heard of the first move. */
  constructor(dragged: Element) {
    this.standing = new Standing(dragged);
  }

  /** Before the page hears of the release. `at`: where that is, in the window. */
  aimAt(target: Element, at?: { x: number; y: number }): void {
    this.isThere = at !== undefined && this.standing.covers(at);
    this.target = new Standing(target);
    this.hasFollowed = this.standing.hasLeftPlace();
    this.way = this.standing.wayTo(target);
    this.releasedAt = this.standing.placeNow();
  }

  get hasOtherList(): boolean {
    return this.standing.hasOtherList();
  }

  /** Further than the page has made room for it: carousels do with the speed of the pointer, on to the next picture or back. */
  get hasGoneOn(): boolean {
    const { standing, target, releasedAt } = this;
    if (!this.hasFollowed || standing.movedEntry()) return false;
    if (!membersOf(standing.element).isConnected) return !membersOf(target!.element).isConnected;
    return distance(standing.placeNow(), releasedAt) > distance(releasedAt, standing.place) / 2;
  }

  /** The dragged thing may be on its way back. */
  private get isAway(): boolean {
    return this.hasFollowed && this.standing.hasLeftPlace();
  }

  get changed(): DragOutcome['changed'] | undefined {
    const { standing, target, isAway } = this;
    if (isAway || standing.saysOther() || standing.isElsewhere()) return 'dragged';
    return target && (target.saysOther() || target.arrival()) ? 'target' : undefined;
  }

  /** Once nothing of it moves any more. Nothing where all is as it was, or does not come to rest. */
  async outcome(longestMs: number): Promise<DragOutcome | undefined> {
    let before: string | undefined;
    let frames = 0;
    for (const until = performance.now() + longestMs; performance.now() < until; await nextFrame()) {
      const { changed, standing, way, isAway } = this;
      const now = [changed, ...standing.placeNow().map(Math.round)].join();
      frames = now === before && !standing.isMoving() ? frames + 1 : 0;
      if (frames >= (isAway ? framesToSetOut : 1)) return changed && { changed, way, ...this.place() };
      before = now;
    }
    return undefined;
  }

  private surroundings(): Surroundings | undefined {
    return this.standing.surroundings() ?? this.target?.arrival();
  }

  private place(): Pick<DragOutcome, 'between' | 'list'> {
    const { before, after, list } = this.surroundings() ?? {};
    const between = [before?.at(-1) ?? '', after?.[0] ?? ''] as const;
    return { ...(between.some(Boolean) && { between }), ...(list && { list }) };
  }

  /** Whether the same has come of it as when it was recorded. */
  async compare(recorded: DragOutcome, longestMs: number): Promise<DragRepeat> {
    const until = performance.now() + longestMs;
    let place: DragRepeat = 'same';
    do {
      const changed = (await this.outcome(until - performance.now()))?.changed;
      if (changed === 'dragged' || changed === recorded.changed) {
        const isKnown = recorded.between !== undefined || recorded.list !== undefined;
        const now = isKnown ? this.surroundings() : undefined;
        place = now ? comparePlace(now, recorded) : 'same';
        if (place === 'same') return place;
      }
      await nextFrame();
    } while (performance.now() < until);
    if (place !== 'same') return place;
    const isTaken = recorded.changed === 'target' && this.target?.holdsTextOf(this.standing) === true;
    return this.isThere || isTaken || this.way !== recorded.way ? 'done' : 'back';
  }
}
