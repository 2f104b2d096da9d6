import { type BaseEventMessage, type OtherAttribute, truncateText } from '../index.ts';
import { getAppState } from './app-state.ts';
import { getIconFromElement } from './element-icon.ts';
import { getTagNameFromElement } from './element-kinds.ts';
import {
  getAttributeFromElement,
  getClassNameFromElement,
  getElementValueFromElement,
  getHrefFromElement,
  getIdFromElement,
  getInputTypeFromElement,
  getPlaceholderFromElement,
  getPropertyFromElement,
} from './element-readers.ts';
import { getSlotTextFromElement, getTextFromElement } from './element-text.ts';
import { getInputLabelFromElement } from './input-label.ts';
import { membersOf } from './members.ts';
import { isDisplayed, isElementClickable } from './visibility.ts';

const MAX_SELECTOR_ATTRIBUTE_VALUE_LENGTH = 300;
/** An element with more attributes of its own than this reports none of them. */
const MAX_SELECTOR_OTHER_ATTRIBUTES = 3;

type Field = Exclude<
  keyof BaseEventMessage,
  'action' | 'listener' | 'context' | 'appState' | 'otherAttributes'
>;

/** Fields that take more than reading an attribute, in the order in which they are written. */
const readers: [Field, (element: Element) => string | number | boolean | undefined][] = [
  ['src', element => getPropertyFromElement(element, 'src')],
  ['elementId', getIdFromElement],
  ['tagName', getTagNameFromElement],
  ['text', getTextFromElement],
  ['slotText', getSlotTextFromElement],
  ['label', getInputLabelFromElement],
  ['href', getHrefFromElement],
  ['placeholder', getPlaceholderFromElement],
  ['inputElementType', getInputTypeFromElement],
  ['inputValue', getElementValueFromElement],
  ['className', getClassNameFromElement],
  ['visible', element => String(isDisplayed(element))],
  ['clickable', element => String(isElementClickable(element))],
  ['namespaceURI', element => getPropertyFromElement(element, 'namespaceURI')],
  ['iconid', element => getAttributeFromElement(element, 'icon-id') ?? getIconFromElement(element)],
];

/** Fields that hold an attribute as it stands in the markup. */
const attributeFields: [Field, attribute: string][] = [
  ['alt', 'alt'],
  ['form', 'form'],
  ['for', 'for'],
  ['target', 'target'],
  ['name', 'name'],
  ['dataTracking', 'data-tracking'],
  ['titleAttr', 'title'],
  ['ariaLabel', 'aria-label'],
  ['labelAttr', 'label'],
  ['dataVerazudElementId', 'data-verazud-element-id'],
  ['dataAutomationId', 'data-automation-id'],
  ['automationid', 'automationid'],
  ['objectid', 'objectid'],
  ['dataTestId', 'data-test-id'],
  ['dataTestid', 'data-testid'],
  ['testId', 'test-id'],
  ['ngModel', 'ng-model'],
  ['ngShow', 'ng-show'],
  ['ngClass', 'ng-class'],
  ['ariaOwns', 'aria-owns'],
  ['ariaLabelledby', 'aria-labelledby'],
  ['ariaControls', 'aria-controls'],
  ['tabindex', 'tabindex'],
  ['role', 'role'],
  ['maxlength', 'maxlength'],
  ['autocomplete', 'autocomplete'],
  ['height', 'height'],
  ['width', 'width'],
  ['style', 'style'],
  ['dataTarget', 'data-target'],
  ['dataValue', 'data-value'],
  ['dataId', 'data-id'],
  ['dataName', 'data-name'],
  ['dataProp', 'data-prop'],
  ['index', 'index'],
  ['item', 'item'],
];

const fieldOfAttribute = new Map(attributeFields.map(([field, attribute]) => [attribute, field]));

/** Attributes that stand in a field of their own. */
const knownAttributes = new Set([
  ...['src', 'id', 'href', 'placeholder', 'type', 'value', 'class', 'icon-id'],
  ...fieldOfAttribute.keys(),
]);

/** Describes the element that an action was aimed at, and the page as it was at that moment. */
export function createBaseEventMessage(
  element: Element,
  action: string,
  listener: string,
  xPath?: string | null,
  context?: unknown,
  withAppState = true,
  withOtherAttributes = true,
): BaseEventMessage {
  const message: Record<string, unknown> = { action, listener };
  const add = (field: string, value: unknown) => {
    if (value !== undefined) message[field] = value;
  };
  add('xPath', xPath);
  add('context', context);
  for (const [field, read] of readers) add(field, read(element));
  const names = membersOf(element).getAttributeNames();
  for (const name of names) {
    const field = fieldOfAttribute.get(name);
    if (field) add(field, getAttributeFromElement(element, name));
  }
  if (withAppState) add('appState', getAppState());
  if (withOtherAttributes) add('otherAttributes', getSelectorElementAttributes(element, names));
  return message as unknown as BaseEventMessage;
}

function getSelectorElementAttributes(element: Element, names: string[]): OtherAttribute[] | undefined {
  const others = names
    .filter(name => !knownAttributes.has(name))
    .map(name => [name, membersOf(element).getAttribute(name)] as const)
    .filter(([, value]) => value);
  if (others.length === 0 || others.length > MAX_SELECTOR_OTHER_ATTRIBUTES) return undefined;
  return others.map(([id, value]) => ({
    id,
    value: truncateText(value!, MAX_SELECTOR_ATTRIBUTE_VALUE_LENGTH),
    is_truncated: value!.length > MAX_SELECTOR_ATTRIBUTE_VALUE_LENGTH,
  }));
}
