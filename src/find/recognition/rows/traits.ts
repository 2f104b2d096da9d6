import {
  getInputLabelFromElement,
  membersOf,
  parentElementOf,
  textIn,
} from '../../../model/page/dom/index.ts';
import { once } from '../../selectors/once.ts';
import { boxOfValue, isShowing } from '../element/own-values.ts';
import { isCondition, isKind } from '../words/conditions.ts';
import { beforeDates, isDate, isDay } from '../words/dates.ts';
import { isInitials } from '../words/initials.ts';
import { isRecordNumber } from '../words/kinds-of-text.ts';
import { hasWords, headings, notSaid, phrasesOf, titlesOfParts, written } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import { columnOf } from './columns.ts';
import { linesAround, linesOfEntry } from './entries.ts';
import { createRowSearch } from './find-row.ts';
import { createLetterReader, type Letters } from './letters.ts';
import { rowsBeside } from './lists.ts';
import { isName } from './names-in-lists.ts';
import { createNeighbourReader } from './neighbours.ts';
import { isInNextRow } from './next-row.ts';
import { openerOf, placeOf } from './openers.ts';
import { attributesOf, type Saying, sayingsIn, toSaying } from './sayings.ts';
import { createPartReader } from './split-rows.ts';

/** Something that is said of an element, by itself, in its row or beside it. */
export interface Trait {
  words: string;
  text: string;
  kind: 'name' | 'number' | 'moment' | 'detail' | 'passing' | 'column';
  isTitle: boolean;
  /** How much it looks like the name of the row. */
  rank: number;
  /** In the column of names. */
  isUnderName: boolean;
  /** In a column that says of which kind each row is. */
  isUnderKind: boolean;
  /** The element says it itself. */
  isOwn: boolean;
  /** It can be pressed, and says what is done. */
  isButton: boolean;
  /** Where it stands, the same in each row. */
  slot: string;
  /** Said by its row, and neither by itself nor around that. */
  isInRow: boolean;
}

const fields = 'input:not([type=button], [type=submit], [type=reset]), textarea, select';

/** For many elements, as long as the page stands still. */
export function createTraitReader(): (element: Element) => Trait[] {
  const findRow = createSearchForAnyRow();
  const readBeside = createNeighbourReader();
  const partsOf = createPartReader();
  return once(element => {
    const row = findRow(parentElementOf(element));
    const leftOut = row && rowsBeside(row).some(hidesButton) ? notSaid : undefined;
    const parts = row ? partsOf(row) : [];
    const lines = parts.length > 1 ? parts : row ? linesOfEntry(row) : linesAround(element);
    const value = boxOfValue(element);
    const isValue = ({ part }: Saying) => value !== undefined && membersOf(value).contains(part);
    const inRow = lines.flatMap(line => sayingsOf(line, leftOut)).filter(saying => !isValue(saying));
    const isNamed = inRow.some(({ isName }) => isName);
    const isOfOther = ({ part }: Saying) =>
      isHeadingOfMore(part?.closest(row ? titlesOfParts : 'h1'), element) ||
      Boolean(isNamed && part && isInNextRow(part, element)) ||
      Boolean(row && part && isInHeadOver(part, row));
    // A grid that draws it in several parts has nothing else on its line, and a menu says only what can be done.
    const hasNothingBeside = parts.length > 1 || openerOf(element) !== undefined;
    const beside = hasNothingBeside ? [] : readBeside(element).filter(saying => !isOfOther(saying));
    const own = readOwn(element);
    const traits = toTraits([...own, ...inRow, ...beside], element, inRow.length ? inRow : beside);
    for (const trait of traits) trait.isOwn ||= own.some(({ words }) => words === trait.words);
    const add = (words: string | undefined, kind: Trait['kind']) =>
      words &&
      traits.push({
        words,
        text: words,
        kind,
        isTitle: false,
        rank: 0,
        isUnderName: false,
        isUnderKind: false,
        isOwn: false,
        isButton: false,
        slot: kind,
        isInRow: false,
      });
    add(headingOver(element), 'detail');
    const column = columnOf(element);
    add(column && `^${column}`, 'column');
    return traits;
  });
}

