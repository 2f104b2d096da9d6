import { elementAround, membersOf } from '../../model/page/dom/index.ts';

type Root = Document | ShadowRoot;

/** Whether it is around the other one: a component holds its own parts, too. */
export function holds(element: Element, inside: Element): boolean {
  let at: Element | null = inside;
  while (at && !membersOf(element).contains(at)) at = hostOf(at);
  return at !== null;
}

function hostOf(part: Element): Element | null {
  const root = membersOf(part).getRootNode();
  return root instanceof ShadowRoot ? root.host : null;
}

/** The page, and the components that the element lies in. */
export function rootsAround(element: Element): Root[] {
  const roots: Root[] = [document];
  for (
    let root = membersOf(element).getRootNode();
    root instanceof ShadowRoot;
    root = root.host.getRootNode()
  )
    roots.push(root);
  return roots;
}

/** Counted through: on a large page an iterator takes three times as long. */
function rootsIn(root: Root, found: Root[] = []): Root[] {
  found.push(root);
  const elements = membersOf(root).querySelectorAll('*');
  for (let at = 0, { length } = elements; at < length; at++) {
    const { shadowRoot } = elements[at]!;
    if (shadowRoot && shadowRoot instanceof ShadowRoot) rootsIn(shadowRoot, found);
  }
  return found;
}

/** Components keep their changes to themselves. */
export function watchPage(
  observer: MutationObserver,
  options: MutationObserverInit,
  roots: readonly Root[] = rootsIn(document),
): void {
  for (const root of roots) observer.observe(root, options);
}

/** From the element outwards, without the page itself. */
export function around(element: Element): Element[] {
  const found: Element[] = [];
  for (let at: Element | null = element; at && at !== document.body; at = elementAround(at)) found.push(at);
  return found;
}
