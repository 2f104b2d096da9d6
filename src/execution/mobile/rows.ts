import { once } from '../../find/recognition/row-lists.ts';
import { isMeasure, isPlannedTime, isRecordNumber, nameOfRow } from '../../find/recognition/row-names.ts';
import { countEach } from '../../find/selectors/numbers.ts';
import {
  ancestorsOf,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';

/** The row, card or cell that an element stands in, or is. */
interface ScreenRow {
  element: PageSourceElement;
  /** What people call it: no other row says that. Empty where rows say the same, or nothing. */
  name: readonly string[];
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

/** The share of the rows that say something else in a column of names: kinds and states come again. */
const distinctInNames = 0.8;

const hasParts = ({ vornMetadata }: PageSourceElement): boolean => vornMetadata.childrenIds.length > 0;

const lists = /(RecyclerView|ListView|GridView|Table|CollectionView)$/;
/** They say what can be done, or what somebody has entered. */
const controls = /((?<!Radio)Button|Switch\w*|EditText|TextField)$/;

/** Its text says whether it is on. */
export const isSwitch = (type: unknown): boolean => /(Switch\w*|ToggleButton)$/.test(String(type));

/** Some apps describe a whole row in one element, line by line. */
export const toLines = (text: string): string[] =>
  text
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean);

const boxes = /(Cell|Other|Layout|ViewGroup|\.View)$/;
const fewestParts = 3;

/** A row may be read out as one sentence, too: "Mum, See you at 7, 09:40". */
function linesOf({ type, text, 'content-desc': description, label }: PageSourceElement): string[] {
  const said = String(text || description || label || '');
  const parts = boxes.test(type) ? said.split(', ') : [];
  return (parts.length < fewestParts ? [said] : parts).flatMap(toLines);
}

/** Of the element and of all that is in it. */
export const linesIn = (element: PageSourceElement, elements: PageSourceElementsMap): string[] => [
  ...linesOf(element),
  ...element.vornMetadata.childrenIds.flatMap(id => linesIn(elements[id]!, elements)),
];

const idOf = (element: PageSourceElement): string => String(element['resource-id'] ?? '');

/** What makes it one of many: all "Delete" buttons, all pictures with one id, or the second picture in each row. */
function kindOf(element: PageSourceElement): string {
  const words = isSwitch(element.type) ? '' : linesOf(element).join('\n');
  return [element.type, words || idOf(element) || element.xpath.replace(/\[\d+\](?=.*\/)/g, '')].join('\n');
}

interface Saying {
  text: string;
  /** The same text as a label in each row and as a title above them is not the same saying. */
  key: string;
  xpath: string;
}

export type RowReader = ReturnType<typeof createRowReader>;

/** For one screen. Elements may be copies: windows send back what they were given. */
export function createRowReader(elements: PageSourceElementsMap) {
  const all = Object.values(elements);
  const kinds = Map.groupBy(all, kindOf);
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

  const toRow = once((element: PageSourceElement): ScreenRow => ({ element, name: nameOf(element) }));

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
  function isList(part: PageSourceElement | undefined): boolean {
    if (!part) return false;
    const [holder] = around(part);
    const isScrolled = (box: PageSourceElement | undefined) =>
      box !== undefined && (box.scrollable === 'true' || box.type.endsWith('ScrollView'));
    const isOnlyIn = (box: PageSourceElement | undefined) =>
      box !== undefined && childrenOf(box).length === 1;
    if (lists.test(part.type)) return true;
    return isScrolled(part) ? !isOnlyIn(part) : isScrolled(holder) && isOnlyIn(holder);
  }

  /** Pages that people leaf through stand in a list, too. */
  const isItem = (element: PageSourceElement) =>
    (element.type.endsWith('Cell') || isList(around(element)[0])) && element.height <= mostHeight;

  /** Whether it is a row of a list; who is alone in a list may get company. */
  function isListed(element: PageSourceElement): boolean {
    if (boxes.test(element.type) && linesOf(element).length > 1 && element.height <= mostHeight) return true;
    const [parent] = around(element);
    const siblings = parent ? childrenOf(parent) : [];
    const beside = siblings.filter(other => other.xpath !== element.xpath && areBuiltAlike(element, other));
    if (isItem(element)) return beside.length > 0 || siblings.length === 1;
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

  /** The nearest part of the screen that has a name, and no other element like this one in it. */
  function rowAround(element: PageSourceElement): ScreenRow | undefined {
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
    const rows = parts
      .slice(0, end < 0 ? parts.length : end)
      .filter(saysMore)
      .map(toRow);
    return (
      rows.find(({ element }) => isItem(element) || isListed(element)) ??
      rows.find(({ name }) => name.some(text => !isMeasure(text))) ??
      rows.find(({ name }) => name.length) ??
      rows[0]
    );
  }

  function saysName(element: PageSourceElement, { name }: ScreenRow): boolean {
    const said = sayingsIn(element).map(({ text }) => text);
    return name.length > 0 && name.every(text => said.includes(text));
  }

  /** The texts in a row are no rows of their own. */
  const listedPartOf = (element: PageSourceElement) =>
    [element, ...around(element)].find(part => (isItem(part) || hasParts(part)) && isListed(part));

  /** The row of a list, where the element is what says its name. */
  function nameSaidBy(element: PageSourceElement): ScreenRow | undefined {
    const rowElement = listedPartOf(element) ?? (isListed(element) ? element : undefined);
    const row = rowElement && toRow(rowElement);
    return row && saysName(element, row) ? row : undefined;
  }

  return {
    toRow,
    rowAround,
    nameSaidBy,
    listedPartOf,
    isListed,
    /** Whether there are others like it, or may be. */
    isOneOfMany: (element: PageSourceElement) =>
      hasTwins(element) || isListed(element) || listedPartOf(element) !== undefined,
    /** The row by which people tell the element; none for one that says the name of the row itself. */
    ownRowOf(element: PageSourceElement): ScreenRow | undefined {
      if (nameSaidBy(element)) return undefined;
      const isOneOfMany = hasTwins(element);
      const row = rowAround(element);
      if (!row) return isOneOfMany ? { element: around(element)[0] ?? element, name: [] } : undefined;
      return !saysName(element, row) && (isOneOfMany || isListed(row.element)) ? row : undefined;
    },
    /** How often the screen says it. */
    countOf: (text: string) => texts.get(text) ?? 0,
  };
}
