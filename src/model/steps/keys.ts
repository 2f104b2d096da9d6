export const ESCAPE_KEY = 'Escape';

const specialKeys = [
  'Enter',
  ESCAPE_KEY,
  'Tab',
  'Backspace',
  'Delete',
  'ArrowUp',
  'ArrowDown',
  'ArrowLeft',
  'ArrowRight',
  'Home',
  'End',
  'PageUp',
  'PageDown',
];
const specialKeysByLowerCase = new Map([
  ['space', ' '],
  ...specialKeys.map(key => [key.toLowerCase(), key] as const),
]);

const printableKeys = new Set(' abcdefghijklmnopqrstuvwxyz0123456789/,<.>"\';:]}[{-_=+\\|!?@#$%^&*()`~');

export const ModifierKey = {
  ALT_KEY: 'altKey',
  CTRL_KEY: 'ctrlKey',
  META_KEY: 'metaKey',
  SHIFT_KEY: 'shiftKey',
} as const;
export type ModifierKey = (typeof ModifierKey)[keyof typeof ModifierKey];

export const modifierKeys = Object.values(ModifierKey);

/** The words for modifiers in sentences. */
export const MODIFIER_KEY_HUMANIZED_MAP = {
  altKey: 'Alt',
  ctrlKey: 'Ctrl',
  metaKey: 'Cmd',
  shiftKey: 'Shift',
} as const;

/** The key values of the modifiers. */
export const MODIFIER_KEY_IDENTIFIER_MAP = {
  altKey: 'Alt',
  ctrlKey: 'Control',
  metaKey: 'Meta',
  shiftKey: 'Shift',
} as const;

export const keyIsSpecial = (key: string): boolean => specialKeys.includes(key);

export const keyIsSupported = (key: string): boolean =>
  printableKeys.has(key.toLowerCase()) || keyIsSpecial(key);

export const humanizeSingleKey = (key: string): string =>
  keyIsSpecial(key) ? `[${key.toUpperCase()}]` : key;

/** Keys pressed one after the other. A space can only be seen within a text. */
export function humanizeKeys(keys: readonly string[]): string[] {
  const isText = keys.some(key => key !== ' ' && !keyIsSpecial(key));
  return keys.map(key => (key === ' ' && !isText ? '[SPACE]' : humanizeSingleKey(key)));
}

/** The key that a text such as "[enter]" or "a" names. */
export function encodeSingleKey(text: string): string {
  if (!text.startsWith('[') || !text.endsWith(']') || text.length < 2) return text;
  const name = text.slice(1, -1);
  return specialKeysByLowerCase.get(name.toLowerCase()) ?? name;
}
