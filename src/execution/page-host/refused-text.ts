import { editorAround, isTextField } from '../../model/page/dom/index.ts';
import type { Refusal } from './contract.ts';
import { isFocused, isFull, letKeyboardGo } from './keyboard.ts';

/** The fields that have taken a letter since somebody began to type. */
const takings = new WeakSet<Element>();
const valuesBefore = new WeakMap<Element, string>();

/** Some editors keep the letter from the browser, and draw it themselves. */
export function watchTaking(element: Element): void {
  takings.delete(element);
  valuesBefore.set(element, (element as HTMLInputElement).value);
  const take = () => {
    takings.add(element);
    element.removeEventListener('input', take);
    observer.disconnect();
  };
  const observer = new MutationObserver(take);
  element.addEventListener('input', take);
  observer.observe(element, { subtree: true, childList: true, characterData: true });
}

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
  return field.value && !isFull(field) && isLeftOf(field.value, typed) ? { isWhole: false } : undefined;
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
