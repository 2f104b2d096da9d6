import {
  getIconFromElement,
  getInputLabelFromElement,
  getSlotTextFromElement,
  getTextFromElement,
  isInput,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
  textIn,
} from '../../../model/page/dom/index.ts';
import { type ElementSelector, truncateText } from '../../../model/page/index.ts';
import { searchText } from '../../locate/text-search.ts';
import { COMPARED_TEXT_LENGTH } from '../../match/matching.ts';
import { atOnce, type InSteps, mapInSteps } from '../../selectors/in-steps.ts';
import { textsIn } from '../words/texts.ts';
import { isNumber } from '../words/words.ts';
import { withoutCopies } from './copies.ts';
import { createFormComparison } from './forms.ts';
import { findSameLooks, queryOfLooks } from './looks.ts';
import { createNameComparison, hasName, isField, isKnownByLooks, namesOf, similarNames } from './names.ts';
import { captionOf } from './own-values.ts';
import { controls, partOf, playsSamePart } from './parts.ts';
import { isDrawnAs, wordsOfDrawing } from './pictures.ts';
import { areNested } from './surroundings.ts';

/** Nobody calls it by so much, and reading it takes long. A paragraph is looked for by its first lines all the same. */
const longestName = 1000;
const mostToRead = ({ text = '' }: ElementSelector): number =>
  text.length < COMPARED_TEXT_LENGTH ? longestName : Number.POSITIVE_INFINITY;

/** An element that plays the part of the recorded one. */
export interface Relative {
  element: Element;
  /** How much its name is like the recorded one; absent where none was recorded. */
  likeness: number | undefined;
  /** It had a name, and has none any more. */
  isNameless: boolean;
  /** Those of its name, where the recorded one had none. */
  newWords: readonly string[];
  /** Its name has more words than the recorded one. */
  isLonger?: boolean;
}

export type Root = Document | ShadowRoot;

export const isNamesake = ({ likeness = 1 }: Relative): boolean => likeness === 1;
export const isAlike = ({ likeness = 1 }: Relative): boolean => likeness >= similarNames;

/** Those that are called at least nearly so. */
export const findAlike = (recorded: ElementSelector, root: Root): Relative[] =>
  findRelatives(recorded, root).filter(isAlike);

export const findRelatives = (recorded: ElementSelector, root: Root): readonly Relative[] =>
  atOnce(lookForRelatives(recorded, root));

/** Of a long list, only what holds one of the words is read as it is shown. */
export function* lookForRelatives(recorded: ElementSelector, root: Root): InSteps<readonly Relative[]> {
  const isText = partOf(recorded) === 'shown';
  const elements = Array.from(
    isText ? findTexts(recorded, root) : membersOf(root).querySelectorAll(controls),
  );
  const sameLooks = isKnownByLooks(recorded) ? findSameLooks(recorded, elements) : undefined;
  // Such as what is written in an editor, or what hangs on a board.
  const isWhateverItSays = sameLooks && !isField(recorded);
  const wasNamed = hasName(recorded);
  const [ownName = []] = namesOf(recorded);
  const compareWithRecorded = createNameComparison(recorded);
  const wasHidden = recorded.visible === 'false';
  const most = mostToRead(recorded);
  const mayBeMeant = createSearchForWords(recorded);
  const isInItsForm = createFormComparison(recorded);
  const toRelative = (element: Element, isPressed = false): Relative[] => {
    const part = readPart(element);
    if (!isPressed && !playsSamePart(recorded, part)) return [];
    if (!isInItsForm(element)) return [];
    if (!wasHidden && !membersOf(element).getClientRects().length) return [];
    /** What nobody could have read or seen of the recorded one. */
    const newWords = () => {
      const wasDrawn = !wasNamed || Boolean(recorded.icon_id && !recorded.text);
      if (!wasDrawn || isField(recorded) || isText) return [];
      const words = namesOf({ ...part, ...readNames(element, most) }).flat();
      const known = namesOf(recorded).flat();
      return words.filter(word => !known.includes(word) && !isNumber(word) && !isDrawnAs([word], recorded));
    };
    if (isWhateverItSays) {
      return [
        {
          element,
          likeness: undefined,
          isNameless: false,
          get newWords() {
            return newWords();
          },
        },
      ];
    }
    let read: ElementSelector | undefined;
    const found = () => {
      read ??= { ...part, ...(wasNamed || isField(part) ? readNames(element, most) : readIcon(element)) };
      return read;
    };
    const compare = () => {
      const whole = compareWithRecorded(found());
      // A new release reads out more than it shows.
      const likeness =
        wasNamed && whole && whole < 1 && !isField(part)
          ? Math.max(whole, compareWithRecorded(asSeen(found(), element)) ?? 0)
          : whole;
      if (wasNamed || likeness || !membersOf(element).matches('[aria-label], [title]')) return likeness;
      return compareWithRecorded({ ...found(), ...readNames(element, most) }) || likeness;
    };
    const likeness = mayBeMeant(element, part) ? compare() : 0;
    if (!wasHidden && isAlike({ likeness } as Relative) && !isField(part) && isShutAway(element)) return [];
    // Few ask for the rest, and each name takes a while to read.
    return [
      {
        element,
        likeness,
        get isNameless() {
          return wasNamed && !hasName(found());
        },
        get newWords() {
          return newWords();
        },
        get isLonger() {
          return wasNamed && namesOf(found()).some(name => name.length > ownName.length);
        },
      },
    ];
  };
  const all = (yield* mapInSteps(sameLooks ?? elements, each => toRelative(each))).flat();
  const relatives = withoutCopies(all, ({ element }) => element);
  if (partOf(recorded) !== 'pressed' || relatives.some(isNamesake)) return relatives;
  for (const elements of withoutRole(recorded, root)) {
    const pressed = elements.flatMap(each => toRelative(each, true)).filter(({ likeness }) => likeness === 1);
    if (pressed.length) return [...relatives, ...pressed];
  }
  return relatives;
}

