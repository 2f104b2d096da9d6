import { getTextAround, removeParentElements } from '../../../model/page/dom/index.ts';
import { once } from '../../selectors/once.ts';
import { namesFirst } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import { areNested, createSearchForOwnPart } from './surroundings.ts';

/** Headings stand no further above, and nobody needs more of them. */
const reach = 400;
const mostHeadings = 3;
const mostWords = 4;

/**
 * What stands above the element and not above the others of its name: "default/basic buttons" where other buttons stand
 * under "Default", too, but none of them under "Basic buttons". Absent where no words tell it.
 */
export function ownSectionOf(element: Element, namesakes: readonly Element[]): string | undefined {
  const headings: string[] = [];
  let left = namesakes;
  while (headings.length < mostHeadings) {
    const others = left.filter(other => !areNested(other, element));
    if (!others.length) break;
    const wordsAbove = createReader(left);
    const countOf = once((word: string) => others.filter(other => wordsAbove(other).has(word)).length);
    const own = [...wordsAbove(element)];
    const fewest = Math.min(...own.map(countOf));
    if (fewest >= others.length) return undefined;
    const telling = namesFirst(own.filter(word => countOf(word) === fewest)).slice(0, mostWords);
    headings.push(telling.join(' '));
    left = left.filter(each => says(wordsAbove(each), telling));
  }
  return left.every(each => areNested(each, element)) ? headings.join('/') || undefined : undefined;
}

export function findInSection(section: string, namesakes: readonly Element[]): Element | undefined {
  let left = namesakes;
  for (const heading of section.split('/')) {
    const wordsAbove = createReader(left);
    left = left.filter(each => says(wordsAbove(each), heading.split(' ')));
  }
  const [only, another] = removeParentElements(left);
  return another ? undefined : only;
}

/** Reads what stands above an element in the part of the page that holds none of the others. */
function createReader(elements: readonly Element[]): (element: Element) => ReadonlySet<string> {
  const ownPartOf = createSearchForOwnPart(elements);
  return once(element => new Set(splitWords(getTextAround(element, ownPartOf(element), reach).before)));
}

/** Steps recorded earlier hold some words that are split further by now. */
const says = (words: ReadonlySet<string>, heading: readonly string[]): boolean =>
  2 * heading.filter(word => splitWords(word).every(part => words.has(part))).length > heading.length;
