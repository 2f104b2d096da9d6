import { getElementByXpath, isDisplayed, parentElementOf } from '../../model/page/dom/index.ts';
import { compactWhitespace, type ElementSelector } from '../../model/page/index.ts';
import type { Point } from './contract.ts';
import { pointsInView } from './readiness.ts';

/** Rows, cards and entries of menus show more of themselves under the pointer; what is larger is the page itself. */
const largestShare = 0.5;

const textOf = (text: string | null | undefined) => compactWhitespace(text ?? '').toLowerCase();

/**
 * A place for the pointer, when the recorded element stands where it stood and does not show: many show only while the
 * pointer is on what they belong to.
 */
export function placeToShow({ xpath, visible, text, tag_name }: ElementSelector): Point | undefined {
  const element = xpath && visible === 'true' ? getElementByXpath(xpath) : undefined;
  if (!element || isDisplayed(element) || element.localName !== tag_name) return undefined;
  if (text && textOf(element.textContent) !== textOf(text)) return undefined;
  let owner = element.parentElement;
  while (owner && !isDisplayed(owner)) owner = parentElementOf(owner);
  if (!owner || owner === document.body || owner.clientHeight > innerHeight * largestShare) return undefined;
  owner.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: 'instant' });
  return pointsInView(owner)[0];
}
