import { getTextAround, membersOf, parentElementOf, type TextAround } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';

/** Words before an element, and words after it, each with how near it stands: from 0 to 1. */
type Words = Map<string, number>;

/** The word at this distance says half as much as the nearest. */
const halfDistance = 4;
/** What a word counts that stands on the other side now. */
const onOtherSide = 0.6;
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
  const now = new Map(elements.map(element => [element, toWords(readAround(element, alike))]));
  const sharedBy = (word: string) => [...now.values()].filter(words => words.has(word)).length;
  const rarity = (word: string) => 1 - sharedBy(word) / (elements.length + 1);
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
export function readAround(element: Element, others: readonly Element[]): TextAround {
  const rivals = others.filter(other => !areNested(other, element));
  let own = element;
  for (
    let parent = parentElementOf(own);
    parent && parentElementOf(parent);
    parent = parentElementOf(parent)
  ) {
    const { contains } = membersOf(parent);
    if (rivals.some(rival => contains.call(parent, rival))) break;
    own = parent;
  }
  const around = getTextAround(element, own);
  return toWords(around).size ? around : getTextAround(element);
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

/** Scripts that write without spaces give their letters. */
export const splitWords = (text: string): string[] =>
  text.toLowerCase().match(/[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}]|[\p{L}\p{N}\p{M}]+/gu) ??
  [];

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);