/**
 * Whether an element can be called at least nearly as the recorded one, told without asking how the page is drawn. Fields
 * and input buttons have their names elsewhere, and what has no text may be known by its looks.
 */
function createSearchForWords(recorded: ElementSelector) {
  const words = isField(recorded) || !recorded.text ? [] : namesOf(recorded).flat();
  const starts = [...new Set(words.map(word => fold(startOf(word))))];
  const most = mostToRead(recorded);
  const holdsWord = (folded: string) => starts.some(start => folded.includes(start));
  const isDrawnSo = (element: Element) => {
    if (/\p{L}/u.test(textIn(element))) return false;
    const drawing = { drawn_words: wordsOfDrawing(element) };
    return words.some(word => isDrawnAs([word], drawing));
  };
  return (element: Element, part: ElementSelector): boolean =>
    !starts.length ||
    part.tag_name === 'input' ||
    saysSomewhere(element, most, holdsWord) ||
    isDrawnSo(element);
}

const nameAttributes = ['aria-label', 'title', 'alt', 'value'];

/** In its text, or in whatever else may name it. */
function saysSomewhere(element: Element, most: number, isWanted: (folded: string) => boolean): boolean {
  const read = membersOf(element);
  const text = textIn(element);
  const says = (text: string | null) => Boolean(text) && isWanted(fold(text!));
  return (
    (text.length <= most && says(text)) ||
    nameAttributes.some(key => says(read.getAttribute(key))) ||
    Array.from(read.querySelectorAll('img[alt]')).some(image => says(image.getAttribute('alt')))
  );
}

/** Words with other endings are the same, and "E-mail" is compared as "email". */
const startOf = (word: string): string => truncateText(word, 4).replace(/^e/, '');

/** Styles may show a text in capitals or in wide letters, and some languages leave out accents then. */
const fold = (text: string): string =>
  /[^\0-\x7f]/.test(text)
    ? text
        .normalize('NFKD')
        .replace(/\p{M}+/gu, '')
        .toLowerCase()
        .toUpperCase()
    : text.toUpperCase();

/** Where a page no longer says that something can be pressed, its id, its looks or its tooltip still tell it from plain text. */
function* withoutRole(recorded: ElementSelector, root: Root): Generator<Element[]> {
  const queries = [recorded.id && `#${CSS.escape(recorded.id)}`, queryOfLooks(recorded)];
  for (const query of queries) {
    if (query) yield [...membersOf(root).querySelectorAll(`${query}:not([role])`)];
  }
  yield findDrawings(root);
}

/** Icons and the like, which only a tooltip names. */
const findDrawings = (root: Root): Element[] =>
  Array.from(membersOf(root).querySelectorAll(`:is([title], [aria-label]):not([role], ${controls})`)).filter(
    element => !/[\p{L}\p{N}]/u.test(textIn(element)),
  );

/** Whether no other of its tag has the foremost name of the recorded one. Most do not even hold the words of it. */
export function isOnlyOneCalledSo(recorded: ElementSelector, found: Element): boolean {
  const [name = []] = namesOf(recorded);
  // "E-mail" is compared as "email".
  const parts = name.map(word => fold(word.replace(/^e/, '')));
  const holdsName = (folded: string) => parts.every(part => folded.includes(part));
  const compareWithRecorded = createNameComparison(recorded);
  const most = mostToRead(recorded);
  const isNamesakeOfIt = (element: Element) =>
    !areNested(element, found) &&
    compareWithRecorded({ ...readPart(element), ...readNames(element, most) }) === 1;
  const ofTag = membersOf(maybeGetRootNode(found) as Root).querySelectorAll(
    CSS.escape(membersOf(found).localName),
  );
  return !Array.from(ofTag).some(
    element => saysSomewhere(element, most, holdsName) && isNamesakeOfIt(element),
  );
}

