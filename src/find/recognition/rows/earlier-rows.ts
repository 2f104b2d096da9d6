import {
  getTextAround,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
} from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { once } from '../../selectors/once.ts';
import { leadsNowhere } from '../element/codes.ts';
import { equalAround } from '../element/namesakes.ts';
import { partOf } from '../element/parts.ts';
import { findAlike, isNamesake, type Root } from '../element/relatives.ts';
import { createSearchForOwnPart } from '../element/surroundings.ts';
import { holds, type Phrase } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import { isQuestion } from './asked.ts';
import { createRowSearch } from './find-row.ts';
import { createListReader } from './lists.ts';
import { loneRowOf, namesOfLoneRow } from './lone-rows.ts';
import { createNameReader } from './names-in-lists.ts';
import { createNeighbourReader, neighboursOf } from './neighbours.ts';
import { createRowReader } from './split-rows.ts';
import type { RowComparison } from './verdict.ts';

/** So much of the text beside an element may be cut off. */
const mostAround = 110;
/** Some rows say a word more. */
const leeway = 1.5;
/** To read what each of more stands by takes long. */
const mostNamesakes = 300;

/**
 * Steps recorded earlier, and what stands in no list of its own, have only the text around the element. Whoever is called
 * the same now stands in the recorded row if the name of that is part of the text.
 */
export function createComparisonWithText(recorded: ElementSelector): (element: Element) => RowComparison {
  const { namesakes = '', text_before: before = '', text_after: after = '', href } = recorded;
  const isOneOfMany = Number(namesakes.split('/')[1]) > 1;
  const isEarlier = !recorded.page_language;
  const isLink = href !== undefined && !leadsNowhere(href);
  const isText = partOf(recorded) === 'shown' && recorded.text;
  const isTold = isOneOfMany ? !namesakes.endsWith(equalAround) : !isLink;
  if (!isTold || isText || !(before || after)) return () => 'same';

  const known = [before, after].map(splitWords);
  const isKnown = (phrase: Phrase) => known.some(words => holds(words, phrase));
  const findRow = createRowSearch();
  const listOf = createListReader(createRowReader());
  const nameReaderOf = once(createNameReader);
  const nameOfRowAround = (element: Element) => {
    const row = findRow(parentElementOf(element));
    return row ? nameReaderOf(listOf(row))(row, text => membersOf(element).contains(text)) : [];
  };
  const namesakesIn = once((page: Root) => {
    const elements = findAlike(recorded, page)
      .filter(isNamesake)
      .map(({ element }) => element);
    return { elements, ownPartOf: createSearchForOwnPart(elements) };
  });
  if (!isOneOfMany) {
    return element => {
      // The only row of a list was none, and has got company since.
      const hasCompany = namesakesIn(maybeGetRootNode(element) as Root).elements.length > 1;
      const name = (isEarlier && nameOfBox(element)) || (hasCompany ? nameOfRowAround(element) : []);
      return name.every(phrase => isKnown(phrase) || !isAround(element, phrase)) ? 'same' : 'other';
    };
  }
  const isCut = Math.max(before.length, after.length) > mostAround;
  const beside = createNeighbourReader();
  return element => {
    const { elements, ownPartOf } = namesakesIn(maybeGetRootNode(element) as Root);
    const called = nameOfRowAround(element);
    // The question "Delete Ann?" stands in no row, whatever it names.
    if (called.length && !isEarlier) return 'unclear';
    const names =
      called.length || elements.length > mostNamesakes ? undefined : neighboursOf(element, elements, beside);
    const name = names?.split('/').map(splitWords) ?? called;
    if (!name.length) return 'unclear';
    const isOwn = name.every(phrase => isAround(element, phrase, ownPartOf(element)));
    if (isOwn) return isCut ? 'unclear' : name.every(isKnown) ? 'same' : 'other';
    const shown = name.filter(phrase => isAround(element, phrase));
    if (!shown.every(phrase => isAsNear(phrase, known, element))) return 'other';
    return shown.length ? 'same' : 'unclear';
  };
}

function nameOfBox(element: Element): Phrase[] | undefined {
  const row = loneRowOf(element);
  return row && !isQuestion(row) ? namesOfLoneRow(row) : undefined;
}

const readAround = (element: Element, within?: Element): string[][] => {
  const { before, after } = getTextAround(element, within);
  return [before, after].map(splitWords);
};

const isAround = (element: Element, phrase: Phrase, within?: Element): boolean =>
  readAround(element, within).some(words => holds(words, phrase));

/** Where the texts of the next ones are around it, too, its own is as near as it was. */
function isAsNear(phrase: Phrase, known: readonly string[][], element: Element): boolean {
  const [before, after] = distancesOf(phrase, readAround(element));
  const [knownBefore, knownAfter] = distancesOf(phrase, known);
  return before! < after! ? knownBefore! <= leeway * before! : knownAfter! <= leeway * after!;
}

/** How many words stand between it and the element, on either side. */
const distancesOf = (phrase: Phrase, [before = [], after = []]: readonly string[][]): number[] =>
  [
    [phrase.toReversed(), before.toReversed()],
    [phrase, after],
  ].map(([own, words]) => {
    const at = words!.findIndex((_, start) => own!.every((word, offset) => words![start + offset] === word));
    return at < 0 ? Number.POSITIVE_INFINITY : at;
  });
