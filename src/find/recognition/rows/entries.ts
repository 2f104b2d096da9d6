import { membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';
import { isCondition } from '../words/conditions.ts';
import { isDate, isDay } from '../words/dates.ts';
import { isMeasure, isRecordNumber } from '../words/kinds-of-text.ts';
import { buttons, rowsByRole, textsIn } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import { childrenOfTag } from './lists.ts';
import { lastingClassesOf } from './next-row.ts';

/** Entries of a list have no more, and are no longer. */
const mostLines = 12;
const longestEntry = 1000;
const mostLevels = 7;
const mostLevelsInLine = 3;
const mostBeside = 4;

/**
 * An entry of a list may have several lines, each in a row of its own: what can be done with it stands in one of them, and in
 * the same line of the next entry.
 */
export function findEntryAround(line: Element): Element | undefined {
  const lines = linesBeside(line);
  if (lines.length < 2) return undefined;
  const offered = offeredIn(line);
  if (!offered.length || lines.some(other => other !== line && offersSome(other, offered))) return undefined;
  const path: number[] = [];
  let part = line;
  for (let level = 0; level < mostLevels; level++) {
    const parent = parentElementOf(part);
    if (!parent || textIn(parent).length > longestEntry) return undefined;
    path.unshift(Array.prototype.indexOf.call(membersOf(parent).children, part));
    part = parent;
    const isLikeIt = (other: Element) => {
      const its = path.reduce<Element | undefined>((at, index) => at && membersOf(at).children[index], other);
      return its && offersSome(its, offered) && linesBeside(its).length === lines.length;
    };
    if (someBeside(part).some(isLikeIt)) return part;
  }
  return undefined;
}

/**
 * Lines of an entry may have nothing around them: then those that stand between two with the same button belong to one, and
 * each of them is made otherwise.
 */
export function linesOfEntry(line: Element): Element[] {
  const offered = offeredIn(line);
  const list = parentElementOf(line);
  if (!offered.length || !list) return [line];
  const isFirstAgain = (other: Element) => offersSome(other, offered);
  const [before, after] = [
    linesUntil(line, 'previousElementSibling'),
    linesUntil(line, 'nextElementSibling'),
  ];
  const [count, another = count] = [before, after].flatMap(({ next, lines }) => (next ? lines.length : []));
  if (!count || another !== count) return [line];
  // The last entry of the list tells which of its lines has the button.
  let behind = 0;
  let last = membersOf(list).lastElementChild;
  while (last && behind <= count && !isFirstAgain(last))
    [last, behind] = [membersOf(last).previousElementSibling, behind + 1];
  if (behind > count) return [line];
  const entry = [
    ...before.lines.slice(0, count - behind).toReversed(),
    line,
    ...after.lines.slice(0, behind),
  ];
  const others = entry.filter(each => each !== line);
  const isOther = (each: Element) => mouldOf(each) !== mouldOf(line) || saysOtherKinds(each, line, count + 1);
  // Two people in a list are two, whoever of them has the button.
  const areLines = membersOf(line).matches(rowsByRole) ? others.every(isOther) : others.some(isOther);
  const isEntry = areLines && !isOther((before.next ?? after.next)!);
  return isEntry ? entry : [line];

  function linesUntil(start: Element, side: 'previousElementSibling' | 'nextElementSibling') {
    const lines: Element[] = [];
    let next = membersOf(start)[side];
    while (next && !isFirstAgain(next) && lines.length <= mostLines) {
      lines.push(next);
      next = membersOf(next)[side];
    }
    return { lines, next: lines.length > mostLines ? null : next };
  }
}

/** Where no line is built like the one beside it, and so none is a row. */
export function linesAround(element: Element): Element[] {
  let part = parentElementOf(element);
  for (let level = 0; part && level < mostLevelsInLine; level++, part = parentElementOf(part)) {
    if (membersOf(part).localName === 'body' || membersOf(part).childElementCount > mostLines) break;
    const lines = linesOfEntry(part);
    if (lines.length > 1) return lines;
  }
  return [];
}

/** What can be done there is no part of how it is made: not each row offers the same. */
const mouldOf = (line: Element): string => {
  const { localName, children } = membersOf(line);
  const parts = Array.from(children).filter(each => !membersOf(each).matches(`a, ${buttons}`));
  const spans = parts.map(each => `${each.localName}${each.getAttribute('colspan') ?? ''}`);
  return [localName, ...lastingClassesOf(line), ...spans].join(' ');
};

/** Fewer lines may be alike by chance. */
const enoughToTell = 3;
const mostToCompare = 12;

/** Whether each so many lines something else is said in one of the columns: names in one line, sums in the next. */
function saysOtherKinds(line: Element, other: Element, step: number): boolean {
  const [own, its] = [line, other].map(each => {
    const lines = childrenOfTag(parentElementOf(each), membersOf(each).localName);
    const at = lines.indexOf(each);
    return lines
      .filter((_, place) => (place - at) % step === 0 && Math.abs(place - at) <= mostToCompare * step)
      .map(kindsIn);
  });
  const isApart = (column: number) => {
    const [kinds, others] = [own!, its!].map(lines => new Set(lines.map(line => line[column] ?? '')));
    const areEnough = Math.min(own!.length, its!.length) >= enoughToTell;
    return (
      ![...kinds!].some(kind => others!.has(kind)) && (areEnough || ![...kinds!, ...others!].every(isWording))
    );
  };
  return own![0]!.some((_, column) => isApart(column));
}

const wordings = ['word', 'words'];
const isWording = (kind: string): boolean => wordings.includes(kind);

/** What is said in each part of a line, besides what can be done there. */
const kindsIn = (line: Element): string[] => {
  const parts = Array.from(membersOf(line).children).filter(
    part => !membersOf(part).matches(`a, ${buttons}`),
  );
  return (parts.length ? parts : [line]).map(part => {
    const [text = ''] = Array.from(textsIn(part), ({ data }) => data.trim()).filter(Boolean);
    if (!text) return '';
    if (isRecordNumber(text)) return 'number';
    if (isMeasure(text)) return 'measure';
    if (isDay(text, part) || isDate(text, part)) return 'day';
    if (isCondition(text)) return 'condition';
    return splitWords(text).length > 1 ? 'words' : 'word';
  });
};

/** With itself; none in a list that is longer than any entry. */
function linesBeside(line: Element): Element[] {
  const list = parentElementOf(line);
  const isShort = list && membersOf(list).childElementCount <= mostLines;
  return isShort ? childrenOfTag(list, membersOf(line).localName) : [];
}

/** One entry may have a line more, and the next may not. */
function someBeside(part: Element): Element[] {
  const found: Element[] = [];
  for (const side of ['previousElementSibling', 'nextElementSibling'] as const) {
    let other = membersOf(part)[side];
    for (let count = 0; other && count < mostBeside; count++, other = membersOf(other)[side])
      if (membersOf(other).localName === membersOf(part).localName) found.push(other);
  }
  return found;
}

/** What can be done there: "button Delete". */
const offeredIn = (part: Element): string[] =>
  Array.from(
    membersOf(part).querySelectorAll(`a, ${buttons}`),
    each => `${each.localName} ${textIn(each).trim()}`,
  );

const offersSome = (part: Element, offered: readonly string[]): boolean =>
  offeredIn(part).some(each => offered.includes(each));
