import { membersOf } from '../../model/page/dom/index.ts';
import { isOwnElement } from './own-elements.ts';

/** The page's elements that lie there, topmost first; inside a shadow root before its host. */
export function elementsAtPoint(x: number, y: number, root: Document | ShadowRoot = document): Element[] {
  const found: Element[] = [];
  for (const element of root.elementsFromPoint(x, y)) {
    // A shadow root also tells of what lies outside it, its own host before all.
    const isOutside = membersOf(element).getRootNode() !== root;
    if (isOutside || found.includes(element) || isOwnElement(element)) continue;
    const inside = membersOf(element).shadowRoot;
    if (inside) found.push(...elementsAtPoint(x, y, inside));
    found.push(element);
  }
  return found;
}
