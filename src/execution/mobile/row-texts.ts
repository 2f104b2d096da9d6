import { once } from '../../find/recognition/row-lists.ts';
import { isMeasure, isPlannedTime, isRecordNumber, nameOfRow } from '../../find/recognition/row-names.ts';
import { countEach } from '../../find/selectors/numbers.ts';
import {
  ancestorsOf,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import { isPressed } from './element-selector.ts';
import { isIdOfName, isIdOfState, isLasting, isState } from './states.ts';

/** The share of the rows that say something else in a column of names: kinds and states come again. */
const distinctInNames = 0.8;
/** A song may be called "Away", and a shop "Open". */
const mostNamesLikeStates = 0.5;
/** A name is written larger than what is said of it; a text of two lines is no larger. */
const [leastLarger, mostLarger] = [1.1, 1.7];
export const isSmaller = (a = 0, b = 0): boolean => a * leastLarger < b || a > b * mostLarger;

/** Their texts say what can be done, or what somebody has entered. */
const controls = /((?<!Radio)Button|Switch\w*|EditText|TextField)$/;

/** Some apps describe a whole row in one element, line by line. */
export const toLines = (text: string): string[] =>
  text
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean);

/** What may hold a whole row. */
export const boxes = /(Cell|Other|Layout|ViewGroup|\.View)$/;
const fewestParts = 3;

/** What the element itself shows, or is called for those who cannot see it. */
export const wordsOf = ({ text, 'content-desc': description, label }: PageSourceElement): string =>
  String(text || description || label || '');

/** A row may be read out as one sentence, too: "Mum, See you at 7, 09:40", or "Kitchen, Off". */
export function linesOf(element: PageSourceElement): string[] {
  const said = wordsOf(element);
  const parts = boxes.test(element.type) ? said.split(', ') : [];
  const [, detail = ''] = parts;
  const isOneText = parts.length < fewestParts && !isState(detail) && !isMeasure(detail);
  return (isOneText ? [said] : parts).flatMap(toLines);
}

/** Of the element and of all that is in it. */
export const linesIn = (element: PageSourceElement, elements: PageSourceElementsMap): string[] => [
  ...linesOf(element),
  ...element.vornMetadata.childrenIds.flatMap(id => linesIn(elements[id]!, elements)),
];

export const idOf = (element: PageSourceElement): string => String(element['resource-id'] ?? '');

interface Saying {
  text: string;
  /** The same text as a label in each row and as a title above them is not the same saying. */
  key: string;
  xpath: string;
  id: string;
  /** What people see, and not what a picture is called for those who don't. */
  isShown: boolean;
  /** What says this text alone. */
  label: PageSourceElement | undefined;
}

export interface RowName {
  /** What people call the row: no other row says that. Empty where rows say the same, or nothing. */
  name: readonly string[];
  /** What else only this row says: it may be the name as well. */
  others: readonly string[];
}

