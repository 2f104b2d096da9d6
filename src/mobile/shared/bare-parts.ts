import type { PageSourceElement, PageSourceElementsMap } from './page-source.ts';

export const hasWords = ({ text, label, name, 'content-desc': description }: PageSourceElement): boolean =>
  Boolean(text || label || name || description);

const textsIn = (element: PageSourceElement, elements: PageSourceElementsMap): string[] => [
  ...(hasWords(element) ? [String(element.text || element['content-desc'] || element.label)] : []),
  ...element.vornMetadata.childrenIds.flatMap(id => textsIn(elements[id]!, elements)),
];

/** Whatever is in a row that can be pressed may be meant by itself; what is in a button may not. */
const isButton = (element: PageSourceElement, elements: PageSourceElementsMap): boolean =>
  element.clickable === 'true' &&
  new Set(textsIn(element, elements)).size === (element['resource-id'] ? 0 : 1);

/** The picture in a button that has a name: whoever points at it means the button. */
export function isBarePart(element: PageSourceElement, elements: PageSourceElementsMap): boolean {
  const { parentId, childrenIds } = element.vornMetadata;
  const around = parentId === undefined ? undefined : elements[parentId];
  if (!around || childrenIds.length || hasWords(element)) return false;
  const isPressedItself = element.clickable === 'true' || element['resource-id'];
  return hasWords(around) || (!isPressedItself && isButton(around, elements));
}
