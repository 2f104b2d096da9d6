import {
  leaveOut,
  membersOf,
  parentElementOf,
  readWithClasses,
  readWithout,
  readWithTexts,
} from '../../model/page/dom/index.ts';
import { rootsAround, watchPage } from './components.ts';

const placing = ['left', 'top', 'right', 'bottom', 'width', 'height', 'transform', 'translate'];
const drawn = 'img, svg, canvas, video, input, textarea, select, button';

/**
 * Knows which elements a page has put in since then, as the likeness of a card that follows the pointer, and how the others
 * looked.
 */
export class PageBefore {
  private readonly added = new Set<Node>();
  private readonly moved = new WeakSet<Node>();
  /** Where they are: elsewhere they are new, as the place for a card that goes from list to list. */
  private readonly redrawn = new WeakSet<Node>();
  /** How many of each kind were there and have been taken out, by what they were in. */
  private readonly gone = new Map<Node, Map<string, number>>();
  /** Of those that have other ones now. */
  private readonly classes = new Map<Element, string>();
  /** Of those that have another one now. */
  private readonly styles = new WeakMap<Node, string>();
  /** Of those in which other numbers stand now: lists count their entries anew. */
  private readonly texts = new Map<Text, string>();
  /** What has been taken out, to be written anew, by where it stood. */
  private readonly written = new WeakMap<Node, string[]>();
  private readonly observer = new MutationObserver(changes => this.note(changes));

  constructor(element: Element) {
    const attributeFilter = ['class', 'style'];
    const options = {
      childList: true,
      subtree: true,
      attributeFilter,
      attributeOldValue: true,
      characterDataOldValue: true,
    };
    watchPage(this.observer, options, rootsAround(element));
  }

  has(element: Element): boolean {
    this.note(this.observer.takeRecords());
    for (let at: Node | null = element; at; at = membersOf(at).parentNode)
      if (this.added.has(at)) return false;
    return true;
  }

  /** Reads the page without these, nor what has come into it since, but for what the element itself lies in. */
  readWithoutAdded<Read>(element: Element, moved: readonly Element[], read: () => Read): Read {
    this.note(this.observer.takeRecords());
    const isApart = (node: Node): node is Element =>
      node instanceof Element && membersOf(node).isConnected && !membersOf(node).contains(element);
    // Some draw the frame of a selection, or say what is held.
    return readWithClasses(this.classes, () =>
      readWithTexts(this.texts, () => readWithout([...moved, ...this.added].filter(isApart), read)),
    );
  }

  /** What the page has put in itself, not only what lies in that. */
  isAdded(node: Node): boolean {
    return this.added.has(node);
  }

  textOf(element: Element): string {
    this.note(this.observer.takeRecords());
    return leaveOut([...this.added], () => membersOf(element).textContent ?? '');
  }

  classOf(element: Element): string {
    this.note(this.observer.takeRecords());
    return this.classes.get(element) ?? membersOf(element).getAttribute('class') ?? '';
  }

  /** Whether it is a part of an empty frame that has been laid elsewhere: of a selection, or of the place for a card. */
  isInMovedFrame(element: Element): boolean {
    this.note(this.observer.takeRecords());
    for (let at: Element | null = element; at && isEmpty(at); at = parentElementOf(at))
      if (this.styles.has(at) && isPlacedAnew(at, this.styles.get(at)!)) return true;
    return false;
  }

  forget(): void {
    this.observer.disconnect();
  }

  /** Pages draw anew what stays as it is. */
  private takesPlace(added: Node, parent: Node): boolean {
    const gone = this.gone.get(parent);
    const left = gone?.get(kindOf(added)) ?? 0;
    if (left) gone!.set(kindOf(added), left - 1);
    return left > 0;
  }

  private noteGone(node: Node, parent: Node): void {
    const gone = this.gone.get(parent) ?? new Map<string, number>();
    this.gone.set(parent, gone.set(kindOf(node), (gone.get(kindOf(node)) ?? 0) + 1));
  }

  private noteWritten(parent: Node): string[] {
    const texts = this.written.get(parent) ?? [];
    this.written.set(parent, texts);
    return texts;
  }

  /** Gives whether only numbers are others: a tab that opens meanwhile says something else. */
  private noteCount(text: Text, before: string): boolean {
    const isCount = withoutNumbers(text.data) === withoutNumbers(before);
    if (isCount && !this.texts.has(text)) this.texts.set(text, before);
    return isCount;
  }

  /** Whoever moves an element takes it out first. */
  private note(changes: MutationRecord[]): void {
    for (const { type, target, attributeName, oldValue, addedNodes, removedNodes } of changes) {
      const element = target as Element;
      const before = attributeName === 'style' ? this.styles : this.classes;
      if (type === 'attributes' && !before.has(element)) before.set(element, oldValue ?? '');
      if (type === 'characterData') this.noteCount(target as Text, oldValue ?? '');
      for (const node of removedNodes) {
        if (this.added.has(node)) continue;
        if (node instanceof Text) this.noteWritten(target).push(this.texts.get(node) ?? node.data);
        if (!this.redrawn.has(node)) this.moved.add(node);
        this.noteGone(node, target);
      }
      for (const node of addedNodes) {
        if (this.moved.has(node)) continue;
        const before = node instanceof Text ? this.noteWritten(target).shift() : undefined;
        if (before !== undefined && this.noteCount(node as Text, before)) continue;
        if (this.takesPlace(node, target)) {
          this.redrawn.add(node);
          this.added.delete(node);
        } else this.added.add(node);
      }
    }
  }
}

const withoutNumbers = (text: string): string => text.replace(/\p{N}+/gu, '0');

/** Alike are those that say the same. */
const kindOf = (node: Node): string => `${membersOf(node).nodeName} ${membersOf(node).textContent}`;

const isEmpty = (element: Element): boolean =>
  !membersOf(element).textContent?.trim() &&
  !membersOf(element).matches(drawn) &&
  !membersOf(element).querySelector(drawn);

function isPlacedAnew(element: Element, styleBefore: string): boolean {
  if (!['absolute', 'fixed'].includes(getComputedStyle(element).position)) return false;
  const before = document.createElement('i').style;
  before.cssText = styleBefore;
  const { style } = membersOf(element as HTMLElement);
  return placing.some(name => style.getPropertyValue(name) !== before.getPropertyValue(name));
}
