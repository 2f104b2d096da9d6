import { getInputLabelFromElement, maybeGetRootNode, membersOf, textIn } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { once } from '../selectors/once.ts';
import { controls, partOf } from './element/parts.ts';
import { isNamesake, type Relative, type Root } from './element/relatives.ts';
import { areNested } from './element/surroundings.ts';
import { fields } from './words/texts.ts';
import { splitWords, toShort } from './words/words.ts';

/** On each side. */
const mostBeside = 8;
/** So many on each side tell where it stood. */
const mostInGap = 2;
const longestName = 60;
/** To read what each of more is called takes long. */
const mostInLine = 2000;
const nameless = '-';
const endOfPage = '^';

/**
 * What the element stood between, however all that was drawn: the names of what can be pressed or filled in before it and
 * after it, the nearest first, in short marks: "k3f 1x2 ^/- 77a".
 */
export function neighboursInLine(element: Element): string | undefined {
  const line = readLine(maybeGetRootNode(element) as Root);
  const sides = besideIn(line, element, markOf).map(side => side.join(' '));
  return line.length ? sides.join('/') : undefined;
}

export const bothSides = 2;

/** Whether it still stands between the nearest two on each side, as far as they are in the page. */
export const isBetween = (recorded: ElementSelector, element: Element): boolean =>
  countSides(recorded, element, 2) === bothSides;

/** Whether all that it stood between stands elsewhere now. */
export const standsElsewhere = (recorded: ElementSelector, element: Element): boolean =>
  countSides(recorded, element) === 0;

/** Where nothing was recorded, nothing speaks against it. */
function countSides(recorded: ElementSelector, element: Element, fewest?: number): number {
  const line = recorded.stood_between ? readLine(maybeGetRootNode(element) as Root) : [];
  return line.length ? createLineComparison(recorded, line, fewest)(element) : bothSides;
}

/** On how many sides the nearest of them that are still in the page stand as near to this one. */
export function createLineComparison(
  { stood_between = '' }: ElementSelector,
  line: readonly Element[],
  fewest = 1,
): (element: Element) => number {
  const sides = stood_between.split('/').map(side => side.split(' '));
  const read = once(markOf);
  const isThere = once((mark: string) => mark === endOfPage || line.some(each => read(each) === mark));
  const known = sides.map(side =>
    [...side.keys()].filter(place => side[place] !== nameless && isThere(side[place]!)).slice(0, fewest),
  );
  return element => {
    const now = besideIn(line, element, read);
    return known.filter(
      (places, side) => places.length && places.every(place => now[side]![place] === sides[side]![place]),
    ).length;
  };
}

/** Whether it has left a gap: what stood next to it on each side stands together now, and not around the found one. */
export function hasLeftGap(recorded: ElementSelector, root: Root, found: Relative): boolean {
  const { stood_between = '' } = recorded;
  // Text stands in no line.
  const line = stood_between && partOf(recorded) !== 'shown' ? readLine(root) : [];
  const marks = line.map(markOf);
  const name = isNamesake(found) ? markOf(found.element) : undefined;
  const [before, after] = stood_between.split('/').map(side => {
    const left = side.split(' ').filter(mark => [nameless, endOfPage, ...marks].includes(mark));
    const telling = [...left.keys()].filter(place => ![nameless, name].includes(left[place]!));
    return left.slice(0, (telling[mostInGap - 1] ?? telling.at(-1) ?? -1) + 1);
  });
  if (!before?.length || !after?.length) return false;
  const all = [endOfPage, ...marks, endOfPage];
  const isAround = ([end, start]: Gap) =>
    before.every((mark, at) => mark === all[end - at]) &&
    after.every((mark, at) => mark === all[start + 1 + at]);
  const place = placeIn(line, found.element);
  // Of several side by side, each of them may have left it.
  const isBesideFound = (gap: number) =>
    marks.slice(Math.min(gap, place[0]), Math.max(gap, place[1])).every(mark => mark === name);
  return !isAround(place) && [...all.keys()].some(gap => isAround([gap, gap]) && !isBesideFound(gap));
}

/** Where the part of the line before an element ends, and where the one after it starts. */
type Gap = [end: number, start: number];

/** In the order of the page. What only holds others is none of them, nor what nobody is meant to reach. Empty where they are too many. */
export function readLine(root: Root): Element[] {
  const all = Array.from(membersOf(root).querySelectorAll(`:is(${controls}):not([aria-hidden=true])`));
  if (all.length > mostInLine) return [];
  return all.filter(
    (each, at) =>
      !(all[at + 1] && membersOf(each).contains(all[at + 1]!)) && membersOf(each).getClientRects().length > 0,
  );
}

function placeIn(line: readonly Element[], element: Element): Gap {
  const at = line.indexOf(element);
  if (at >= 0) return [at, at + 1];
  const isBefore = (each: Element) =>
    (membersOf(element).compareDocumentPosition(each) & Node.DOCUMENT_POSITION_PRECEDING) !== 0;
  const end = line.findLastIndex(each => !areNested(each, element) && isBefore(each)) + 1;
  const start = line.findIndex((each, place) => place >= end && !areNested(each, element));
  return [end, start < 0 ? line.length : start];
}

function besideIn(
  line: readonly Element[],
  element: Element,
  read: (element: Element) => string,
): [string[], string[]] {
  const [end, start] = placeIn(line, element);
  const before = line.slice(Math.max(0, end - mostBeside), end).reverse();
  const after = line.slice(start, start + mostBeside);
  return [toMarks(before), toMarks(after)];

  function toMarks(side: Element[]): string[] {
    return [...side.map(read), ...(side.length < mostBeside ? [endOfPage] : [])];
  }
}

function markOf(element: Element): string {
  const { matches, getAttribute } = membersOf(element);
  const isField = matches.call(element, fields);
  const said = isField ? getInputLabelFromElement(element) : textIn(element).trim().slice(0, longestName);
  const attributes = ['aria-label', 'title', 'placeholder', ...(isField ? [] : ['alt'])];
  const names = [said, ...attributes.map(name => getAttribute.call(element, name))];
  const [name = ''] = names.map(each => splitWords(each ?? '').join(' ')).filter(Boolean);
  return name ? toShort(name).slice(0, 3) : nameless;
}

/** Whether it was there as somebody else. */
export function wasBeside({ stood_between = '' }: ElementSelector, element: Element): boolean {
  const mark = markOf(element);
  return mark !== nameless && stood_between.split(/[ /]/).includes(mark);
}
