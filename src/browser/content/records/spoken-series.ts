import { getTextsBeside, membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import { called, hasWords, type SpokenNames, shortName, wordsIn } from './given-names.ts';
import { nameOfField } from './spoken-owners.ts';

const fewestAlike = 3;
/** Each may lie in a box of its own. */
const mostBoxes = 3;
const widestDigit = 64;
const smallestList = 60;
const mostBoxesOut = 7;

export const isAlike = (one: Element, other: Element): boolean => {
  const { classList } = membersOf(one);
  const sharesClass =
    !classList.length || [...classList].some(name => membersOf(other).classList.contains(name));
  return one.localName === other.localName && sharesClass;
};

/** With the part itself. */
export const alikeBeside = (part: Element): Element[] =>
  [...membersOf(parentElementOf(part) ?? part).children].filter(each => isAlike(part, each));

/** A code is written into some fields, of which each takes one digit and says the same of itself. */
export function digitOfCode(field: Element): SpokenNames | undefined {
  const { maxLength } = field as HTMLInputElement;
  const isNarrow = membersOf(field).getBoundingClientRect().width <= widestDigit;
  if (maxLength !== 1 || !isNarrow) return undefined;
  let part: Element | null = field;
  for (let level = 0; part && level < mostBoxes; level++, part = parentElementOf(part)) {
    const alike = alikeBeside(part);
    if (alike.length < fewestAlike) continue;
    const fields = alike.map(each => (each.matches('input') ? each : each.querySelector('input')));
    const names = fields.map(each => each && nameOfField(each)).filter(each => each);
    if (new Set(names).size > 1) return undefined;
    const before = getTextsBeside(fields[0] ?? field, document.body).before?.data;
    const place = { spoken_kind: 'text field', spoken_place: String(alike.indexOf(part) + 1) };
    return { ...place, ...called(names[0] ?? shortName(before)) };
  }
  return undefined;
}

/** What is written along the axis of a chart, below the bar or before it: a word first, as others count. */
export function nameOnAxis(bar: Element): string | undefined {
  const drawing = bar instanceof SVGElement && bar.ownerSVGElement;
  if (!drawing || alikeBeside(bar).length < fewestAlike) return undefined;
  const { left, right, top, bottom } = bar.getBoundingClientRect();
  const texts = [...drawing.querySelectorAll('text')].map(text => {
    const box = text.getBoundingClientRect();
    const [x, y] = [(box.left + box.right) / 2, (box.top + box.bottom) / 2];
    const gap = x >= left && x <= right ? box.top - bottom : y >= top && y <= bottom ? left - box.right : -1;
    return { name: shortName(text.textContent), gap };
  });
  const beside = texts.filter(({ name, gap }) => name && gap >= 0).sort((one, other) => one.gap - other.gap);
  return (beside.find(({ name }) => /\p{L}/u.test(name!)) ?? beside[0])?.name;
}

/** Of a list of cards that stands beside others, what is written over it. */
export function headOfCards(list: Element): string | undefined {
  const cards = [...membersOf(list).children];
  const isList = cards.every(each => isAlike(cards[0]!, each) && !each.matches('td, th, option'));
  const column = parentElementOf(list);
  const isOneOfSeveral = column && column !== document.body && alikeBeside(column).length > 1;
  const { width, height } = membersOf(list).getBoundingClientRect();
  const hasRoom = list instanceof HTMLElement && Math.min(width, height) >= smallestList;
  if (!hasRoom || !isList || cards.length === 1 || !isOneOfSeveral) return undefined;
  const { before } = getTextsBeside(list, column);
  return shortName(before?.data);
}

/** What stands right after a box to tick, before there is another one. */
export function wordsAfter(box: Element): string | undefined {
  for (let next = box.nextSibling; next; next = next.nextSibling) {
    if (next instanceof Element && (next.matches('input, br') || next.querySelector('input')))
      return undefined;
    if (hasWords(next.textContent)) return shortName(next.textContent);
  }
  return undefined;
}

/** What is chosen first in the line of fields that something stands in: a filter has one for each rule. */
export function choiceBeside(element: Element): string | undefined {
  let part = parentElementOf(element);
  for (let level = 0; part && level < mostBoxes; level++, part = parentElementOf(part)) {
    const list = part.querySelector('select');
    if (!list || list === element) continue;
    return alikeBeside(part).length > 1 ? shortName(list.selectedOptions[0]?.text) : undefined;
  }
  return undefined;
}

const daysOfMonth = 28;
const year = /\b(?:19|20)\d\d\b/;

/** Days of a calendar say nothing but their number. The month stands over them. */
export function monthOf(day: Element): string | undefined {
  let part: Element | null = parentElementOf(day);
  const isNumber = (text: string | null) => /^\s*\d{1,2}\s*$/.test(text ?? '');
  for (let level = 0; part && level < mostBoxesOut; level++, part = parentElementOf(part)) {
    const texts = document.createTreeWalker(part, NodeFilter.SHOW_TEXT);
    let count = 0;
    let head: Element | null = null;
    while (texts.nextNode()) {
      const { data, parentElement } = texts.currentNode as Text;
      if (isNumber(data)) count++;
      else if (year.test(data)) head ??= parentElement;
    }
    if (!head) continue;
    const named = /\p{L}|\d\D+\d/u.test(head.textContent) ? head : parentElementOf(head);
    return count >= daysOfMonth ? shortName(named && wordsIn(named)) : undefined;
  }
  return undefined;
}
