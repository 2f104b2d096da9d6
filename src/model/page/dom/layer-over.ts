/*
 * Tells whether something that covers more than half of the window lies over the middle of an
 * element, by walking up from the topmost element at that point.
 */
import { elementAround } from './element-tree.ts';
import { elementsAtPoint } from './elements-at-point.ts';
import { membersOf } from './members.ts';

/** A gallery that fills the window hears all keys, while the link that has opened it still has the keyboard. */
export function isUnderLayer(element: Element): boolean {
  const own = new Set<Element>();
  for (let at: Element | null = element; at; at = elementAround(at)) own.add(at);
  const isPage = element === document.body;
  const { x, y, width, height } = isPage ? windowBox() : membersOf(element).getBoundingClientRect();
  let at: Element | null = elementsAtPoint(x + width / 2, y + height / 2)[0] ?? null;
  let isFound = false;
  // The walk stops at the first element that also holds the given one, so their shared ancestors
  // never count.
  for (; at && !own.has(at); at = elementAround(at)) isFound ||= fillsWindow(at);
  // A layer inside the element is part of it, except for the body.
  return isFound && (at !== element || isPage);
}

const windowBox = () => new DOMRect(0, 0, innerWidth, innerHeight);

function fillsWindow(element: Element): boolean {
  if (!['absolute', 'fixed'].includes(getComputedStyle(element).position)) return false;
  const { width, height } = membersOf(element).getBoundingClientRect();
  return width * height > (innerWidth * innerHeight) / 2;
}
