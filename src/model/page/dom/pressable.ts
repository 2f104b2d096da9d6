import { getTagNameFromElement } from './element-kinds.ts';
import { membersOf } from './members.ts';

const pressableRoles = [
  ...['button', 'checkbox', 'columnheader', 'combobox', 'gridcell', 'link', 'listitem', 'menuitem'],
  ...['menuitemcheckbox', 'menuitemradio', 'option', 'radio', 'row', 'searchbox', 'slider', 'spinbutton'],
  ...['switch', 'tab', 'textbox', 'treeitem'],
];

/** With rows and entries, which often react as a whole and do not show it. */
const pressable = [
  'a, audio, button, canvas, embed, iframe, img, input, label, li, object, option, select, summary, svg, td',
  'textarea, th, video, [contenteditable], [draggable=true], [onclick], [tabindex]:not([tabindex="-1"])',
  ...pressableRoles.map(role => `[role=${role}]`),
].join();

/** The pointer over a text, or over nothing. */
const idleCursors = ['auto', 'default', 'text'];

/** A text, or the room around it, that nothing says could be pressed. */
export function isIdle(element: Element): boolean {
  const own = membersOf(element);
  if (getTagNameFromElement(element) === 'body' || !own.textContent?.trim()) return false;
  return !own.closest(pressable) && idleCursors.includes(getComputedStyle(element).cursor);
}

/** By its attribute or by a style of the page: the browser makes a style of both. */
export const isDraggable = (element: Element): boolean =>
  getComputedStyle(element).getPropertyValue('-webkit-user-drag') === 'element';
