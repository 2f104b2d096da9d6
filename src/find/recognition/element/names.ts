import type { ElementSelector } from '../../../model/page/index.ts';
import { normalizeTextForMatching } from '../../match/matching.ts';
import { isNumber, splitWords, wordsOfName } from '../words/words.ts';
import { createAskComparison } from './asks.ts';
import { haveSameLooks } from './looks.ts';
import { partOf, playsSamePart } from './parts.ts';
import { isDrawnAs, pictureOf } from './pictures.ts';

/** What people call an element, wherever the page keeps it. What is called first says most. */
const nameKeys = ['text', 'aria_label', 'slot_text', 'title_attr', 'alt', 'label'] as const;
const fieldNameKeys = ['label', 'aria_label', 'placeholder', 'title_attr', 'alt'] as const;
const listNameKeys = ['label', 'aria_label', 'title_attr'] as const;

export type Words = readonly string[];

/** The same words, one of them with a number more or in another form: "Widget", "Widgets 2". */
export const nearlySameNames = 0.9;
/** A field for the same kind of thing, such as an email address, that is called otherwise. */
export const sameKindOfField = 0.85;
/** The same words with other numbers: how many messages there are, or which of several it is. */
export const otherNumbers = 0.8;
/** One has all the words of the other. */
export const similarNames = 0.6;
/** Nobody calls a button by one word of a whole paragraph. */
const mostWordsMore = 5;
/** A list without a name is known by what it offers. */
const leastSameOffer = 0.5;

/**
 * From 0 to 1: how much the names of two elements have in common, whichever attributes the page writes them in. An
 * element without words is known by its icon. Absent where neither was recorded.
 */
export const compareNames = (recorded: ElementSelector, found: ElementSelector): number | undefined =>
  createNameComparison(recorded)(found);

/** For many elements that are compared with one. */
export function createNameComparison(
  recorded: ElementSelector,
): (found: ElementSelector) => number | undefined {
  const [foremost, ...others] = namesOf(recorded);
  const isList = partOf(recorded) === 'select';
  const ownWords = makersWordsOf(recorded);
  const compareAsks = createAskComparison(recorded);
  return found => {
    const now = namesOf(found);
    // A button that showed only an arrow says "Next page" now, and was called so by its maker all the time.
    const isNamedByNow = !foremost && now.length > 0 && !isField(recorded);
    const callsNow = () => [makersWordsOf(found), ...now];
    if (isNamedByNow && callsNow().some(name => isDrawnAs(name, recorded))) return nearlySameNames;
    // What stood beside a field names it now, or the other way round.
    const [besideIt, names] = foremost ? [found.caption, [foremost, ...others]] : [recorded.caption, now];
    const caption = now.length && foremost ? [] : wordsOf(besideIt);
    if (caption.length && names.some(name => compareWords(caption, name) === 1)) return 1;
    if (!foremost || (isList && !now.length)) return compareLooks(recorded, found);
    if (!now.length && !isField(found) && isDrawnAs(foremost, found)) return nearlySameNames;
    // Fields may share a hint, and links a tooltip: the foremost name of one has to be a name of the other.
    const pairs = [...now.map(name => [foremost, name]), ...others.map(name => [name, now[0] ?? []])];
    const isTold = ([a, b]: Words[]) =>
      (a === foremost && b === now[0]) || compareWords(a!, b!) >= nearlySameNames;
    const mayBeRewritten = !recorded.text && !found.text && haveSameLooks(recorded, found);
    const isRewritten =
      mayBeRewritten && (isDrawnAs(ownWords, found) || isDrawnAs(makersWordsOf(found), recorded));
    const ask = compareAsks(found);
    const likeness = Math.max(
      isRewritten || ask === 'in other words' ? nearlySameNames : ask ? sameKindOfField : 0,
      ...pairs.filter(isTold).map(([a, b]) => compareWords(a!, b!)),
    );
    // Of two lists with one label, it is the one that still offers the same.
    const offersOthers = isList && compareOffers(offerOf(recorded), offerOf(found)) < 1;
    return offersOthers ? Math.min(likeness, nearlySameNames) : likeness;
  };
}

/**
 * An element without words whose tooltip says what its class says, too: "Copy" on a "copy-button". It stays the same when
 * only the tooltip is written in another way, or in another language.
 */
function makersWordsOf(selector: ElementSelector): Words {
  if (selector.text || isNamedAsField(selector)) return [];
  return [...new Set(namesOf(selector).flat())].filter(
    word => !anyButton.includes(word) && isDrawnAs([word], { class_name: selector.class_name ?? '' }),
  );
}

const anyButton = ['button', 'icon', 'item', 'link'];

function compareLooks(recorded: ElementSelector, found: ElementSelector): number | undefined {
  const icons = iconsOf(recorded);
  if (icons.length) return Number(iconsOf(found).some(icon => icons.includes(icon)));
  const offer = offerOf(recorded);
  if (offer.length) return compareOffers(offer, offerOf(found));
  if (!hasName(found)) return undefined;
  // A field may have got the label that it lacked.
  return isField(recorded) ? similarNames : 0;
}

