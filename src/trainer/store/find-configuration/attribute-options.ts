/*
 * Turns the attributes of a selector into unchecked conditions for the find form. The mode picks
 * the keys to try, as lists of alternatives, and each list yields at most one option: the first
 * whose value is usable. Options for saved conditions are built by the same function, but without
 * the test for a usable value.
 */
import {
  type ElementSelector,
  getValueFromSelector,
  isMobileElementSelector,
  isSimpleElementSelectorCommonKeys,
  type MobileElementSelector,
  PropertyComparator,
  type TabSelector,
} from '../../../model/page/index.ts';
import {
  ADDITIONAL_DETAIL_SELECTORS_HUMANIZED,
  MOBILE_FULL_ATTRIBUTE_OPTION_SELECTOR_KEYS,
} from '../../../model/steps/index.ts';
import { type RepeatedElementAttributeOption, type SelectorRole, toOptionKey } from './options.ts';

export type AnySelector = ElementSelector | MobileElementSelector | TabSelector;

/**
 * Drops the labels of keys that cannot be used as a simple condition, so that the form offers
 * nothing that a find descriptor could not keep.
 */
const askable = (labels: Readonly<Record<string, string>>): Record<string, string> =>
  Object.fromEntries(Object.entries(labels).filter(([key]) => isSimpleElementSelectorCommonKeys(key)));

/** What can be asked of a web element, the attributes that people see on the page first. */
const FULL_ATTRIBUTE_OPTION_SELECTOR_KEYS: Readonly<Record<string, string>> = {
  text: 'Text',
  slot_text: 'Slot Text',
  aria_label: 'Aria Label',
  placeholder: 'Placeholder',
  title_attr: 'Title Attribute',
  label: 'Label',
  value: 'Value',
  ...askable(ADDITIONAL_DETAIL_SELECTORS_HUMANIZED),
};

const tabAttributes: Readonly<Record<string, string>> = { title: 'Title', url: 'URL' };

/** Of each list only the first attribute that the element has: one text and one class say enough. */
const coreAttributes = [
  ['text', 'slot_text', 'aria_label', 'placeholder'],
  ['class_name', 'ng_class'],
];

/**
 * Each key stands in a list of its own, so none hides another: a mobile element offers all of
 * these that it has.
 */
const mobileCoreAttributes = [
  'label',
  'name',
  'value',
  'type',
  'contentDesc',
  'hint',
  'resourceId',
  'text',
  'class',
].map(key => [key]);

type AttributeOptionMode = 'core' | 'full' | 'tab';

export function constructAttributeOptions(
  selector: AnySelector,
  role: SelectorRole,
  mode: AttributeOptionMode = 'core',
  excludedKeys: readonly string[] = [],
): RepeatedElementAttributeOption[] {
  // Excluded keys go before the first usable option is taken, so the next alternative can step in.
  // With an empty text and the aria label "Pay now", the first core list yields the aria label. A
  // list without a usable option adds nothing, as flatMap flattens the empty array away.
  return keysOfMode(mode, isMobileElementSelector(selector)).flatMap(alternatives => {
    const options = alternatives
      .filter(key => !excludedKeys.includes(key))
      .map(key => constructAttributeOption(selector, role, key, mode === 'tab'));
    return options.find(option => option !== undefined) ?? [];
  });
}

/**
 * The mobile check comes before the tab check, so a mobile selector gets the mobile keys even in
 * tab mode.
 */
function keysOfMode(mode: AttributeOptionMode, isMobile: boolean): string[][] {
  if (mode === 'core') return isMobile ? mobileCoreAttributes : coreAttributes;
  if (isMobile) return Object.keys(askable(MOBILE_FULL_ATTRIBUTE_OPTION_SELECTOR_KEYS)).map(key => [key]);
  return Object.keys(mode === 'tab' ? tabAttributes : FULL_ATTRIBUTE_OPTION_SELECTOR_KEYS).map(key => [key]);
}

function constructAttributeOption(
  selector: AnySelector,
  role: SelectorRole,
  key: string,
  allowEmpty = false,
): RepeatedElementAttributeOption | undefined {
  const value = getValueFromSelector(selector as ElementSelector, key);
  // A missing value is dropped in every mode, an empty one in all but the tab mode.
  if (value === undefined || !(value || allowEmpty)) return undefined;
  return attributeOption(selector, role, key);
}

/**
 * Needs no value on the selector: a missing one becomes the empty string, and a key without a
 * label is shown as it is. The expected value starts out equal to the present one; callers that
 * restore a saved condition overwrite it.
 */
export function attributeOption(
  selector: AnySelector,
  role: SelectorRole,
  key: string,
): RepeatedElementAttributeOption {
  const names = isMobileElementSelector(selector)
    ? MOBILE_FULL_ATTRIBUTE_OPTION_SELECTOR_KEYS
    : { ...FULL_ATTRIBUTE_OPTION_SELECTOR_KEYS, ...tabAttributes };
  const value = getValueFromSelector(selector as ElementSelector, key) ?? '';
  return {
    checked: false,
    key: toOptionKey(role, key),
    selectorRole: role,
    selectorPropertyKey: key,
    selectorPropertyName: names[key] ?? key,
    selectorPropertyValue: value,
    comparator: PropertyComparator.EQUALS,
    value,
  };
}
