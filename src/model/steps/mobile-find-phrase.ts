import { elementPhrase, humanizeValue, listOf, mobileTagPhrase } from '../../find/selectors/index.ts';
import {
  type FindDescriptor,
  fieldsOf,
  getValueFromSelector,
  inEnglish,
  isMobileFindCustomDescriptor,
  isWebViewFindElementDescriptor,
  type MobileElementAttributes,
  type MobileElementSelector,
  type MobileFindDescriptor,
  named,
  normalizeText,
  type Phrase,
  phraseOf,
  quoted,
  say,
  withEscapes,
  withVariableNames,
} from '../page/index.ts';
import { isSwitch } from '../page/page-source.ts';
import { criteriaIn } from './chosen-element.ts';

/** What names an element of an app, the most telling first. */
const details = [
  ['text', 'text'],
  ['label', 'label'],
  ['contentDesc', 'description'],
  ['name', 'name'],
  ['hint', 'hint'],
  ['value', 'value'],
  ['resourceId', 'resource ID'],
] as const;

/** Of a row that says more, its name is enough. */
const mostTexts = 2;

/** An element of a mobile app as a sentence names it after the verb, such as: the element with text "Save". */
export const getElementDescriptionFromMobileFindDescriptor = (find: MobileFindDescriptor): string =>
  inEnglish(mobileElementPhrase(find));

export function mobileElementPhrase(recorded: MobileFindDescriptor): Phrase {
  const find = withVariableNames(recorded, recorded.findOptions);
  if (isWebViewFindElementDescriptor(find)) return elementPhrase(find.webView.descriptor.findTarget);
  if (isMobileFindCustomDescriptor(find)) {
    const subject = find.findType === 'find_all' ? say`elements` : say`element`;
    const chosen = phraseOf(`${find.findType.replace('find_', '')} {}`, subject);
    return say`${chosen} matching xpath ${withEscapes(quoted(normalizeText(find.findTarget.xpath)))}`;
  }
  const { selector } = fieldsOf(find.findTarget);
  const criteria = criteriaIn(find.findTarget as FindDescriptor);
  if (criteria.length) return say`${say`the ${say`element`}`} whose ${listOf(criteria)}`;
  const attributes: MobileElementAttributes = selector.android ?? selector.iOS ?? {};
  const element = ownPhrase(selector, attributes);
  const row = rowAround(attributes);
  return row ? say`${element} in the row ${shortName(row)}` : element;
}

function ownPhrase(selector: MobileElementSelector, attributes: MobileElementAttributes): Phrase {
  const { content, class: kind } = attributes;
  for (const [key, word] of details) {
    // A row of a list has no words but those in it, and people know no codes.
    if (key === 'name' && Array.isArray(content) && content.length) {
      const { called = [] } = attributes as { called?: string[] };
      const words = content.length > mostTexts && called.length ? called : content;
      return say`the ${say`element`} with text ${shortName(words.join(' '))}`;
    }
    const text = getValueFromSelector(selector, key);
    // What a switch says is whether it was on.
    if (!text || (key === 'text' && isSwitch(kind))) continue;
    const name = key === 'resourceId' ? text.slice(text.lastIndexOf('/') + 1) : normalizeText(text);
    return phraseOf(`the {} with ${word} {}`, say`element`, withEscapes(shortName(name)));
  }
  return say`the ${mobileTagPhrase(selector)}`;
}

/** What the row is called that the element stands in, where there were others like it. */
function rowAround({ ancestor, line }: MobileElementAttributes): string {
  const { called = [], wasAlone } = fieldsOf(ancestor);
  const flat = fieldsOf(line);
  const names: string[] = called.length && !wasAlone ? called : flat.isListed ? flat.called : [];
  return names.join(' ');
}

const shortName = (text: string) => named(humanizeValue(text, 60));
