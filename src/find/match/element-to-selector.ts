import { createBaseEventMessage, createXPathFromElement, membersOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { getShadowParents } from '../locate/shadow-dom.ts';
import { selectorPrototypeToSelector } from '../selectors/element-selector-store.ts';
import { isPasswordField } from '../selectors/password-field.ts';

/**
 * Reads a live element into the record that is stored for it and compared with others. What a user typed into a
 * password field is never read.
 */
export function elementToSelector(
  element: Element,
  xpath?: string,
  uuid = '',
  withAppState = true,
): ElementSelector {
  const path = xpath || createXPathFromElement(element);
  const message = createBaseEventMessage(element, '', '', path, undefined, withAppState, true);
  const selector = selectorPrototypeToSelector(message, false);
  if (isPasswordField(selector)) delete selector.value;
  const hosts = getShadowParents(element);
  if (hosts.length) selector.shadow_path = hosts.map(createXPathFromElement).join(' in ');
  const { left, top, right, bottom } = membersOf(element).getBoundingClientRect();
  return Object.assign(selector, {
    bounding_x: pixels(left),
    bounding_y: pixels(top),
    bounding_width: pixels(right - left),
    bounding_height: pixels(bottom - top),
    uuid,
    title: document.title,
    url: window.location.href,
  });
}

/** Halves go up; a negative zero is a zero. */
function pixels(length: number): string {
  return String(Math.round(length));
}