/** What names a row may be pressed as a whole, too, or be written in a field. */
export function createSearchForAnyRow(): (start: Element | null) => Element | undefined {
  const findRow = createRowSearch();
  const findPressedRow = createRowSearch(row => hasWords(row, fields) || holdsWritten(row));
  return start => {
    const place = placeOf(start);
    return findRow(place) ?? findPressedRow(place);
  };
}

/** Whose people are called by what is written in fields. */
const holdsWritten = (row: Element): boolean =>
  Array.from(membersOf(row).querySelectorAll<HTMLInputElement>('input')).some(
    input => membersOf(input).matches(written) && /\p{L}/u.test(input.value),
  );

const fewestColumns = 3;

/** The first line of a table that is made of boxes has as many, and says something of each row. */
function isInHeadOver(part: Element, row: Element): boolean {
  const { localName, childElementCount, previousElementSibling: head, className } = membersOf(row);
  return (
    head !== null &&
    !membersOf(head).previousElementSibling &&
    membersOf(head).contains(part) &&
    membersOf(head).localName === localName &&
    membersOf(head).className !== className &&
    membersOf(head).childElementCount === childElementCount &&
    childElementCount >= fewestColumns
  );
}

/** It stands over others like the element, too. */
function isHeadingOfMore(heading: Element | null | undefined, element: Element): boolean {
  if (!heading || membersOf(heading).localName === 'h1') return Boolean(heading);
  let box = parentElementOf(heading);
  while (box && !membersOf(box).contains(element)) box = parentElementOf(box);
  const { localName, className } = membersOf(element);
  const text = textIn(element);
  const labelOf = (each: Element) => (membersOf(each).matches(fields) ? getInputLabelFromElement(each) : '');
  const label = labelOf(element);
  return Array.from(box ? membersOf(box).querySelectorAll(CSS.escape(localName)) : []).some(
    other =>
      other !== element &&
      membersOf(other).className === className &&
      textIn(other) === text &&
      labelOf(other) === label,
  );
}

/** It shows only under the pointer, and would name the row that has it there. */
const hidesButton = (row: Element): boolean =>
  Array.from(membersOf(row).querySelectorAll(notSaid)).some(button => !membersOf(button).checkVisibility());

export const readRow = (parts: readonly Element[]): Trait[] => {
  const said = parts.flatMap(part => sayingsOf(part));
  return toTraits(said, parts[0]!, said);
};

/** As the name of a thing in a line of a form, or below its picture. */
const isWritten = (holder: string): boolean => /^input.* value$|^img.* alt$/.test(holder);

/** Only what people read there, and not what can be done there: where no other row is, nothing else tells that from names. */
export function readBox(box: Element, tools: readonly Element[]): Trait[] {
  const isTool = (part: Element | null) => tools.some(tool => membersOf(tool).contains(part));
  const isSeen = (part: Element | null) => (part?.getBoundingClientRect().width ?? 0) > 1;
  const value = boxOfValue(tools[0]!);
  const said = sayingsOf(box, notSaid)
    .filter(({ part }) => !value || !membersOf(value).contains(part))
    .filter(({ part, holder, isInAttribute }) =>
      isInAttribute ? isWritten(holder) : isSeen(part) && !isTool(part),
    )
    .map(saying => (isLabelOfPair(saying.part, box) ? { ...saying, holder: 'dt.' } : saying));
  return toTraits(said, box, said);
}

/** The first of two parts of a line, where the line beside it has as many: "Name | Kay Garland", "Room | 12". */
function isLabelOfPair(part: Element | null, box: Element): boolean {
  const line = part && parentElementOf(part);
  if (!line || line === box || membersOf(part).previousElementSibling) return false;
  const { childElementCount, className } = membersOf(line);
  const isAlike = (other: Element) =>
    membersOf(other).className === className && membersOf(other).childElementCount === childElementCount;
  return childElementCount === 2 && rowsBeside(line).some(isAlike);
}

/** The part itself may be pressed, too, and so may what names the row. */
const sayingsOf = (row: Element, leftOut = 'select'): Saying[] => [
  ...attributesOf(row),
  ...Array.from(membersOf(row).childNodes)
    .flatMap(node => [...sayingsIn(node, undefined, leftOut)])
    .filter(({ part, isName }) => isName || !part?.closest(notSaid) || part.matches(fields)),
];

