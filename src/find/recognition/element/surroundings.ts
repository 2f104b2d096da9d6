import {
  getTextAround,
  membersOf,
  parentElementOf,
  removeParentElements,
  type TextAround,
} from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { countEach, sum } from '../../selectors/numbers.ts';
import { splitWords } from '../words/words.ts';

/** Words before an element, and words after it, each with how near it stands: from 0 to 1. */
type Words = Map<string, number>;

/** The word at this distance says half as much as the nearest. */
const halfDistance = 4;
/** What a word counts that stands on the other side now. */
const onOtherSide = 0.6;
/**
 * So much of what was around an element has to be there still: next to nothing around a button, which says only what is
 * done, not with what; little around the only one of its name, more around one of several, and most where one of several
 * is missing, since that may be the recorded one.
 */
export const enoughAround = { button: 0.05, only: 0.15, alike: 0.45, fewer: 0.9 };
/** So much has to speak for one against the next, or nobody could tell which it is. */
export const clearLead = 0.1;
/** Less than one near word tells nothing. */
const leastTelling = 0.3;

/**
 * How much of what was around the recorded element is around each of these: from 0 to 1. Words that all of them have
 * around them tell nothing; where there are no others, there is no likeness. `alike`: all that share the page's texts
 * between them.
 */
export function compareSurroundings(
  recorded: TextAround,
  elements: readonly Element[],
  alike = elements,
): ReadonlyMap<Element, number> {
  const then = toWords(recorded);
  const ownPartOf = createSearchForOwnPart(alike);
  const now = new Map(
    elements.map(element => [element, toWords(readWithin(element, ownPartOf(element)))] as const),
  );
  const carriers = countEach([...now.values()].flatMap(words => [...words.keys()]));
  const rarity = (word: string) => 1 - (carriers.get(word) ?? 0) / (elements.length + 1);
  const weigh = (words: Words) => sum(Array.from(words, ([word, nearness]) => nearness * rarity(word)));
  const total = weigh(then);
  const isBare = [...now.values()].every(words => !words.size);
  if (isBare || total < leastTelling) return new Map();
  return new Map(
    Array.from(now, ([element, words]) => {
      const common = Array.from(
        then,
        ([word, nearness]) => Math.min(nearness, nearnessIn(words, word)) * rarity(word),
      );
      return [element, (2 * sum(common)) / (total + weigh(words))];
    }),
  );
}

/**
 * The text that belongs to an element and to none of those like it, such as that of its row; where there is none, what
 * stands around.
 */
export const readAround = (element: Element, others: readonly Element[]): TextAround =>
  readWithin(element, createSearchForOwnPart(others)(element));

function readWithin(element: Element, own: Element): TextAround {
  const around = getTextAround(element, own);
  return toWords(around).size ? around : getTextAround(element);
}

/** Finds the largest part of the page that holds an element, and none of the others but what lies inside it. */
export function createSearchForOwnPart(others: readonly Element[]): (element: Element) => Element {
  const held = new Map<Element, number>();
  for (const other of removeParentElements(others)) {
    for (let holder: Element | null = other; holder; holder = parentElementOf(holder)) {
      held.set(holder, (held.get(holder) ?? 0) + 1);
    }
  }
  return element => {
    const inside = held.get(element) ?? 0;
    let own = element;
    for (
      let parent = parentElementOf(own);
      parent && parentElementOf(parent);
      parent = parentElementOf(parent)
    ) {
      if ((held.get(parent) ?? 0) > inside) break;
      own = parent;
    }
    return own;
  };
}

/** One of them holds the other, or they are the same. */
export const areNested = (a: Element, b: Element): boolean =>
  membersOf(a).contains(b) || membersOf(b).contains(a);

/** An element that was recorded without what was around it has at least what its ancestor showed besides it. */
export function withTextOfAncestor(selector: ElementSelector, ancestor: ElementSelector): ElementSelector {
  if (selector.namesakes || !ancestor.text) return selector;
  const [before, ...after] = selector.text ? ancestor.text.split(selector.text) : [ancestor.text];
  return { ...selector, text_before: before!, text_after: after.join(' ') };
}

function toWords({ before, after }: TextAround): Words {
  const words: Words = new Map();
  const add = (side: string, list: string[]) => {
    for (const [distance, word] of list.entries()) {
      if (!words.has(side + word)) words.set(side + word, halfDistance / (halfDistance + distance));
    }
  };
  add('<', splitWords(before).reverse());
  add('>', splitWords(after));
  return words;
}

/** Neighbours change places. */
const nearnessIn = (words: Words, word: string): number => {
  const other = (word.startsWith('<') ? '>' : '<') + word.slice(1);
  return Math.max(words.get(word) ?? 0, onOtherSide * (words.get(other) ?? 0));
};
