import { splitWords } from '../../../find/index.ts';
import { membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { columnOf, type SpokenNames, shortName } from './given-names.ts';

const controls = 'a, button, input, select, textarea, [role=button], [role=link]';
const rows = 'tr, li, [role=row], [role=listitem]';

/**
 * What somebody wants to know of an element is called by what that is the text of, and not by what it says at the time. The
 * finder knows it in small letters, people as the page writes it.
 */
export function spokenValueOf(element: Element, { value_of = '' }: ElementSelector): SpokenNames {
  if (membersOf(element).matches(controls)) return {};
  const [column = '', , label = '', name = ''] = value_of.replace(/ < .*/, '').split(' > ');
  const spoken_value = column ? (columnOf(element) ?? asWritten(column, element)) : asWritten(label, element);
  const phrases = name.split('; ').map(phrase => asWritten(phrase, element) ?? '');
  const whose = shortName(phrases.join(' '));
  const row = membersOf(element).closest(rows);
  // What gives its row the name is known by that alone.
  if (!spoken_value || (column && !whose && row && hasOthers(row))) return {};
  return { spoken_value, ...(whose && { [row ? 'spoken_row' : 'spoken_owner']: whose }) };
}

const hasOthers = (row: Element): boolean =>
  [...membersOf(parentElementOf(row) ?? row).children].filter(each =>
    each.querySelector('td, [role=gridcell]'),
  ).length > 1;

/** The nearest text that says just that, or begins with it, as "Status: Paid" does. */
function asWritten(words: string, element: Element): string | undefined {
  if (!words) return undefined;
  const isSaid = (text: string) => text.length >= words.length && splitWords(text).join(' ') === words;
  for (let part: Element | null = element; part; part = parentElementOf(part)) {
    const texts = document.createTreeWalker(part, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const { data } = texts.currentNode as Text;
      const said = [data, data.split(/[:：]/)[0]!].find(isSaid);
      if (said) return shortName(said);
    }
  }
  return undefined;
}
