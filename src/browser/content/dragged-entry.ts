import { parentElementOf } from '../../model/page/dom/index.ts';
import { elementsAtPoint } from './elements-at-point.ts';

/** An element's place in its parent may change by rounding. */
const smallestMovePixels = 4;

export interface DropTarget {
  element: Element;
  /** Not only a place around the dragged entry, or one that the page keeps free for it. */
  isOther: boolean;
}

interface Place {
  element: Element;
  x: number;
  y: number;
  /** With the element itself, in their order. */
  siblings: Element[];
}

/** What the pointer takes along once something is dragged: of a list often the whole entry around its handle. */
export class DraggedEntry {
  private readonly places: Place[] = [];

  constructor(private readonly source: Element) {
    for (let at: Element | null = source; at && at !== document.body; at = parentElementOf(at)) {
      const [x, y] = placeInParent(at);
      this.places.push({ element: at, x, y, siblings: [...(at.parentElement?.children ?? [])] });
    }
  }

  /** What the entry would be dropped on there. */
  targetAt(x: number, y: number): DropTarget | undefined {
    const entry = this.findMoved();
    const text = entry.textContent?.trim();
    const around = this.places.map(({ element }) => element);
    const stacked = elementsAtPoint(x, y).filter(element => !entry.contains(element));
    const other = stacked.find(element => {
      if (around.includes(element) || element === document.body || element.localName === 'html') return false;
      const isFree = element.parentElement === entry.parentElement && !element.childNodes.length;
      // Pages also let a likeness of the entry follow the pointer.
      const isLikeness = text !== '' && element.textContent?.trim() === text;
      return !isFree && !isLikeness;
    });
    const element = other ?? stacked[0];
    return element && { element, isOther: other !== undefined };
  }

  /** A path to the element as it was before the drag: meanwhile lists change their order. */
  pathBefore(element: Element, path: string): string {
    const steps = path.split('/');
    for (let at: Element | null = element; at && steps.length > 1; at = parentElementOf(at)) {
      const { localName } = at;
      const siblings = this.places.find(place => place.siblings.includes(at!))?.siblings;
      const last = steps.pop()!;
      if (!siblings) continue;
      const place = siblings.filter(each => each.localName === localName).indexOf(at) + 1;
      const inside = path.slice(steps.join('/').length + 1 + last.length);
      return `${steps.join('/')}/${last.replace(/\[\d+\]$/, `[${place}]`)}${inside}`;
    }
    return path;
  }

  private findMoved(): Element {
    const moved = this.places.findLast(({ element, x, y }) => {
      const [nowX, nowY] = placeInParent(element);
      return Math.hypot(nowX - x, nowY - y) > smallestMovePixels;
    });
    return moved?.element ?? this.source;
  }
}

/** Scrolling changes nothing of it. */
function placeInParent(element: Element): [x: number, y: number] {
  const { left, top } = element.getBoundingClientRect();
  const { parentElement: parent } = element;
  if (!parent) return [left, top];
  const around = parent.getBoundingClientRect();
  return [left - around.left + parent.scrollLeft, top - around.top + parent.scrollTop];
}
