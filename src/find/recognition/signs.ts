/*
 * Replaces what a recorded selector says of an element's surroundings with what the page shows
 * now. The stale signs are dropped first, then the page is searched for elements like this one,
 * and the namesakes among them are picked out. How many namesakes there are, and whether the text
 * around already tells the element from them, decides which further signs are read. Names of rows,
 * owners and neighbours are settled before linkage and the lone row, because those depend on what
 * was found. The result is a new object; the recorded selector stays as it was.
 */
import { maybeGetRootNode, membersOf, parentElementOf, type TextAround } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { neighboursInLine } from './between.ts';
import { bystandersOf } from './bystanders.ts';
import { ownAreaOf } from './element/areas.ts';
import { countsPlaces, leadsNowhere, uniqueAttributesOf } from './element/codes.ts';
import { ownFormOf } from './element/forms.ts';
import { onlyKindOf } from './element/kinds.ts';
import { hasName, isField, namesOf } from './element/names.ts';
import { countApart, equalAround, hasSameWords, rivalsAmong, toElement } from './element/namesakes.ts';
import { captionOf } from './element/own-values.ts';
import { partOf } from './element/parts.ts';
import { wordsOfDrawing } from './element/pictures.ts';
import { findAlike, isNamesake, type Root } from './element/relatives.ts';
import { ownSectionOf } from './element/sections.ts';
import { areNested, clearLead, compareSurroundings, readAround } from './element/surroundings.ts';
import { ownMarkOf } from './marks.ts';
import { questionOf } from './rows/asked.ts';
import { columnOf, sharesRow } from './rows/columns.ts';
import { rowCodesOf } from './rows/drawn-codes.ts';
import { likesAmong, linkageOf } from './rows/linkage.ts';
import { saysWithWhat } from './rows/lone-names.ts';
import { loneRowOf, sectionAround } from './rows/lone-rows.ts';
import { withNameSaidBy } from './rows/named-linkage.ts';
import { neighboursOf, ownerOf, standsBy } from './rows/neighbours.ts';
import { openerOf } from './rows/openers.ts';
import { isInEachRow, ownRowOf, placeOfRow } from './rows/own-row.ts';
import { likesBeside, ownNameOf } from './rows/pressed-rows.ts';
import { createSearchForAnyRow } from './rows/traits.ts';
import { describeValue, describeValueInPage } from './values/describe.ts';
import { saysValue } from './values.ts';
import { languageOf } from './words/languages.ts';

/**
 * Whatever withSigns adds must be listed here: a key that is missing would keep its old value
 * whenever the new reading finds nothing. The type check catches a misspelt key, but not a
 * forgotten one.
 */
const signs: readonly string[] = [
  'bystanders',
  'caption',
  'drawing_class',
  'drawn_words',
  'lone_row',
  'namesakes',
  'only_kind',
  'own_area',
  'own_form',
  'own_mark',
  'own_name',
  'own_column',
  'own_row',
  'own_section',
  'page_language',
  'row_codes',
  'row_linkage',
  'stands_by',
  'stood_between',
  'text_after',
  'text_before',
  'unique_attributes',
  'value_in_page',
  'value_of',
] satisfies (keyof ElementSelector)[];

const withoutSigns = (selector: ElementSelector): ElementSelector =>
  Object.fromEntries(Object.entries(selector).filter(([key]) => !signs.includes(key)));

