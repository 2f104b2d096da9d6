import type { ElementFullSelectorCache } from '../../../find/index.ts';
import {
  createXpathFromPathArray,
  editorAround,
  isInput,
  isPicker,
  isTextField,
} from '../../../model/page/dom/index.ts';
import { getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { deedPauses } from '../deed-pauses.ts';
import { hasTakenText, notePause, typedWith, type WritingKey } from '../entry.ts';
import { isEmptyEditor, isUnfinished, lookAround, textOf } from '../field-content.ts';
import { isKeyReader } from '../key-reader.ts';
import { sendAtOnce, timeStampOf } from '../records/record-message.ts';
import { isForBrowser, isShortcut, type KeypressEventHandler } from './keypress-event-handler.ts';
import { TextEntryHandler } from './text-entry-handler.ts';
import { UnclearKey } from './unclear-key.ts';

/** Of numbers and dates, an arrow changes the value. */
const movesCaret = ({ key }: KeyboardEvent, field: Element): boolean =>
  (isInput(field) ? /^(?:End$|Home$|Page)/ : /^(?:Arrow|End$|Home$|Page)/).test(key) &&
  isTextField(field) &&
  !isPicker(field);

/** How long a page may take to show what it does with a key, such as to begin a line. */
const answerMs = 60;

/** What is written with keys, and what a key in a field has done beside that. */
export class InputEventHandler extends TextEntryHandler {
  /** The last one that writes, with what the field held before. */
  private lastKey: WritingKey | undefined;
  /** One that may write, or do something else: Enter in a field of several lines may send the whole off. */
  private readonly unclearKey = new UnclearKey(answerMs);

  constructor(
    keypressEventHandler: KeypressEventHandler,
    store: ContentStore,
    selectorCache?: ElementFullSelectorCache,
  ) {
    super(keypressEventHandler, 'Input Event Handler', store, selectorCache);
    this.listenTo('keydown', event => {
      this.handleWritingKey(event);
      this.handleEnterKey(event);
    });
  }

  private handleWritingKey(event: KeyboardEvent): void {
    // The next message or entry may begin at once.
    this.recordTaken();
    this.unclearKey.settle();
    const field = getEventPath(event)[0] as HTMLElement;
    const { key, ctrlKey, metaKey } = event;
    const writes = this.keypressEventHandler.isHandledByInputEventHandler(field, event);
    // With Enter it sends the text off as a rule, and the field is empty then.
    const isForField = isShortcut(event) && key !== 'Enter' && !field.isContentEditable;
    if (writes && isForField) this.handleShortcut(event, field);
    if (!writes || ctrlKey || metaKey) return;
    if (movesCaret(event, field)) {
      this.handleMovingKey(event, field);
      return;
    }
    this.expectChange(event);
    const { entry } = this;
    if (entry) notePause(entry, deedPauses.before().afterMs);
    if (entry && key.length === 1) this.lastKey = { entry, text: entry.typed ?? textOf(entry.field), event };
    if (entry) entry.typed = typedWith(entry.typed, event);
    const removes = key === 'Backspace' || (key === 'Delete' && !field.isContentEditable);
    if (removes && !event.repeat) this.handleRemoval(event, field);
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

  protected override handleBeforeInput(event: InputEvent): void {
    // What a key deletes has not been taken by the page.
    if (!event.inputType.startsWith('insert')) this.lastKey = undefined;
    // The key has written something: it has not sent anything off.
    if (event.inputType !== 'deleteContentBackward' && this.unclearKey.drop()) this.addLine();
    super.handleBeforeInput(event);
  }

  protected override flush(): void {
    this.recordTaken();
    super.flush();
    this.unclearKey.settle();
  }

  protected override end(): void {
    super.end();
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

  /** In an empty field there is nothing to delete, but pages take away the entry before it, or what a cell holds. */
  private handleRemoval(event: KeyboardEvent, field: HTMLElement): void {
    const isEmpty = field.isContentEditable ? isEmptyEditor(field) : !textOf(field) && !isUnfinished(field);
    if (!isEmpty || !this.hears(event)) return;
    const before = lookAround(field);
    this.flush();
    this.awaitAnswer(event, field, record => {
      const isTaken = event.defaultPrevented && !field.isContentEditable;
      if (isTaken || lookAround(field) !== before) record();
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
