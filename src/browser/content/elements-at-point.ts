import { membersOf } from '../../model/page/dom/index.ts';
import { isOwnElement } from './own-elements.ts';

/** The page's elements that lie there, topmost first; inside a shadow root before its host. */
export function elementsAtPoint(x: number, y: number, root: DocumentOrShadowRoot = document): Element[] {
  const found: Element[] = [];
  for (const element of root.elementsFromPoint(x, y)) {
    if (found.includes(element) || isOwnElement(element)) continue;
    const inside = membersOf(element).shadowRoot;
    // A shadow root also tells of what lies outside it.
    if (inside)
      found.push(...elementsAtPoint(x, y, inside).filter(each => membersOf(each).getRootNode() === inside));
    found.push(element);
  }
  return found;
}
