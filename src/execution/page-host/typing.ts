import {
  cells,
  editorAround,
  editorWithKeyboard,
  isPicker,
  isSelect,
  isTextField,
  nextFrame,
} from '../../model/page/dom/index.ts';
import { type PressPlace, quoted, say } from '../../model/page/index.ts';
import type { SelectOptions } from '../../model/steps/script/index.ts';
import type { ChoiceAnswer, Refusal, TypingAnswer } from './contract.ts';
import { elementAt, middleOf } from './points.ts';

export function beginTyping(element: Element): TypingAnswer {
  const field = element as HTMLInputElement;
  if (isPicker(element)) {
    const handle = handleOf(field);
    return { kind: 'picker', isEmpty: false, ...(handle && { handle }) };
  }
  focus(element);
  if (isTextField(element)) {
    if (!isFocused(field)) return { kind: 'none', isEmpty: true };
    field.select();
    watchTaking(field);
    valuesBefore.set(field, field.value);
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
  const [{ left, top }, box] = [field.getBoundingClientRect(), cell.getBoundingClientRect()];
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

const handlePixels = 16;

/** Nothing where the slider is only the invisible part of another one. */
function handleOf(field: HTMLInputElement): PressPlace | undefined {
  const { width } = field.getBoundingClientRect();
  if (field.type !== 'range' || width <= handlePixels) return undefined;
  const [from, to] = [Number(field.min || 0), Number(field.max || 100)];
  const share = to > from ? (field.valueAsNumber - from) / (to - from) : 0;
  const x = ((handlePixels / 2 + share * (width - handlePixels)) / width) * 100;
  const place = { x, y: 50 };
  const point = middleOf(field, place);
  return point && elementAt(point) === field ? place : undefined;
}

/** What is no field may still read the keyboard: by itself, around a part of it, or through a field that nobody sees. */
function hasKeyboard(element: Element): boolean {
  let active = document.activeElement;
  while (active?.shadowRoot?.activeElement) active = active.shadowRoot.activeElement;
  if (!active || active === document.body) return element.contains(document.body);
  for (let at: Node | null = active; at; at = at.parentNode ?? (at as ShadowRoot).host ?? null) {
    if (at === element) return true;
  }
  const { width, height } = active.getBoundingClientRect();
  const isSeen = Math.min(width, height) > 2 && active.checkVisibility({ opacityProperty: true });
  return active.contains(element) || !isSeen;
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

/** The fields that have taken a letter since somebody began to type. */
const takings = new WeakSet<Element>();

/** Some editors keep the letter from the browser, and draw it themselves. */
function watchTaking(element: Element): void {
  takings.delete(element);
  const take = () => {
    takings.add(element);
    element.removeEventListener('input', take);
    observer.disconnect();
  };
  const observer = new MutationObserver(take);
  element.addEventListener('input', take);
  observer.observe(element, { subtree: true, childList: true, characterData: true });
}

/** A script writes the next letter sooner. */
const writingMs = 300;
/** Narrower ones, as for a part of a code, pass on the keyboard when they are full. */
const narrowLetters = 8;

/** What is being written into, and when it got its last letter. */
let written: { field: HTMLInputElement; at: number } | undefined;

/** A form that has slid in takes the keyboard for itself, and would get the rest of the text. */
function holdKeyboard(field: HTMLInputElement): void {
  written = { field, at: performance.now() };
  addEventListener('keydown', bringLetter, { capture: true });
}

function letKeyboardGo(): void {
  written = undefined;
  removeEventListener('keydown', bringLetter, { capture: true });
}

function bringLetter(event: KeyboardEvent): void {
  const { field, at } = written!;
  const isLetter = [...event.key].length === 1;
  if (!isLetter || performance.now() - at > writingMs || !field.isConnected || isFull(field)) {
    letKeyboardGo();
    return;
  }
  written!.at = performance.now();
  if (event.composedPath()[0] === field) return;
  event.stopImmediatePropagation();
  // The browser writes the letter where the keyboard is after this event.
  focus(field);
}

const isFull = (field: HTMLInputElement): boolean =>
  (field.maxLength >= 0 && field.value.length >= field.maxLength) ||
  field.clientWidth < narrowLetters * Number.parseFloat(getComputedStyle(field).fontSize);

const valuesBefore = new WeakMap<Element, string>();

const isFocused = (element: Element): boolean =>
  (element.getRootNode() as Document | ShadowRoot).activeElement === element;

/**
 * Some fields let nobody type what they accept once it is there, as when it is pasted. A page that takes a text out of
 * its field, or gives it another form, has refused nothing.
 */
export function refusedText(element: Element, typed: string): Refusal | undefined {
  const field = element as HTMLInputElement;
  letKeyboardGo();
  const editor = field.isContentEditable ? editorAround(field) : undefined;
  if (editor) return takings.has(editor) || !editor.isConnected ? undefined : { isWhole: true };
  if (!isTextField(field) || field.value === typed) return undefined;
  const hasTaken = takings.has(field);
  if (!isFocused(field)) {
    // A field that is full may pass on the keyboard; who has got nothing has lost it before.
    const isUntouched = !hasTaken && field.isConnected && field.value === valuesBefore.get(field);
    return isUntouched ? { isWhole: true } : undefined;
  }
  if (field.tagName === 'TEXTAREA') return hasTaken ? undefined : { isWhole: true };
  if (!hasTaken && field.value === field.defaultValue) return { isWhole: true };
  // A field with a fixed form has taken its own letters for some of these.
  const isOtherOfSameForm = formOf(field.value) === formOf(typed) && !isEqualInLowerCase(field.value, typed);
  if (isOtherOfSameForm) return { isWhole: false };
  const isFull = field.maxLength >= 0 && field.value.length >= field.maxLength;
  return field.value && !isFull && isLeftOf(field.value, typed) ? { isWhole: false } : undefined;
}

const formOf = (text: string): string => text.replace(/[\p{L}\p{N}]/gu, '0');
const isEqualInLowerCase = (a: string, b: string): boolean => a.toLowerCase() === b.toLowerCase();

/** Whether letters have only gone missing. */
function isLeftOf(rest: string, whole: string): boolean {
  let at = -1;
  return [...rest].every(letter => {
    at = whole.indexOf(letter, at + 1);
    return at >= 0;
  });
}

/** The keyboard goes to where the caret is: also for elements that are no fields themselves. */
export function focus(element: Element): void {
  if (!isFocused(element)) (element as HTMLElement).focus({ preventScroll: true });
}

/** Past the setters that frameworks lay over their fields, so that these notice the change. */
export function setValue(element: Element, value: string, isPressed = false): boolean {
  const field = element as HTMLInputElement;
  // After a press the keyboard is where the page wants it.
  if (!isPressed) focus(field);
  const { value: before } = field;
  const set = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), 'value')?.set;
  set?.call(field, value);
  if (!hasTaken(field, value)) {
    set?.call(field, before);
    return false;
  }
  announceChange(field);
  return true;
}

const black = '#000000';

/** In place of a value that makes no sense there, the browser gives the field another one. */
function hasTaken({ type, value, step }: HTMLInputElement, wanted: string): boolean {
  if (type === 'range')
    return wanted.trim() !== '' && Math.abs(Number(value) - Number(wanted)) < (Number(step) || 1);
  const substitute = type === 'color' ? black : '';
  return value !== substitute || wanted.trim() === substitute;
}

function announceChange(element: Element): void {
  element.dispatchEvent(new Event('input', { bubbles: true, composed: true }));
  element.dispatchEvent(new Event('change', { bubbles: true }));
}

/** The list of a select is the browser's own and open to nobody: the choice is made as the browser makes it. */
export function choose(element: Element, options: SelectOptions, type: 'exact' | 'any'): ChoiceAnswer {
  const select = isSelect(element) ? element : element.closest('select');
  if (!element.isConnected) return { problem: 'gone' };
  if (!select) return { problem: say`it is no list of options` };
  const choices = [...select.options];
  const wanted = type === 'any' ? anyOther(select) : indexOf(choices, options);
  const option = choices[wanted];
  if (!option && wanted !== -1) return { problem: say`it has no such option` };
  if (option && isDisabled(option)) return { problem: say`its option ${quoted(textOf(option))} is disabled` };
  focus(select);
  if (select.multiple && option) option.selected = true;
  else select.selectedIndex = wanted;
  announceChange(select);
  return { text: option ? textOf(option) : '' };
}

const nowhere = -2;

/** -1 clears the selection. */
function indexOf(choices: HTMLOptionElement[], { index, value, text, position }: SelectOptions): number {
  if (index === -1 || Number(position) === 0) return -1;
  const find = (fits: (option: HTMLOptionElement) => boolean) => {
    const at = choices.findIndex(fits);
    return at < 0 ? nowhere : at;
  };
  if (value) return find(option => option.value === value);
  if (text) return find(option => textOf(option) === text.replace(/\s+/g, ' ').trim());
  if (position != null && position !== '') return Number(position) - 1;
  if (index != null) return index;
  return find(option => (value === '' ? option.value === '' : textOf(option) === ''));
}

function anyOther({ options, selectedIndex }: HTMLSelectElement): number {
  const at = [...options].findIndex((option, index) => index !== selectedIndex && !isDisabled(option));
  return at < 0 ? Math.max(selectedIndex, 0) : at;
}

const isDisabled = (option: HTMLOptionElement) =>
  option.disabled || option.closest('optgroup:disabled') !== null;

const textOf = (option: HTMLOptionElement) => option.text.replace(/\s+/g, ' ').trim();
