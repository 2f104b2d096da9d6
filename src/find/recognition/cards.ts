import { membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import { isDate } from './dates.ts';
import { isName } from './listed-names.ts';
import { fields, type Phrase, textsIn } from './row-texts.ts';
import { splitWords } from './words.ts';

/** The box around an element that says what it is about, though no other is built like it. */
export interface Card {
  card: Element;
  /** "Your next appointment", "Dr Weiss". */
  name: Phrase[];
}

/** Longer parts of a page are no cards, and nothing that belongs to one stands deeper in it. */
const longestCard = 400;
const mostLevels = 6;

const headings = 'h2, h3, h4, h5, h6, b, strong, [role=heading]';
const titles = `${headings}, [class*=title i], [class*=heading i], [class*=name i]`;
/** They are about all that stands in them, as the heading of the page is. */
export const wholes =
  'body, main, nav, form:has(input:not([type=hidden]), select, textarea), :is(header, footer):not(main *, article *, section *, li *), [role=main], [role=banner], [role=navigation]';

export function findCard(element: Element): Card | undefined {
  let part = parentElementOf(element);
  for (let level = 0; part && level < mostLevels; level++, part = parentElementOf(part)) {
    const read = membersOf(part);
    if (read.matches(wholes) || (read.textContent ?? '').length > longestCard) return undefined;
    if (read.querySelector(fields) || holdsHeadingOfPage(part)) return undefined;
    const all = titlesOf(part, element);
    if (!all.length) continue;
    const name = all.filter(({ text }) => mayBeName(text, element)).map(({ words }) => words);
    return name.length ? { card: part, name } : undefined;
  }
  return undefined;
}

function holdsHeadingOfPage(part: Element): boolean {
  const { querySelector } = membersOf(membersOf(part).ownerDocument);
  const heading = querySelector('h1') ?? querySelector('h2');
  return heading !== null && membersOf(part).contains(heading);
}

function titlesOf(card: Element, element: Element): { text: string; words: Phrase }[] {
  const [first, ...others] = Array.from(membersOf(card).querySelectorAll(titles)).flatMap(title => {
    const text = Array.from(textsIn(title)).find(({ data }) => data.trim());
    const isOwn =
      text &&
      !membersOf(element).contains(text) &&
      startsLine(title) &&
      // Closed dialogs and tips have headings, too.
      membersOf(title).checkVisibility();
    return isOwn ? { title, text: text.data, words: splitWords(text.data) } : [];
  });
  const second = others.find(({ title }) => membersOf(title).matches(headings));
  return [first, second].filter(each => each !== undefined);
}

/** "3 articles in your cart", "Good morning, Kay" */
const passing = /^\s*\p{N}+\s|[!！]\s*$|\S\s.*\S, \S+$/u;

/** What a site asks everybody, in ever other words: "We value your privacy". */
const consent =
  /\b(?:we|our|your|uses?)\b.*\b(?:cookies|privacy)\b|(?:cookie|クッキー|プライバシー).*(?:使用|利用|尊重)/iu;

const mayBeName = (text: string, element: Element): boolean =>
  isName({ text }) && !passing.test(text) && !consent.test(text) && !isDate(text, element);

/** "Status: <b>open</b>" is no title. */
const startsLine = (title: Element): boolean => {
  const before = membersOf(title).previousSibling;
  return !(before?.nodeType === Node.TEXT_NODE && (before as Text).data.trim());
};
