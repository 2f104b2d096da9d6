import { maybeGetRootNode, membersOf } from '../../../model/page/dom/index.ts';
import type { Root } from './relatives.ts';

/** What most forms have one of. Whatever it is called, people know it by what it is for. */
const kinds: Record<string, string> = {
  submit: 'form :is(button:not([type]), [type=submit], [type=image])',
  password: '[type=password]',
  email: '[type=email]',
  search: '[type=search], [role=searchbox]',
  file: '[type=file]',
  list: 'select',
  text: 'textarea, [contenteditable=true]',
};

/** Absent when there are others of its kind. */
export function onlyKindOf(element: Element): string | undefined {
  const root = maybeGetRootNode(element) as Root;
  return Object.keys(kinds).find(kind => membersOf(element).matches(kinds[kind]!) && findOnlyOne(kind, root));
}

export function findOnlyOne(kind: string, root: Root): Element | undefined {
  const [only, another] = membersOf(root).querySelectorAll(kinds[kind] ?? ':not(*)');
  return another ? undefined : only;
}
