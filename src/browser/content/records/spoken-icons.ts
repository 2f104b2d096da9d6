import { membersOf, parentElementOf } from '../../../model/page/dom/index.ts';

/** What people take an icon for, with what its makers may call it. */
const icons: Record<string, readonly string[]> = {
  // Makers of trees also say of it whether the branch is open or closed.
  expand: ['expand', 'expander', 'toggler', 'switcher'],
  check: ['check', 'checkmark', 'tick'],
  close: ['close', 'times', 'cross', 'xmark', 'dismiss'],
  clear: ['clear'],
  delete: ['delete', 'trash', 'bin'],
  remove: ['remove'],
  edit: ['edit', 'pencil', 'pen'],
  search: ['search', 'magnifier'],
  filter: ['filter', 'funnel'],
  sort: ['sort', 'sorter', 'sorting'],
  plus: ['plus', 'add', 'increase', 'increment'],
  minus: ['minus', 'decrease', 'decrement'],
  more: ['more', 'ellipsis', 'kebab', 'dots'],
  menu: ['menu', 'hamburger', 'bars'],
  calendar: ['calendar', 'datepicker'],
  settings: ['settings', 'cog', 'gear'],
  next: ['next'],
  previous: ['previous', 'prev'],
};
const ways = ['up', 'down', 'left', 'right'];
const arrows = ['arrow', 'angle', 'caret', 'chevron', 'triangle'];
const mostBoxes = 2;
const mostParts = 6;
const edgePixels = 24;

/** Frameworks note that way what they have drawn: "ng-star-inserted". */
const ofFrameworks = /(?<![\w-])ng-[\w-]+/g;

/** "t-icon-close", "BtnClose" and "#close" say what is drawn. */
export const wordsOfMakers = (element: Element): string[] => {
  const own = membersOf(element);
  const keys = [
    'class',
    'id',
    'part',
    'href',
    'data-icon',
    'part',
    ...(own.matches('svg, [role=img]') ? ['aria-label'] : []),
  ];
  const names = keys.map(key => own.getAttribute(key) ?? '');
  return (
    names
      .join(' ')
      .replace(ofFrameworks, '')
      // A cross: "bi-x".
      .replace(/(?<!\S)[a-z]+-x(?!\S)/g, 'close')
      .replace(/(?<=[a-z])(?=[A-Z])/g, ' ')
      .toLowerCase()
      .match(/[a-z]+/g) ?? []
  );
};

/** By which makers call an icon, its drawing or a box that is hardly larger. */
export function makersWordsOf(element: Element): string[] {
  const parts = Array.from(membersOf(element).querySelectorAll('*')).slice(0, mostParts);
  const found = [element, ...parts].flatMap(wordsOfMakers);
  const { width, height } = membersOf(element).getBoundingClientRect();
  let box = parentElementOf(element);
  for (let level = 0; box && level < mostBoxes; level++) {
    const around = membersOf(box).getBoundingClientRect();
    if (around.width > width + edgePixels || around.height > height + edgePixels) break;
    found.push(...wordsOfMakers(box));
    box = parentElementOf(box);
  }
  return found;
}

/** Libraries of icons tell everybody what only their users say: "caret-down". */
export const isNameOfMakers = (name: string | undefined): boolean =>
  /^[a-z]+(?:[-_][a-z]+)+$/.test(name ?? '') && iconName(name!.split(/[-_]/)) !== undefined;

/** Which way an arrow shows says less than anything else. */
export const iconName = (said: readonly string[]): string | undefined =>
  Object.entries(icons).find(([, words]) => words.some(word => said.includes(word)))?.[0] ??
  (arrows.some(word => said.includes(word)) ? ways.find(way => said.includes(way)) : undefined);
