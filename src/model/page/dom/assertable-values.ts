import {
  ALLOWED_ASSERTABLE_ATTRS_PROPS,
  ALLOWED_ASSERTABLE_CSS_PROPS,
  ASSERTABLE_ATTRIBUTE_TYPES,
  normalizeText,
} from '../index.ts';
import { isInput } from './element-kinds.ts';
import { getChosenText, getSlotTextFromElement } from './element-text.ts';
import { membersOf } from './members.ts';

/** What an assertion can say of an element: its assertable properties, and every attribute it has. */
export function getAttributePropertyMap(element: Element): Record<string, string> {
  const values = new Map<string, string>();
  for (const name in element) {
    if (!ALLOWED_ASSERTABLE_ATTRS_PROPS.includes(name)) continue;
    try {
      const value = readState(element, name) ?? readProperty(element, name);
      if (value || (value === '' && name === 'value')) values.set(name, value);
    } catch (error) {
      console.error('Could not process an attribute/property for element', error);
    }
  }
  const attributes = membersOf(element);
  for (const name of attributes.getAttributeNames()) {
    if (!values.has(name)) values.set(name, normalizeText(attributes.getAttribute(name) ?? '', false));
  }
  const slotText = getSlotTextFromElement(element);
  if (slotText) values.set('slotText', slotText);
  const chosenText = getChosenText(element);
  if (chosenText !== undefined) values.set('chosenText', chosenText);
  // Own members, whatever names the page has given to its attributes.
  return Object.fromEntries(values);
}

/** What pages draw themselves has a state that only they tell; and a whole part of a form may be disabled. */
const toldStates: Readonly<Record<string, string>> = {
  checked: 'aria-checked',
  disabled: 'aria-disabled',
  selected: 'aria-selected',
};

/** Nothing where the element has no such state, or its own property tells it. */
export function readState(element: Element, name: string): string | undefined {
  const attribute = Object.hasOwn(toldStates, name) ? toldStates[name]! : undefined;
  const { matches, getAttribute } = membersOf(element);
  if (!attribute) return undefined;
  const told = getAttribute.call(element, attribute) || undefined;
  if (name !== 'disabled') return name in element ? undefined : told;
  return matches.call(element, ':disabled') ? 'true' : told;
}

function readProperty(element: Element, name: string): string | undefined {
  if (isTypedSecret(element, name)) return '';
  const value: unknown = Reflect.get(membersOf(element), name);
  return ASSERTABLE_ATTRIBUTE_TYPES.includes(typeof value) ? normalizeText(String(value), false) : undefined;
}

/** A password can be asserted on, but it is neither shown on the page nor handed on. */
function isTypedSecret(element: Element, name: string): boolean {
  return (name === 'value' || name === 'defaultValue') && isInput(element) && element.type === 'password';
}

export function getCssPropertyMap(element: Element): Record<string, string> {
  const style = getComputedStyle(element);
  return Object.fromEntries(
    ALLOWED_ASSERTABLE_CSS_PROPS.map(name => [name, style.getPropertyValue(name)]).filter(
      ([, value]) => value !== '',
    ),
  );
}
