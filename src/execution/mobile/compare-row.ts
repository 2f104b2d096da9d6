import { isDeepStrictEqual } from 'node:util';
import { nameOfRow } from '../../find/recognition/words/kinds-of-text.ts';
import type { OtherName } from '../../find/selectors/index.ts';
import { sum } from '../../find/selectors/numbers.ts';
import { fieldsOf, type MobileElementAttributes } from '../../model/page/index.ts';
import {
  ancestorsOf,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import { contentOf } from './element-selector.ts';
import { findOtherText, isSamePage } from './lone-boxes.ts';
import { withoutCount } from './other-words.ts';
import { type Company, isInSameCompany } from './place.ts';
import type { QuestionReader } from './questions.ts';
import { isSmaller } from './row-name.ts';
import { type Saying, toLines, toParts } from './row-texts.ts';
import type { RowReader, ScreenRow } from './rows.ts';
import { isMeasure, isOtherEvent, isState, withoutWhen } from './states.ts';

/** The one that is looked at now. */
export interface Screen {
  elements: PageSourceElementsMap;
  rows: RowReader;
  questions: QuestionReader;
  /** Whether earlier versions would have recorded a row with it. */
  hadRow(element: PageSourceElement): boolean;
}

/** Two rows say at least so much. */
const fewestOfSeveral = 4;

/** What a step keeps of a row. */
export interface RowSigns {
  /** What people called it; earlier recordings don't say. */
  called?: readonly string[];
  /** What else only this row said. */
  alsoSaid?: readonly string[];
  /** One of that has to be there still. */
  isAnyNeeded?: boolean;
  /** It was called by one of these spots, as the others were. */
  taken?: readonly string[];
  /** How others called so were: nothing else told them from it. */
  namesakes?: readonly string[];
  /** There was nothing else like the element on the screen. */
  wasAlone?: boolean;
  /** How many stood in it that say as little as the element does. */
  likes?: number;
  /** What the row stood in, where another one was called the same. */
  ancestor?: RowSigns & {
    /** No other was called the same then. */
    isSpare?: boolean;
  };
}

interface RecordedRow extends RowSigns {
  /** All that it said. */
  texts: readonly string[];
  /** The element was the row, or what says its name. */
  isElement: boolean;
  /** Where in the row the element stood. */
  place?: string | undefined;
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
  /** Beside its name the row says somebody or something else than it did: nobody knows which of them was meant. */
  otherName?: OtherName | undefined;
}

/** The row itself, or what says its name. */
export const isRow = ({ content, called }: MobileElementAttributes): boolean => Boolean(content || called);

/** Whether the step says in which row the element stands: those of earlier versions only where all is as it was. */
export function knowsRow(wanted: MobileElementAttributes, present: readonly string[]): boolean {
  const { called, texts = [] } = rowIn(wanted) ?? {};
  const said = [...texts, wanted.text, wanted.contentDesc, wanted.label];
  return Boolean(called) || present.every(text => said.includes(text));
}

/** As this version or an earlier one has recorded it. */
function rowIn(wanted: MobileElementAttributes): RecordedRow | undefined {
  // biome-ignore lint/suspicious/noExplicitAny: what a step of any version may hold
  const { ancestor, line, ...own } = wanted as any;
  const isElement = isRow(wanted);
  const row = isElement ? { ...own, ancestor } : (ancestor ?? line);
  if (!row) return undefined;
  const said: string[] = (row.row ?? row.content ?? row.called).flatMap(saidIn);
  return {
    ...row,
    texts: [...new Set([...said, ...(row.called ?? []), ...(row.alsoSaid ?? [])])],
    wasAlone: Boolean(row.wasAlone ?? row.isListed === false),
    isElement,
    place: row.place ?? (ancestor && wanted.xpath?.slice(ancestor.xpath?.length)),
  };
}

/** Also each part of what is read out as one sentence. */
const saidIn = (text: string) => [...new Set([text, ...toParts(text)].flatMap(toLines))];

/** Where in its row an element stands. */
export function placeIn(parts: readonly PageSourceElement[], { xpath }: PageSourceElement): string {
  const at = parts.findIndex(part => xpath === part.xpath || xpath.startsWith(`${part.xpath}/`));
  return `${parts.length > 1 ? at : ''}${xpath.slice(parts[at]?.xpath.length)}`;
}

/** Where a row stood alone, the box around its texts may have been taken for all of it. */
function isSamePlace({ place, wasAlone, likes }: RecordedRow, now: string, likesNow: number): boolean {
  const isSame = place === now || Boolean(wasAlone && place?.startsWith('/') && now.endsWith(place));
  // The only switch of a row is the same wherever it stands; of two icons nobody knows which one has come.
  return likes === undefined ? isSame : likes === likesNow && (isSame || likes === 1);
}

export const isBoxToTick = ({ type }: Pick<PageSourceElement, 'type'>): boolean =>
  /(CheckBox|Switch\w*|RadioButton|ToggleButton)$/.test(type);

/** Nothing where the element stands in another row, or is one. */
export function compareRow(
  wanted: MobileElementAttributes,
  element: PageSourceElement,
  screen: Screen,
): RowComparison | undefined {
  const { rows, hadRow, questions } = screen;
  const recorded = rowIn(wanted);
  const stoodAlone = recorded?.wasAlone && !recorded.isElement;
  const question = questions.compare(wanted, stoodAlone ? recorded.texts : [], element);
  if (question === 'other') return undefined;
  // The element was alone then and has got company since: nobody can tell which one it is.
  if (!recorded)
    return hadRow(element) && rows.listedAround(element).length
      ? undefined
      : comparePlace(wanted, element, screen);
  if (!recorded.called && isAsItWas(wanted, element, screen))
    return { isNamed: true, likeness: 1, isInPlace: true };
  if (question && stoodAlone) return comparePlace(wanted, element, screen);
  const row = sameRowAround(recorded, element, rows);
  if (!row) {
    const isElsewhere = !recorded.wasAlone || rows.listedAround(element).length > 0;
    if (isElsewhere) return undefined;
    const place = comparePlace(wanted, element, screen);
    if (!place || isSamePage(recorded, element, rows)) return place;
    const other = findOtherText(recorded, element, rows);
    return other && { ...place, ...other };
  }
  const said = rows.textsIn(row);
  // What is called by a number, such as a car, may have another one beside it.
  const isNumbered = recorded.called?.some(text => /\d/.test(text));
  if (!isNumbered && isOtherEvent(recorded.texts, said)) return undefined;
  return {
    isNamed: true,
    likeness: shareOf(recorded.texts, said),
    isInPlace: recorded.isElement
      ? recorded.wasAlone !== rows.listedAround(element).length > 0
      : isSamePlace(recorded, placeIn(row, element), rows.countLikes(row, element)),
    rival: rivalOf(recorded.alsoSaid, said, row, screen),
    otherName: findOtherName(recorded, row, rows),
  };
}

function findOtherName(
  { texts, called = [] }: RecordedRow,
  row: readonly PageSourceElement[],
  rows: RowReader,
): OtherName | undefined {
  const now = rows.labelsOf(row);
  const heightOfName = now.find(({ text }) => called.includes(text))?.element.height;
  const mayName = (text: string) => !isMeasure(text) && !isState(text);
  const isGone = (text: string) => mayName(text) && !now.some(each => each.text === text);
  const isNew = ({ text, element }: Saying) =>
    mayName(text) && !texts.includes(text) && !isSmaller(element.height, heightOfName);
  const [before, other] = [texts.find(isGone), now.find(isNew)];
  return before && other ? { before, now: other.text } : undefined;
}

/** What stands next to the element is still the same, though it may say nothing of the row's name: so do earlier steps. */
function isAsItWas(
  wanted: MobileElementAttributes,
  element: PageSourceElement,
  { elements }: Screen,
): boolean {
  if (element.xpath !== wanted.xpath) return false;
  const { xpath, content } = fieldsOf(wanted.ancestor ?? wanted);
  const part = [element, ...ancestorsOf(element, elements)].find(each => each.xpath === xpath);
  return part !== undefined && isDeepStrictEqual(contentOf(part, elements), content);
}

/** The parts of the row around the element that still has the recorded name. */
function sameRowAround(
  recorded: RecordedRow,
  element: PageSourceElement,
  rows: RowReader,
): readonly PageSourceElement[] | undefined {
  const { called, texts, wasAlone, isElement, ancestor, namesakes } = recorded;
  const listed = rows.listedAround(element).filter(({ name }) => name.length);
  const isSaidThen = ({ name }: ScreenRow) => saysName(texts, name);
  const isNamed = (parts: readonly PageSourceElement[]) => saysName(rows.textsIn(parts), called ?? []);
  if (isElement && called) {
    const inside = rows.rowsIn(element);
    // What holds all rows says what each of them does.
    const isList = !wasAlone && inside.length > 0 && !listed[0]?.parts.includes(element);
    if (!isNamed([element]) || isList || inside.some(isNamed)) return undefined;
  }
  if (listed.length) {
    if (!called || wasAlone) return listed.filter(isSaidThen).map(({ parts }) => parts)[0];
    const at = listed.findIndex(({ parts }) => says(rows.textsIn(parts), recorded));
    const outer = [...rows.headingsAround(element), ...listed.slice(at + 1).map(({ parts }) => parts)];
    const isOuterSame = () =>
      !ancestor ||
      (ancestor.isSpare && !rows.isSaidElsewhere(listed[at]!)) ||
      outer.some(parts => says(rows.textsIn(parts), ancestor));
    if (at < 0 || !listed.slice(0, at).every(isSaidThen) || !isOuterSame()) return undefined;
    // What was on its way has arrived since, and the next one is on its way.
    const isTold = !namesakes || isDeepStrictEqual(namesakes, listed[at]!.namesakes);
    return isTold ? listed[at]!.parts : undefined;
  }
  const name = called ?? nameOfRow(texts.filter(text => !isState(text)));
  if (!name.length) return undefined;
  const mostTexts = Math.max(2 * texts.length, fewestOfSeveral);
  const around = (isElement ? [element] : rows.ownPartsAround(element)).filter(
    part => rows.textsIn([part]).length <= mostTexts,
  );
  // What another button says is no name of what stands beside that.
  const saysIt = (part: PageSourceElement) =>
    saysName(isElement ? rows.textsIn([part]) : rows.labelsIn([part]), name);
  const nearest = around.find(saysIt);
  if (!nearest || isElement) return nearest && [nearest];
  const row = rows.rowBelowTitle(nearest, element);
  return isNamed(row) ? row : [nearest];
}

/** Where two columns may have named the row, it says something of both. */
function says(texts: readonly string[], { called = [], alsoSaid = [], isAnyNeeded }: RowSigns): boolean {
  if (!saysName(texts, called)) return false;
  const said = isAnyNeeded ? texts.flatMap(saidIn).map(lastingPartOf) : [];
  return !isAnyNeeded || alsoSaid.some(text => said.includes(lastingPartOf(text)));
}

/** Without the figures of "Nearest taxi: 4 min" and the day of "Kay until Friday"; "Table: 4" is another one than "Table: 7". */
const lastingPartOf = (text: string): string =>
  withoutWhen(text).replace(/(?<=[:：]\s*)(?=.*[\p{L}\p{Sc}%]).+$/u, value =>
    isMeasure(value) ? '' : value,
  );

/** Two columns told the rows apart, and now each of them names another one. */
function rivalOf(
  alsoSaid: readonly string[] = [],
  said: readonly string[],
  row: readonly PageSourceElement[],
  { elements, rows }: Screen,
): PageSourceElement | undefined {
  if (alsoSaid.some(text => said.includes(text))) return undefined;
  return Object.values(elements).find(
    other =>
      !row.some(({ xpath }) => other.xpath.startsWith(xpath)) &&
      !other.vornMetadata.childrenIds.length &&
      rows.textsIn([other]).some(text => alsoSaid.includes(text)),
  );
}

function saysName(lines: readonly string[], name: readonly string[]): boolean {
  const said = lines.map(withoutCount);
  return name.every(text => said.includes(withoutCount(text)));
}

/** For an element without a row of its own, or in one without a name. */
function comparePlace(
  wanted: MobileElementAttributes,
  element: PageSourceElement,
  { elements }: Screen,
): RowComparison | undefined {
  const company = wanted.company as Company | undefined;
  const isAmongSame = isInSameCompany(company, element, elements);
  if (!isAmongSame && company!.count > 1) return undefined;
  return { isNamed: false, likeness: 1, isInPlace: isAmongSame && wanted.xpath === element.xpath };
}

function shareOf(recorded: readonly string[], present: readonly string[]): number {
  const common = recorded.filter(text => present.includes(text));
  return weigh(common) / Math.max(weigh(recorded), weigh(present), 1);
}

/** Two albums of a band are told by their titles, and not by how many songs they have. */
const weigh = (texts: readonly string[]): number =>
  sum(texts.map(text => (isMeasure(text) || isState(text) ? 0.5 : 1)));
