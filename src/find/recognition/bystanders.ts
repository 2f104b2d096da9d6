import {
  getInputLabelFromElement,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
} from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { once } from '../selectors/once.ts';
import { isState, readLooks } from './element/looks.ts';
import { isTextOfOthers } from './element/own-values.ts';
import { controls } from './element/parts.ts';
import { wordsOfDrawing } from './element/pictures.ts';
import type { Root } from './element/relatives.ts';
import { areNested } from './element/surroundings.ts';
import { findRow } from './rows/find-row.ts';
import { childrenOfTag } from './rows/lists.ts';
import { areInLine } from './values/labels.ts';
import { fields } from './words/texts.ts';
import { toShort } from './words/words.ts';

/** On each side of the element, and of those that are called alike wherever they stand. */
const mostBeside = 25;
const mostAlike = 40;
/** More of one tag, or more that say the same, are not counted. */
const mostOfTag = 1000;
const mostToCount = 100;
const longestText = 60;
const many = '+';
/** Or next to it, with nothing said between them. */
const inItsRow = '!';

/**
 * Who was there when the element was recorded, in short marks: its own and those of its neighbours, then those it could be
 * taken for, with how many look so, and whether they share its row: "k3f9/1x2b/77ab 1x2b!*4 77ab". "k3f9+5" stands in a line of five.
 */
export function bystandersOf(element: Element, alike: readonly Element[]): string | undefined {
  const root = maybeGetRootNode(element) as Root;
  const read = once(markOf);
  const countLike = createCounter(root, read);
  const [before, after] = besideOf(element, root, mostBeside);
  const at = alike.indexOf(element);
  const near = alike.slice(Math.max(0, at - mostAlike / 2)).slice(0, mostAlike);
  const others = [...before, ...after, ...near].filter(other => !areNested(other, element));
  if (!others.length) return undefined;
  const row = findRow(parentElementOf(element));
  const marks = Array.from(new Set(others), other => {
    const count = countLike(other) - Number(read(other) === read(element));
    const isNext =
      (other === before[0] && isNothingBetween(other, element)) ||
      (other === after[0] && isNothingBetween(element, other));
    const sharesRow = isNext || (row && membersOf(row).contains(other));
    return `${read(other)}${sharesRow ? inItsRow : ''}${count > 1 ? `*${count > mostToCount ? many : count}` : ''}`;
  });
  const mates = matesOf(element);
  const isInLine = mates.some(mate => mate !== element && read(mate) === read(element));
  const own = `${read(element)}${isInLine ? `+${mates.length}` : ''}`;
  const around = [before, after].map(side => toShort(side.map(read).join()));
  return [[own, ...around].join('/'), ...new Set(marks)].join(' ');
}

/**
 * One that was there already: it does not look as the recorded element did, or stands in a line of equal ones that has become
 * shorter.
 */
export function isBystander({ bystanders, namesakes }: ElementSelector, found: Element): boolean {
  if (!bystanders) return false;
  const [, own, count = 0] = /^(\w*)(?:\+(\d+))?/.exec(bystanders)!;
  const mark = markOf(found);
  if (mark === own) return matesOf(found).length < Number(count);
  return readOthers(bystanders, mark).length > 0 || (wasInnermost(namesakes) && saysSameInside(found));
}

/** Of boxes in boxes that say the same, the pointer met the last one. */
const wasInnermost = (namesakes = ''): boolean => /^(?!1\/)(\d+)\/\1\/1\/1$/.test(namesakes);

const saysSameInside = (box: Element): boolean =>
  Array.from(membersOf(box).children).some(part => startOfText(part) === startOfText(box));

/** In a column that stays in view there is nothing between them, and each has a line of its own. */
function isNothingBetween(first: Element, second: Element): boolean {
  const isBeside = parentElementOf(first) === parentElementOf(second) || areInLine(first, second);
  if (!isBeside) return false;
  const between = document.createRange();
  between.setStartAfter(first);
  between.setEndBefore(second);
  return !between.toString().trim();
}

/** Itself, and what stands beside it in the same tag. */
const matesOf = (element: Element): Element[] =>
  childrenOfTag(parentElementOf(element), membersOf(element).localName);

/**
 * Whether all that look like the found one were there beside the recorded one. Of several that look the same, another one
 * may be missing: then it takes a sure sign, or the old neighbours.
 */