/** The selector with all that a person would tell the element by now, besides its looks. */
export function withSigns(recorded: ElementSelector, element: Element): ElementSelector {
  // False for anything but a drawing and null for one without a class; spread into the selector
  // below, either adds no key.
  const drawingClass = element instanceof SVGElement && membersOf(element).getAttribute('class');
  const drawnWords = !recorded.text && !isField(recorded) && wordsOfDrawing(element);
  const form = ownFormOf(recorded, element);
  const selector = {
    ...withoutSigns(recorded),
    ...(drawingClass && { drawing_class: drawingClass }),
    ...(drawnWords && { drawn_words: drawnWords }),
    ...(form && { own_form: form }),
  };
  // Searched with the stripped selector and not with the recorded one, so no stale sign can have a
  // say in who is alike.
  const alike = findAlike(selector, maybeGetRootNode(element) as Root);
  const namesakes = alike.filter(isNamesake).map(toElement);
  const { before, after } = readAround(element, rivalsAmong(alike));
  const codes = uniqueAttributesOf(selector, element, namesakes);
  const area = ownAreaOf(element, namesakes);
  const caption = isField(selector) && !hasName(selector) ? captionOf(element) : undefined;
  // Fields may share a hint that says how they are used, but not for what.
  const isCalled = hasName(selector) && !(isField(selector) && namesakes.length > 1);
  const mark = isCalled || caption ? undefined : ownMarkOf(element);
  // Also true where the element has no rivals at all, so a lone element skips the signs that only
  // serve to tell namesakes apart.
  const isTold = isToldByText({ before, after }, element, namesakes);
  // Text may tell the element from the others and still not say which cell of a shared row it is
  // in, so the column is read then, too.
  const column = isTold && !sharesRow(element, namesakes) ? undefined : columnOf(element);
  // As the filters of a table are, which stand in no row of it.
  const isColumnOwn = !isTold && column && namesakes.filter(other => columnOf(other) === column).length === 1;
  const section = namesakes.length > 1 ? ownSectionOf(element, namesakes) : undefined;
  const isKnownByPlace = !isTold && !section && !codes.length;
  const rowAmongNamesakes = isKnownByPlace ? placeOfRow(element, namesakes) : undefined;
  const around = namesakes.length < 2 ? sectionAround(element) : undefined;
  // The place among namesakes is only the second choice, for when no row of its own is found; an
  // element alone in its section gets neither.
  const rowInList = around?.isAlone
    ? undefined
    : (ownRowOf(selector, element, namesakes) ?? rowAmongNamesakes);
  // A comma is what marks a row as having a name; nameOfRow below ends in one as well.
  const isRowNamed = rowInList?.includes(',') ?? false;
  const isTicked = ['checkbox', 'radio'].includes(selector.inputElementType ?? '');
  const ownName = isWrittenIn(selector) ? undefined : ownNameOf(element);
  const owner =
    namesakes.length < 2 && !around?.isAlone && !isField(selector) ? ownerOf(element, isRowNamed) : undefined;
  // Boxes called "Select row 1" and "Select row 2" differ in name and so may have no namesakes;
  // those with the same words are taken instead, if their numbers count up.
  const sameWords = isTicked && namesakes.length < 2 ? alike.filter(hasSameWords).map(toElement) : [];
  const inRows = countRows(sameWords) ? sameWords : namesakes;
  const beside = owner ?? (isRowNamed || isColumnOwn ? undefined : neighboursOf(element, inRows));
  // A replay takes no word of the next row for a name, such as the day before.
  const telling = beside && standsBy(element, beside, inRows.length > 1) ? beside : undefined;
  // It is the row that has the name then, and not what is ticked.
  const isNumbered = telling && inRows !== namesakes;
  // The third of five boxes beside "Bread/Rolls" gets "3/5 Bread; Rolls,". Slashes in the name
  // give way, since the slash here parts place from count.
  const nameOfRow =
    isNumbered && `${inRows.indexOf(element) + 1}/${inRows.length} ${telling.replaceAll('/', '; ')},`;
  const neighbours = isNumbered ? undefined : telling;
  const hasOwnLabel = isWrittenIn(selector) && isCalled && namesakes.length < 2;
  // Each question of a form may be answered with "yes".
  const isOfPlace = (code: string) =>
    ((isRowNamed || neighbours) && countsPlaces(element, code === 'value' ? 'name' : code, namesakes)) ||
    (ownName !== undefined && countsPlaces(element, code, likesBeside(element)));
  const isCounted = (code: string) =>
    code === 'name' && hasOwnLabel && countsPlaces(element, code, likeFieldsOf(element));
  // A code that merely counts places would point to another element once a row is added or
  // removed, so it is kept only where nothing better names the row or the field.
  const uniqueAttributes = codes.filter(code => !isOfPlace(code) && !isCounted(code)).join(' ');
  const isNamedItself = ownName !== undefined && !isTicked;
  // A numbered name wins over all else. Otherwise the row is left out where the element names
  // itself, or where neighbours already say what a named row would.
  const row = nameOfRow || (isNamedItself || (neighbours && isRowNamed) ? undefined : rowInList);
  const said =
    isRowNamed || telling || isInEachRow(element, namesakes) || openerOf(element)
      ? linkageOf(element, likesAmong(alike, selector, namesakes.length), neighbours && owner)
      : undefined;
  const isButton = partOf(selector) === 'pressed' && namesakes.length < 2;
  const linkage = said && isButton ? withNameSaidBy(said, namesOf(selector)) : said;
  // The only line of a bill has several fields, which only their columns name.
  const isAloneInList = namesakes.length < 2 || (isWrittenIn(selector) && areInOneRow(namesakes));
  const mayBeAlone =
    (!linkage || around) && !isNamedItself && isAloneInList && !leadsToPage(selector, element);
  // A question is taken whenever there is one; only the search for a lone row waits for
  // mayBeAlone.
  const loneRow =
    questionOf(element) ??
    (mayBeAlone ? loneRowOf(element, linkage ? around?.section : undefined) : undefined);
  const rowCodes = rowCodesOf(element, {
    ...(neighbours && { stands_by: neighbours }),
    ...(linkage && { row_linkage: linkage }),
  });
  const onlyKind = onlyKindOf(element);
  // Place among namesakes, their number, then two counts of those alike. Each is at least 1, also
  // when the element is not found among its own namesakes: -1 + 1 is 0, which becomes 1.
  const counts = [
    namesakes.indexOf(element) + 1 || 1,
    namesakes.length || 1,
    countApart(alike) || 1,
    countApart(alike.filter(hasSameWords)) || 1,
  ];
  const isValue = saysValue(selector);
  const value = isValue || namesakes.length > 1 ? describeValue(element) : undefined;
  // People press what is close to hand; to read a whole page takes longer.
  const valueInPage = isValue && partOf(selector) === 'shown' ? describeValueInPage(element) : undefined;
  const neighbourNames = neighboursInLine(element);
  const bystanders = bystandersOf(element, alike.map(toElement));
  // Empty signs add no key. A column is kept only along with a row, a linkage or a column no
  // namesake shares, as it says too little alone.
  return {
    ...selector,
    namesakes: [...counts, ...(isTold ? [] : [equalAround])].join('/'),
    ...(uniqueAttributes && { unique_attributes: uniqueAttributes }),
    ...(area && { own_area: area }),
    ...(mark && { own_mark: mark }),
    ...(ownName && { own_name: ownName }),
    ...(section && { own_section: section }),
    ...(row && { own_row: row }),
    ...(linkage && { row_linkage: linkage }),
    ...(rowCodes && { row_codes: rowCodes }),
    ...(loneRow && { lone_row: loneRow }),
    ...(neighbours && { stands_by: neighbours }),
    ...((row || isColumnOwn || linkage) && column && { own_column: column }),
    ...(caption && { caption }),
    ...(bystanders && { bystanders }),
    ...(neighbourNames && { stood_between: neighbourNames }),
    ...(onlyKind && { only_kind: onlyKind }),
    page_language: languageOf(element),
    ...(value && { value_of: value }),
    ...(valueInPage && { value_in_page: valueInPage }),
    ...(before && { text_before: before }),
    ...(after && { text_after: after }),
  };
}

