import { createXPathFromElement, getElementByXpath } from '../../../model/page/dom/index.ts';

/** Where an element stands: in which row of which list, and on which way into the row. */
interface Place {
  element: Element;
  list: string;
  row: string;
  way: number[];
}

/**
 * The elements that a picked one was found among, by the paths that they had then. While the user says which of them was
 * meant, the page goes on: it puts new rows above them, or draws all rows anew.
 */
export class MarkedElements {
  private readonly places = new Map<string, Place>();

  constructor(xpaths: readonly string[]) {
    const found = xpaths.flatMap(xpath => {
      const element = getElementByXpath(xpath);
      return element ? [{ xpath, element }] : [];
    });
    let list = found[0]?.element.parentElement;
    while (list && !found.every(({ element }) => list!.contains(element.parentElement)))
      list = list.parentElement;
    if (!list) return;
    const listPath = createXPathFromElement(list);
    for (const { xpath, element } of found) {
      const way: number[] = [];
      let row = element;
      for (; row.parentElement !== list; row = row.parentElement!) way.unshift(positionOf(row));
      this.places.set(xpath, { element, list: listPath, row: row.textContent, way });
    }
  }

  /** Another text whenever one of them has moved. */
  place(): string {
    return [...this.places.keys()]
      .map(xpath => {
        const { x, y, width, height } = this.find(xpath)?.getBoundingClientRect() ?? {};
        return [x, y, width, height];
      })
      .join();
  }

  /** Nothing for one that has gone. */
  find(xpath: string): Element | undefined {
    const place = this.places.get(xpath);
    if (!place || place.element.isConnected) return place?.element;
    const rows = [...(getElementByXpath(place.list)?.children ?? [])];
    const row = rows.find(({ textContent }) => textContent === place.row);
    const element = place.way.reduce<Element | undefined>((at, position) => at?.children[position], row);
    if (element) place.element = element;
    return element;
  }
}

const positionOf = (element: Element): number => [...element.parentElement!.children].indexOf(element);
