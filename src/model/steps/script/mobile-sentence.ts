import { humanizeValue, isPasswordField as isPasswordSelector } from '../../../find/selectors/index.ts';
import {
  fieldsOf,
  formatText,
  isMobileFindDescriptor,
  isWebViewFindElementDescriptor,
} from '../../page/index.ts';
import { getElementDescriptionFromMobileFindDescriptor } from '../mobile-find-phrase.ts';

const secureFieldType = 'XCUIElementTypeSecureTextField';

/** Completes the beginning of a sentence with the element that the step acts on. */
export function getDescriptionForMobileStepDescriptor(
  prefix: string,
  descriptor: { find?: unknown },
): string {
  const target = describeTarget(descriptor.find);
  return target ? `${prefix.trimEnd()} ${target}` : prefix.trimEnd();
}

/** For an element that is known by its looks alone. */
export function describeLooks(find: unknown): string | undefined {
  const { findTarget, selector } = fieldsOf(find);
  const prompt = (findTarget?.selector ?? selector)?.find_prompt;
  return prompt && `the element described as "${humanizeValue(formatText(prompt), 60)}"`;
}

export function describeTarget(find: unknown): string | undefined {
  const looks = describeLooks(find);
  if (looks) return looks;
  return isMobileFindDescriptor(find) ? getElementDescriptionFromMobileFindDescriptor(find) : undefined;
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
