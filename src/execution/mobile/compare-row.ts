import { isMeasure, isPlannedTime, nameOfRow } from '../../find/recognition/row-names.ts';
import type { MobileElementAttributes } from '../../model/page/index.ts';
import {
  ancestorsOf,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import { contentOf } from './element-selector.ts';
import { compareFlatRow, type FlatRow, flatRowOf } from './flat-rows.ts';
import { isField, isSamePage } from './lone-card.ts';
import { isSaidAlike, withoutCount } from './other-words.ts';
import { type Company, isInSameCompany } from './place.ts';
import { linesIn, toLines } from './row-texts.ts';
import type { RowReader } from './rows.ts';
import { compareStackedRow, type StackedRow } from './stacked-rows.ts';
import { isState } from './states.ts';

/** The one that is looked at now. */
export interface Screen {
  elements: PageSourceElementsMap;
  rows: RowReader;
  /** Whether earlier versions would have recorded a row with it. */
  hadRow(element: PageSourceElement): boolean;
}

/** Two rows say at least so much. */
const fewestOfSeveral = 4;

interface RecordedRow {
  xpath?: string;
  content?: string[];
  /** What people call the row. */
  called?: string[];
  /** What else only this row said. */
  alsoSaid?: string[];
  /** There was nothing else like the element on the screen. */
  wasAlone?: boolean;
}

export interface RowComparison {
  /** The row's name is still there. */
  isNamed: boolean;
  /** The share of what the row said that it says still. */
  likeness: number;
  /** Whether the element stands where it stood in the row, or on a screen without rows. */
  isInPlace: boolean;
  /** It says what the row was not named by, but may have been. */
  rival?: PageSourceElement | undefined;
}

/** The row itself, or what says its name. */
export const isRow = ({ content, called }: MobileElementAttributes): boolean => Boolean(content || called);

/** Nothing where the element stands in another row, or is one. */
export function compareRow(
  wanted: MobileElementAttributes,
  element: PageSourceElement,
  screen: Screen,
): RowComparison | undefined {
  const { elements, rows, hadRow } = screen;
  const recorded: RecordedRow | undefined = isRow(wanted) ? wanted : (wanted.ancestor as RecordedRow);
  // The element was alone then and has got company since: nobody can tell which one it is.
  if (!recorded && !wanted.line && hadRow(element)) return undefined;
  if (!recorded) return comparePlace(wanted, element, screen);
  const { content = [], xpath = '' } = recorded;
  const texts = without(content, wanted.text ?? wanted.label);
  const { name, others } = nameIn(recorded, texts, rows);
  if (!name.length) return comparePlace(wanted, element, screen);
  const saysIt = (part: PageSourceElement | undefined): part is PageSourceElement =>
    part !== undefined && saysName(linesIn(part, elements), name);
  const levels = (wanted.xpath ?? '').slice(xpath.length).split('/').length - 1;
  const around = () => {
    const outer = ancestorsOf(element, elements)[levels - 1];
    if (!recorded.called) return outer;
    const row = rows.rowAround(element)?.element;
    // Who is alone now has no others that show where its row ends.
    const isRowStill = row && !saysIt(row) && saysIt(outer) && rows.ownPartsAround(element).includes(outer);
    return isRowStill ? outer : row;
  };
  const row = isRow(wanted) ? element : around();
  // What says far more holds several rows, each with a part of the name.
  const mostTexts = content.length ? Math.max(2 * content.length, fewestOfSeveral) : Number.POSITIVE_INFINITY;
  const isSame =
    saysIt(row) && contentOf(row, elements).length < mostTexts && saysHalf(linesIn(row, elements), others);
  if (!isSame) {
    const mayBeRenamed = recorded.wasAlone && !rows.isOneOfMany(element);
    const isSameAround = () =>
      !row || rows.isLarge(row) || isSamePage({ name, texts }, row, element, elements);
    return mayBeRenamed && isSameAround() ? comparePlace(wanted, element, screen) : undefined;
  }
  const rival = rivalOf(recorded.alsoSaid, isRow(wanted) ? (rows.listedPartOf(row) ?? row) : row, screen);
  if (isRow(wanted)) {
    // The text that says the name stands for its row, wherever that is now.
    const said = (wanted.row as string[] | undefined) ?? content;
    const holder = wanted.row ? (rows.listedPartOf(element) ?? element) : element;
    return { isNamed: true, likeness: shareOf(said, contentOf(holder, elements)), isInPlace: true, rival };
  }
  const [then, now] = [wanted.xpath?.slice(xpath.length) ?? '', element.xpath.slice(row.xpath.length)];
  return {
    isNamed: true,
    likeness: shareOf(content, contentOf(row, elements)),
    isInPlace: then === now,
    rival,
  };
}

/** Earlier recordings don't say what a row was called: what several rows say now was not its name. */
function nameIn({ called }: RecordedRow, texts: readonly string[], rows: RowReader) {
  if (called) return { name: called, others: [] };
  const words = texts.flatMap(toLines).filter(text => !isState(text));
  const name = nameOfRow(words.filter(text => rows.countOf(text) < 2));
  return { name, others: words.filter(text => !isMeasure(text) && !name.includes(text)) };
}

/** A namesake says other things. */
const saysHalf = (said: readonly string[], texts: readonly string[]): boolean =>
  texts.filter(text => said.includes(text)).length * 2 >= texts.length;

/** Two columns told the rows apart, and now each of them names another one. */
function rivalOf(
  alsoSaid: readonly string[] = [],
  row: PageSourceElement,
  { elements, rows }: Screen,
): PageSourceElement | undefined {
  const said = linesIn(row, elements);
  if (alsoSaid.some(text => said.includes(text))) return undefined;
  return alsoSaid.flatMap(text => rows.whoElseSays(text, row) ?? [])[0];
}

/** A list of what has happened shows another time each day; a plan that does is another one. */
function saysName(lines: readonly string[], name: readonly string[]): boolean {
  const said = lines.map(withoutCount);
  const hasNoTime = name.length > 1 && !said.some(isPlannedTime);
  return name.every(text => said.includes(withoutCount(text)) || (hasNoTime && isPlannedTime(text)));
}

/** For an element without a row of its own, or in one without a name. */
function comparePlace(
  wanted: MobileElementAttributes,
  element: PageSourceElement,
  { elements, rows }: Screen,
): RowComparison | undefined {
  const line = wanted.line as FlatRow | StackedRow | undefined;
  const compare = () =>
    line && 'parts' in line
      ? compareStackedRow(line, element, elements)
      : compareFlatRow(line!, element, elements);
  const compared = line && compare();
  if (compared?.isNamed) return { likeness: 1, ...compared };
  if (
    compared?.said.length &&
    !isField(element) &&
    !isSaidAlike(line!.called.join(' '), compared.said.join(' '))
  )
    return undefined;
  const isOneOfMany = () => rows.isOneOfMany(element) || flatRowOf(element, elements)?.isListed;
  if (line && (line.isListed || isOneOfMany())) return undefined;
  const company = wanted.company as Company | undefined;
  const isInPlace = wanted.xpath === element.xpath && isInSameCompany(company, element, elements);
  return { isNamed: false, likeness: 1, isInPlace };
}

function shareOf(recorded: readonly string[], present: readonly string[]): number {
  const common = recorded.filter(text => present.includes(text)).length;
  return common / Math.max(recorded.length, present.length, 1);
}

function without(texts: readonly string[], text: unknown): string[] {
  const at = texts.indexOf(String(text));
  return texts.filter((_, index) => index !== at);
}
