import { getTagNameFromElement, hasShadowRoot, isInputField, nodeNameOf } from './element-kinds.ts';
import { membersOf } from './members.ts';

/** Texts of this many UTF-16 units or more are not recorded. */
const MAX_ATTRIBUTE_SIZE = 5000;

type Plain = string | number | boolean;

export function getPropertyFromElement(element: Element, property: string): Plain | undefined {
  return recordable(Reflect.get(membersOf(element), property));
}

export function getAttributeFromElement(element: Element, attribute: string): string | undefined {
  return recordable(membersOf(element).getAttribute(attribute));
}

export function getIdFromElement(element: Element): string | undefined {
  return recordable(membersOf(element).id);
}

/** For hosts that record elements themselves, like the next one. */
export function getNameFromElement(element: Element): string | undefined {
  return recordable(membersOf(element as HTMLInputElement).name);
}

export function getNodeNameFromElement(element: Element): string | undefined {
  return recordable(nodeNameOf(element));
}

export function getElementValueFromElement(element: Element): string | number | undefined {
  return recordable(membersOf(element as HTMLInputElement).value);
}

/** Empty for SVG elements, whose class name is no text. */
export function getClassNameFromElement(element: Element): string | undefined {
  const { className } = membersOf(element);
  return recordable(typeof className === 'string' ? className : '');
}

export function getHrefFromElement(element: Element): string | undefined {
  const mayLink = getTagNameFromElement(element) === 'a' || hasShadowRoot(element);
  return mayLink ? recordable(membersOf(element as HTMLAnchorElement).href) : undefined;
}

export function getPlaceholderFromElement(element: Element): string | undefined {
  return isInputField(element) ? recordable(element.placeholder) : undefined;
}

export function getInputTypeFromElement(element: Element): string | undefined {
  return isInputField(element) ? element.type || 'text' : undefined;
}

/** For hosts that record elements themselves. */
export function getSelectedIndexFromElement(element: HTMLSelectElement): number {
  return element.selectedIndex;
}

/** Values that are too long are left out, and so are the objects with which SVG elements answer. */
function recordable<Value>(value: Value): Exclude<Value, null | object> | undefined {
  const isTooLong = typeof value === 'string' && value.length >= MAX_ATTRIBUTE_SIZE;
  const isPlain = ['string', 'number', 'boolean'].includes(typeof value);
  return isPlain && !isTooLong ? (value as Exclude<Value, null | object>) : undefined;
}
