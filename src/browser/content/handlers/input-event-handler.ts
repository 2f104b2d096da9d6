import type { ElementFullSelectorCache } from '../../../find/index.ts';
import {
  createXpathFromPathArray,
  editorAround,
  isInput,
  isTextField,
} from '../../../model/page/dom/index.ts';
import { getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { type Entry, hasMoved, hasTakenText, isSpread, typedWith, type WritingKey } from '../entry.ts';
import { isEmptyEditor, isUnfinished, lookAround, textOf } from '../field-content.ts';
import { isKeyReader } from '../key-reader.ts';
import { lateAnswer } from '../late-answer.ts';
import { isOwnElement } from '../own-elements.ts';
import { createRecordEventMessage, sendAtOnce, timeStampOf } from '../records/record-message.ts';
import { isForBrowser, isShortcut, type KeypressEventHandler } from './keypress-event-handler.ts';
import { PendingEventHandler } from './pending-event-handler.ts';
import { UnclearKey } from './unclear-key.ts';

/** After a pause of this length the step is shown, and grows with what is written then. */
const pauseMs = 600;
const movingKeys = /^(?:Arrow|End$|Home$|Page|Tab$)/;

/** How long a page may take to show what it does with a key, such as to begin a line. */
const answerMs = 60;

/** Texts, and whatever else a field can be given: one step for as long as somebody stays in it. */
export class InputEventHandler extends PendingEventHandler {
  private entry: Entry | undefined;
  /** The key that may have brought the field up, and written itself into it. */
  private openedBy: KeypressEventHandler['lastKey'];
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isComposing = false;
  /** The last one that writes, with what the field held before. */
  private lastKey: WritingKey | undefined;
  /** One that may write, or do something else: Enter in a field of several lines may send the whole off. */
  private readonly unclearKey = new UnclearKey(answerMs);

  constructor(
    private readonly keypressEventHandler: KeypressEventHandler,
    store: ContentStore,
    selectorCache?: ElementFullSelectorCache,
  ) {
    super(undefined, 'Input Event Handler', store, selectorCache);
    keypressEventHandler.cellOpened = (field, message) => {
      const { sourceEventTimeStamp: changedAt } = message;
      this.entry = { field, message, text: '', changedAt };
      this.openedBy = undefined;
      this.schedule();
    };
    const leave = (event: Event): void => {
      if (this.entry && getEventPath(event)[0] === this.entry.field) this.end();
    };
    this.listenTo('beforeinput', event => this.handleBeforeInput(event));
    this.listenTo('input', event => this.handle(event));
    this.listenTo('keydown', event => {
      this.handleWritingKey(event);
      this.handleEnterKey(event);
    });
    // The page may change the text as soon as it hears of the press.
    this.listenTo('pointerdown', () => this.handlePress());
    this.listenTo('paste', event => this.handlePaste(event));
    this.listenTo('compositionstart', () => this.setComposing(true));
    this.listenTo('compositionend', () => this.setComposing(false));
    this.listenTo('change', leave);
    this.listenTo('focusout', leave);
    // Nothing that the page says after that is heard any more.
    this.listenTo('beforeunload', () => this.flush());
  }

  override unregister(): void {
    this.end();
    super.unregister();
  }

  /**
   * Whether the whole text of the editor is recorded: for as long as somebody only writes in one that was empty. Anything
   * else they do there, such as a shortcut, ends it.
   */
  keepsTextOf(editor: HTMLElement, isWriting: boolean): boolean {
    if (this.entry?.field !== editor) return isWriting && isEmptyEditor(editor) && !isKeyReader(editor);
    if (!isWriting) this.end();
    return isWriting;
  }

  /** The caret may go elsewhere with it, and an editor may do something to what is selected. */
  private handlePress(): void {
    if (this.entry?.field.isContentEditable) this.end();
    else this.flush();
  }

  private handlePaste(event: ClipboardEvent): void {
    this.expectChange(event);
    if (!this.entry) return;
    this.entry.typed = undefined;
    if (!textOf(this.entry.field)) this.entry.pasted = event.clipboardData?.getData('text/plain');
  }

  override handle(event: Event): void {
    if (!event.isTrusted || !this.isListening()) return;
    const entry = this.entryFor(event);
    if (!entry) return;
    lateAnswer.hearText(entry.field);
    entry.changedAt = timeStampOf(event);
    this.schedule();
  }

  private handleWritingKey(event: KeyboardEvent): void {
    // The next message or entry may begin at once.
    this.recordTaken();
    this.unclearKey.settle();
    const field = getEventPath(event)[0] as HTMLElement;
    const { key, ctrlKey, metaKey } = event;
    const writes = this.keypressEventHandler.isHandledByInputEventHandler(field, key);
    // With Enter it sends the text off as a rule, and the field is empty then.
    const isForField = isShortcut(event) && key !== 'Enter' && !field.isContentEditable;
    if (writes && isForField) this.handleShortcut(event, field);
    if (!writes || ctrlKey || metaKey) return;
    if (movingKeys.test(key) && field.localName === 'textarea') {
      this.handleMovingKey(event, field);
      return;
    }
    this.expectChange(event);
    const { entry } = this;
    if (entry && key.length === 1) this.lastKey = { entry, text: entry.typed ?? textOf(entry.field), event };
    if (entry) entry.typed = typedWith(entry.typed, event);
    if (key === 'Backspace' && !event.repeat) this.handleRemoval(event, field);
  }

  /**
   * Where a comma ends an entry, as of a tag or an address, the page takes the text out of the field with it. Fields for
   * codes may give away each digit.
   */
  private recordTaken(): void {
    const { lastKey } = this;
    // While the page still deals with the key nobody knows.
    if (!lastKey || lastKey.event.eventPhase !== Event.NONE) return;
    this.lastKey = undefined;
    if (!hasTakenText(lastKey)) return;
    const { entry, text: inputValue, event } = lastKey;
    const { field, message, text, changedAt } = entry;
    Object.assign(entry, { text: '', changedAt: undefined, pressedAt: undefined });
    if (field.isContentEditable) entry.typed = '';
    const isKnown = !inputValue || (changedAt === undefined && text === inputValue);
    if (!isKnown) sendAtOnce({ ...message, sourceEventTimeStamp: timeStampOf(event), inputValue });
    this.keypressEventHandler.prepare(event, field, message.xPath!, message)();
  }

  /** Fields with a fixed form and some editors write what is typed themselves: the browser tells of no change. */
  private expectChange(event: Event): void {
    if (!event.isTrusted || !this.isListening()) return;
    const entry = this.entryFor(event);
    if (!entry) return;
    entry.pressedAt = timeStampOf(event);
    this.schedule();
  }

  private handleBeforeInput(event: InputEvent): void {
    // What a key deletes has not been taken by the page.
    if (!event.inputType.startsWith('insert')) this.lastKey = undefined;
    // The key has written something: it has not sent anything off.
    if (event.inputType !== 'deleteContentBackward' && this.unclearKey.drop()) this.addLine();
    if (event.isTrusted && this.isListening()) this.entryFor(event);
  }

  private entryFor(event: Event): Entry | undefined {
    const path = getEventPath(event);
    const target = path[0] as HTMLElement;
    const field = target.isContentEditable ? editorAround(target) : target;
    const readPath = () => createXpathFromPathArray(path.slice(path.indexOf(field)));
    if (this.entry?.field === field && !hasMoved(this.entry, readPath)) {
      Object.assign(this.entry.message, lateAnswer.beforeText(field));
      return this.entry;
    }
    const isWritable = field.isContentEditable ? isEmptyEditor(field) : isTextField(field);
    if (!isWritable || isKeyReader(field) || isOwnElement(field) || this.isOutsideWalkthrough(field))
      return undefined;
    this.end();
    const xPath = readPath();
    const cache = this.getSelectorCache();
    const message = createRecordEventMessage(field, 'record', 'input', xPath, timeStampOf(event), cache);
    Object.assign(message, lateAnswer.beforeText(field));
    this.entry = { field, message, text: textOf(field), ...(field.isContentEditable && { typed: '' }) };
    this.openedBy = this.keypressEventHandler.lastKey;
    return this.entry;
  }

  private setComposing(isComposing: boolean): void {
    this.isComposing = isComposing;
    if (this.entry) this.entry.typed = undefined;
    if (!isComposing) this.schedule();
  }

  private schedule(): void {
    clearTimeout(this.timer);
    if (!this.isComposing) this.timer = setTimeout(() => this.flush(), pauseMs);
  }

  protected override flush(): void {
    clearTimeout(this.timer);
    this.recordTaken();
    if (this.entry) this.sendChange(this.entry);
    this.unclearKey.settle();
  }

  private sendChange(entry: Entry): void {
    const { field, message, changedAt, pressedAt } = entry;
    const sourceEventTimeStamp = changedAt ?? pressedAt;
    if (sourceEventTimeStamp === undefined) return;
    const before = entry.text;
    const { pasted } = entry;
    const text = textOf(field);
    const inputValue = pasted && isSpread(pasted, field) ? pasted : text;
    Object.assign(entry, { text, changedAt: undefined, pressedAt: undefined, pasted: undefined });
    // The page has put a picture or a table into an empty editor.
    const staysEmpty = field.isContentEditable && !entry.typed && !(before + inputValue).trim();
    if (staysEmpty || (changedAt === undefined && inputValue === before)) return;
    // A cell that turns into a field when somebody types has its key by the step before.
    const { openedBy } = this;
    if (openedBy && openedBy.target !== field && openedBy.key === inputValue && !pressedAt) return;
    sendAtOnce({ ...message, sourceEventTimeStamp, inputValue: entry.typed ?? inputValue });
  }

  private end(): void {
    this.flush();
    this.entry = undefined;
    if (this.lastKey) this.schedule();
  }

  private handleEnterKey(event: KeyboardEvent): void {
    const target = getEventPath(event)[0] as HTMLElement;
    const isOfSeveralLines = target.isContentEditable || (isTextField(target) && !isInput(target));
    if (event.key !== 'Enter' || !isOfSeveralLines || isKeyReader(target) || !this.hears(event)) return;
    const field = target.isContentEditable ? editorAround(target) : target;
    if (field.isContentEditable && this.entry?.field !== field) return;
    // The page may empty the field at once.
    this.flush();
    const before = textOf(field);
    this.awaitAnswer(event, field, record => {
      // Editors also write the line themselves, and the browser tells of none.
      const now = textOf(field);
      if (field.isContentEditable && now !== before && now.startsWith(before)) {
        this.addLine();
        return;
      }
      record();
      if (field.isContentEditable) this.entry = undefined;
    });
  }

  private addLine(): void {
    if (this.entry?.typed !== undefined) this.entry.typed += '\n';
  }

  /** A shortcut may write, as the one for bold letters does in some fields, or open something. */
  private handleShortcut(event: KeyboardEvent, field: HTMLElement): void {
    if (isForBrowser(event) || !this.hears(event)) return;
    this.flush();
    this.expectChange(event);
    const before = textOf(field);
    if (this.entry && before) this.lastKey = { entry: this.entry, text: before, event };
    this.awaitAnswer(event, field, record => {
      if (textOf(field) === before) record();
    });
  }

  /** In an empty field there is nothing to delete, but pages take away the entry before it. */
  private handleRemoval(event: KeyboardEvent, field: HTMLElement): void {
    if (!isInput(field) || field.value || isUnfinished(field) || !this.hears(event)) return;
    const before = lookAround(field);
    this.flush();
    this.awaitAnswer(event, field, record => {
      if (lookAround(field) !== before) record();
    });
  }

  /** The caret goes on with it, unless the page chooses an entry, leaves a cell or brings back an earlier text. */
  private handleMovingKey(event: KeyboardEvent, field: HTMLElement): void {
    if (!this.hears(event)) return;
    this.flush();
    const before = textOf(field);
    this.awaitAnswer(event, field, record => {
      if (event.defaultPrevented || textOf(field) !== before) record();
    });
  }

  private hears(event: KeyboardEvent): boolean {
    const target = getEventPath(event)[0] as Element;
    const isMeant = event.isTrusted && !event.isComposing && this.isListening();
    return isMeant && !this.isOutsideWalkthrough(target);
  }

  /** `judge` records the key if it has done more than write. */
  private awaitAnswer(event: KeyboardEvent, field: HTMLElement, judge: (record: () => void) => void): void {
    const path = getEventPath(event);
    const xPath = createXpathFromPathArray(path.slice(path.indexOf(field)));
    const record = this.keypressEventHandler.prepare(event, field, xPath);
    this.unclearKey.await(() => judge(record));
  }
}
