import type { ElementFullSelectorCache } from '../../../find/index.ts';
import {
  createXpathFromPathArray,
  editorAround,
  isSlider,
  isTextField,
} from '../../../model/page/dom/index.ts';
import { getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { type Entry, hasMoved, isReplaced, isSpread } from '../entry.ts';
import { isEmptyEditor, textOf } from '../field-content.ts';
import { isKeyReader } from '../key-reader.ts';
import { lateAnswer } from '../late-answer.ts';
import { isOwnElement } from '../own-elements.ts';
import { createRecordEventMessage, sendAtOnce, timeStampOf } from '../records/record-message.ts';
import { holdOf, type SliderHold } from '../slider-hold.ts';
import type { KeypressEventHandler } from './keypress-event-handler.ts';
import { PendingEventHandler } from './pending-event-handler.ts';

/** After a pause of this length the step is shown, and grows with what is written then. */
const pauseMs = 600;

/** Texts, and whatever else a field can be given: one step for as long as somebody stays in it. */
export class TextEntryHandler extends PendingEventHandler {
  protected entry: Entry | undefined;
  /** The key that may have brought the field up, and written itself into it. */
  private openedBy: KeypressEventHandler['lastKey'];
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isComposing = false;
  /** Of a slider, by a place where its handle is not as its value tells. */
  private hold: SliderHold | undefined;

  constructor(
    protected readonly keypressEventHandler: KeypressEventHandler,
    name: string,
    store: ContentStore,
    selectorCache?: ElementFullSelectorCache,
  ) {
    super(undefined, name, store, selectorCache);
    keypressEventHandler.cellOpened = (field, message) => {
      const { sourceEventTimeStamp: changedAt } = message;
      this.entry = { field, message, text: '', changedAt };
      this.openedBy = undefined;
      this.schedule();
    };
    const leave = (event: Event): void => {
      if (!this.entry || getEventPath(event)[0] !== this.entry.field) return;
      // Of a slider, each key tells of a change. Whoever only looks at another window is still in the field, too.
      const isOnSlider = event.type === 'change' && isSlider(this.entry.field);
      if (document.hasFocus() && !isOnSlider) this.end();
      else this.flush();
    };
    this.listenTo('beforeinput', event => this.handleBeforeInput(event));
    this.listenTo('input', event => this.handle(event));
    // The page may change the text as soon as it hears of the press.
    this.listenTo('pointerdown', event => this.handlePress(event));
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
  private handlePress(event: PointerEvent): void {
    if (this.entry?.field.isContentEditable) this.end();
    else this.flush();
    this.hold = holdOf(getEventPath(event)[0] as Element, event);
  }

  private handlePaste(event: ClipboardEvent): void {
    this.expectChange(event);
    if (!this.entry) return;
    this.entry.typed = undefined;
    if (isReplaced(this.entry.field)) this.entry.pasted = event.clipboardData?.getData('text/plain');
  }

  override handle(event: Event): void {
    if (!event.isTrusted || !this.isListening()) return;
    const entry = this.entryFor(event);
    if (!entry) return;
    lateAnswer.hearText(entry.field);
    entry.changedAt = timeStampOf(event);
    this.schedule();
  }

  /** Fields with a fixed form and some editors write what is typed themselves: the browser tells of no change. */
  protected expectChange(event: Event): void {
    if (!event.isTrusted || !this.isListening()) return;
    const entry = this.entryFor(event);
    if (!entry) return;
    // The page may have emptied the field since the last entry.
    if (entry.changedAt === undefined && entry.pressedAt === undefined) entry.text = textOf(entry.field);
    entry.pressedAt = timeStampOf(event);
    this.schedule();
  }

  protected handleBeforeInput(event: InputEvent): void {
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

  protected schedule(): void {
    clearTimeout(this.timer);
    if (!this.isComposing) this.timer = setTimeout(() => this.flush(), pauseMs);
  }

  protected override flush(): void {
    clearTimeout(this.timer);
    if (this.entry) this.sendChange(this.entry);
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
    const place = this.hold?.slider === field && this.hold.place;
    sendAtOnce({
      ...message,
      sourceEventTimeStamp,
      inputValue: entry.typed ?? inputValue,
      ...(entry.typed && { pauses: entry.pauses }),
      ...(place && { place }),
    });
  }

  protected end(): void {
    this.flush();
    this.entry = undefined;
  }
}
