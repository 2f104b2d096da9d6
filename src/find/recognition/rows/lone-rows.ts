import {
  createXPathFromElement,
  getTextAround,
  membersOf,
  parentElementOf,
  textIn,
} from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import type { OtherName } from '../../selectors/types.ts';
import { isState } from '../element/looks.ts';
import { isTextOfOthers } from '../element/own-values.ts';
import { isMendedPhrase } from '../words/slips.ts';
import {
  buttons,
  hasWords,
  notSaid,
  type Phrase,
  phrasesOf,
  rowsByRole,
  says,
  saysAll,
  written,
} from '../words/texts.ts';
import { splitWords, toShort } from '../words/words.ts';
import { isAskedOfOther, isQuestion, passing, questionOf } from './asked.ts';
import { createRowSearch, findRow } from './find-row.ts';
import { isOnlyOfItsName } from './form-fields.ts';
import { rowsBeside } from './lists.ts';
import {
  isCaptionOfAny,
  isOtherThing,
  isTakenAway,
  isTitleOfPage,
  isToClose,
  lastingNames,
  lastingWords,
  toWrite,
} from './lone-names.ts';
import { isMadeLike } from './next-row.ts';
import { readBox, type Trait } from './traits.ts';

/** Longer parts of a page are no rows, and have more to say. */
const longestBox = 400;
const mostTexts = 12;
const mostLevels = 6;
/** How far around a row is looked at how it is made. */
const levelsAround = 2;

/** "DE" */
const isShort = (words: string): boolean => words.length < 4 && !/\p{Script=Han}/u.test(words);
/** "Qty 1" */
const isCounted = (words: string): boolean => /^\p{L}+ \p{N}{1,2}$/u.test(words);

/** They are about all that stands in them, as the heading of the page is. */
const wholes =
  'body, main, nav, form:has(input:not([type=hidden]), select, textarea), :is(header, footer):not(main *, article *, section *, li *), [role=main], [role=banner], [role=navigation]';
/** They lie over the page, or beside what it is about. */
const opened =
  'aside, [popover], [class*=drawer i], [class*=panel i], [class*=sheet i], [class*=popover i], [class*=popup i], [class*=overlay i], [class*=flyout i], [class*=offcanvas i]';
/** "cart-item", "settings-row"; a "weather-card" may be the only one of its kind. */
const rowClass = /[a-z][-_]+(?:item|row|entry|record)$/i;

/**
 * The only row of a list looks like any other box. This is what names the box around the only element of its name, with how
 * that is made, and how far out it is: "k3f9 2: Visa; •••• 4242". With "?" nothing says that it is a row.
 */
export function loneRowOf(element: Element, section?: Element): string | undefined {
  const question = questionOf(element);
  if (question || membersOf(element).closest(passing)) return question;
  const isInList = isInRow(element);
  const tools = toolsAround(element);
  let box = parentElementOf(element);
  for (let level = 1; box && box !== section && level <= mostLevels; level++, box = parentElementOf(box)) {
    const { matches } = membersOf(box);
    const isPage = isWholePage(box);
    const isWhole = matches.call(box, wholes) && !isPage && !isLineOfForm(box);
    if (isWhole || textIn(box).length > longestBox) return undefined;
    const said = readBox(box, tools);
    const names = isInList && !isPage ? namesAmong(said) : lastingNames(withoutEntries(said, element), box);
    if (said.length > mostTexts || isNamedBy(element, names, box)) return undefined;
    if (names.length) {
      const texts = [...names, ...said.filter(trait => isNumberOf(trait, names[0]!, said))].map(({ text }) =>
        text.replaceAll('; ', ', '),
      );
      return `${mouldOf(element, level)} ${level}${isInList && !isPage ? ':' : '?'} ${[...new Set(texts)].join('; ')}`;
    }
    // What stands around it is said of others, too.
    if (matches.call(box, rowsByRole) || isPage) return undefined;
    if (!tools.includes(box) && rowsBeside(box).some(other => isMadeLike(box!, other))) return undefined;
  }
  return undefined;
}

/**
 * Sections of a page stand beside each other as rows do. The one that the element stands in, if it has a headline, and
 * whether it is made like another one.
 */
export function sectionAround(element: Element): { section: Element; isAlone: boolean } | undefined {
  const section = findRow(parentElementOf(element));
  if (!section || membersOf(section).matches(`${rowsByRole}, :not(:has(h2))`)) return undefined;
  const { className } = membersOf(section);
  return { section, isAlone: !rowsBeside(section).some(other => membersOf(other).className === className) };
}

/** The page says that it is one of several. */
export const isListed = (recorded = ''): boolean => /^\w+ \d+:/.test(recorded);

const textsOf = (recorded: string): string[] =>
  recorded
    .split(accepted)[0]!
    .replace(/^(?:\w+ \d+[:?]|!) /, '')
    .split('; ');