/** Whether an element that stands where the recorded one is expected can be that one. */
export const mayBeCalled = (recorded: ElementSelector, found: ElementSelector): boolean =>
  playsSamePart(recorded, found) && (compareNames(recorded, found) ?? 1) >= similarNames;

export const hasName = (selector: ElementSelector): boolean => namesOf(selector).length > 0;

export const isField = (selector: ElementSelector): boolean =>
  !['pressed', 'shown'].includes(partOf(selector));

/** A box that the page draws itself holds its words. */
const isNamedAsField = (selector: ElementSelector): boolean =>
  isField(selector) && (selector.tag_name === 'input' || !['checkbox', 'radio'].includes(partOf(selector)));

/** As the texts of a page are split. */
export const lettersOfNames = (selector: ElementSelector): Words =>
  namesOf(selector).flat().flatMap(splitWords);

export function namesOf(selector: ElementSelector): Words[] {
  const isList = partOf(selector) === 'select';
  const keys = isList ? listNameKeys : isNamedAsField(selector) ? fieldNameKeys : nameKeys;
  const caption = selector.tag_name === 'input' && !isField(selector) ? selector.value : undefined;
  const names = [caption, ...keys.map(key => selector[key])].map(wordsOf).filter(words => words.length > 0);
  if (names.length < 2 && !selector.icon_id) return names;
  // Beside an icon or a name, a number says how many there are. Days of a month are named with theirs.
  const isCount = (words: Words) =>
    words.every(isNumber) &&
    (selector.icon_id || names.some(other => other.every(word => isWord(word) && !words.includes(word))));
  return names.filter(words => !isCount(words));
}

/** The signs that a text is made of are as good as a drawing; dots say only that more will come, numbers how much. */
function iconsOf(selector: ElementSelector): string[] {
  if (isField(selector)) return [];
  const signs = `${selector.icon_id ?? ''} ${(selector.text ?? '').replace(/[.…\p{N}]/gu, ' ')}`;
  const icons = signs.split(/\s+/).filter(Boolean);
  return icons.map(pictureOf);
}

/** Neither words nor a drawing: only its place and its looks tell it. */
export const isKnownByLooks = (selector: ElementSelector): boolean =>
  !hasName(selector) && !iconsOf(selector).length && !offerOf(selector).length;

const offerOf = (selector: ElementSelector): Words =>
  partOf(selector) === 'select' ? wordsOf(selector.text) : [];

function compareOffers(before: Words, now: Words): number {
  if (!before.length || !now.length) return 1;
  const kept = before.filter(word => now.includes(word)).length;
  const share = (2 * kept) / (before.length + now.length);
  return share < leastSameOffer ? 0 : Math.max(share, similarNames);
}

/**
 * A name that was only made longer or shorter is similar: "Save" may become "Save all changes". One of which a word was
 * replaced is another one: "First name" is not "Last name".
 */
function compareWords(before: Words, now: Words): number {
  if (before.length === now.length && before.every(word => now.includes(word))) return 1;
  // "Goto page", "Go to page".
  if (before.join('') === now.join('')) return 1;
  const [then, there] = [before.filter(isWord), now.filter(isWord)];
  // What is called by a number alone is another one as soon as that changes.
  if (!then.length || !there.length) return before.every(word => now.includes(word)) ? similarNames : 0;
  const [few, many] = [then.length, there.length].sort((a, b) => a - b) as [number, number];
  const kept = then.filter(word => there.some(other => isSameWord(word, other))).length;
  if (!kept || kept < few || many > mostWordsMore * few) return 0;
  const numbers = compareNumbers(before.filter(isNumber), now.filter(isNumber));
  if (kept === many) return numbers;
  const share = Math.max((2 * kept) / (then.length + there.length), similarNames / nearlySameNames);
  return numbers === otherNumbers ? 0 : nearlySameNames * share;
}

function compareNumbers(before: Words, now: Words): number {
  const [few, many] = before.length < now.length ? [before, now] : [now, before];
  return few.every(number => many.includes(number)) ? nearlySameNames : otherNumbers;
}

const isWord = (word: string): boolean => !isNumber(word);

/** With another ending: "Setting" and "Settings", "Information" and "Informational". */
function isSameWord(a: string, b: string): boolean {
  const [short, long] = a.length < b.length ? [a, b] : [b, a];
  return a === b || (short.length > 3 && long.length - short.length < 3 && long.startsWith(short));
}

/** Each word once, without signs: "To:" is "To", and a plus or a cross is a drawing. "E-mail" is one word. */
function wordsOf(text: unknown): Words {
  if (!text) return [];
  const plain = normalizeTextForMatching(String(text));
  return [...new Set(wordsOfName(plain.replace(/\be-(?=\p{L})/gu, 'e').replace(/\bv(?=\d)/g, '')))];
}