/**
 * Of the many elements that only show something: those with the recorded text, and those with a text of their own. A map
 * or a card says nothing but what its parts say, and is known by its id.
 */
function findTexts(recorded: ElementSelector, root: Root): Iterable<Element> {
  const ofTag = Array.from(membersOf(root).querySelectorAll(CSS.escape(recorded.tag_name || '*')));
  const search = (elements: Iterable<Element>) =>
    recorded.text ? searchText(elements, recorded.text, false).foundWithoutSpaces : [];
  const foundOfTag = search(ofTag);
  // Some of what it holds may be hidden.
  const drawnAlike = recorded.text && !foundOfTag.length ? (findSameLooks(recorded, ofTag) ?? []) : [];
  const isOfTag = foundOfTag.length > 0 || drawnAlike.length > 0;
  const found = isOfTag ? foundOfTag : search(membersOf(root).querySelectorAll('*'));
  const own = ofTag.filter(element => !recorded.text || hasOwnText(element));
  const marked = recorded.own_mark ? membersOf(root).querySelectorAll(recorded.own_mark) : [];
  const withId = recorded.id ? ofTag.filter(element => attribute(element, 'id') === recorded.id) : [];
  return new Set([
    ...found,
    ...drawnAlike,
    ...own,
    ...withId,
    ...marked,
    ...membersOf(root).querySelectorAll(`${controls}, label`),
    ...findDrawings(root),
  ]);
}

const asSeen = (read: ElementSelector, element: Element): ElementSelector => {
  const seen = Array.from(textsIn(element)).filter(text => !isClipped(text.parentElement, element));
  return { ...read, text: seen.map(({ data }) => data).join(' ') || read.text };
};

const isClipped = (part: Element | null, within: Element): boolean =>
  part !== null &&
  part !== within &&
  (isRoomless(part as HTMLElement) || isClipped(parentElementOf(part), within));

/** Nobody sees what it holds. */
function isRoomless(part: HTMLElement): boolean {
  const { offsetWidth, offsetHeight } = membersOf(part);
  return Math.min(offsetWidth, offsetHeight) < 2 && /hidden|clip/.test(getComputedStyle(part).overflow);
}

/** Lists keep copies of their entries for screen readers in a box that has no room for them. */
function isShutAway(element: Element): boolean {
  for (let at = boxAround(element); at && at !== at.ownerDocument.body; at = boxAround(at)) {
    if (isRoomless(at)) return true;
  }
  return false;
}

function boxAround(element: Element): HTMLElement | null {
  const isPlaced = ['absolute', 'fixed'].includes(getComputedStyle(element).position);
  return isPlaced
    ? (membersOf(element as HTMLElement).offsetParent as HTMLElement)
    : parentElementOf(element);
}

const hasOwnText = (element: Element): boolean =>
  Array.from(membersOf(element).childNodes).some(
    node => node.nodeType === Node.TEXT_NODE && (node as Text).data.trim() !== '',
  );

const attribute = (element: Element, name: string) => membersOf(element).getAttribute(name) ?? undefined;

export function readPart(element: Element): ElementSelector {
  const { localName } = membersOf(element);
  const role = attribute(element, 'role');
  const type = localName === 'input' ? (element as HTMLInputElement).type : undefined;
  return { tag_name: localName, ...(role && { role }), ...(type && { inputElementType: type }) };
}

export function readNames(element: Element, most = longestName) {
  const isLong = textIn(element).length > most;
  const text = isLong ? undefined : getTextFromElement(element);
  const names = {
    text,
    slot_text: text === '' ? getSlotTextFromElement(element) : undefined,
    drawn_words: text === '' ? wordsOfDrawing(element) : undefined,
    value: isInput(element) ? element.value : undefined,
    label: getInputLabelFromElement(element),
    aria_label: attribute(element, 'aria-label'),
    placeholder: attribute(element, 'placeholder'),
    title_attr: attribute(element, 'title'),
    alt: attribute(element, 'alt') ?? altOfPicture(element),
    class_name: attribute(element, 'class'),
    name: attribute(element, 'name'),
    autocomplete: attribute(element, 'autocomplete'),
    other_attributes: [
      { id: 'inputmode', value: attribute(element, 'inputmode') ?? '', is_truncated: false },
    ],
  } as ElementSelector;
  const isNameless = isField(readPart(element)) && !hasName({ ...readPart(element), ...names });
  return isNameless ? { ...names, caption: captionOf(element) } : names;
}

/** A picture may have taken the place of the words. */
const altOfPicture = (element: Element) =>
  isField(readPart(element))
    ? undefined
    : membersOf(element).querySelector('img[alt]')?.getAttribute('alt')?.trim() || undefined;

const readIcon = (element: Element) =>
  ({ icon_id: getIconFromElement(element), text: getTextFromElement(element) }) as ElementSelector;
