import { once } from '../../find/selectors/once.ts';
import { isList, type PageSourceElement, type PageSourceElementsMap } from '../../model/page/page-source.ts';
import type { TextReader } from './row-texts.ts';
import { isMeasure, isState } from './states.ts';
import { findUnboxedRows } from './unboxed-rows.ts';

/** One of several parts of a screen that are built alike: a row, a card, a tile. Some apps put no box around it. */
export interface Item {
  parts: readonly PageSourceElement[];
  /** All of them, in the order of the screen. */
  list: readonly Item[];
  /** What stands above it and others: "Kitchen". */
  heading?: PageSourceElement | undefined;
}

/** The share of their parts that the rows of a list have in common. */
const alikeInParts = 0.5;
/** With so many parts one below the other they may have more. */
const fewestShared = 3;
/** The share of the screen's height: whoever is alone may be a page that people leaf through, and so are larger ones. */
const [highestAlone, highest] = [0.5, 0.8];
/** Of a row without a box. */
const mostParts = 12;
/** Two boxes may as well be the halves of one row. */
const fewestInPlainBox = 3;

export const idOf = (element: PageSourceElement): string => String(element['resource-id'] ?? '');

export function createItemReader(elements: PageSourceElementsMap, texts: TextReader) {
  const { around, childrenOf, linesOf } = texts;
  const screenHeight = Math.max(...Object.values(elements).map(({ y, height }) => y + height));

  /** What can be pressed is no likeness of what only says something. */
  const kindOf = (element: PageSourceElement) =>
    idOf(element) || element.type + (element.clickable === 'true' ? ' to press' : '');

  /** How many of each kind there are in it, itself included. */
  const buildOf = once((element: PageSourceElement): ReadonlyMap<string, number> => {
    const build = new Map([[kindOf(element), 1]]);
    for (const child of childrenOf(element))
      for (const [kind, count] of buildOf(child)) build.set(kind, (build.get(kind) ?? 0) + count);
    return build;
  });

  function areBuiltAlike(a: PageSourceElement, b: PageSourceElement): boolean {
    if (a.type !== b.type || kindOf(a) !== kindOf(b)) return false;
    const [own, its] = [buildOf(a), buildOf(b)];
    const kinds = [...new Set([...own.keys(), ...its.keys()])];
    const counts = kinds.map(kind => [own.get(kind) ?? 0, its.get(kind) ?? 0]);
    const [common, all] = [Math.min, Math.max].map(pick =>
      counts.reduce((sum, [mine = 0, others = 0]) => sum + pick(mine, others), 0),
    );
    return common! >= alikeInParts * all! || hasMoreBelow(a, b) || hasMoreBelow(b, a);
  }

  /** Such as answers to what is said in it. */
  function hasMoreBelow(more: PageSourceElement, less: PageSourceElement): boolean {
    const [long, short] = [more, less].map(part => childrenOf(part).map(kindOf));
    return short!.length >= fewestShared && short!.every((kind, at) => kind === long![at]);
  }

  /** For each the first that is built like it. */
  const kindsAmong = (parts: readonly PageSourceElement[]) =>
    parts.map(part => parts.findIndex(other => areBuiltAlike(part, other)));

  const hasParts = (part: PageSourceElement) => childrenOf(part).length > 0;
  const isLabel = (part: PageSourceElement) =>
    !hasParts(part) && !texts.isPressed(part) && linesOf(part).length > 0;
  const isNamedBox = (part: PageSourceElement) =>
    hasParts(part) &&
    !texts.isPressed(part) &&
    texts.sayingsIn([part]).some(({ text, isPressed }) => !isPressed && !isMeasure(text) && !isState(text));

  /** One text, and nothing to press. */
  const isHeading = (part: PageSourceElement) =>
    !texts.isPressed(part) && texts.linesIn(part).length === 1 && !texts.partsIn(part).some(texts.isPressed);

  /** A name, a price, "Buy", and again; but not the heading of a day and the row below it. */
  function isStack(parts: readonly PageSourceElement[], kinds: readonly number[]): boolean {
    const boxes = parts.filter(isNamedBox);
    const others = parts.filter(part => !boxes.includes(part));
    const isBelowHeading = boxes.length === 1 && others.every(isLabel);
    return (
      new Set(kinds).size > 1 && boxes.length < 2 && !isBelowHeading && texts.sayingsIn(parts).length > 0
    );
  }

  /** The lines of a row may be built nearly alike: then one of them has the buttons, and says less beside them. */
  const lineOf = (part: PageSourceElement) => {
    const labels = texts.sayingsIn([part]).filter(({ isPressed }) => !isPressed);
    return `${labels.length} ${buttonsIn(part).join()}`;
  };
  function areLines(parts: readonly PageSourceElement[]): boolean {
    const lengths = parts.map(part => Number.parseInt(lineOf(part), 10));
    return (
      parts.every(isNamedBox) &&
      parts.filter(part => buttonsIn(part).length).length === 1 &&
      new Set(lengths).size === parts.length
    );
  }

  /** Where the same kinds come again and again: each time that they do. */
  function stacksAmong<Kind>(
    parts: readonly PageSourceElement[],
    kinds: readonly Kind[],
    isWanted: (parts: readonly PageSourceElement[], kinds: readonly Kind[]) => boolean,
  ): PageSourceElement[][][] {
    const comesAgain = (at: number, length: number) =>
      at + length < parts.length && kinds[at] === kinds[at + length];
    for (let start = 0; start < parts.length - 3; start++) {
      // Parts of one kind are no row together.
      const run = kinds.findIndex((kind, at) => at > start && kind !== kinds[start]) - start;
      if (run < 0) break;
      const longest = Math.min(mostParts, (parts.length - start) / 2);
      for (let length = Math.max(2, run + 1); length <= longest; length++) {
        let same = 0;
        while (comesAgain(start + same, length)) same++;
        const isRepeated =
          same >= length && isWanted(parts.slice(start, start + length), kinds.slice(start, start + length));
        if (!isRepeated) continue;
        // The last may be cut off by the edge of the screen.
        const end = start + same + length;
        const starts = Array.from(
          { length: Math.ceil((end - start) / length) },
          (_, at) => start + at * length,
        );
        return [
          starts.map(at => parts.slice(at, Math.min(at + length, end))),
          ...stacksAmong(parts.slice(end), kinds.slice(end), isWanted),
        ];
      }
    }
    return [];
  }

  /** Some apps know no lists, only what can be scrolled, with all rows in one box. */
  function holdsRows(part: PageSourceElement): boolean {
    const [holder] = around(part);
    const isScrolled = (box: PageSourceElement | undefined) =>
      box !== undefined && (box.scrollable === 'true' || box.type.endsWith('ScrollView'));
    if (isList(part.type)) return true;
    if (isScrolled(part)) return childrenOf(part).length > 1;
    return isScrolled(holder) && !isList(holder!.type) && childrenOf(holder!).length === 1;
  }

  /** A button may lie in a box of its own. */
  function isButton(part: PageSourceElement): boolean {
    const [only, ...others] = childrenOf(part);
    const isBare = only !== undefined && !others.length && !linesOf(part).length;
    return texts.isPressed(part) || (isBare && isButton(only));
  }

  const isTextOrPicture = (part: PageSourceElement) => !hasParts(part) && part.scrollable !== 'true';
  const buttonKindOf = (part: PageSourceElement) => `${kindOf(part)} ${texts.linesIn(part).join()}`;

  /** What can be done with each; a button may be drawn within another one. */
  const buttonsIn = (part: PageSourceElement): string[] =>
    texts
      .partsIn(part)
      .filter(each => each !== part && texts.isPressed(each) && !texts.isPressed(around(each)[0]!))
      .map(each => texts.linesIn(each).join());

  const isOneText = (part: PageSourceElement): boolean => {
    const [only, ...others] = childrenOf(part);
    return only ? !others.length && !linesOf(part).length && isOneText(only) : linesOf(part).length === 1;
  };

  const isCell = ({ type }: PageSourceElement) => type.endsWith('Cell');

  /** The photos side by side in a grid are things of their own. */
  function isLineOfTiles(part: PageSourceElement): boolean {
    const [first, ...others] = childrenOf(part);
    return (
      others.length > 0 &&
      !linesOf(part).length &&
      [first!, ...others].every(each => texts.isPressed(each) && areBuiltAlike(first!, each))
    );
  }

  function areItems(parts: readonly PageSourceElement[], holder: PageSourceElement): boolean {
    const [first, second] = parts;
    const isKnownList = isList(holder.type) || (first !== undefined && isCell(first));
    const isBox = (part: PageSourceElement) => hasParts(part) || linesOf(part).length > 1 || isCell(part);
    if (!first || !isBox(first) || parts.some(isLineOfTiles)) return false;
    if (!parts.some(part => texts.sayingsIn([part]).length)) return false;
    if (!second) return isKnownList && first.height <= highestAlone * screenHeight;
    if (first.height > highest * screenHeight) return false;
    if (isKnownList || holdsRows(holder)) return true;
    // A box with one text in it may hold the value of what stands in the other.
    const isPair =
      (!isOneText(first) && [...buildOf(first)].join() === [...buildOf(second)].join()) ||
      buttonsIn(first).some(words => buttonsIn(second).includes(words));
    return !parts.every(isButton) && (parts.length >= fewestInPlainBox || isPair);
  }

  const itemsIn = once((holder: PageSourceElement): readonly Item[] => {
    const children = childrenOf(holder);
    const kinds = kindsAmong(children);
    const unboxed = findUnboxedRows(children, {
      isButton,
      isLabel: isTextOrPicture,
      kindOf,
      wordsOf: buttonKindOf,
    });
    const ofKinds = unboxed.length ? [unboxed] : stacksAmong(children, kinds, isStack);
    const stacks = ofKinds.length ? ofKinds : stacksAmong(children, children.map(lineOf), areLines);
    const left = children.filter(child => !stacks.flat().some(stack => stack.includes(child)));
    const boxed = [...Map.groupBy(left, child => kinds[children.indexOf(child)]).values()]
      .filter(parts => areItems(parts, holder))
      .map(parts => parts.map(part => [part]));
    return [...stacks, ...boxed].flatMap(groups => {
      const list: Item[] = [];
      const members = groups.flat();
      const headingOf = ([first]: PageSourceElement[]) =>
        children
          .slice(0, children.indexOf(first!))
          .findLast(each => !members.includes(each) && isHeading(each));
      list.push(...groups.map(parts => ({ parts, list, heading: headingOf(parts) })));
      return list;
    });
  });

  /** Whether it holds several of a kind. Where no list is, the texts of one row may lie without a box around them. */
  function holdsLikes(part: PageSourceElement): boolean {
    const kinds = kindsAmong(childrenOf(part).filter(child => isList(part.type) || !isLabel(child)));
    return new Set(kinds).size < kinds.length;
  }

  /** From the inside out. */
  const itemsAround = once((element: PageSourceElement): readonly Item[] =>
    [element, ...around(element)].flatMap((part, at, line) => {
      const holder = line[at + 1];
      return (holder && itemsIn(holder).find(({ parts }) => parts.includes(part))) ?? [];
    }),
  );
  return { holdsLikes, itemsAround };
}
