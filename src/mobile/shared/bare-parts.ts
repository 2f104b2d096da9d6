import type { PageSourceElement, PageSourceElementsMap } from './page-source.ts';

export const hasWords = ({ text, label, name, 'content-desc': description }: PageSourceElement): boolean =>
  Boolean(text || label || name || description);

/** The picture in a button that has a name: whoever points at it means the button. */
export function isBarePart(element: PageSourceElement, elements: PageSourceElementsMap): boolean {
  const { parentId, childrenIds } = element.vornMetadata;
  const around = parentId === undefined ? undefined : elements[parentId];
  return around !== undefined && !childrenIds.length && !hasWords(element) && hasWords(around);
}
