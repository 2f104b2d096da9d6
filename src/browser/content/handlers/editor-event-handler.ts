import type { ElementFullSelectorCache } from '../../../find/index.ts';
import {
  createXpathFromPathArray,
  editorAround,
  isTextField,
  readCaret,
} from '../../../model/page/dom/index.ts';
import type { Caret } from '../../../model/page/index.ts';
import { keyIsSpecial } from '../../../model/steps/keys.ts';
import { getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { deedPauses } from '../deed-pauses.ts';
import { beginKeysIn, endKeys } from '../key-reader.ts';
import { lateAnswer } from '../late-answer.ts';
import { isOwnElement } from '../own-elements.ts';
import {
  createRecordEventMessage,
  type RecordMessage,
  sendAtOnce,
  sendPending,
  timeStampOf,
} from '../records/record-message.ts';
import type { InputEventHandler } from './input-event-handler.ts';
import { isForBrowser, isForClipboard, type KeypressEventHandler } from './keypress-event-handler.ts';
import { PendingEventHandler } from './pending-event-handler.ts';

interface Key {
  key: string;
  altKey?: boolean;
  ctrlKey?: boolean;
  metaKey?: boolean;
  shiftKey?: boolean;
  caret?: Caret;
}

/** Keys that somebody presses in an editor, one after the other. */
interface Run {
  editor: HTMLElement;
  /** Describes the editor as it was before the first of them. */
  message: RecordMessage;
  keys: Key[];
}

/** After a pause of this length the step is shown, and grows with what is written then. */
const pauseMs = 600;
/** No key writes these. */
const formatted = /<(?:a|b|blockquote|code|em|h[1-6]|i|img|li|strong|table|u)[\s>]/i;
/** What they do ends in the page, or in what is pasted later. */
const withoutEffect = ['c'];

/**
 * What is done in an editor that holds something already: the keys at the caret. To write the whole text anew would take
 * its headings, its links and all that earlier steps have made of it.
 */
export class EditorEventHandler extends PendingEventHandler {
  private run: Run | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** The browser tells of each change; those without a key come from its menus or from an input method. */
  private hasKey = false;
  /** What an input method has composed stands in the text before anybody tells of it. */
  private composed: { editor: HTMLElement; caret: Caret | undefined } | undefined;

  constructor(
    private readonly keys: KeypressEventHandler,
    private readonly texts: InputEventHandler,
    store: ContentStore,
    selectorCache?: ElementFullSelectorCache,
  ) {
    super(undefined, 'Editor Event Handler', store, selectorCache);
    this.listenTo('keydown', event => this.handleKey(event));
    this.listenTo('beforeinput', event => this.handleBeforeInput(event));
    this.listenTo('compositionstart', event => this.handleComposition(event));
    // The browser does not vouch for this event.
    this.listenTo('compositionend', event => {
      if (this.composed) this.write(event, event.data, this.composed.editor);
      this.composed = undefined;
    });
    this.listenTo('paste', event => this.handlePaste(event));
    this.listenTo('pointerdown', endKeys);
    this.listenTo('focusout', () => {
      this.flush();
      endKeys();
    });
    this.listenTo('beforeunload', () => this.flush());
  }

  private handleKey(event: KeyboardEvent): void {
    const { key, altKey, ctrlKey, metaKey } = event;
    this.hasKey = !event.isComposing && key !== 'Process' && key !== 'Unidentified';
    const isLetter = [...key].length === 1;
    if (!this.hasKey || !(isLetter || keyIsSpecial(key)) || key === 'Escape') return;
    const isShortcut = (ctrlKey || metaKey) && !event.getModifierState('AltGraph');
    // What is pasted is known once it is.
    const isPaste = isShortcut && key.toLowerCase() === 'v';
    if (isForBrowser(event) || isPaste || (isShortcut && withoutEffect.includes(key.toLowerCase()))) return;
    const isWriting = !isShortcut && (isLetter || (['Enter', 'Backspace'].includes(key) && !event.shiftKey));
    const editor = this.editorOf(event, isWriting);
    if (!editor || isForClipboard(event, editor)) return;
    if (!isShortcut && isLetter) {
      this.add(event, editor, [{ key }]);
      return;
    }
    const shiftKey = this.keys.shouldRecordShiftKey(event);
    const hasModifier = altKey || isShortcut || shiftKey;
    // A step of several keys would show each of them by itself.
    if (hasModifier) this.flush();
    this.add(event, editor, [
      hasModifier ? { key, altKey, ctrlKey, metaKey, shiftKey } : { key, ...lateAnswer.before(key) },
    ]);
    if (hasModifier) this.flush();
  }

  private handleBeforeInput(event: InputEvent): void {
    const { hasKey } = this;
    this.hasKey = false;
    const isByMenu = ['insertText', 'insertReplacementText'].includes(event.inputType);
    if (hasKey || event.isComposing || !isByMenu) return;
    this.write(event, event.data ?? event.dataTransfer?.getData('text/plain') ?? '');
  }

  private handlePaste(event: ClipboardEvent): void {
    if (this.keys.isPasting) return;
    const { clipboardData } = event;
    this.write(event, clipboardData?.getData('text/plain') ?? '');
    const losesFormat = formatted.test(clipboardData?.getData('text/html') ?? '');
    if (losesFormat && this.run) this.run.message = { ...this.run.message, losesFormat };
  }

  private handleComposition(event: Event): void {
    const editor = this.editorOf(event, true);
    this.composed = editor && { editor, caret: readCaret(editor) };
  }

  private write(event: Event, text: string, editor = this.editorOf(event, true)): void {
    if (!editor || !text) return;
    const letters = [...text.replace(/\r\n?/g, '\n')];
    this.add(
      event,
      editor,
      letters.map(letter => ({ key: letter === '\n' ? 'Enter' : letter })),
    );
  }

  /** Nothing while its whole text is recorded, which began when it was empty. */
  private editorOf(event: Event, isWriting: boolean): HTMLElement | undefined {
    const target = getEventPath(event)[0] as HTMLElement;
    if (!event.isTrusted || !this.isListening() || !target.isContentEditable || isTextField(target)) {
      return undefined;
    }
    const editor = editorAround(target);
    if (isOwnElement(editor) || this.isOutsideWalkthrough(editor)) return undefined;
    return this.texts.keepsTextOf(editor, isWriting) ? undefined : editor;
  }

  private add(event: Event, editor: HTMLElement, keys: Key[]): void {
    if (this.run?.editor !== editor) {
      sendPending();
      beginKeysIn(editor);
      const path = getEventPath(event);
      const xPath = createXpathFromPathArray(path.slice(path.indexOf(editor)));
      const cache = this.getSelectorCache();
      const message = createRecordEventMessage(
        editor,
        'record',
        'keypress',
        xPath,
        timeStampOf(event),
        cache,
      );
      const { caret } = this.composed ?? { caret: readCaret(editor) };
      this.run = { editor, message, keys: [] };
      if (keys[0]) Object.assign(keys[0], caret && { caret }, deedPauses.before());
    }
    this.run.keys.push(...keys);
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.flush(), pauseMs);
  }

  protected override flush(): void {
    clearTimeout(this.timer);
    const { run } = this;
    this.run = undefined;
    if (run) sendAtOnce({ ...run.message, keyInfoArray: run.keys });
  }
}
