import type { ElementFullSelectorCache } from '../../../find/index.ts';
import {
  cells,
  createXPathFromElement,
  createXpathFromPathArray,
  hasSelectedText,
  isInput,
  isPicker,
  isSelect,
  isTextField,
  isUnderLayer,
  membersOf,
} from '../../../model/page/dom/index.ts';
import { ESCAPE_KEY, keyIsSupported } from '../../../model/steps/keys.ts';
import { adjustTarget, getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { deedPauses } from '../deed-pauses.ts';
import { focusedElement } from '../element-steps.ts';
import { isEmptyEditor, textOf } from '../field-content.ts';
import { isKeyReader } from '../key-reader.ts';
import { lateAnswer } from '../late-answer.ts';
import { withValueNames } from '../records/element-description.ts';
import {
  beforeEachRecord,
  createRecordEventMessage,
  leaveOutWords,
  type RecordMessage,
  sendRecordMessage,
  timeStampOf,
} from '../records/record-message.ts';
import { ContentEventHandler } from './content-event-handler.ts';
import type { MouseHoverEventHandler } from './mouse-hover-event-handler.ts';
import { UnclearKey } from './unclear-key.ts';

/** Keys by which people leave a guided tour without meaning to. */
export const leadsAway = (event: KeyboardEvent): boolean =>
  event.key === 'Tab' || event.ctrlKey || event.metaKey;

const keysForPages = ['F2', 'F4', 'F8', 'F9'];

/** With Ctrl or Cmd these are for the browser itself: its tabs and lists, the address bar, saving or printing the page. */
const browserKeys = ['d', 'f', 'h', 'j', 'l', 'n', 'o', 'p', 'r', 's', 't', 'u', 'w'];

export const isForBrowser = (event: KeyboardEvent): boolean =>
  ((event.ctrlKey || event.metaKey) && browserKeys.includes(event.key.toLowerCase())) || goesBack(event);

/** Or forward. */
function goesBack({ key, altKey, metaKey }: KeyboardEvent): boolean {
  const isMac = navigator.platform.startsWith('Mac');
  return isMac ? metaKey && ['[', ']'].includes(key) : altKey && ['ArrowLeft', 'ArrowRight'].includes(key);
}

/** With Ctrl or Cmd these only change what a field holds, which is recorded as its new value. */
const writingShortcuts = ['a', 'c', 'v', 'x', 'y', 'z', 'Backspace', 'Delete', 'End', 'Home'];

/** Does something in the page, although the caret is in a field. */
export const isShortcut = (event: KeyboardEvent): boolean =>
  (event.ctrlKey || event.metaKey) &&
  keyIsSupported(event.key) &&
  !event.getModifierState('AltGraph') &&
  !event.key.startsWith('Arrow') &&
  ![event.key, event.key.toLowerCase()].some(key => writingShortcuts.includes(key));

/** Spreadsheets copy and paste whole cells while their editor waits for somebody to write. */
export const isForClipboard = ({ key, ctrlKey, metaKey }: KeyboardEvent, target: Element): boolean =>
  (ctrlKey || metaKey) && ['c', 'v', 'x'].includes(key.toLowerCase()) && isKeyReader(target);

/** Some also keep a field of the usual kind over the chosen cell. As long as nothing is selected in it, the cells are meant. */
function waitsOverCells({ key, ctrlKey, metaKey }: KeyboardEvent, field: HTMLElement): boolean {
  const shortcut = ctrlKey || metaKey ? key.toLowerCase() : '';
  if (!['c', 'v', 'x'].includes(shortcut) || isSelect(field) || hasSelectedText(field)) return false;
  // What else is cut out of an editor, or pasted into it, is recorded there.
  return !field.isContentEditable || shortcut === 'c' || (shortcut === 'v' && isEmptyEditor(field));
}

/** Of a form: to the page itself, or by the browser. */
const sendings = ['submit', 'beforeunload'];

/** How long a page may take to bring up a field for the first letter. */
const openingMs = 60;

/** Known by their texts, whatever these are made of. */
const spokenControls =
  'a, button, label, summary, td, th, li, [role=button], [role=gridcell], [role=menuitem], [role=option], [role=tab]';

const isSpokenOf = (target: Element): boolean =>
  isTextField(target) ||
  membersOf(target as HTMLElement).isContentEditable ||
  membersOf(target).closest(spokenControls) !== null;

/** Grids keep the keyboard in a box without a size, next to their cells: for people the page itself has it. */
function isUnseen(target: Element): boolean {
  if (isTextField(target) || membersOf(target as HTMLElement).isContentEditable) return false;
  const { width, height } = target.getBoundingClientRect();
  return (!width && !height) || isUnderLayer(target);
}

/** What a key changes in a cell is what that says. */
const withCellNames = (target: Element, message: RecordMessage): RecordMessage =>
  target.matches(cells)
    ? { ...message, elementSelectors: withValueNames(target, message.elementSelectors!) }
    : message;

/** Lists and dialogs take the keyboard as they open, and a drawing gives it to whichever shape was drawn or moved last. */
const mayBeAnywhere = (event: KeyboardEvent, target: Element): boolean =>
  (event.key === ESCAPE_KEY || target instanceof SVGElement) && !isSpokenOf(target);

/** Keys that do something, apart from those that write into a field. */
export class KeypressEventHandler extends ContentEventHandler {
  /** In a field of one line these move on, choose or send off. */
  readonly formControlKeys: readonly string[] = [
    'ArrowUp',
    'ArrowDown',
    'ArrowLeft',
    'ArrowRight',
    'Enter',
    'Tab',
  ];

  /** The last one that was recorded, and where. */
  lastKey: { key: string; target: Element } | undefined;
  /** One for the browser, unless the page does something with it. */
  private readonly keyOfBrowser = new UnclearKey(0);
  /** Shift+F10 asks for it; the page may have one of its own. */
  private menu: Event | undefined;
  /** One that may bring up a field, and be the first in it; or that pastes something. */
  private readonly unclear = new UnclearKey(openingMs);
  /** A step fills the clipboard: copying out of a field is none, and whoever copies elsewhere leaves the page for it. */
  private hasCopied = false;
  private pasted: string | undefined;
  /** Until the page has done something with it. */
  isPasting = false;
  /** Is told of the cell that has become a field. */
  cellOpened: ((field: HTMLElement, cell: RecordMessage) => void) | undefined;
  /** Tells whether there is a drag that Escape ends. */
  breaksOffDrag: (() => boolean) | undefined;
  private stopSending: (() => void) | undefined;

  constructor(
    private readonly mouseHoverEventHandler: MouseHoverEventHandler,
    store: ContentStore,
    selectorCache?: ElementFullSelectorCache,
  ) {
    super('keydown', 'Keypress Event Handler', store, selectorCache);
    this.listenTo('pointerdown', () => this.settle());
    this.listenTo('blur', ({ target }) => {
      if (target === window) this.hasCopied = false;
    });
    this.listenTo('contextmenu', event => {
      this.menu = event;
    });
    this.listenTo('paste', ({ clipboardData }) => {
      if (!this.hasCopied) this.pasted = clipboardData?.getData('text/plain');
    });
  }

  override register(): void {
    super.register();
    this.stopSending = beforeEachRecord(() => this.unclear.settle());
  }

  override unregister(): void {
    this.settle();
    lateAnswer.forget();
    this.stopSending?.();
    super.unregister();
  }

  private settle(): void {
    this.keyOfBrowser.settle();
    this.unclear.settle();
  }

  override handle(given: Event): void {
    const event = given as KeyboardEvent;
    this.settle();
    if (event.isTrusted) lateAnswer.hear(event);
    if (!event.isTrusted || event.isComposing || !this.isListening()) return;
    const { path, target } = adjustTarget(event.target, getEventPath(event));
    if (!path || !target) return;
    const isOutside = this.isOutsideWalkthrough(target);
    if (this.store.getState().walkthrough.isInProgress) {
      const isInField = isTextField(target);
      const isPress = !isOutside && !isInField && [' ', 'Enter'].includes(event.key);
      if (leadsAway(event) || (event.key === 'Enter' && !isPress)) {
        event.preventDefault();
        event.stopPropagation();
        return;
      }
      // With any other key a button does nothing.
      if (!isInField && !isPress) return;
    }
    if (isOutside || (event.key === ESCAPE_KEY && this.breaksOffDrag?.())) return;
    const xPath = createXpathFromPathArray(path);
    if (/^F\d+$/.test(event.key) || isForBrowser(event)) {
      this.handleKeyOfBrowser(event, target, xPath);
      return;
    }
    if (event.key === 'Enter' && isSelect(target)) {
      this.handleEnterInList(event, target, xPath);
      return;
    }
    const shortcut = event.ctrlKey || event.metaKey ? event.key.toLowerCase() : undefined;
    const isForField = this.isHandledByInputEventHandler(target, event) && !isForClipboard(event, target);
    const isForCells = isForField && waitsOverCells(event, target as HTMLElement);
    if (shortcut === 'c' || shortcut === 'x') this.hasCopied = !isForField || isForCells;
    if (!keyIsSupported(event.key) || (isForField && !isForCells)) return;
    const isLetter = [...event.key].length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey;
    if (isLetter && target.matches(cells)) this.handleLetter(event, target, xPath);
    else if (shortcut === 'v') this.handlePaste(event, target as HTMLElement, xPath, isForCells);
    else if (isUnseen(target) || mayBeAnywhere(event, target))
      this.record(event, document.body, createXPathFromElement(document.body));
    else this.record(event, target, xPath);
  }

  /** Whoever writes over a cell writes a text, and presses no keys. */
  private handleLetter(event: KeyboardEvent, cell: Element, xPath: string): void {
    const cache = this.getSelectorCache();
    const described = createRecordEventMessage(cell, 'record', 'input', xPath, timeStampOf(event), cache);
    const message = withCellNames(cell, described);
    const record = this.prepare(event, cell, xPath, message);
    this.unclear.await(() => {
      const field = focusedElement() as HTMLElement;
      const isOpen = isTextField(field) && !isKeyReader(field) && textOf(field) === event.key;
      if (isOpen) this.cellOpened?.(field, message);
      else record();
    });
  }

  /** The browser closes its list with it. A form is sent off, and a table takes over what was chosen and puts the list away. */
  private handleEnterInList(event: KeyboardEvent, list: HTMLElement, xPath: string): void {
    const record = this.prepare(event, list, xPath);
    let isSentOff = false;
    const sendOff = () => {
      isSentOff = true;
      this.unclear.settle();
    };
    for (const type of sendings) addEventListener(type, sendOff, { capture: true });
    this.unclear.await(() => {
      for (const type of sendings) removeEventListener(type, sendOff, { capture: true });
      if (isSentOff || event.defaultPrevented || !list.isConnected || focusedElement() !== list) record();
    });
  }

  private handlePaste(event: KeyboardEvent, target: HTMLElement, xPath: string, isForCells: boolean): void {
    const record = this.prepare(event, target, xPath);
    const before = isForCells ? textOf(target) : undefined;
    this.pasted = undefined;
    this.isPasting = true;
    this.unclear.await(() => {
      this.isPasting = false;
      // Otherwise the field has taken it.
      const isTaken = !isForCells || (textOf(target) === before && (this.hasCopied || this.pasted));
      if (isTaken) record(this.pasted ? { pasted: this.pasted } : {});
    });
  }

  /** With most of them the browser does something, unless the page does. */
  private handleKeyOfBrowser(event: KeyboardEvent, target: Element, xPath: string): void {
    const record = this.prepare(event, target, xPath);
    const isForPage = keysForPages.includes(event.key) && !event.altKey && !event.ctrlKey;
    this.menu = undefined;
    this.keyOfBrowser.await(() => {
      if (isForPage || event.defaultPrevented || this.menu?.defaultPrevented) record();
    });
  }

  record(event: KeyboardEvent, target: Element, xPath: string): void {
    this.prepare(event, target, xPath)();
  }

  /** For a key of which only the page's answer tells whether it is a step: by then the element may stand elsewhere. */
  prepare(event: KeyboardEvent, target: Element, xPath: string, known?: RecordMessage) {
    const { key, altKey, ctrlKey, metaKey } = event;
    const cache = this.getSelectorCache();
    const time = timeStampOf(event);
    const message = known
      ? { ...known, listener: 'keypress', sourceEventTimeStamp: time }
      : withCellNames(target, createRecordEventMessage(target, 'record', 'keypress', xPath, time, cache));
    // A whole table or board has the keyboard, whatever it holds at the time.
    if (target.querySelector('*') && !target.closest(spokenControls)) leaveOutWords(message, target);
    const shiftKey = this.shouldRecordShiftKey(event);
    const isForLayer = target === document.body && isUnderLayer(target);
    const answered = isForLayer ? { isAnswered: true } : lateAnswer.before(key);
    const press = { key, altKey, ctrlKey, metaKey, shiftKey, ...answered, ...deedPauses.before() };
    return (more: { pasted?: string } = {}): void => {
      this.lastKey = { key, target };
      this.mouseHoverEventHandler.recordHovers(xPath);
      sendRecordMessage({ ...message, keyInfoArray: [{ ...press, ...more }] });
    };
  }

  /** What a key writes, deletes or chooses there is recorded as the field's new value. */
  isHandledByInputEventHandler(element: Element, { key, ctrlKey, metaKey }: KeyboardEvent): boolean {
    if (key === ESCAPE_KEY) return false;
    if ((element as HTMLElement).isContentEditable) return true;
    // The page takes over what a field holds when somebody leaves it.
    if (key === 'Tab') return false;
    if (isSelect(element)) return true;
    if (!isTextField(element) || isKeyReader(element)) return false;
    // Lists open and choose there by key.
    if ((element as HTMLInputElement).readOnly) return ctrlKey || metaKey;
    if (!isInput(element)) return true;
    const changesValue = key.startsWith('Arrow') && (isPicker(element) || element.type === 'number');
    return changesValue || !this.formControlKeys.includes(key);
  }

  /** A capital letter says by itself that shift was held. */
  shouldRecordShiftKey({ key, altKey, ctrlKey, metaKey, shiftKey }: KeyboardEvent): boolean {
    return shiftKey && (altKey || ctrlKey || metaKey || [...key].length > 1);
  }
}
