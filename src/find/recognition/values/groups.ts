import { maybeGetRootNode, membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';
import { once } from '../../selectors/once.ts';
import { rowsBeside } from '../rows/lists.ts';
import { isName } from '../rows/names-in-lists.ts';
import { isCondition } from '../words/conditions.ts';
import { buttons, fields, headings, mentions, type Phrase, phrasesOf } from '../words/texts.ts';
import { areInLine } from './labels.ts';

/** Nobody looks further up for what a line stands under. */
const mostLevels = 8;
/** Cells that are about several lines. */
export const spanning = 'td[rowspan], th[rowspan]';
/** Few cells reach further down. */
const mostLines = 50;

export interface GroupReader {
  /** Whether it is one of several that are made alike and stand below the same head. */
  isBelowHead(part: Element): boolean;
  /** What stands over several lines and is about each: a heading, a line of its own, a cell beside all of them. */
  headsOver(element: Element): Element[];
  /** Those that it takes to tell the element from what is called the same under another head. */
  headsNeeded(element: Element, called: readonly Phrase[]): Element[];
  /** Whether a cell of an earlier line stands beside it: then its own cells stand further to the right. */
  isShifted(line: Element): boolean;
  /** The lines beside it that stand under the same head. */
  linesBeside(line: Element): Element[];
}

/** For many elements, as long as the page stands still. */
export function createGroupReader(): GroupReader {
  const headsIn = once(readHeads);
  const headOf = (part: Element) => {
    const parent = parentElementOf(part);
    return parent ? headsIn(parent).get(part) : undefined;
  };
  const hasSpans = once((list: Element) => membersOf(list).querySelector(spanning) !== null);
  const spansOver = once((part: Element) => {
    const list = membersOf(part).localName === 'tr' && parentElementOf(part);
    return list && hasSpans(list) ? cellsBeside(part) : [];
  });
  const headsOver = (element: Element) => {
    const heads: Element[] = [];
    let part: Element | null = element;
    for (let level = 0; part && level < mostLevels; level++, part = parentElementOf(part)) {
      const head = headOf(part);
      heads.push(...spansOver(part), ...(head ? [head] : []));
    }
    return heads;
  };
  const isElsewhere = (head: Element, called: readonly Phrase[]) => {
    const isLike = (other: Element) => other !== head && kindOf(other) === kindOf(head);
    const parts = [...new Set(likesOf(head).map(parentElementOf))].flatMap(list => [...headsIn(list!)]);
    return parts.some(([part, over]) => isLike(over) && mentions(part, called));
  };
  return {
    isBelowHead: part => {
      const head = headOf(part);
      const isLikeIt = (other: Element) => other !== part && kindOf(other) === kindOf(part);
      return Boolean(
        head && membersOf(part).className && !areInLine(head, part) && rowsBeside(part).some(isLikeIt),
      );
    },
    headsOver,
    headsNeeded: (element, called) =>
      headsOver(element).filter(head => membersOf(head).matches(spanning) || isElsewhere(head, called)),
    isShifted: line => spansOver(line).some(cell => parentElementOf(cell) !== line),
    linesBeside: line => {
      const [head, [span]] = [headOf(line), spansOver(line)];
      // The lines of a component may stand in nothing but its root.
      const list = membersOf(line).parentNode as ParentNode;
      return Array.from(membersOf(list).children).filter(
        other => kindOf(other) === kindOf(line) && headOf(other) === head && spansOver(other)[0] === span,
      );
    },
  };
}

const kindOf = (part: Element): string => {
  const { localName, className } = membersOf(part);
  return localName === 'tr' ? localName : `${localName}.${className}`;
};

/** Headings are alike wherever they stand, and so is what its maker calls the same. */
function likesOf(head: Element): Element[] {
  const { localName, className, matches } = membersOf(head);
  if (localName === 'tr' || !(className || matches.call(head, headings))) return [head];
  const root = membersOf(maybeGetRootNode(head) as ParentNode);
  return Array.from(root.querySelectorAll(CSS.escape(localName))).filter(
    other => membersOf(other).className === className,
  );
}

/** Of the parts of a list, each with the one that stands over it. */
function readHeads(list: Element): Map<Element, Element> {
  const heads = new Map<Element, Element>();
  const parts = membersOf(list).localName === 'tr' ? [] : Array.from(membersOf(list).children);
  let head: Element | undefined;
  for (const [at, part] of parts.entries()) {
    if (isHead(part, parts[at + 1])) head = part;
    else if (head) heads.set(part, head);
  }
  return heads;
}

function isHead(part: Element, next: Element | undefined): boolean {
  if (!next) return false;
  if (membersOf(part).matches(headings)) return !membersOf(next).matches(headings);
  const isLine = membersOf(part).localName === 'tr';
  if (isLine ? membersOf(part).childElementCount > 1 : kindOf(part) === kindOf(next)) return false;
  const offers = (each: Element) => membersOf(each).querySelector(buttons) !== null;
  const saysMore = phrasesOf(next).length > 1 || (offers(next) && !offers(part));
  return /\p{L}/u.test(textIn(part)) && phrasesOf(part, fields).length === 1 && saysMore;
}

function saysWhose(cell: Element): boolean {
  const text = textIn(cell).trim();
  return isName({ text }) && !isCondition(text);
}

/** The cells of this row, and of earlier ones, that reach further down, and say what all these lines are of. */
function cellsBeside(row: Element): Element[] {
  const cells: Element[] = [];
  let line: Element | null = row;
  for (let above = 0; line && above < mostLines; above++, line = membersOf(line).previousElementSibling) {
    const reaches = (cell: Element) =>
      Number(membersOf(cell).getAttribute('rowspan') ?? 1) > Math.max(above, 1);
    const [first, ...others] = Array.from(membersOf(line).children).filter(reaches);
    cells.push(...(first ? [first, ...others.filter(saysWhose)] : []));
  }
  return cells;
}
