import { isInput } from '../../model/page/dom/index.ts';
import { isEmptyEditor, isUnfinished, textOf } from './field-content.ts';
import type { RecordMessage } from './records/record-message.ts';

/** Somebody writes into a field. */
export interface Entry {
  field: HTMLElement;
  /** Describes the field as it was before: an editor's text is a part of its looks. */
  message: RecordMessage;
  /** What it held when the last step was made of it. */
  text: string;
  /** Of the last change that is not recorded yet. */
  changedAt?: number | undefined;
  /** Of the last key that may have changed it. */
  pressedAt?: number | undefined;
  /** In an editor, which may make something else of it: a heading of "# ", a name of "@". Absent once that is not known. */
  typed?: string | undefined;
  /** Before letters of it: an editor may undo together what is written quickly. */
  pauses?: { at: number; afterMs: number }[];
  /** What was pasted in place of all that it held: pages spread codes over several fields. */
  pasted?: string | undefined;
}

/** Pages put what they take out of a field before it: the next text is written elsewhere. */
export const hasMoved = ({ field, message, changedAt, pressedAt }: Entry, readPath: () => string): boolean =>
  (changedAt ?? pressedAt) === undefined && !textOf(field) && readPath() !== message.xPath;

/** The text that comes to the same when it is typed; absent where that is not known. */
export function typedWith(typed: string | undefined, { key }: KeyboardEvent): string | undefined {
  if (typed === undefined) return undefined;
  if (key === 'Backspace') return [...typed].slice(0, -1).join('');
  return [...key].length === 1 ? typed + key : typed;
}

/** Less than that makes no difference to any editor. */
const shortestPauseMs = 500;

/** The next letter comes after this time. */
export function notePause(entry: Entry, afterMs = 0): void {
  if (!entry.typed || afterMs < shortestPauseMs) return;
  entry.pauses = [...(entry.pauses ?? []), { at: entry.typed.length, afterMs }];
}

/** A key that writes, with what the field held before. */
export interface WritingKey {
  entry: Entry;
  text: string;
  event: KeyboardEvent;
}

/** The page has emptied the field with the key, or drawn it anew without writing the letter. */
export function hasTakenText({ entry: { field }, text, event }: WritingKey): boolean {
  if (!field.isConnected && event.defaultPrevented && textOf(field) === text) return true;
  // An editor may only make a list or a heading of the first letters.
  return field.isContentEditable ? isEmptyEditor(field) : !textOf(field) && !isUnfinished(field);
}

/** Whether nothing that the field holds would stay beside what is pasted. A field for one letter has no room for more. */
export function isReplaced(field: HTMLElement): boolean {
  const { length } = textOf(field);
  const { maxLength, selectionStart, selectionEnd } = field as HTMLInputElement;
  return !length || maxLength === 1 || (selectionStart === 0 && selectionEnd === length);
}

const lettersOf = (text: string): string => text.replace(/[^\p{L}\p{N}]/gu, '');

/** The field has kept only a part of it, although there was room for more, or for a single letter. */
export function isSpread(pasted: string, field: HTMLElement): boolean {
  const [all, kept] = [pasted, textOf(field)].map(lettersOf);
  const { maxLength = -1 } = field as HTMLInputElement;
  const isCutOff = maxLength > 1 && kept!.length >= maxLength;
  return isInput(field) && !isCutOff && all!.length > kept!.length && all!.startsWith(kept!);
}
