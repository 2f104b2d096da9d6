import { SaxesParser, type SaxesTagPlain } from 'saxes';
import type { PageSourceElement, PageSourceElementsMap } from '../../model/page/page-source.ts';

interface OpenElement {
  id: string;
  xpath: string;
  element?: PageSourceElement;
  /** By tag, how many children there have been. */
  counts: Map<string, number>;
  childCount: number;
}

/** What stands around the screen's own elements, by what it is in their XPaths. */
const wrappers: Readonly<Record<string, string>> = { hierarchy: '/hierarchy', AppiumAUT: '' };
const corners = /\[(-?\d+),(-?\d+)\]\[(-?\d+),(-?\d+)\]/;

function rectangleOf({ bounds, x, y, width, height }: Record<string, string>) {
  const [, left, top, right, bottom] = corners.exec(bounds ?? '') ?? [];
  const numbers =
    bottom === undefined
      ? [x, y, width, height].map(Number)
      : [Number(left), Number(top), Number(right) - Number(left), Number(bottom) - Number(top)];
  const [atX, atY, wide, high] = numbers.map(number => (Number.isFinite(number) ? number : 0));
  return { x: atX!, y: atY!, width: wide!, height: high! };
}

/**
 * The elements of a screen by their ids, each with its place in numbers, its XPath and its relatives. Fails where there is
 * no element at all because the text is no XML.
 */
export function parsePageSource(source: string): PageSourceElementsMap {
  const elements: PageSourceElementsMap = {};
  const open: OpenElement[] = [{ id: '', xpath: '', counts: new Map(), childCount: 0 }];
  let problem: Error | undefined;

  const begin = ({ name, attributes }: SaxesTagPlain) => {
    const parent = open.at(-1)!;
    const position = (parent.counts.get(name) ?? 0) + 1;
    parent.counts.set(name, position);
    const index = parent.childCount++;
    const xpath = `${parent.xpath}/${name}[${position}]`;
    // A plain number would come before all other keys.
    const id = `${parent.id || 'e'}.${index}`;
    const common = { xpath, counts: new Map(), childCount: 0 };
    const wrapper = wrappers[name];
    if (wrapper !== undefined) {
      open.push({ ...common, id: parent.id, xpath: wrapper });
      return;
    }
    const parentId = parent.element && parent.id;
    const element: PageSourceElement = {
      ...attributes,
      type: attributes.type || attributes.class || name,
      xpath,
      ...rectangleOf(attributes),
      vornMetadata: { ...(parentId && { parentId }), childrenIds: [] },
    };
    parent.element?.vornMetadata.childrenIds.push(id);
    elements[id] = element;
    open.push({ ...common, id, element });
  };

  const parser = new SaxesParser();
  parser.on('opentag', begin);
  parser.on('closetag', () => void open.pop());
  // Apps put into their texts what no XML may hold; the elements are there all the same.
  parser.on('error', error => {
    problem ??= error;
  });
  parser.write(source).close();
  if (problem && !Object.keys(elements).length) throw problem;
  return elements;
}
