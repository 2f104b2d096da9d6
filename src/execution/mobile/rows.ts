import { isDayFromNow } from '../../find/recognition/words/dates.ts';
import { countEach } from '../../find/selectors/numbers.ts';
import { once } from '../../find/selectors/once.ts';
import {
  isList,
  isPressable,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import { createItemReader, type Item, idOf } from './items.ts';
import { createNameReader, isLarger, type RowName } from './row-name.ts';
import { createTextReader, type Saying, wordsOf } from './row-texts.ts';
import { isMeasure, isState } from './states.ts';

/** What people tell an element by. */
export interface ScreenRow extends RowName {
  parts: readonly PageSourceElement[];
  /** There are others like it, or may be. Otherwise it is only what stands around the element. */
  isListed: boolean;
  /** The section, or the card, that it stands in: it tells the row from another one with the same name. */
  outer?: (ScreenRow & { isSpare: boolean }) | undefined;
}

/** Whatever says more is a list or a page. */
const mostTexts = 12;
/** The share of the screen's height. */
const highestCard = 0.5;

export type RowReader = ReturnType<typeof createRowReader>;

/** For one screen. Elements may be copies: windows send back what they were given. */
export function createRowReader(elements: PageSourceElementsMap) {
  const all = Object.values(elements);
  const screenHeight = Math.max(...all.map(({ y, height }) => y + height));
  const byPath = new Map(all.map(element => [element.xpath, element]));
  const texts = createTextReader(elements);
  const { around, linesOf, linesIn, sayingsIn } = texts;
  const { holdsLikes, itemsAround } = createItemReader(elements, texts);
  const nameOf = createNameReader(texts, itemsAround);
  const here = (element: PageSourceElement) => byPath.get(element.xpath) ?? element;

  /** What makes it one of many: all "Delete" buttons, all pictures with one id, or the second picture in each row. */
  const kindOf = once((element: PageSourceElement): string => {
    const words = linesOf(element).join('\n');
    const kind = words || idOf(element) || element.xpath.replace(/\[\d+\](?=.*\/)/g, '');
    return [element.type, kind].join('\n');
  });
  const kinds = Map.groupBy(all, kindOf);
  const twinsOf = (element: PageSourceElement) =>
    (kinds.get(kindOf(element)) ?? []).filter(
      other => other !== element && !around(element).includes(other) && !around(other).includes(element),
    );

  const toRow = (item: Item, isListed: boolean): ScreenRow => ({
    parts: item.parts,
    isListed,
    ...nameOf(item),
  });

  /** The rows, cards or cells that it stands in, or is, from the inside out. */
  const listedAround = once((element: PageSourceElement): ScreenRow[] =>
    itemsAround(element).map(item => toRow(item, true)),
  );

  /** The sections that these stand in, and what they are called. "Evening" names only what stands under others, too. */
  const sectionsAround = once((element: PageSourceElement): ScreenRow[] =>
    itemsAround(element).flatMap(item => {
      const { heading } = item;
      const said = heading ? linesIn(heading) : [];
      const words = said.filter(text => !isState(text) && !isMeasure(text));
      const isOnSeveral = () => isSaidElsewhere(toRow(item, true));
      const mayTell = said.some(text => isState(text) && !isDayFromNow(text));
      const name = words.length || !mayTell || !isOnSeveral() ? words : said;
      return name.length ? { parts: [heading!], name, others: [], isListed: true } : [];
    }),
  );

  /** What stands around it, and around nothing else like it, from the inside out. */
  const ownPartsAround = once((element: PageSourceElement): PageSourceElement[] => {
    const twins = new Set(twinsOf(element).flatMap(around));
    const end = around(element).findIndex(
      part =>
        twins.has(part) ||
        ((isList(part.type) || part.scrollable === 'true') && holdsLikes(part)) ||
        part.height > highestCard * screenHeight ||
        sayingsIn([part]).length > mostTexts,
    );
    return around(element).slice(0, end < 0 ? undefined : end);
  });

  /** The nearest of them that says more than the element does. */
  const cardAround = once((element: PageSourceElement): PageSourceElement | undefined => {
    const own = linesIn(element);
    const rows = itemsAround(element);
    // What the rows of a list say is about none but them.
    const isAbout = ({ text, isPressed, element: label }: Saying) =>
      !isPressed &&
      !own.includes(text) &&
      !isMeasure(text) &&
      !isState(text) &&
      itemsAround(label).every(row => rows.includes(row));
    return ownPartsAround(element).find(part => sayingsIn([part]).some(isAbout));
  });

  /** "Your car" stands over a box that says which one. */
  function belowTitle(card: PageSourceElement): PageSourceElement {
    const labelsIn = (part: PageSourceElement) => sayingsIn([part]).filter(({ isPressed }) => !isPressed);
    const [title, ...others] = texts
      .childrenOf(card)
      .filter(part => !texts.isPressed(part) && labelsIn(part).length);
    const [box, more] = others;
    return box && !more && labelsIn(title!).length === 1 && labelsIn(box).length > 1 ? box : card;
  }

  /** Where nothing is around a row, it begins where a text is written larger again. */
  function rowBelowTitle(card: PageSourceElement, element: PageSourceElement): readonly PageSourceElement[] {
    const parts = texts.childrenOf(card);
    const end = parts.findIndex(part => part === element || around(element).includes(part));
    const labels = parts.slice(0, end).filter(part => !texts.isPressed(part) && linesOf(part).length);
    const isFlat = labels.every(part => !texts.childrenOf(part).length);
    const first = labels.findLast((part, at) => at > 0 && isLarger(part.height, labels[at - 1]!.height));
    return isFlat && first ? parts.slice(parts.indexOf(first)) : [belowTitle(card)];
  }

  /** The only row of a list may say all in one piece. Whether it can be pressed, iOS doesn't tell of every one. */
  const isWholeRow = (element: PageSourceElement): boolean =>
    !texts.isPressed(element) &&
    (isPressable(element) || (element.type.endsWith('Other') && !texts.childrenOf(element).length)) &&
    linesIn(element).length > 1;

  function surroundingsOf(element: PageSourceElement): ScreenRow | undefined {
    const isCard = !wordsOf(element) ? !texts.isPressed(element) : isWholeRow(element);
    const nearest = isCard && linesIn(element).length > 0 ? element : cardAround(element);
    if (!nearest) return undefined;
    const list: Item[] = [];
    list.push({ parts: rowBelowTitle(nearest, element), list });
    return toRow(list[0]!, false);
  }

  const counts = countEach(all.flatMap(linesOf));
  const isSaidElsewhere = ({ name, parts }: ScreenRow): boolean => {
    const own = countEach(parts.flatMap(texts.partsIn).flatMap(linesOf));
    return name.every(text => counts.get(text)! > own.get(text)!);
  };

  /** The row by which people tell the element. */
  const rowOf = once((element: PageSourceElement): ScreenRow | undefined => {
    const rows = listedAround(element);
    const row =
      rows.find(({ name }) => name.some(text => !isMeasure(text))) ?? rows.find(({ name }) => name.length);
    if (!row) return surroundingsOf(element);
    const [outer] = [...sectionsAround(element), ...rows.slice(rows.indexOf(row) + 1)].filter(
      ({ name }) => name.length,
    );
    return outer ? { ...row, outer: { ...outer, isSpare: !isSaidElsewhere(row) } } : row;
  });

  return {
    here,
    /** The rows that stand in it. */
    rowsIn: (element: PageSourceElement): (readonly PageSourceElement[])[] =>
      texts.partsIn(element).flatMap(part => {
        const [row] = part === element ? [] : itemsAround(part);
        return row?.parts[0] === part ? [row.parts] : [];
      }),
    /** Line by line, and whole where it is read out in one piece. */
    textsIn: (parts: readonly PageSourceElement[]): string[] => {
      const whole = parts.flatMap(texts.partsIn).flatMap(part => [wordsOf(part), String(part.label ?? '')]);
      return [...new Set([...parts.flatMap(linesIn), ...whole])].filter(Boolean);
    },
    /** Without what can be pressed. */
    labelsOf: (parts: readonly PageSourceElement[]) => sayingsIn(parts).filter(({ isPressed }) => !isPressed),
    labelsIn: (parts: readonly PageSourceElement[]) =>
      sayingsIn(parts).flatMap(({ text, isPressed }) => (isPressed ? [] : text)),
    partsIn: texts.partsIn,
    saysMoreThanItsParts: (element: PageSourceElement): boolean => linesOf(element).length > 0,
    /** How many like an element without words stand in its row. */
    countLikes(row: readonly PageSourceElement[], element: PageSourceElement): number {
      const isLike = (other: PageSourceElement) =>
        other.type === element.type && isPressable(other) === isPressable(element) && !linesIn(other).length;
      return row.flatMap(texts.partsIn).filter(isLike).length;
    },
    /** Nobody would press it, nor what it stands in. */
    isOnlyText: (element: PageSourceElement): boolean =>
      /(TextView|StaticText|NavigationBar)$/.test(element.type) &&
      ![element, ...around(element)].some(
        ({ type, clickable }) => clickable === 'true' || /(Button|Cell)$/.test(type),
      ),
    /** What the button says that the element is, or is in: how many of something is no part of it. */
    buttonAround(element: PageSourceElement): string | undefined {
      const button = [element, ...around(element)].find(texts.isPressed);
      return (
        button &&
        linesIn(button)
          .filter(text => !isMeasure(text))
          .join(' ')
      );
    },
    isShown: (text: string): boolean => counts.has(text),
    rowOf,
    isWholeRow,
    /** The row itself, or the text that names it. */
    saysName: (element: PageSourceElement, { name }: RowName) =>
      name.length > 0 && name.every(text => linesIn(here(element)).includes(text)),
    listedAround,
    headingsAround: (element: PageSourceElement): (readonly PageSourceElement[])[] =>
      itemsAround(element).flatMap(({ heading }) => (heading ? [[heading]] : [])),
    isSaidElsewhere,
    ownPartsAround,
    cardAround,
    belowTitle,
    rowBelowTitle,
  };
}
