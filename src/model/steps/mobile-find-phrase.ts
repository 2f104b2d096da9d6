import { humanizeFindOneDescriptor, humanizeMobileTag, humanizeValue } from '../../find/selectors/index.ts';
import {
  fieldsOf,
  formatText,
  getValueFromSelector,
  isMobileFindCustomDescriptor,
  isWebViewFindElementDescriptor,
  type MobileFindDescriptor,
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
export function getElementDescriptionFromMobileFindDescriptor(find: MobileFindDescriptor): string {
  if (isWebViewFindElementDescriptor(find)) {
    return humanizeFindOneDescriptor(find.webView.descriptor.findTarget);
  }
  if (isMobileFindCustomDescriptor(find)) {
    const subject =
      find.findType === 'find_all' ? 'all elements' : `${find.findType.replace('find_', '')} element`;
    return `${subject} matching xpath "${formatText(find.findTarget.xpath)}"`;
  }
  const { selector } = fieldsOf(find.findTarget);
  for (const [key, word] of details) {
    const value = getValueFromSelector(selector, key);
    if (value) return `the element with ${word} "${humanizeValue(formatText(value), 60)}"`;
  }
  // A row of a list has no words but those in it.
  const content: unknown = selector.android?.content ?? selector.iOS?.content;
  if (Array.isArray(content)) return `the element with text "${humanizeValue(content.join(' '), 60)}"`;
  return `the ${humanizeMobileTag(selector)}`;
}
