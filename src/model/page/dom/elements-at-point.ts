import { insertedSelector } from './inserted-elements.ts';
import { membersOf } from './members.ts';

/** The page's elements that lie there, topmost first; inside a shadow root before its host. */
export function elementsAtPoint(x: number, y: number, root: Document | ShadowRoot = document): Element[] {
  const found: Element[] = [];
  for (const element of root.elementsFromPoint(x, y)) {
    // A shadow root also tells of what lies outside it, such as its own host.
    if (membersOf(element).getRootNode() !== root || membersOf(element).closest(insertedSelector)) continue;
    const inside = membersOf(element).shadowRoot;
    found.push(...(inside ? elementsAtPoint(x, y, inside) : []), element);
  }
  return found;
}
