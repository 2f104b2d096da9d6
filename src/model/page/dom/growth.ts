/**
 * How much larger an element is drawn than it is: the handles of many sliders grow under the pointer, and places beside
 * them are to stay where they are.
 */
export function growthOf(element: Element): number {
  const { transform, scale } = getComputedStyle(element);
  const { a, b } = new DOMMatrixReadOnly(transform === 'none' ? '' : transform);
  return Math.max(Math.hypot(a, b) * (Number.parseFloat(scale) || 1), 1);
}