/** What is written in a field is no part of its name. */
function readOwn(element: Element): Saying[] {
  if (!membersOf(element).matches(fields) && !isShowing(element)) return sayingsOf(element);
  const label = getInputLabelFromElement(element);
  const words = toSaying(splitWords(label ?? ''));
  return words
    ? [
        {
          words,
          raw: label!,
          isTitle: false,
          isName: true,
          isInAttribute: false,
          holder: 'label',
          part: null,
        },
      ]
    : [];
}

function toTraits(all: readonly Saying[], element: Element, inRow: readonly Saying[]): Trait[] {
  const near = new Set(inRow.map(({ words }) => words));
  const read = new Set(all.filter(({ isCode }) => !isCode).map(({ words }) => words));
  const slots = new Map<string, number>();
  const traits = new Map<string, Trait>();
  const lettersOf = createLetterReader(inRow);
  const texts = all.map(({ words }) => words);
  for (const saying of all) {
    const { words, raw, isTitle, isCode, holder } = saying;
    const place = (slots.get(holder) ?? 0) + 1;
    slots.set(holder, place);
    const known = traits.get(words);
    const rank = rankOf(saying, lettersOf(saying));
    if (known) known.rank = Math.max(known.rank, rank);
    // "Lisbon" is a name, also where it leads to "/lisbon".
    if (known || (isCode && read.has(words))) continue;
    if (between.test(words) || isInitials(words, texts)) continue;
    const slot = `${holder}${place}`;
    traits.set(words, {
      words,
      text: raw,
      kind: kindOf(saying, element),
      isTitle,
      rank,
      isUnderName: isUnderName(saying),
      isUnderKind: isUnderKind(saying),
      isOwn: saying.part === element,
      isButton: saying.part?.closest(notSaid) != null,
      slot,
      isInRow: near.has(words),
    });
  }
  return [...traits.values()];
}

/** "Ida and Rolf", "Rovers vs Albion" */
const between = /^(?:and|with|vs?|to|und|mit|gegen|nach|et|contre|y|contra|e|contro)$/;

const called = /(?<!sub[-_]?|file[-_]?|class[-_]?)(?:title|name|heading|subject)/i;
const minor =
  /(?:^|[-_\s])(?:muted|secondary|sub(?:title|text|header)?|meta|caption|tag|badge|chip|pill|category|kicker|overline|eyebrow|small|hint)(?:$|[-_\s])/i;

/** What the head of a column of names says, word by word. */
const headOfNames =
  /^(?:(?:full )?name|nom|nombre|nome|naam|namn|navn|nimi|imię|jméno|név|isim|имя|(?:お )?名 前|氏 名|姓 名|이름)$/;

const isUnderName = ({ part }: Saying): boolean =>
  Boolean(part?.closest('td')) && headOfNames.test(columnOf(part!) ?? '');

const headOfKinds =
  /^(?:(?:record )?type|kind|category|typ|art|kategorie|catégorie|genre|tipo|categor[ií]a|soort|rodzaj|種 類|種 別)$/;

const isUnderKind = ({ part }: Saying): boolean =>
  Boolean(part?.closest('td, [role=gridcell], [role=cell]')) && headOfKinds.test(columnOf(part!) ?? '');

/** Makers call a name so, and write what is less important in small or pale letters. */
function rankOf(saying: Saying, { isLarge, isSmall }: Letters): number {
  const { isTitle, part } = saying;
  const looks = part ? String(membersOf(part).className) : '';
  const isMinor = (isSmall || minor.test(looks)) && !(part && isInSentence(part));
  return (
    2 * Number(isTitle || isLarge) +
    Number(called.test(looks) || isUnderName(saying)) -
    Number(isMinor || goesOn(saying))
  );
}

/** "When a letter says [invoice], move it to the papers": what is marked in a sentence is what tells it from others. */
const isInSentence = (part: Element): boolean =>
  ['previousSibling', 'nextSibling'].every(side => {
    const beside = membersOf(part)[side as 'previousSibling' | 'nextSibling'];
    return beside?.nodeType === Node.TEXT_NODE && /\p{L}/u.test(beside.nodeValue ?? '');
  });

