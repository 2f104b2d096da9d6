import { membersOf, parentElementOf, readWithTexts } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { called, type SpokenNames } from './given-names.ts';

const mostBoxes = 6;
/** In a larger part of the page there is more than the element and its label. */
const longestAround = 300;
const word = /^\s*[a-z][a-z\d_]{2,}\s*$/;

/** Fonts of icons draw a sign in place of a word such as "close": as wide as it is high, and each letter has its share of it. */
function isDrawn(text: Text): boolean {
  const parent = parentElementOf(text);
  if (!parent || !word.test(text.data)) return false;
  const range = document.createRange();
  const start = text.data.search(/\S/);
  const letters = text.data.trim().length;
  const widthTo = (end: number) => {
    range.setStart(text, start);
    range.setEnd(text, start + end);
    return range.getBoundingClientRect().width;
  };
  const width = widthTo(letters);
  if (!width || Math.abs(width - Number.parseFloat(getComputedStyle(parent).fontSize)) > 1) return false;
  return Array.from({ length: letters }, (_, at) => widthTo(at + 1) - (width * (at + 1)) / letters).every(
    gap => Math.abs(gap) < 0.5,
  );
}

function signsAround(element: Element): Text[] {
  let around = element;
  for (let level = 0; level < mostBoxes; level++) {
    const next = parentElementOf(around);
    if (!next || next === document.body || (next.textContent?.length ?? 0) > longestAround) break;
    around = next;
  }
  if ((around.textContent?.length ?? 0) > longestAround) return [];
  const texts = document.createTreeWalker(around, NodeFilter.SHOW_TEXT);
  const found: Text[] = [];
  while (texts.nextNode()) if (isDrawn(texts.currentNode as Text)) found.push(texts.currentNode as Text);
  return found;
}

/** What is read of an element and what lies around it, but for the words of icons. */
export const readWithoutSigns = <Read>(
  element: Element,
  read: () => Read,
  signs = signsAround(element),
): Read => (signs.length ? readWithTexts(new Map(signs.map(each => [each, ''])), read) : read());

/** People see a heart, and not "favorite_border": the word is a name only for what has no other. */
export function nameWithoutSigns(
  element: Element,
  selector: ElementSelector,
  nameOf: (selector: ElementSelector) => SpokenNames,
): SpokenNames {
  const signs = signsAround(element);
  if (!signs.length) return nameOf(selector);
  const words = signs.map(({ data }) => data.trim()).join('|');
  const without = (text = '') =>
    text.replace(new RegExp(`(?<![\\p{L}_])(?:${words})(?![\\p{L}_])`, 'gu'), '').trim();
  const { text, label, ...others } = selector;
  const [ownText, ownLabel] = [without(text), without(label)];
  const sign = signs.find(each => membersOf(element).contains(each));
  // A number at an icon says how many there are.
  const isSign = sign && !/\p{L}/u.test(ownText);
  const shown = {
    ...others,
    ...(ownText && !isSign && { text: ownText }),
    ...(ownLabel && { label: ownLabel }),
  };
  const { spoken_owner, spoken_row, ...names } = readWithoutSigns(element, () => nameOf(shown), signs);
  const known = names.spoken_name ?? (names.spoken_place && '');
  // Signs look alike, and may each be called something else.
  if (isSign && known && isOnlyOneCalled(element, known)) return names;
  const whose = { ...(spoken_owner && { spoken_owner }), ...(spoken_row && { spoken_row }) };
  const isOtherLabel = (label ?? '') !== ownLabel;
  const said = isOtherLabel ? ownLabel || others.aria_label || others.placeholder : sign && ownText;
  const name = isSign ? sign.data.trim().replaceAll('_', ' ') : said;
  return { ...names, ...(known === undefined && called(name || undefined)), ...whose };
}

const isOnlyOneCalled = (element: Element, name: string): boolean =>
  element.getAttribute('aria-label') === name &&
  document.querySelectorAll(`[aria-label="${CSS.escape(name)}"]`).length === 1;
