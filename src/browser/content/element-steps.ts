import { membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import { isOwnElement } from './own-elements.ts';

const moves: Record<string, (element: Element) => Iterable<Element | null>> = {
  ArrowUp: element => [parentElementOf(element)],
  ArrowDown: element => membersOf(element).children,
  ArrowLeft: element => siblings(element, 'previousElementSibling'),
  ArrowRight: element => siblings(element, 'nextElementSibling'),
};

function* siblings(element: Element, side: 'previousElementSibling' | 'nextElementSibling') {
  for (let next = membersOf(element)[side]; next; next = membersOf(next)[side]) yield next;
}

const isShown = (element: Element | null): element is Element =>
  element !== null && !isOwnElement(element) && membersOf(element).checkVisibility();

export const isMove = (key: string): boolean => Object.hasOwn(moves, key);

/** Where an arrow key leads: up to what holds the element, down into it, or along those beside it. */
export const elementAfterMove = (element: Element, key: string): Element =>
  [...(moves[key]?.(element) ?? [])].find(isShown) ?? element;

/** What has the focus, inside shadow roots too. */
export function focusedElement(): Element {
  let focused = document.activeElement ?? document.body;
  while (focused.shadowRoot?.activeElement) focused = focused.shadowRoot.activeElement;
  return focused;
}