const fewestWords = 3;

/** The rest of such a sentence. */
const goesOn = ({ part, raw, words, isInAttribute }: Saying): boolean =>
  !isInAttribute &&
  /^[^\p{L}\p{N}]*\p{Ll}/u.test(raw) &&
  words.split(' ').length >= fewestWords &&
  Array.from(part ? membersOf(part).children : []).some(isInSentence);

/** "18:30", "Tue 18:30" */
const clockTime = /^\P{L}*(?:\p{L}+\.?,?\s+)?\d{1,2}[:.h]\d\d(?!\d)\P{L}*$/u;
/** "Mardi 9 h, salle 5" */
const dayWithHour = /^\p{L}+\.?,?\s+\d{1,2}(?:[:.]\d\d)?\s?(?:h|Uhr|[ap]\.?m)\b/iu;
const hour = /\d{1,2}[:.h]\d\d(?!\d)\s?(?:h|Uhr|[ap]\.?m\b\.?)?/iu;
const price = /\p{Sc}/u;
const phoneNumber = /^(?:\+|0)[\d ()/-]{6,}$/;
/** "•••• 4242" */
const hiddenNumber = /[•*·xX.]{2,}\s?\d{3,}$/;
/** "2 of 5", "4,5 von 5 Sternen" */
const rating = /^\P{L}*\p{N}\P{L}*(?:of|von|de|sur|di|su)\s+\p{N}/iu;
const share = /[\d.,]+\s?%/g;
const longWords = /\p{L}{3,}/gu;

/** "Yesterday at 7:31 pm", "Mon 3 May, 14:00" */
function isTime(text: string, element: Element): boolean {
  if (clockTime.test(text) || dayWithHour.test(text)) return true;
  const words = text.replace(hour, '').match(/\p{L}+/gu) ?? [];
  return (
    hour.test(text) &&
    words.every(word => beforeDates.has(word.toLowerCase()) || isDate(word, element) || isCondition(word))
  );
}

/** How something is, or of which kind. */
export const saysState = (text: string): boolean => isCondition(text) || isKind(text);

function kindOf({ raw, isCode, part }: Saying, element: Element): Trait['kind'] {
  if (isCode) return 'detail';
  if (rating.test(raw) || saysState(raw) || isConditionSince(raw, element)) return 'passing';
  // "Tuesday" stands over whatever is on that day, and names a line where hours are written down.
  const isDayOnly = /^\P{N}*\p{L}\P{N}*$/u.test(raw) && part?.closest(headings) && isDate(raw, element);
  if (isDayOnly || isDay(raw, element) || (!price.test(raw) && isTime(raw, element))) return 'moment';
  if (isRecordNumber(raw) || phoneNumber.test(raw) || hiddenNumber.test(raw)) return 'number';
  // "20 % off all wines" is a name, "20 % off" is none.
  const lasting = raw.replace(share, '');
  const isSentence = lasting !== raw && (lasting.match(longWords)?.length ?? 0) > 1;
  return isName({ text: isSentence ? lasting : raw }) ? 'name' : 'passing';
}

/** "Delivered February 27", "Due on 3 March" */
function isConditionSince(text: string, element: Element): boolean {
  if (!/\d/.test(text)) return false;
  const words = text.match(/\p{L}+/gu) ?? [];
  const others = words.filter(word => !beforeDates.has(word.toLowerCase()) && !isDate(word, element));
  return others.length > 0 && others.length < words.length && isCondition(others.join(' '));
}

/** The nearest one above the element that is not the title of the page. */
function headingOver(element: Element): string | undefined {
  for (let part: Element | null = element; part; part = parentElementOf(part)) {
    let node = membersOf(part).previousElementSibling;
    while (node && !membersOf(node).matches(titlesOfParts)) node = membersOf(node).previousElementSibling;
    if (node) return membersOf(node).localName === 'h1' ? undefined : phrasesOf(node)[0]?.join(' ');
  }
  return undefined;
}
