import { isPlannedTime, nameOfRow } from '../../find/recognition/row-names.ts';
import type { MobileElementAttributes } from '../../model/page/index.ts';
import {
  ancestorsOf,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import { contentOf } from './element-selector.ts';
import { compareFlatRow, type FlatRow, flatRowOf } from './flat-rows.ts';
import { withoutCount } from './other-words.ts';
import { type Company, isInSameCompany } from './place.ts';
import { linesIn, toLines } from './row-texts.ts';
import type { RowReader } from './rows.ts';

/** The one that is looked at now. */
export interface Screen {
  elements: PageSourceElementsMap;
  rows: RowReader;
  /** Whether earlier versions would have recorded a row with it. */
  hadRow(element: PageSourceElement): boolean;
}

interface RecordedRow {
  xpath?: string;
  content?: string[];
  /** What people call the row. */
  called?: string[];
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
  const own = without(content, wanted.text ?? wanted.label);
  // Earlier recordings don't say what it was called: what several rows say now was not its name.
  const name = recorded.called ?? nameOfRow(own.flatMap(toLines).filter(text => rows.countOf(text) < 2));
  if (!name.length) return comparePlace(wanted, element, screen);
  const levels = (wanted.xpath ?? '').slice(xpath.length).split('/').length - 1;
  const around = () =>
    recorded.called ? rows.rowAround(element)?.element : ancestorsOf(element, elements)[levels - 1];
  const row = isRow(wanted) ? element : around();
  if (!row || !saysName(linesIn(row, elements), name)) {
    return recorded.wasAlone && !rows.isOneOfMany(element)
      ? comparePlace(wanted, element, screen)
      : undefined;
  }
  if (isRow(wanted)) {
    // The text that says the name stands for its row, wherever that is now.
    const said = (wanted.row as string[] | undefined) ?? content;
    const holder = wanted.row ? (rows.listedPartOf(element) ?? element) : element;
    return { isNamed: true, likeness: shareOf(said, contentOf(holder, elements)), isInPlace: true };
  }
  const [then, now] = [wanted.xpath?.slice(xpath.length) ?? '', element.xpath.slice(row.xpath.length)];
  return { isNamed: true, likeness: shareOf(content, contentOf(row, elements)), isInPlace: then === now };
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
  const line = wanted.line as FlatRow | undefined;
  const compared = line && compareFlatRow(line, element, elements);
  if (compared?.isNamed) return { likeness: 1, ...compared };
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
