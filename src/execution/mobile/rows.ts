import { once } from '../../find/recognition/row-lists.ts';
import { isMeasure } from '../../find/recognition/row-names.ts';
import { countEach } from '../../find/selectors/numbers.ts';
import {
  isList,
  isSwitch,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import { isPressed } from './element-selector.ts';
import { boxes, createTextReader, idOf, linesIn, linesOf, type RowName } from './row-texts.ts';
import { isState } from './states.ts';

/** The row, card or cell that an element stands in, or is. */
interface ScreenRow extends RowName {
  element: PageSourceElement;
}

/** Whatever says more is a list or a page. */
const mostTexts = 12;
/** The share of the screen's height. */
const highestItem = 0.5;
/** The share of their parts that the rows of a list have in common. */
const alikeInParts = 0.5;
/** Some apps build all of their boxes from the same few parts. */
const alikeInSize = 0.75;

/** With so many like it beside it, it is a row whatever it stands in. */
const fewestBeside = 2;

const hasParts = ({ vornMetadata }: PageSourceElement): boolean => vornMetadata.childrenIds.length > 0;

/** What makes it one of many: all "Delete" buttons, all pictures with one id, or the second picture in each row. */
function kindOf(element: PageSourceElement): string {
  const words = isSwitch(element.type) ? '' : linesOf(element).join('\n');
  return [element.type, words || idOf(element) || element.xpath.replace(/\[\d+\](?=.*\/)/g, '')].join('\n');
}

/** What stands side by side makes one row, and what stands one below the other makes several. */
const isLine = ([first, ...others]: readonly PageSourceElement[]): boolean =>
  others.length > 0 && others.every(({ y }) => first!.height > 0 && y < first!.y + first!.height);

export type RowReader = ReturnType<typeof createRowReader>;

/** For one screen. Elements may be copies: windows send back what they were given. */
export function createRowReader(elements: PageSourceElementsMap) {
  const all = Object.values(elements);
  const kinds = Map.groupBy(all, kindOf);
  const { around, childrenOf, sayingsIn, nameOf, countOf } = createTextReader(elements);
  const toRow = once((element: PageSourceElement): ScreenRow => ({ element, ...nameOf(element) }));

  const partsIn = (element: PageSourceElement): string[] => [
    idOf(element) || element.type,
    ...childrenOf(element).flatMap(partsIn),
  ];

  /** What has an id of its own, such as each of the tabs at the bottom, is no row. */
  function areBuiltAlike(a: PageSourceElement, b: PageSourceElement): boolean {
    if (a.type !== b.type || idOf(a) !== idOf(b) || !sayingsIn(b).length) return false;
    const [own, its] = [new Set(partsIn(a)), new Set(partsIn(b))];
    const common = [...own].filter(part => its.has(part)).length;
    return common >= alikeInParts * new Set([...own, ...its]).size;
  }

  const mostHeight = Math.max(...all.map(({ height }) => height)) * highestItem;
  /** Some apps know no lists, only what can be scrolled, with all rows in one box. */
  function holdsRows(part: PageSourceElement | undefined): boolean {
    if (!part) return false;
    const [holder] = around(part);
    const isScrolled = (box: PageSourceElement | undefined) =>
      box !== undefined && (box.scrollable === 'true' || box.type.endsWith('ScrollView'));
    const isOnlyIn = (box: PageSourceElement | undefined) =>
      box !== undefined && childrenOf(box).length === 1;
    if (isList(part.type)) return true;
    if (isScrolled(part)) return !isOnlyIn(part);
    if (!isScrolled(holder) || isList(holder!.type) || !isOnlyIn(holder)) return false;
    return holder!.type.includes('Horizontal') || !isLine(childrenOf(part));
  }

  /** Pages that people leaf through stand in a list, too. */
  const isItem = (element: PageSourceElement) =>
    (element.type.endsWith('Cell') || holdsRows(around(element)[0])) && element.height <= mostHeight;

  /** Whether it is a row of a list; who is alone in a list may get company. */
  function isListed(element: PageSourceElement): boolean {
    if (boxes.test(element.type) && linesOf(element).length > 1 && element.height <= mostHeight) return true;
    const [parent] = around(element);
    const siblings = parent ? childrenOf(parent) : [];
    const beside = siblings.filter(other => other.xpath !== element.xpath && areBuiltAlike(element, other));
    if (isItem(element)) {
      // "Buy" and "Remove" below a product are no list of two.
      const isMostOfThem = (beside.length + 1) * 2 > siblings.length;
      return siblings.length === 1 || (beside.length > 0 && (isMostOfThem || !isPressed(element, elements)));
    }
    // Two boxes may as well be the halves of a row.
    const parts = partsIn(element);
    const isPair = hasParts(element) && beside.some(other => partsIn(other).join() === parts.join());
    const isAsLarge = (other: PageSourceElement) => {
      const count = partsIn(other).length;
      return Math.min(count, parts.length) >= alikeInSize * Math.max(count, parts.length);
    };
    return isPair || beside.filter(isAsLarge).length >= fewestBeside;
  }

  /** How many of the kind each part of the screen holds, itself included. */
  const holdersOf = once((kind: string) =>
    countEach((kinds.get(kind) ?? []).flatMap(element => [element, ...around(element)])),
  );

  function hasTwins(element: PageSourceElement): boolean {
    const kind = kindOf(element);
    const isInside = (other: PageSourceElement) => around(element).includes(other);
    return (kinds.get(kind) ?? []).some(other => other.xpath !== element.xpath && !isInside(other));
  }

  /** The parts of the screen around it that say something, and have no other element like this one in them. */
  function ownPartsAround(element: PageSourceElement): PageSourceElement[] {
    const kind = kindOf(element);
    const holders = holdersOf(kind);
    const parts = around(element);
    let inLine = 1;
    const end = parts.findIndex(part => {
      if (kindOf(part) === kind) inLine++;
      return holders.get(part)! > inLine || sayingsIn(part).length > mostTexts;
    });
    const own = linesIn(element, elements);
    const saysMore = (part: PageSourceElement) => sayingsIn(part).some(({ text }) => !own.includes(text));
    return parts.slice(0, end < 0 ? parts.length : end).filter(saysMore);
  }

  /** Where a row holds several like it, such as pictures to press without any words. */
  function namedRowOf(element: PageSourceElement): ScreenRow | undefined {
    const part = around(element).find(each => hasParts(each) && isListed(each) && nameOf(each).name.length);
    return part && !linesIn(element, elements).length ? toRow(part) : undefined;
  }

  /** The nearest of them that has a name. */
  function rowAround(element: PageSourceElement): ScreenRow | undefined {
    const rows = ownPartsAround(element).map(toRow);
    return (
      rows.find(({ element }) => isItem(element) || isListed(element)) ??
      rows.find(({ name }) => name.some(text => !isMeasure(text))) ??
      rows.find(({ name }) => name.length) ??
      rows[0] ??
      namedRowOf(element)
    );
  }

  function saysName(element: PageSourceElement, { name }: ScreenRow): boolean {
    const said = linesIn(element, elements);
    return name.length > 0 && name.every(text => said.includes(text));
  }

  /** The texts in a row are no rows of their own. */
  const listedPartOf = (element: PageSourceElement) =>
    [element, ...around(element)].find(part => (isItem(part) || hasParts(part)) && isListed(part));

  /** The row of a list, where the element is what says its name. */
  function nameSaidBy(element: PageSourceElement): ScreenRow | undefined {
    const rowElement = listedPartOf(element) ?? (isListed(element) ? element : undefined);
    const row = rowElement && toRow(rowElement);
    if (!row || !saysName(element, row)) return undefined;
    // "4 persons" in the only card is no row of its own.
    const isDetail = row.element === element && !isPressed(element, elements);
    return isDetail && row.name.every(text => isMeasure(text) || isState(text)) ? undefined : row;
  }

  return {
    toRow,
    rowAround,
    ownPartsAround,
    nameSaidBy,
    listedPartOf,
    isListed,
    isLarge: ({ height }: PageSourceElement) => height > mostHeight,
    /** Whether there are others like it, or may be. */
    isOneOfMany: (element: PageSourceElement) =>
      hasTwins(element) || isListed(element) || listedPartOf(element) !== undefined,
    /** The row by which people tell the element; none for one that says the name of the row itself. */
    ownRowOf(element: PageSourceElement): ScreenRow | undefined {
      if (nameSaidBy(element)) return undefined;
      const isOneOfMany = hasTwins(element);
      const row = rowAround(element);
      if (!row)
        return isOneOfMany ? { element: around(element)[0] ?? element, name: [], others: [] } : undefined;
      return !saysName(element, row) && (isOneOfMany || isListed(row.element)) ? row : undefined;
    },
    countOf,
    /** Who says the text, and is none of the given part. */
    whoElseSays: (text: string, { xpath }: PageSourceElement): PageSourceElement | undefined =>
      countOf(text)
        ? all.find(
            other => !other.xpath.startsWith(xpath) && !hasParts(other) && linesOf(other).includes(text),
          )
        : undefined,
  };
}
