import { cells, isTextField, nextFrame } from '../../model/page/dom/index.ts';

export const isFocused = (element: Element): boolean =>
  (element.getRootNode() as Document | ShadowRoot).activeElement === element;

/** The keyboard goes to where the caret is: also for elements that are no fields themselves. */
export function focus(element: Element): void {
  if (!isFocused(element)) (element as HTMLElement).focus({ preventScroll: true });
}

function readerOfKeys(): Element | null {
  let active = document.activeElement;
  while (active?.shadowRoot?.activeElement) active = active.shadowRoot.activeElement;
  return active;
}

/** Many pages take what a field holds only once the keyboard has left it. */
export function takesKeyboardFromField(element: Element): boolean {
  const active = readerOfKeys();
  return active !== null && isTextField(active) && !element.contains(active) && !active.contains(element);
}

/** What is no field may still read the keyboard: by itself, around a part of it, or through a field that nobody sees. */
export function hasKeyboard(element: Element): boolean {
  const active = readerOfKeys();
  if (!active || active === document.body) return element.contains(document.body);
  for (let at: Node | null = active; at; at = at.parentNode ?? (at as ShadowRoot).host ?? null) {
    if (at === element) return true;
  }
  const { width, height } = active.getBoundingClientRect();
  const isSeen = Math.min(width, height) > 2 && active.checkVisibility({ opacityProperty: true });
  return active.contains(element) || !isSeen;
}

/** Longer than tables wait after a key until they choose the next cell. */
const longestWayMs = 500;

/** Tables that give the keyboard to the chosen cell say by that which one it is: the next keys are for that one. */
export async function awaitChoice(element: Element): Promise<void> {
  if (!element.matches(cells) || !element.hasAttribute('tabindex')) return;
  const until = performance.now() + longestWayMs;
  while (!hasKeyboard(element) && performance.now() < until) await nextFrame();
}

/** A script writes the next letter sooner. */
const writingMs = 300;
/** Narrower fields, as for a part of a code, pass on the keyboard when they have no more room. */
const narrowLetters = 8;

/** What is being written into, and when it got its last letter. */
let written: { field: HTMLInputElement; at: number } | undefined;

/** A form that has slid in takes the keyboard for itself, and would get the rest of the text. */
export function holdKeyboard(field: HTMLInputElement): void {
  written = { field, at: performance.now() };
  addEventListener('keydown', bringLetter, { capture: true });
}

export function letKeyboardGo(): void {
  written = undefined;
  removeEventListener('keydown', bringLetter, { capture: true });
}

function bringLetter(event: KeyboardEvent): void {
  const { field, at } = written!;
  const isLetter = [...event.key].length === 1;
  if (!isLetter || performance.now() - at > writingMs || !field.isConnected || mayPassOn(field)) {
    letKeyboardGo();
    return;
  }
  written!.at = performance.now();
  if (event.composedPath()[0] === field) return;
  event.stopImmediatePropagation();
  // The browser writes the letter where the keyboard is after this event.
  focus(field);
}

const mayPassOn = (field: HTMLInputElement): boolean =>
  isFull(field) || field.clientWidth < narrowLetters * Number.parseFloat(getComputedStyle(field).fontSize);

export const isFull = ({ maxLength, value }: HTMLInputElement): boolean =>
  maxLength >= 0 && value.length >= maxLength;
