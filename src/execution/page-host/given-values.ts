import { isSelect, nextFrame } from '../../model/page/dom/index.ts';
import { quoted, say } from '../../model/page/index.ts';
import type { SelectOptions } from '../../model/steps/script/index.ts';
import type { ChoiceAnswer } from './contract.ts';
import { focus } from './keyboard.ts';

/** Past the setters that frameworks lay over their fields, so that these notice the change. */
export function setValue(element: Element, value: string, isPressed = false): boolean {
  const field = element as HTMLInputElement;
  const { value: before } = field;
  // The page has heard of it from the browser.
  if (isPressed && before === value) return true;
  // After a press the keyboard is where the page wants it.
  if (!isPressed) focus(field);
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

/** A real press would open the browser's own list, which only a person closes. */
export const pressList = (list: Element): void =>
  tellOfPress(list, ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click']);

/**
 * Some pages listen for the files only once somebody has pressed the field, or its label: neither is a step. Nobody could answer
 * the window that a real press opens.
 */
export async function pressFileInput(input: HTMLInputElement): Promise<void> {
  const pressed = [...(input.labels ?? []), input].find(
    each => each.checkVisibility() && each.getClientRects().length,
  );
  if (!pressed) return;
  const keepClosed = (event: Event) => event.preventDefault();
  input.addEventListener('click', keepClosed);
  pressList(pressed);
  await nextFrame();
  input.removeEventListener('click', keepClosed);
}

function tellOfPress(list: Element, types: readonly string[]): void {
  const { x, y, width, height } = list.getBoundingClientRect();
  const place = { clientX: x + width / 2, clientY: y + height / 2, detail: 1 };
  const init = { ...place, bubbles: true, cancelable: true, composed: true, view: window };
  for (const type of types) {
    list.dispatchEvent(new (type.startsWith('pointer') ? PointerEvent : MouseEvent)(type, init));
    if (type === 'mousedown') focus(list);
  }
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
  // The browser tells of the press in its list as well.
  if (options.isPressed) tellOfPress(select, ['click']);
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