const isWrittenIn = (selector: ElementSelector): boolean =>
  isField(selector) && !['checkbox', 'radio'].includes(partOf(selector));

/**
 * Needs at least one field. Without a row around the first one the answer is no.
 */
function areInOneRow(fields: readonly Element[]): boolean {
  const row = createSearchForAnyRow()(parentElementOf(fields[0]!));
  return row !== undefined && fields.every(field => membersOf(row).contains(field));
}

/** "q2" between "q1" and "q3" is another's when a field has come before it. */
const likeFieldsOf = (element: Element): Element[] =>
  Array.from(
    membersOf(maybeGetRootNode(element) as Root).querySelectorAll(
      `${CSS.escape(membersOf(element).localName)}[name]`,
    ),
  );

/** "/films", unlike "/films/two-owls", "/films?id=7" and "/film-1044". */
const addressOfPage = /^(?:\w+:\/\/[^/]+)?\/(?!\D*\d{3})[^/?]*\/?$/;

/** "Browse all films" leads to a page that needs no row. */
const leadsToPage = ({ href }: ElementSelector, element: Element): boolean =>
  href !== undefined && !leadsNowhere(href) && addressOfPage.test(href) && saysWithWhat(element);

/** "Select row 3" is for whoever cannot see the rows, and the next one is called so with a row less. */
function countRows(boxes: readonly Element[]): boolean {
  // A label without digits, or no label, gives NaN, which equals no place and makes the whole
  // answer false.
  const numbers = boxes.map(box => Number(/\d+/.exec(membersOf(box).getAttribute('aria-label') ?? '')?.[0]));
  // The numbers must run 1, 2, 3 in the order of the boxes: 2, 3 or 1, 3 do not count rows, and
  // neither does a single box.
  return numbers.length > 1 && numbers.every((number, at) => number === at + 1);
}

function isToldByText(text: TextAround, element: Element, namesakes: readonly Element[]): boolean {
  const around = compareSurroundings(text, namesakes);
  const others = namesakes.filter(other => !areNested(other, element)).map(other => around.get(other) ?? 0);
  // Measured against the best of the others: 0.8 against 0.3 and 0.6 is a lead of 0.2. An element
  // without a likeness counts as 0.
  return others.length === 0 || (around.get(element) ?? 0) - Math.max(...others) >= clearLead;
}
