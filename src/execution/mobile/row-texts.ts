import { once } from '../../find/recognition/row-lists.ts';
import { isMeasure, isPlannedTime, isRecordNumber, nameOfRow } from '../../find/recognition/row-names.ts';
import { countEach } from '../../find/selectors/numbers.ts';
import {
  ancestorsOf,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';

/** The share of the rows that say something else in a column of names: kinds and states come again. */
const distinctInNames = 0.8;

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

/** A row may be read out as one sentence, too: "Mum, See you at 7, 09:40". */
export function linesOf(element: PageSourceElement): string[] {
  const said = wordsOf(element);
  const parts = boxes.test(element.type) ? said.split(', ') : [];
  return (parts.length < fewestParts ? [said] : parts).flatMap(toLines);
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

  /** What the element itself says of its row; what a button says is not about it. */
  function sayingsOf(element: PageSourceElement): Saying[] {
    if (controls.test(element.type)) return [];
    return newLinesOf(element).map((text, line) => ({
      text,
      key: [element.type, idOf(element), text].join('\n'),
      xpath: `${element.xpath}/${line}`,
    }));
  }
  const counts = countEach(all.flatMap(element => sayingsOf(element).map(({ key }) => key)));

  /** In reading order. */
  const sayingsIn = once((element: PageSourceElement): Saying[] => [
    ...sayingsOf(element),
    ...childrenOf(element).flatMap(sayingsIn),
  ]);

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

  /** The share of the rows that say something else there. */
  function distinctnessOf({ xpath }: Saying, row: PageSourceElement): number {
    const [first = row] = rowsBeside(row);
    const texts = columnsFrom(first).get(xpath.slice(row.xpath.length)) ?? [];
    return new Set(texts.map(({ text }) => text)).size / Math.max(texts.length, 1);
  }

  /** What people call the row: no other row says that. */
  function nameOf(row: PageSourceElement): string[] {
    const said = sayingsIn(row);
    const within = countEach(said.map(({ key }) => key));
    const own = said.filter(({ key }) => counts.get(key) === within.get(key));
    const words = said.filter(({ text }) => !isMeasure(text));
    const [first, ...others] = words.toSorted((a, b) => distinctnessOf(b, row) - distinctnessOf(a, row));
    const isName = first && own.includes(first) && distinctnessOf(first, row) >= distinctInNames;
    if (!first || isName)
      return nameOfRow(own.filter(each => !others.includes(each)).map(({ text }) => text));
    const number = own.find(({ text }) => isRecordNumber(text));
    if (number) return [number.text];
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
    return enough < 0 ? nameOfRow(own.map(({ text }) => text)) : texts.slice(0, enough + 1);
  }

  /** How often the screen says it. */
  const countOf = (text: string): number => texts.get(text) ?? 0;

  return { around, childrenOf, sayingsIn, nameOf, countOf };
}