export const namesOfLoneRow = (recorded: string): Phrase[] => textsOf(recorded).map(splitWords);

/** `otherName`: it may be the same box, or another row. */
type LoneRowComparison = { row: 'same' | 'mended' | 'other'; otherName?: OtherName };

/** Between what a box was called when it was recorded, and what it may be called since. */
const accepted = '\n';

export const withNameOf = (recorded: string, element: Element): string =>
  [recorded, loneRowOf(element)].join(accepted);

/** Who has had three names has none. */
export function compareLoneRow(recorded: string, element: Element): LoneRowComparison {
  const [first, ...others] = recorded.split(accepted).map(known => compareBox(known, element));
  const isKnown = others.length > 1 || others.some(({ row, otherName }) => row === 'same' && !otherName);
  return isKnown && first!.row !== 'other' ? { row: 'same' } : first!;
}

/** Whether it stands where it did in a box that is made alike and still says what names it, be that alone or one of several by now. */
export function isInSameBox(
  { lone_row: recorded = '', xpath = '' }: ElementSelector,
  element: Element,
): boolean {
  const [mould, levels] = recorded.split(/[ :?]/);
  if (!mould || mouldOf(element, Number(levels)) !== mould) return false;
  let box = element;
  for (let level = 0; level < Number(levels); level++) box = parentElementOf(box)!;
  const said = readBox(box, toolsAround(element)).map(({ words }) => words.split(' '));
  const isInPlace =
    pathWithin(xpath, Number(levels)) === pathWithin(createXPathFromElement(element), Number(levels));
  return isInPlace && textsOf(recorded).every(text => says(said, splitWords(text)));
}

const pathWithin = (xpath: string, levels: number): string => xpath.split('/').slice(-levels).join('/');

/** Another release says other things in other boxes. In the same boxes, another name is another thing. */
function compareBox(recorded: string, element: Element): LoneRowComparison {
  if (isQuestion(recorded)) return { row: isAskedOfOther(recorded, element) ? 'other' : 'same' };
  const [mould, levels] = recorded.split(/[ :?]/);
  const isMadeSo = [true, false].some(hasClasses => mouldOf(element, Number(levels), hasClasses) === mould);
  if (!isMadeSo) return { row: 'same' };
  let box = element;
  for (let level = 0; level < Number(levels); level++) box = parentElementOf(box)!;
  const isRow = isListed(recorded);
  if (!isRow && isToClose(element) && isOpened(box)) return { row: 'same' };
  const texts = textsOf(recorded);
  const known = texts.flatMap(splitWords);
  // To tell names from all else takes long.
  if (saysAll(box, known) && texts.every(text => says(phrasesOf(box), splitWords(text))))
    return { row: 'same' };
  const phraseOf = (text: string) => (isRow ? splitWords(text) : lastingWords(text, box));
  const now = readBox(box, toolsAround(element));
  const nowSaid = now.map(({ words }) => words.split(' '));
  const missing = texts.filter(text => !phraseOf(text).every(word => nowSaid.flat().includes(word)));
  const names = isRow ? namesAmong(now) : lastingNames(withoutEntries(now, element), box);
  const isNew = ({ words }: Trait) => words.split(' ').some(word => !known.includes(word));
  // Then the page is about something else, and says so.
  if (now.some(trait => isTitleOfPage(trait) && isNew(trait))) return { row: 'same' };
  const name =
    names.find(isNew) ??
    now.find(trait => (trait.kind === 'name' || isTakenAway(element)) && isNew(trait)) ??
    names[0];
  if (!missing.length || !name || (names.every(isInField) && isOnlyOfItsName(element)))
    return { row: 'same' };
  const otherName = { before: missing[0]!, now: name.text };
  const isMended = (text: string) => nowSaid.some(other => isMendedPhrase(splitWords(text), other));
  if (missing.every(isMended)) return { row: 'mended', otherName };
  // "Driver" under "Kay Garland" may change, and so may Kay under "Best offer".
  const isUnderName =
    name.rank <= 0 &&
    now.some(({ slot, text }) => /^h[3-6]\./.test(slot) && texts.includes(text) && !isCaptionOfAny(text));
  const isOther =
    isRow ||
    (!isUnderName && !isWholePage(box) && isOtherThing(element, box, { name, now, before: missing[0]! }));
  return { row: isOther ? 'other' : 'same', otherName };
}

const isInField = ({ slot }: Trait): boolean => slot.startsWith('input.');

/** "Blue lamp, 1 piece", which has a form of its own */
const isLineOfForm = (box: Element): boolean =>
  membersOf(box).localName === 'form' &&
  !membersOf(box).querySelector(`select, ${toWrite}`) &&
  membersOf(box).querySelectorAll(written).length < 2;

