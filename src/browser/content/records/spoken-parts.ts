import { elementsAtPoint, membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import { hasWords, shortName, shownName, wordsIn } from './given-names.ts';
import { wordsOfMakers } from './spoken-icons.ts';
import { isAlike } from './spoken-series.ts';

const mostBoxes = 3;
/** Something nearer to the middle of the whole than that share of its size is no edge of it. */
const middle = 0.25;
/** Between a line and what stands before it there may be another one. */
const besidePixels = 4;
/** A line is at least so many times as wide as it is high. */
const narrowestLine = 5;
const smallestPage = 1 / 4;

/** The nearest box that says something. */
function wholeOf(part: Element): Element | undefined {
  let whole = parentElementOf(part);
  for (let level = 1; whole && level < mostBoxes && !hasWords(wordsIn(whole)); level++)
    whole = parentElementOf(whole);
  const isPart = whole !== document.body && whole !== document.documentElement;
  return whole && isPart && hasWords(wordsIn(whole)) ? whole : undefined;
}

const boxOf = (element: Element): DOMRect => membersOf(element).getBoundingClientRect();

/** Where the pointer shows that something can be pulled larger: "right edge", "bottom right corner". */
export function edgeOf(handle: Element): SpokenEdge | undefined {
  const { cursor } = getComputedStyle(handle);
  if (!cursor.endsWith('-resize')) return undefined;
  const { left, top, width, height } = boxOf(handle);
  const [x, y] = [left + width / 2, top + height / 2];
  const before = membersOf(handle).previousElementSibling ?? parentElementOf(handle)?.previousElementSibling;
  const gap = (each: Element) => {
    const box = boxOf(each);
    return Math.min(...[x - box.left, x - box.right, y - box.top, y - box.bottom].map(Math.abs));
  };
  const [nearest] = [wholeOf(handle), before]
    .filter(each => each && edgeAt(each, x, y, cursor) !== undefined)
    .sort((one, other) => gap(one!) - gap(other!));
  return edgeAt(nearest, x, y, cursor);
}

/** The edge that somebody pulls where the handle comes to the pointer, whatever that is over. */
export function edgeUnderPointer(event: MouseEvent): SpokenEdge | undefined {
  const [handle] = event.composedPath();
  const cursor = handle instanceof Element ? getComputedStyle(handle).cursor : '';
  if (!cursor.endsWith('-resize')) return undefined;
  const { clientX: x, clientY: y } = event;
  const whole = elementsAtPoint(x, y).find(each => each !== handle && hasWords(wordsIn(each)));
  return edgeAt(whole, x, y, cursor);
}

/** Entries of a tree may draw a box of their own, which is ticked without choosing the entry. */
export function tickIn(entry: Element, event: MouseEvent): SpokenEdge | undefined {
  const [hit] = event.composedPath();
  const isTick =
    hit instanceof Element && !hasWords(hit.textContent) && wordsOfMakers(hit).includes('checkbox');
  const spoken_name = isTick ? shownName(entry) : undefined;
  return spoken_name ? { spoken_name, spoken_kind: 'checkbox' } : undefined;
}

export interface SpokenEdge {
  spoken_name: string;
  spoken_kind: string;
}

function edgeAt(
  whole: Element | null | undefined,
  x: number,
  y: number,
  cursor: string,
): SpokenEdge | undefined {
  const spoken_name = whole && shownName(whole);
  // Nobody calls a large part of the page by its first words.
  if (!spoken_name || spoken_name.endsWith('…')) return undefined;
  const { left, top, width, height } = boxOf(whole);
  if (!width || !height) return undefined;
  const [across, down] = [(x - left) / width - 0.5, (y - top) / height - 0.5];
  const isAcross = !/^(?:n|s|ns|row)-/.test(cursor);
  const isDown = !/^(?:e|w|ew|col)-/.test(cursor);
  const side = isAcross && Math.abs(across) > middle ? (across > 0 ? 'right' : 'left') : '';
  const end = isDown && Math.abs(down) > middle ? (down > 0 ? 'bottom' : 'top') : '';
  if (!side && !end) return undefined;
  return { spoken_name, spoken_kind: side && end ? `${end} ${side} corner` : `${side || end} edge` };
}

/** Of what lies over the words of something, to take hold of it. */
export function nameBelow(cover: Element): string | undefined {
  const whole = wholeOf(cover);
  if (!whole) return undefined;
  const { left, top, right, bottom } = boxOf(cover);
  const texts = document.createTreeWalker(whole, NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  let hasSome = false;
  while (texts.nextNode()) {
    range.selectNodeContents(texts.currentNode);
    const text = range.getBoundingClientRect();
    const isOver = text.left >= left && text.right <= right && text.top >= top && text.bottom <= bottom;
    if (text.width && !isOver) return undefined;
    hasSome ||= text.width > 0;
  }
  return hasSome ? shortName(wordsIn(whole)) : undefined;
}

/** What is written on a shape, and on no other that is a part of it, as in blocks that lie in each other. */
export function wordsOnShape(shape: Element): string | undefined {
  const group = shape instanceof SVGGraphicsElement && shape.closest('g');
  if (!group || group === shape) return undefined;
  const isOther = (part: Element | null) =>
    part !== group && [...(part?.children ?? [])].some(each => isAlike(shape, each));
  const { left, top, right, bottom } = shape.getBoundingClientRect();
  const texts = [...group.querySelectorAll('text')].filter(text => {
    for (let part: Element | null = text.parentElement; part && part !== group; part = part.parentElement)
      if (isOther(part)) return false;
    const box = text.getBoundingClientRect();
    const [x, y] = [(box.left + box.right) / 2, (box.top + box.bottom) / 2];
    return box.width > 0 && x > left && x < right && y > top && y < bottom;
  });
  return texts.length ? shortName(texts.map(text => text.textContent).join(' ')) : undefined;
}

/** Of a line on which things lie where they belong, what stands before it at the same height. */
export function headOfLine(line: Element): string | undefined {
  const { left, top, bottom, width, height } = boxOf(line);
  if (width < height * narrowestLine) return undefined;
  const isAsHigh = (each: Element) =>
    Math.abs(boxOf(each).top - top) <= besidePixels && Math.abs(boxOf(each).bottom - bottom) <= besidePixels;
  const head = elementsAtPoint(left - besidePixels, (top + bottom) / 2).find(
    each => isAsHigh(each) && !membersOf(each).contains(line),
  );
  return head && shortName(wordsIn(head));
}

/** A map, a board, the room in which everything lies. */
export function isLikePage(element: Element): boolean {
  const { left, top, right, bottom } = boxOf(element);
  const width = Math.min(right, innerWidth) - Math.max(left, 0);
  const height = Math.min(bottom, innerHeight) - Math.max(top, 0);
  return Math.min(width, height) > 0 && width * height >= innerWidth * innerHeight * smallestPage;
}
