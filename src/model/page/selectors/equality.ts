import type { ElementSelector, OtherAttribute } from './types.ts';

/** For each key: whether equality leaves it out for a given selector. */
type IgnoredKeys = Readonly<Record<string, (selector: ElementSelector) => boolean>>;

const always = () => true;

export const SELECTOR_EQUIVALENCE_IGNORED_KEYS: IgnoredKeys = {
  app_state: always,
  aria_owns: always,
  bounding_x: always,
  bounding_y: always,
  bounding_height: always,
  bounding_width: always,
  bystanders: always,
  class_name: always,
  drawing_class: always,
  drawn_words: always,
  findable_ancestor_uuid: always,
  namesakes: always,
  only_kind: always,
  other_attributes: always,
  own_area: always,
  own_form: always,
  own_mark: always,
  own_column: always,
  own_name: always,
  caption: always,
  own_row: always,
  own_section: always,
  page_language: always,
  place_in_row: always,
  relative_xpath: always,
  repeat_xpaths: always,
  lone_row: always,
  value_in_page: always,
  value_of: always,
  row_codes: always,
  row_linkage: always,
  row_of: always,
  selector_type: always,
  shown_by: always,
  spoken_kind: always,
  spoken_name: always,
  spoken_owner: always,
  spoken_place: always,
  spoken_row: always,
  spoken_value: always,
  stands_by: always,
  stood_between: always,
  style: always,
  text_after: always,
  text_before: always,
  title_attr: selector => ['input', 'textarea'].includes(selector.tag_name?.toLowerCase() ?? ''),
  unique_attributes: always,
  uuid: always,
  value: ignoreValueAttribute,
};

const valueHoldingInputs = ['radio', 'button', 'submit', 'reset'];
const valueHoldingTags = ['button', 'option', 'li', 'param'];

/** The value of a text field changes with every run and says nothing about which field it is. */
export function ignoreValueAttribute(selector: ElementSelector): boolean {
  const tag = selector.tag_name?.toLowerCase();
  if (tag === undefined) return false;
  return tag === 'input'
    ? !valueHoldingInputs.includes(selector.inputElementType?.toLowerCase() ?? '')
    : !valueHoldingTags.includes(tag);
}

const neverCompared = ['uuid', 'app_state', 'other_attributes', 'repeat_xpaths'];

export function areSelectorsEqual(
  a: ElementSelector | null | undefined,
  b: ElementSelector | null | undefined,
  compareOtherAttributes = true,
  ignoredKeys: IgnoredKeys = {},
): boolean {
  if (!a || !b) return !a && !b;
  // Each selector decides for itself, so a key may count on one side and not on the other.
  const counts = (selector: ElementSelector) => (key: string) =>
    !(Object.hasOwn(ignoredKeys, key) && ignoredKeys[key]!(selector));
  const comparedKeys = (selector: ElementSelector) =>
    Object.keys(selector)
      .filter(key => !neverCompared.includes(key))
      .filter(counts(selector)) as (keyof ElementSelector)[];

  const keys = comparedKeys(a);
  if (keys.length !== comparedKeys(b).length || !keys.every(key => a[key] === b[key])) return false;
  if (!compareOtherAttributes) return true;

  const otherAttributes = (selector: ElementSelector) =>
    (selector.other_attributes ?? []).filter(({ id }) => counts(selector)(id));
  return sameAttributes(otherAttributes(a), otherAttributes(b));
}

function sameAttributes(a: OtherAttribute[], b: OtherAttribute[]): boolean {
  return (
    a.length === b.length &&
    a.every(({ id, value }) => b.some(other => other.id === id && other.value === value))
  );
}
