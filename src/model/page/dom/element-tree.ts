import { getTagNameFromElement, parentElementOf } from './element-kinds.ts';
import { membersOf } from './members.ts';

/** The element around it; around a component's own parts, that is the component. */
export function elementAround(element: Element): Element | null {
  const root = membersOf(element).getRootNode();
  return parentElementOf(element) ?? (root instanceof ShadowRoot ? root.host : null);
}

/** The element in which people see it: what a component takes in shows in a slot between the component's own parts. */
export const shownIn = (element: Element): Element | null =>
  membersOf(element).assignedSlot ?? elementAround(element);

/** How far all is scrolled that the element shows in. */
export function scrolledAround(element: Element): { x: number; y: number } {
  const scrolled = { x: 0, y: 0 };
  for (let at = shownIn(element); at; at = shownIn(at)) {
    const { scrollLeft, scrollTop } = membersOf(at);
    scrolled.x += scrollLeft;
    scrolled.y += scrollTop;
  }
  return scrolled;
}

/** Nearest first. */
export function getParentElements(element: Element): Element[] {
  return getAncestorElements(element);
}

/** Nearest first; excluded tags do not count towards the limit, and a limit of 0 means none. */
export function getAncestorElements(
  element: Element,
  limit = 0,
  excludedTags: readonly string[] = [],
): Element[] {
  const excluded = excludedTags.map(tag => tag.toLowerCase());
  const ancestors: Element[] = [];
  for (let parent = parentElementOf(element); parent; parent = parentElementOf(parent)) {
    if (excluded.includes(getTagNameFromElement(parent)!)) continue;
    ancestors.push(parent);
    if (limit > 0 && ancestors.length >= limit) break;
  }
  return ancestors;
}

/** Keeps the innermost elements: those that contain no other element of the list. */
export function removeParentElements(elements: readonly Element[] | null | undefined): Element[] {
  const listed = new Set(elements);
  const parents = new Set<Element>();
  for (const element of listed) {
    for (
      let parent = parentElementOf(element);
      parent && !parents.has(parent);
      parent = parentElementOf(parent)
    ) {
      parents.add(parent);
    }
  }
  return (elements ?? []).filter(element => !parents.has(element));
}
