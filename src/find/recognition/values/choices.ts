import type { ElementSelector } from '../../../model/page/index.ts';

/** Its label or something around it says what the value is of, and not only its place. */
export const isNamedIn = (of: string): boolean =>
  of.includes(' < ') || of.split(' > ').slice(2).some(Boolean);

/** What opens a list may show what was chosen there last. A menu offers what can be done, unless a column says what is chosen. */
export function opensChoices({ role, other_attributes = [], value_of: of = ' ' }: ElementSelector): boolean {
  const opened = other_attributes.find(({ id }) => id === 'aria-haspopup')?.value;
  return role === 'combobox' || opened === 'listbox' || Boolean(opened && !of.startsWith(' '));
}