/** Some pages hold little more than what they are about. */
const isWholePage = (box: Element): boolean => membersOf(box).matches('main, [role=main], :has(h1)');

/** Of several lines that are made alike, none names the box: "Settle up" is for all of them. */
function withoutEntries(said: readonly Trait[], element: Element): readonly Trait[] {
  const holderOf = ({ slot }: Trait) => slot.replace(/\d+$/, '');
  const isEntry = (trait: Trait) =>
    /^li\.|^[\w-]+\.\S/.test(trait.slot) &&
    said.some(other => other !== trait && holderOf(other) === holderOf(trait));
  return isTakenAway(element) ? said : said.filter(trait => !isEntry(trait));
}

/** What is open is closed whatever it shows. In the page itself, a cross takes away what it stands beside. */
function isOpened(start: Element): boolean {
  for (let box: Element | null = start; box && box !== box.ownerDocument.body; box = parentElementOf(box)) {
    const isOverPage = ['absolute', 'fixed'].includes(getComputedStyle(box).position);
    if (isOverPage || membersOf(box).matches(opened)) return true;
  }
  return false;
}

/** The page says so: a row of a table, a "card" among "cards". */
function isInRow(element: Element): boolean {
  let box = parentElementOf(element);
  for (let level = 1; box && level <= mostLevels; level++, box = parentElementOf(box)) {
    const { matches, classList } = membersOf(box);
    if (matches.call(box, wholes)) return false;
    if (matches.call(box, rowsByRole) || Array.from(classList).some(name => rowClass.test(name))) return true;
    const around = parentElementOf(box);
    const lists = around ? callsOf(around) : [];
    if (callsOf(box).some(name => lists.some(list => isListOf(name, list)))) return true;
  }
  return false;
}

/** Elements of a page's own have names of their own. */
const callsOf = (box: Element): string[] => {
  const { classList, localName } = membersOf(box);
  return [...classList, ...(localName.includes('-') ? [localName] : [])];
};

/** The foremost first. Where nothing else names it, a number does. "Rosenhof 1" is a name where the row begins with it. */
function namesAmong(said: readonly Trait[]): Trait[] {
  const isTelling = ({ kind, words }: Trait, at: number) =>
    kind === 'name' && !isShort(words) && (at === 0 || !isCounted(words));
  const names = said.filter(isTelling);
  return names.length
    ? names.toSorted((a, b) => b.rank - a.rank).slice(0, 1)
    : said.filter(({ kind }) => kind === 'number');
}

/** "kanban-card" in "board__cards", "plot-card" in "plot-list" or "plots" */
function isListOf(name: string, list: string): boolean {
  const [kind, thing = ''] = [partsOf(name)[0], partsOf(name).at(-1)];
  if ([`${kind} list`, `${kind}s`].includes(partsOf(list).join(' '))) return true;
  const all = [`${thing}s`, `${thing}es`, `${thing.replace(/y$/, 'ie')}s`];
  return partsOf(list).some(part => all.includes(part));
}

const partsOf = (name: string): string[] => name.toLowerCase().split(/[-_]+/).filter(Boolean);

/** "1044 Log-in fails", "Visa •••• 4242" */
const isNumberOf = (trait: Trait, name: Trait, said: readonly Trait[]): boolean =>
  trait.kind === 'number' && (said.indexOf(trait) < said.indexOf(name) || /[•*]/.test(trait.text));

/** Where nothing but links and buttons stands in a box, they say what can be done. */
function toolsAround(element: Element): Element[] {
  const row = membersOf(element).localName === 'a' ? undefined : createRowSearch()(parentElementOf(element));
  const found = [element];
  let box = parentElementOf(element);
  while (box && box !== row && !hasWords(box, `a, ${notSaid}`)) {
    found.push(box);
    box = parentElementOf(box);
  }
  return found;
}

/** "Tenancy Act" in a list of laws, unlike "Cancel order" in a list of orders, which stands behind the customer. */
function isNamedBy(element: Element, [first]: readonly Trait[], box: Element): boolean {
  const { matches } = membersOf(element);
  if (!first || matches.call(element, buttons) || isTextOfOthers(element) || !textIn(element).trim())
    return false;
  return !says([splitWords(getTextAround(element, box).before)], first.words.split(' '));
}

/** How the boxes around it are made, as a short number. Some classes say what is in a box; earlier recordings have them all. */
function mouldOf(element: Element, levels: number, hasClasses = false): string {
  const parts: string[] = [];
  for (
    let part = parentElementOf(element);
    part && parts.length < levels + levelsAround;
    part = parentElementOf(part)
  ) {
    const { localName, classList } = membersOf(part);
    const classes = hasClasses ? Array.from(classList).filter(name => !isState(name)) : [];
    parts.push([localName, ...classes].join('.'));
  }
  return toShort(parts.join(' '));
}