/** Who says what on one screen. */
export function createTextReader(elements: PageSourceElementsMap) {
  const all = Object.values(elements);
  const around = once((element: PageSourceElement) => ancestorsOf(element, elements));

  function childrenOf(element: PageSourceElement): PageSourceElement[] {
    return element.vornMetadata.childrenIds.flatMap(id => elements[id] ?? []);
  }

  /** What nothing around it says already: a button often repeats the text in it. */
  const newLinesOf = (element: PageSourceElement): string[] =>
    linesOf(element).filter(line => !around(element).some(part => linesOf(part).includes(line)));
  const texts = countEach(all.flatMap(newLinesOf));

  /** Also where what is around it reads the text out with others. */
  function labelOf(element: PageSourceElement, text: string): PageSourceElement | undefined {
    const children = childrenOf(element);
    if (!children.length) return wordsOf(element) === text ? element : undefined;
    return children.map(child => labelOf(child, text)).find(Boolean);
  }

  function sayingsOf(element: PageSourceElement): Saying[] {
    const lines = newLinesOf(element);
    return lines.map((text, line) => ({
      text,
      key: [element.type, idOf(element), text].join('\n'),
      xpath: `${element.xpath}/${line}`,
      id: idOf(element),
      isShown: element['content-desc'] === undefined || Boolean(element.text),
      label: labelOf(element, text),
    }));
  }
  const counts = countEach(all.flatMap(element => sayingsOf(element).map(({ key }) => key)));

  const partsIn = (element: PageSourceElement): PageSourceElement[] => [
    element,
    ...childrenOf(element).flatMap(partsIn),
  ];

  /** In reading order. What a button says is not about its row, unless the row is a button. */
  const sayingsIn = once((element: PageSourceElement): Saying[] => {
    const parts = partsIn(element);
    const said = parts.filter(({ type }) => !controls.test(type)).flatMap(sayingsOf);
    return said.length || !element.type.endsWith('Cell') ? said : parts.flatMap(sayingsOf);
  });

  const rowsBeside = (row: PageSourceElement): PageSourceElement[] =>
    around(row)
      .slice(0, 1)
      .flatMap(childrenOf)
      .filter(({ type }) => type === row.type);

  /** What stands in the same place of each row, by that place; for the first row of a list. */
  const columnsFrom = once((first: PageSourceElement) => {
    const cells = rowsBeside(first).flatMap(row =>
      sayingsIn(row).map(({ text, xpath }) => ({ text, place: xpath.slice(row.xpath.length) })),
    );
    return Map.groupBy(cells, ({ place }) => place);
  });

  function columnOf({ xpath }: Saying, row: PageSourceElement): string[] {
    const [first = row] = rowsBeside(row);
    return (columnsFrom(first).get(xpath.slice(row.xpath.length)) ?? []).map(({ text }) => text);
  }

  /** The share of the rows that say something else there. */
  function distinctnessOf(saying: Saying, row: PageSourceElement): number {
    const texts = columnOf(saying, row);
    return new Set(texts).size / Math.max(texts.length, 1);
  }

  /** Without states, though each row may have another one. */
  function namesAmong(words: readonly Saying[], row: PageSourceElement): Saying[] {
    const names = words.filter(saying => {
      const texts = columnOf(saying, row);
      return texts.filter(isState).length <= texts.length * mostNamesLikeStates;
    });
    const preferences = [({ isShown }: Saying) => isShown, ({ id }: Saying) => !isIdOfState(id)];
    return preferences.reduce((left, isPreferred) => {
      const preferred = left.filter(isPreferred);
      return preferred.length ? preferred : left;
    }, names);
  }

  /** What is written as large as the first name may be the name as well, and where nothing tells, it may be, too. */
  function withRivals(
    name: readonly string[],
    { label: first, id = '' }: Partial<Saying> = {},
    rivals: readonly Saying[],
    row: PageSourceElement,
  ): RowName {
    const hasButtons = partsIn(row).some(part => part !== row && isPressed(part, elements));
    const unnamed = isIdOfName(id) ? rivals.filter(rival => isIdOfName(rival.id)) : rivals;
    const [others, labelled] = [true, false].map(isUnclear =>
      unnamed.filter(({ label }) => !(label?.height && first?.height) === isUnclear),
    );
    // A setting has its value beside its name.
    const isValue = ({ y, height }: PageSourceElement) =>
      !hasButtons && y < first!.y + first!.height && first!.y < y + height;
    const equals = labelled!.filter(
      ({ label }) => !isSmaller(label!.height, first!.height) && !isValue(label!),
    );
    return { name: [...name, ...equals.map(({ text }) => text)], others: others!.map(({ text }) => text) };
  }

  /** What people call the row: no other row says that. */
  function nameOf(row: PageSourceElement): RowName {
    const said = sayingsIn(row);
    const within = countEach(said.map(({ key }) => key));
    const own = said.filter(({ key }) => counts.get(key) === within.get(key));
    const words = said.filter(({ text }) => !isMeasure(text));
    const names = namesAmong(words, row);
    const rank = (each: Saying) => (names.includes(each) ? 1 : 0) + distinctnessOf(each, row) / 2;
    const [first, ...others] = words.toSorted((a, b) => rank(b) - rank(a));
    const isDistinct = (each: Saying) => own.includes(each) && distinctnessOf(each, row) >= distinctInNames;
    if (!first || isDistinct(first)) {
      const name = nameOfRow(own.filter(each => !others.includes(each)).map(({ text }) => text));
      const rivals = others.filter(each => names.includes(each) && isDistinct(each));
      return withRivals(name, first, rivals, row);
    }
    const only = (name: readonly string[]): RowName => ({ name, others: [] });
    const number = own.find(({ text }) => isRecordNumber(text));
    if (number) return only([number.text]);
    // Several are called so, and anything may cost the same: whatever it takes to tell one is its name.
    const measures = said.filter(({ text }) => isMeasure(text));
    const order = [first, ...measures.filter(({ text }) => isPlannedTime(text)), ...others, ...measures];
    const texts = [...new Set(order.map(({ text }) => text))];
    const isOnly = (name: readonly string[]) =>
      rowsBeside(row).filter(other => {
        const its = sayingsIn(other).map(({ text }) => text);
        return name.every(text => its.includes(text));
      }).length < 2;
    const enough = texts.findIndex((_, at) => at > 0 && isOnly(texts.slice(0, at + 1)));
    if (enough < 0) return only(nameOfRow(own.map(({ text }) => text)));
    const isToldBySum = isLasting(texts[enough]!);
    return only(texts.filter((text, at) => at <= enough || (isToldBySum && isLasting(text))));
  }

  /** How often the screen says it. */
  const countOf = (text: string): number => texts.get(text) ?? 0;

  return { around, childrenOf, sayingsIn, nameOf, countOf };
}
