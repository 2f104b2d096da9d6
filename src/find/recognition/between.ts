import { getInputLabelFromElement, maybeGetRootNode, membersOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { toShort } from './bystanders.ts';
import { controls } from './parts.ts';
import type { Root } from './relatives.ts';
import { once } from './row-lists.ts';
import { fields } from './row-texts.ts';
import { areNested } from './surroundings.ts';
import { splitWords } from './words.ts';

/** On each side. */
const mostBeside = 8;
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

/** In the order of the page. What only holds others is none of them, nor what nobody is meant to reach. Empty where they are too many. */
export function readLine(root: Root): Element[] {
  const all = Array.from(membersOf(root).querySelectorAll(`:is(${controls}):not([aria-hidden=true])`));
  if (all.length > mostInLine) return [];
  return all.filter(
    (each, at) =>
      !(all[at + 1] && membersOf(each).contains(all[at + 1]!)) && membersOf(each).getClientRects().length > 0,
  );
}

function besideIn(
  line: readonly Element[],
  element: Element,
  read: (element: Element) => string,
): [string[], string[]] {
  const at = line.indexOf(element);
  const isBefore = (each: Element) =>
    (membersOf(element).compareDocumentPosition(each) & Node.DOCUMENT_POSITION_PRECEDING) !== 0;
  const end = at < 0 ? line.findLastIndex(each => !areNested(each, element) && isBefore(each)) + 1 : at;
  const start = at < 0 ? line.findIndex((each, place) => place >= end && !areNested(each, element)) : at + 1;
  const before = line.slice(Math.max(0, end - mostBeside), end).reverse();
  const after = start < 0 ? [] : line.slice(start, start + mostBeside);
  return [toMarks(before), toMarks(after)];

  function toMarks(side: Element[]): string[] {
    return [...side.map(read), ...(side.length < mostBeside ? [endOfPage] : [])];
  }
}

function markOf(element: Element): string {
  const { matches, textContent, getAttribute } = membersOf(element);
  const isField = matches.call(element, fields);
  const said = isField ? getInputLabelFromElement(element) : textContent?.trim().slice(0, longestName);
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
