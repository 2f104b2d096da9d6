import {
  cells,
  editorAround,
  editorWithKeyboard,
  handleAt,
  isPicker,
  isSlider,
  isTextField,
  nextFrame,
  sliderHandlePixels,
} from '../../model/page/dom/index.ts';
import type { PressPlace } from '../../model/page/index.ts';
import { canvasAround } from './boxes.ts';
import type { Point, TypingAnswer } from './contract.ts';
import { focus, hasKeyboard, holdKeyboard, isFocused } from './keyboard.ts';
import { elementAt, middleOf } from './points.ts';
import { watchTaking } from './refused-text.ts';

/** `place`: where somebody has taken hold of a slider. */
export function beginTyping(element: Element, place?: PressPlace): TypingAnswer {
  const field = element as HTMLInputElement;
  if (isPicker(element)) {
    const handle = place && isSlider(field) && isOn(field, place) ? place : handleOf(field);
    return { kind: 'picker', isEmpty: false, ...(handle && { handle }) };
  }
  focus(element);
  if (isTextField(element)) {
    if (!isFocused(field)) return { kind: 'none', isEmpty: true };
    field.select();
    watchTaking(field);
    holdKeyboard(field);
    const { maxLength } = field;
    const kind = field.tagName === 'TEXTAREA' ? 'lines' : 'text';
    return { kind, isEmpty: field.value === '', ...(maxLength >= 0 && { maxLength }) };
  }
  const editor = field.isContentEditable ? editorAround(field) : undefined;
  if (!editor && element.matches(cells)) return { kind: 'cell', isEmpty: true };
  if (!editor) return { kind: hasKeyboard(element) ? 'other' : 'none', isEmpty: true };
  const isEmpty = editor.textContent === '';
  watchTaking(editor);
  const { anchorNode = null } = getSelection() ?? {};
  // To select nothing anew would forget that the next letters are to be bold.
  if (!isEmpty || !editor.contains(anchorNode)) getSelection()?.selectAllChildren(editor);
  return { kind: 'editor', isEmpty };
}

/** Tables open a field in the cell that is chosen, or lay it over the cell. */
export function isCellWritten(cell: Element): boolean {
  const field = editorWithKeyboard();
  if (!field) return false;
  const hasText = textIn(field) !== '';
  if (!hasText || !cell.isConnected || cell.contains(field)) return hasText;
  const shown = canvasAround(cell) ?? cell;
  const [{ left, top }, box] = [field.getBoundingClientRect(), shown.getBoundingClientRect()];
  return left < box.right && left + box.width > box.left && top < box.bottom && top + box.height > box.top;
}

/** Or there is no field any more. */
export async function awaitEmptied(longestMs: number): Promise<void> {
  const holdsText = () => {
    const field = editorWithKeyboard();
    return field !== undefined && textIn(field) !== '';
  };
  for (const until = performance.now() + longestMs; holdsText() && performance.now() < until; )
    await nextFrame();
}

const textIn = (field: HTMLElement): string =>
  isTextField(field) ? (field as HTMLInputElement).value : field.textContent.replaceAll('\u200b', '').trim();

const halfLetter = /[\uD800-\uDFFF]/;

export function selectChanged(field: HTMLTextAreaElement, text: string): string {
  const { value } = field;
  // Whoever writes the same once more wants the page to hear of it.
  if (value === text) return text;
  const most = Math.min(value.length, text.length);
  let [before, after] = [0, 0];
  while (before < most && value[before] === text[before]) before++;
  while (after < most - before && value.at(-1 - after) === text.at(-1 - after)) after++;
  if (halfLetter.test((text[before - 1] ?? '') + (text.at(-after) ?? ''))) return text;
  field.setSelectionRange(before, value.length - after);
  return text.slice(before, text.length - after);
}

const sign = /[^\p{L}\p{N}]/u;

export function writtenSoFar(
  { value, selectionStart, selectionEnd }: HTMLInputElement,
  text: string,
): number {
  // What is selected may only be a proposal.
  if (selectionStart === null || selectionStart !== selectionEnd) return 0;
  if (value === text) return text.length;
  let at = selectionStart;
  if (!text.startsWith(value.slice(0, at))) return 0;
  // A form to be filled in holds its signs before the caret comes to them.
  const isForm = value.length >= text.length;
  while (isForm && at < text.length && sign.test(text[at]!) && text[at] === value[at]) at++;
  return at;
}

export function paste(element: Element, text: string): boolean {
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', text);
  const event = new ClipboardEvent('paste', {
    clipboardData,
    bubbles: true,
    cancelable: true,
    composed: true,
  });
  return !element.dispatchEvent(event);
}

/** The next key pastes this, whatever the clipboard holds. */
export function pasteWithKey(text: string): void {
  const replace = (event: ClipboardEvent) => {
    if (!event.isTrusted) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (!paste(event.target as Element, text)) document.execCommand('insertText', false, text);
  };
  addEventListener('paste', replace, true);
  addEventListener('keyup', () => removeEventListener('paste', replace, true), { capture: true, once: true });
}

/** Editors that colour what is written, such as a formula, draw it anew in a timer that follows each letter. */
const colouringMs = 4;

export async function takesLetter(): Promise<boolean> {
  const field = editorWithKeyboard();
  if (field?.isContentEditable) await new Promise(resolve => setTimeout(resolve, colouringMs));
  return field !== undefined;
}

/** Nothing where the slider is only the invisible part of another one. */
function handleOf(field: HTMLInputElement): PressPlace | undefined {
  if (!isSlider(field) || field.getBoundingClientRect().width <= sliderHandlePixels) return undefined;
  const place = handleAt(field, field.valueAsNumber);
  return isOn(field, place) ? place : undefined;
}

function isOn(element: Element, place: PressPlace): boolean {
  const point = middleOf(element, place);
  return point !== undefined && elementAt(point) === element;
}

/** Where somebody lets go of the handle to give the slider that value. */
export function placeOfValue(slider: Element, value: string): Point | undefined {
  const number = Number(value);
  return value.trim() && Number.isFinite(number)
    ? middleOf(slider, handleAt(slider as HTMLInputElement, number))
    : undefined;
}

const suggesting =
  '[role=combobox], [aria-autocomplete]:not([aria-autocomplete=none]), [aria-haspopup=listbox]';

/** In a field of one line these go to the entries below it, whatever it says of itself. */
const arrows = ['ArrowDown', 'ArrowUp'];

export function suggests(element: Element, pressed: string): boolean {
  const { activeElement } = element.getRootNode() as Document | ShadowRoot;
  const isInLine = activeElement?.matches('input:not([type=number], [type=range])') === true;
  const goesToEntries = isInLine && arrows.includes(pressed);
  return goesToEntries || element.matches(suggesting) || activeElement?.matches(suggesting) === true;
}
