import { elementAround, getTagNameFromElement, isInputField, membersOf } from '../../model/page/dom/index.ts';
import { holds, watchPage } from './components.ts';
import { focusedElement } from './element-steps.ts';
import { isOwnElement } from './own-elements.ts';
import { anyChange } from './page-rhythm.ts';

type Effect = 'closed' | 'reacted' | undefined;

const looks = ['class', 'hidden', 'open', 'style'];
const states = ['aria-checked', 'aria-current', 'aria-expanded', 'aria-pressed', 'aria-selected'];

interface Change {
  record: MutationRecord;
  /** While the page was told of the press, and not by a clock or a counter that goes on by itself. */
  isAnswer: boolean;
}

/**
 * Watches what a page does with a press on something that nobody presses, such as a heading. Whoever closes a menu or
 * leaves a field like that has pressed beside it: nothing comes up, and nothing happens to what was pressed.
 */
export class PressEffect {
  private readonly changes: Change[] = [];
  private readonly observer = new MutationObserver(changes => this.note(changes));
  /** The field that had the keyboard, with what stands around it: a page may say there what it thinks of the text. */
  private readonly left = focusedField();
  private readonly leftPart: Element | undefined;
  private isTelling = false;
  private isLeaving = false;

  constructor(private readonly pressed: Element) {
    this.leftPart = this.left && partAround(this.left, pressed);
    watchPage(this.observer, { ...anyChange, attributeOldValue: true });
  }

  end(): void {
    this.observer.disconnect();
  }

  /** Whatever the page does from now on until it has heard of all that comes at once is about the field. */
  leaveField(field: EventTarget | undefined): void {
    if (field !== this.left) return;
    this.note(this.observer.takeRecords());
    this.isTelling = false;
    this.isLeaving = true;
  }

  /** The page hears of the press, or of the release, with the events that come at once. */
  tell(): void {
    this.isTelling = true;
    setTimeout(() => {
      this.note(this.observer.takeRecords());
      this.isTelling = false;
      this.isLeaving = false;
    });
  }

  /** Nothing but things that have gone, or a field that was left. */
  isBeside(): boolean {
    const hasLeft = this.left !== undefined && focusedField() !== this.left;
    return !this.hasReaction() && (hasLeft || this.effects().includes('closed'));
  }

  hasReaction(): boolean {
    return !this.pressed.isConnected || this.effects().includes('reacted');
  }

  private effects(): Effect[] {
    this.note(this.observer.takeRecords());
    return this.changes.map(change => this.effectOf(change));
  }

  private note(records: MutationRecord[]): void {
    if (this.isLeaving) return;
    for (const record of records) this.changes.push({ record, isAnswer: this.isTelling });
  }

  private effectOf({ record, isAnswer }: Change): Effect {
    const { type, target, attributeName, addedNodes, removedNodes, oldValue } = record;
    const root = target.getRootNode();
    const host = root instanceof ShadowRoot ? root.host : null;
    const element = target instanceof Element ? target : (target.parentElement ?? host);
    if (!element || isOwnElement(element) || !element.isConnected) return undefined;
    if (this.leftPart && holds(this.leftPart, element)) return undefined;
    if (type !== 'attributes') {
      const isText = ![...addedNodes, ...removedNodes].some(node => node instanceof Element);
      if (isText) return isAnswer ? 'reacted' : undefined;
      if ([...addedNodes].some(node => node instanceof Element && isShown(node))) return 'reacted';
      return [...removedNodes].some(node => node instanceof Element) ? 'closed' : undefined;
    }
    const name = attributeName!;
    if (membersOf(element).getAttribute(name) === oldValue) return undefined;
    if (element === this.pressed) return 'reacted';
    if (!isShown(element)) return looks.includes(name) ? 'closed' : undefined;
    const now = membersOf(element).getAttribute(name) ?? '';
    if (name === 'class') return hasGained(now, oldValue ?? '') ? 'reacted' : undefined;
    if (states.includes(name)) return now === 'true' ? 'reacted' : undefined;
    // A page is locked while a dialog is open.
    const isWhole = holds(element, this.pressed) && !isSmall(element);
    return looks.includes(name) && !isWhole ? 'reacted' : undefined;
  }
}

function focusedField(): Element | undefined {
  const focused = focusedElement();
  return isInputField(focused) || (focused as HTMLElement).isContentEditable ? focused : undefined;
}

/** The largest part of the page around it that is small, and without what was pressed. */
function partAround(field: Element, pressed: Element): Element | undefined {
  let part: Element | undefined;
  for (let at: Element | null = field; at && !holds(at, pressed); at = elementAround(at))
    if (isSmall(at)) part = at;
  return part;
}

const isSmall = (element: Element): boolean =>
  getTagNameFromElement(element) !== 'body' &&
  membersOf(element).getBoundingClientRect().height < innerHeight / 2;

const isShown = (element: Element): boolean => {
  const own = membersOf(element);
  return own.isConnected && own.checkVisibility({ opacityProperty: true, visibilityProperty: true });
};

const hasGained = (now: string, before: string): boolean => {
  const known = before.split(/\s+/);
  return now.split(/\s+/).some(each => each && !known.includes(each));
};
