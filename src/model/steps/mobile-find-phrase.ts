import { elementPhrase, humanizeValue, mobileTagPhrase } from '../../find/selectors/index.ts';
import {
  fieldsOf,
  getValueFromSelector,
  inEnglish,
  isMobileFindCustomDescriptor,
  isWebViewFindElementDescriptor,
  type MobileFindDescriptor,
  named,
  normalizeText,
  type Phrase,
  phraseOf,
  quoted,
  say,
  withEscapes,
} from '../page/index.ts';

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

/** An element of a mobile app as a sentence names it after the verb, such as: the element with text "Save". */
export const getElementDescriptionFromMobileFindDescriptor = (find: MobileFindDescriptor): string =>
  inEnglish(mobileElementPhrase(find));

export function mobileElementPhrase(find: MobileFindDescriptor): Phrase {
  if (isWebViewFindElementDescriptor(find)) return elementPhrase(find.webView.descriptor.findTarget);
  if (isMobileFindCustomDescriptor(find)) {
    const subject = find.findType === 'find_all' ? say`elements` : say`element`;
    const chosen = phraseOf(`${find.findType.replace('find_', '')} {}`, subject);
    return say`${chosen} matching xpath ${withEscapes(quoted(normalizeText(find.findTarget.xpath)))}`;
  }
  const { selector } = fieldsOf(find.findTarget);
  for (const [key, word] of details) {
    const text = getValueFromSelector(selector, key);
    if (text)
      return phraseOf(`the {} with ${word} {}`, say`element`, withEscapes(shortName(normalizeText(text))));
  }
  // A row of a list has no words but those in it.
  const content: unknown = selector.android?.content ?? selector.iOS?.content;
  if (Array.isArray(content)) return say`the ${say`element`} with text ${shortName(content.join(' '))}`;
  return say`the ${mobileTagPhrase(selector)}`;
}

const shortName = (text: string) => named(humanizeValue(text, 60));