export function wasThereBeside(
  { bystanders = '' }: ElementSelector,
  found: Element,
  isSure = (_isToldByRow: boolean): boolean => false,
): boolean {
  const mark = markOf(found);
  const remembered = readOthers(bystanders, mark);
  if (!remembered.length) return false;
  const root = maybeGetRootNode(found) as Root;
  const [, counted = '1'] = remembered[0]!.split('*');
  const [own = '', ...neighbours] = bystanders.split(' ')[0]!.replace(/\+\d+/, '').split('/');
  if (counted === many) return mark !== own;
  if (createCounter(root, markOf)(found) > Number(counted)) return false;
  if (mark !== own) return true;
  if (isSure(!remembered.some(other => other.includes(inItsRow)))) return false;
  const now = besideOf(found, root, mostBeside).map(side => toShort(side.map(markOf).join()));
  return now.some((next, side) => next !== neighbours[side]);
}

export const looksAsBefore = ({ bystanders = '' }: ElementSelector, found: Element): boolean =>
  !bystanders || /^\w*/.exec(bystanders)![0] === markOf(found);

/** Then its row does not tell which of them it was. */
export function sharedRowWithEqual({ bystanders = '', namesakes, icon_id }: ElementSelector): boolean {
  const [own = ''] = /^\w*/.exec(bystanders)!;
  const [equal] = readOthers(bystanders, own).filter(other => other.includes(inItsRow));
  // Marks leave out the lines of a drawing, and each row has but one drawn like this.
  const [, others] = equal?.split('*') ?? [];
  const isDrawnOtherwise = icon_id && 2 * Number(namesakes?.split('/')[1]) <= Number(others) + 1;
  return equal !== undefined && !isDrawnOtherwise;
}

const readOthers = (bystanders: string, mark: string): string[] =>
  bystanders
    .split(' ')
    .slice(1)
    .filter(other => /^\w*/.exec(other)![0] === mark);

/** What can be pressed or filled in before the element and after it, the nearest first. */
function besideOf(element: Element, root: Root, most: number): [Element[], Element[]] {
  const tag = CSS.escape(membersOf(element).localName);
  const all = Array.from(membersOf(root).querySelectorAll(`${controls}, ${tag}`));
  const at = all.indexOf(element);
  const walk = (step: number) => {
    const found: Element[] = [];
    for (let next = at + step; all[next] && found.length < most; next += step) {
      if (isDrawn(all[next]!) && !areNested(all[next]!, element)) found.push(all[next]!);
    }
    return found;
  };
  return [walk(-1), walk(1)];
}

/** How many look like an element, itself included. Only those that say the same have to be looked at. */
function createCounter(root: Root, read: (element: Element) => string): (element: Element) => number {
  const sayingIn = once((tag: string) => {
    const ofTag = Array.from(membersOf(root).querySelectorAll(CSS.escape(tag)));
    return ofTag.length > mostOfTag ? undefined : Map.groupBy(ofTag, startOfText);
  });
  return element => {
    const saying = sayingIn(membersOf(element).localName);
    const sayingSo = saying?.get(startOfText(element)) ?? [];
    if (!saying || sayingSo.length > mostToCount) return Number.POSITIVE_INFINITY;
    return sayingSo.filter(other => read(other) === read(element) && isDrawn(other)).length;
  };
}

const isDrawn = (element: Element): boolean => membersOf(element).getClientRects().length > 0;

const names = ['role', 'type', 'aria-label', 'title', 'alt', 'placeholder'];
const codes = ['id', 'name', 'href', 'for'];

/** How an element looks to people and to its makers, as a short number. Counters and states come and go. */
function markOf(element: Element): string {
  const { localName, getAttribute } = membersOf(element);
  const read = (name: string) => getAttribute.call(element, name) ?? '';
  const text =
    startOfText(element) || (membersOf(element).matches(fields) && getInputLabelFromElement(element));
  const drawn = [
    ...readLooks(element),
    ...(text || isTextOfOthers(element) ? [] : wordsOfDrawing(element).split(' ')),
  ];
  const called = codes.map(name => read(name).replace(/\d+/g, ''));
  const looks = drawn.filter(name => !isState(name));
  return toShort([localName, text, ...names.map(read), ...called, ...looks].join('|'));
}

/** What is written or chosen there comes and goes. */
function startOfText(element: Element): string {
  if (isTextOfOthers(element)) return '';
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  let text = '';
  while (text.length < longestText && texts.nextNode()) text += (texts.currentNode as Text).data.trim();
  return text.slice(0, longestText);
}
