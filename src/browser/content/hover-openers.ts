import { membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import { around, holds, rootsAround, watchPage } from './components.ts';
import { FloatingHandles, isAlike } from './floating-handles.ts';
import { isOwnElement } from './own-elements.ts';

const remembered = 12;
const appearing = {
  childList: true,
  subtree: true,
  attributeFilter: ['class', 'hidden', 'open', 'style'],
  attributeOldValue: true,
};

/**
 * Some menus open under the pointer and lie elsewhere in the page, not in the element that they belong to. Knows where
 * the pointer was when they appeared.
 */
export class HoverOpeners {
  /** What the pointer has been on since somebody last did something, the last one at the end. */
  private passed: Element[] = [];
  /** Of those, what showed when the pointer came to the last one: that has not opened them, even if they light up. */
  private standing: Element[] = [];
  /** With what the pointer was on at the time. */
  private changed = new WeakMap<Node, Element | undefined>();
  /** The same of what has come in: it may light up when the pointer goes on. */
  private added = new WeakMap<Node, Element | undefined>();
  private readonly openers = new WeakMap<Element, { opener: Element; at: number }>();
  /** What has come with a press, and since when. */
  private readonly pressed = new WeakMap<Node, number>();
  private count = 0;
  private readonly handles = new FloatingHandles();
  private readonly observer = new MutationObserver(changes => this.note(changes));

  /** The pointer has come to an element. */
  pass(element: Element, path: readonly EventTarget[] = [], pointer?: MouseEvent): void {
    if (isOwnElement(element)) return;
    watchPage(this.observer, appearing, rootsAround(element));
    this.note(this.observer.takeRecords());
    this.handles.pass(path[0], pointer);
    if (element === document.body) return;
    const last = this.passed.at(-1);
    if (last && isDrawnAnew(last, element)) {
      this.passed = [...this.passed.slice(0, -1), element];
      for (const part of partsNewIn(element, last)) {
        this.changed.set(part, element);
        this.added.set(part, element);
      }
      return;
    }
    const opener = this.latestPassed();
    const known = opener ? [opener, ...this.standing] : [];
    const hasOpened = (each: Element) => this.changed.has(each) && !known.some(other => holds(each, other));
    const opened = opener ? around(element).filter(hasOpened) : [];
    const layer = opened.at(-1);
    // On its way there the pointer may have crossed something else, and a menu may have waited empty in the page.
    const filled = opened.find(part => this.added.get(part));
    const first = filled ? this.added.get(filled) : layer && this.changed.get(layer);
    if (opener && layer)
      this.openers.set(layer, { opener: first && isSmall(first) ? first : opener, at: ++this.count });
    this.standing = this.passed.filter(each => membersOf(each).checkVisibility({ visibilityProperty: true }));
    this.passed = [...this.passed, element].slice(-remembered);
  }

  /** The pointer has moved on what it is on. */
  move(event: MouseEvent): void {
    this.handles.move(event);
  }

  /** What appears from now on has another reason. */
  forget(): void {
    this.note(this.observer.takeRecords());
    this.changed = new WeakMap();
    this.added = new WeakMap();
    this.passed = [];
    this.standing = [];
  }

  /** Where the pointer has to go for the element to show, in this order. */
  openersOf(element: Element, opened: readonly Element[] = []): Element[] {
    const parts = around(element);
    const layer = parts.find(each => this.openers.has(each));
    if (!layer) return [];
    const { opener, at } = this.openers.get(layer)!;
    // A handle shows for many, and may have come from another one since. What opens in its menu belongs to an entry there.
    if (this.handles.isIn(element) && !this.handles.isIn(opener)) return [];
    // A menu that opens from a handle may lie in it.
    if (parts.slice(0, parts.indexOf(layer)).some(each => this.pressed.get(each)! > at)) return [];
    // Entries that light up under the pointer seem to open each other when it goes back and forth.
    if (opened.some(each => holds(each, opener)) || !isSmall(opener) || isInSameList(opener, layer))
      return [];
    const before = this.openersOf(opener, [...opened, layer]);
    return isNothingWithout(opener, layer) ? before : [...before, opener];
  }

  /** For something that stands beside one of many: the one that the pointer has to come to before. */
  entryOf(pressed: Element): ReturnType<FloatingHandles['entryOf']> {
    return this.handles.isIn(pressed) ? this.handles.entryOf(pressed) : undefined;
  }

  /** What comes next is the page's answer to a press. */
  press(): void {
    this.forget();
    this.handles.press();
  }

  end(): void {
    this.forget();
    this.observer.disconnect();
  }

  private latestPassed(): Element | undefined {
    return this.passed.findLast(each => !this.passed.some(other => isAround(each, other)));
  }

  private note(changes: MutationRecord[]): void {
    if (!changes.length) return;
    this.handles.note(changes);
    if (!this.passed.length) {
      this.count += 1;
      for (const node of changes.flatMap(({ addedNodes }) => [...addedNodes]))
        this.pressed.set(node, this.count);
      return;
    }
    const passed = this.latestPassed();
    // An arrow that has made room for a cross was there: its place is where to go.
    const hasGone = passed && !membersOf(passed).checkVisibility();
    for (const { type, target, addedNodes } of changes) {
      const opener = hasGone && type === 'childList' && target instanceof Element ? target : passed;
      for (const node of type === 'attributes' ? [target] : addedNodes) {
        const isInside = opener && node instanceof Element && holds(node, opener);
        this.changed.set(node, isInside ? this.changed.get(node) : opener);
        if (type === 'childList') this.added.set(node, isInside ? undefined : opener);
      }
    }
  }
}

const textOf = (element: Element): string => membersOf(element).textContent?.trim() ?? '';

/** Pages lay a menu into a frame of its own, and both still move when the pointer comes to them. */
function isNothingWithout(frame: Element, menu: Element): boolean {
  if (!holds(frame, menu) || textOf(frame) !== textOf(menu)) return false;
  const path = around(menu);
  const isDrawn = (part: Element) => !path.includes(part) && membersOf(part).getClientRects().length > 0;
  return path.slice(1, path.indexOf(frame) + 1).every(each => ![...membersOf(each).children].some(isDrawn));
}

/** Under the pointer, with a menu in it now. */
const isDrawnAnew = (before: Element, now: Element): boolean =>
  !before.isConnected && before.localName === now.localName && textOf(now).startsWith(textOf(before) || '\0');

const partsNewIn = (now: Element, before: Element): Element[] =>
  [...membersOf(now).children].filter(
    part => ![...membersOf(before).children].some(known => known.isEqualNode(part)),
  );

/** What is larger is a part of the page, and no menu belongs to it. Nothing of what has gone. */
export function isSmall(element: Element): boolean {
  const { height } = membersOf(element).getBoundingClientRect();
  return height > 0 && height < innerHeight / 2;
}

/** Lists light up one of their entries by themselves, until the pointer comes to another. */
const isInSameList = (entry: Element, other: Element): boolean =>
  parentElementOf(entry) === parentElementOf(other) && isAlike(entry, other);

const isAround = (element: Element, other: Element): boolean => element !== other && holds(element, other);
