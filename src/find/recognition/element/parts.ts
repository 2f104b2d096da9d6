import type { ElementSelector } from '../../../model/page/index.ts';

/** What people do with an element. */
export type Part =
  'pressed' | 'written' | 'password' | 'checkbox' | 'radio' | 'select' | 'slider' | 'file' | 'shown';

const buttonTypes = ['button', 'submit', 'reset', 'image'];
const partsByRole: Record<string, Part> = {
  button: 'pressed',
  link: 'pressed',
  tab: 'pressed',
  menuitem: 'pressed',
  option: 'pressed',
  textbox: 'written',
  searchbox: 'written',
  checkbox: 'checkbox',
  switch: 'checkbox',
  radio: 'radio',
  slider: 'slider',
};
const partsByTag: Record<string, Part> = {
  a: 'pressed',
  button: 'pressed',
  summary: 'pressed',
  textarea: 'written',
  select: 'select',
};

export function partOf({ tag_name = '', inputElementType = '', role = '' }: ElementSelector): Part {
  if (tag_name === 'input') {
    if (buttonTypes.includes(inputElementType)) return 'pressed';
    const isOfItsOwn = ['checkbox', 'radio', 'file', 'password'].includes(inputElementType);
    return isOfItsOwn ? (inputElementType as Part) : 'written';
  }
  const byRole = partsByRole[role];
  return byRole === 'checkbox' ? byRole : (partsByTag[tag_name] ?? byRole ?? 'shown');
}

const ownFields = ['input', 'select', 'textarea'];
const switched: readonly Part[] = ['pressed', 'radio', 'checkbox'];

/**
 * Text may become a button, and a link one; a button does not become text. What libraries
 * draw may say by now what it is, and they let buttons play whatever can be switched.
 */
export function playsSamePart(recorded: ElementSelector, found: ElementSelector): boolean {
  const [before, now] = [partOf(recorded), partOf(found)];
  if (before === now) return true;
  if (before === 'select') return found.role === 'combobox';
  const areDrawn = [recorded, found].every(({ tag_name = '' }) => !ownFields.includes(tag_name));
  if (before === 'shown') return areDrawn;
  return areDrawn && [before, now].every(part => switched.includes(part));
}

/** Whatever can be pressed, written in or chosen. */
export const controls =
  'a, button, summary, input:not([type=hidden]), select, textarea, [role=button], [role=link], [role=tab], [role=menuitem], ' +
  '[role=option], [role=textbox], [role=searchbox], [role=checkbox], [role=switch], [role=radio], [role=combobox], ' +
  '[role=slider]';
