import { humanizeValue, isPasswordField as isPasswordSelector } from '../../../find/selectors/index.ts';
import {
  fieldsOf,
  formatText,
  inEnglish,
  isMobileFindDescriptor,
  isWebViewFindElementDescriptor,
  type Phrase,
  phraseOf,
  quoted,
  say,
} from '../../page/index.ts';
import { mobileElementPhrase } from '../mobile-find-phrase.ts';

const secureFieldType = 'XCUIElementTypeSecureTextField';

/** Completes the beginning of a sentence with the element that the step acts on. */
export function getDescriptionForMobileStepDescriptor(
  prefix: string,
  descriptor: { find?: unknown },
): string {
  return inEnglish(withTarget(phraseOf(prefix.trimEnd()), descriptor.find));
}

export function withTarget({ words, parts }: Phrase, find: unknown): Phrase {
  const target = targetPhrase(find);
  return target ? phraseOf(`${words} {}`, ...parts, target) : { words, parts };
}

/** For an element that is known by its looks alone. */
export function looksPhrase(find: unknown): Phrase | undefined {
  const { findTarget, selector } = fieldsOf(find);
  const prompt = (findTarget?.selector ?? selector)?.find_prompt;
  return prompt && say`the ${say`element`} described as ${quoted(humanizeValue(formatText(prompt), 60))}`;
}

export function targetPhrase(find: unknown): Phrase | undefined {
  const looks = looksPhrase(find);
  if (looks) return looks;
  return isMobileFindDescriptor(find) ? mobileElementPhrase(find) : undefined;
}

/** Whether a find of the script model aims at a field whose text is hidden. */
export function isPasswordField(find: unknown): boolean {
  const selector = isWebViewFindElementDescriptor(find)
    ? find.webView.descriptor.findTarget.selector
    : fieldsOf(find).findTarget?.selector;
  return (
    isPasswordSelector(selector) ||
    String(selector?.android?.password) === 'true' ||
    selector?.iOS?.type === secureFieldType
  );
}
