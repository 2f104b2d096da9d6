import { maybeGetRootNode, membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';

const menus = '[role=menu]';
const opened = '[aria-haspopup][aria-expanded=true]';

/** A menu lies over the page, and is about the row of the button that opened it. */
export function openerOf(element: Element): Element | undefined {
  const menu = membersOf(element).closest(menus);
  if (!menu) return undefined;
  const page = membersOf(maybeGetRootNode(menu) as Document);
  const find = (query: string) =>
    Array.from(page.querySelectorAll(query)).filter(other => !membersOf(menu).contains(other));
  const { id } = membersOf(menu);
  const labels = membersOf(menu).getAttribute('aria-labelledby')?.match(/\S+/g) ?? [];
  const related = [
    ...labels.map(label => `#${CSS.escape(label)}`),
    ...(id ? [`[aria-controls~="${CSS.escape(id)}"]`] : []),
  ];
  const [opener] = related.length ? find(related.join()) : [];
  const [only, another] = opener ? [opener] : find(opened);
  return another ? undefined : only;
}

/** Where an element belongs, and its row is looked for. */
export function placeOf(element: Element | null): Element | null {
  const opener = element && openerOf(element);
  return opener ? parentElementOf(opener) : element;
}

/** "Actions for Kay Garland" */
export function labelOfMenu(element: Element): string | undefined {
  const menu = membersOf(element).closest(menus);
  const opener = menu && openerOf(element);
  const labels = [menu, opener].map(each => each && membersOf(each).getAttribute('aria-label')?.trim());
  return labels.find(Boolean) || (opener && textIn(opener).trim()) || undefined;
}
