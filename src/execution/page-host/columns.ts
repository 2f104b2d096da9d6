import { nextFrame, shownIn } from '../../model/page/dom/index.ts';

const highestColumnPixels = 400;
/** Until it sets out, and for what the page does once it has arrived. */
const stillMs = 120;
const longestMs = 1_000;

function columnAround(pressed: Element): Element | undefined {
  for (let at = shownIn(pressed); at && at !== document.scrollingElement; at = shownIn(at)) {
    const isScrolled = at.scrollHeight > at.clientHeight + 1 && at.clientHeight > 0;
    if (isScrolled && /auto|scroll/.test(getComputedStyle(at).overflowY))
      return at.clientHeight <= highestColumnPixels ? at : undefined;
  }
  return undefined;
}

/** Columns of hours and of dates bring what was pressed to their middle, and take it only there. */
export async function awaitColumn(pressed: Element, pressedAt: number): Promise<void> {
  const column = pressed.getClientRects().length ? columnAround(pressed) : undefined;
  if (!column) return;
  let { scrollTop: last } = column;
  let movedAt = pressedAt;
  const until = pressedAt + longestMs;
  for (let now = performance.now(); now < until && now - movedAt < stillMs; now = performance.now()) {
    await nextFrame();
    if (column.scrollTop !== last) movedAt = performance.now();
    last = column.scrollTop;
  }
}
