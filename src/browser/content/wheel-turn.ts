import { elementsAtPoint, membersOf } from '../../model/page/dom/index.ts';

/** Less is an icon. */
const smallestDrawing = 100 * 100;

interface Scroller {
  element: Element;
  left: number;
  top: number;
  /** Of all that is in it. */
  width: number;
}

/**
 * What a page does with the wheel. Scrolling needs no step: whatever is pressed next is scrolled to. Maps and drawings zoom
 * with it, or show another part, and no step holds that.
 */
export class WheelTurn {
  private readonly scrollers: Scroller[];
  /** Under the pointer, and where. */
  private readonly canvas: Element | undefined;
  private readonly box: DOMRect | undefined;
  private readonly couldScroll: boolean;

  constructor(private readonly event: WheelEvent) {
    const stack = elementsAtPoint(event.clientX, event.clientY);
    const larger = stack.filter(isLargerInside);
    this.couldScroll = larger.some(canScroll);
    this.scrollers = larger.filter(isPart).map(element => {
      const { scrollLeft: left, scrollTop: top, scrollWidth: width } = membersOf(element);
      return { element, left, top, width };
    });
    this.canvas = stack.find(each => membersOf(each).matches('canvas'));
    this.box = this.canvas && membersOf(this.canvas).getBoundingClientRect();
  }

  /** `hasChanged`: the page, otherwise than by scrolling. */
  hasEffect(hasScrolled: boolean, hasChanged: boolean): boolean {
    const { defaultPrevented: isTaken } = this.event;
    if (!hasScrolled) return isTaken || (hasChanged && !this.couldScroll);
    return this.scrollers.some(scroller => {
      const { scrollLeft, scrollTop, scrollWidth } = membersOf(scroller.element);
      const isZoomed = isTaken && scrollWidth !== scroller.width;
      const isSideways = scrollLeft !== scroller.left && (isTaken || this.isDrawnIn(scroller.element));
      const isDown = scrollTop !== scroller.top;
      const isChosen = isDown && hasChanged && isSnapping(scroller.element);
      return isZoomed || isSideways || isChosen || (isDown && this.isDrawnAnewFor(scroller.element));
    });
  }

  /** Few drawings hear of the pointer themselves. */
  private isDrawnIn(scroller: Element): boolean {
    const { clientX: x, clientY: y } = this.event;
    return [...membersOf(scroller).querySelectorAll('canvas, svg')].some(drawing => {
      const { left, top, right, bottom } = membersOf(drawing).getBoundingClientRect();
      const isThere = x >= left && x < right && y >= top && y < bottom;
      return isThere && areaOf(drawing) >= smallestDrawing;
    });
  }

  /** Grids are also drawn on a canvas that stays in its place, for whatever the list in it or over it is scrolled to. */
  private isDrawnAnewFor(scroller: Element): boolean {
    const { canvas, box } = this;
    if (!canvas?.isConnected) return false;
    const { left, top } = membersOf(canvas).getBoundingClientRect();
    const share = areaOf(canvas) / areaOf(scroller);
    return left === box!.left && top === box!.top && share > 1 / 2 && share < 2;
  }
}

function areaOf(element: Element): number {
  const { width, height } = membersOf(element).getBoundingClientRect();
  return width * height;
}

/** As wheels do on which a time is chosen. */
const isSnapping = (element: Element): boolean => getComputedStyle(element).scrollSnapType !== 'none';

function isLargerInside(element: Element): boolean {
  const { scrollWidth, scrollHeight, clientWidth, clientHeight } = membersOf(element);
  return scrollWidth > clientWidth + 1 || scrollHeight > clientHeight + 1;
}

const isPart = (element: Element): boolean =>
  element !== document.scrollingElement && element !== document.body;

const canScroll = (element: Element): boolean =>
  element === document.scrollingElement || /auto|scroll/.test(getComputedStyle(element).overflow);
