import { membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import { isDate } from './dates.ts';
import { isName } from './listed-names.ts';
import { fields, type Phrase, textsIn } from './row-texts.ts';
import { splitWords } from './surroundings.ts';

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
const wholes = 'body, main, header, nav, footer, form, [role=main], [role=banner], [role=navigation]';

export function findCard(element: Element): Card | undefined {
  let part = parentElementOf(element);
  for (let level = 0; part && level < mostLevels; level++, part = parentElementOf(part)) {
    const read = membersOf(part);
    if (read.matches(wholes) || (read.textContent ?? '').length > longestCard) return undefined;
    if (read.querySelector(`h1, ${fields}`)) return undefined;
    const name = nameOf(part, element);
    if (name.length) return { card: part, name };
  }
  return undefined;
}

function nameOf(card: Element, element: Element): Phrase[] {
  const [first, ...others] = Array.from(membersOf(card).querySelectorAll(titles)).flatMap(title => {
    const text = Array.from(textsIn(title)).find(({ data }) => data.trim());
    const isOwn = text && !membersOf(element).contains(text) && startsLine(title);
    return isOwn && isName({ text: text.data }) && !isDate(text.data, card)
      ? { title, words: splitWords(text.data) }
      : [];
  });
  const second = others.find(({ title }) => membersOf(title).matches(headings));
  return [first, second].flatMap(each => (each ? [each.words] : []));
}

/** "Status: <b>open</b>" is no title. */
const startsLine = (title: Element): boolean => {
  const before = membersOf(title).previousSibling;
  return !(before?.nodeType === Node.TEXT_NODE && (before as Text).data.trim());
};
