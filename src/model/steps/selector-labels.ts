import {
  type ElementSelector,
  getValueFromSelector,
  isMobileElementSelector,
  type Part,
  quoted,
  say,
} from '../page/index.ts';

/** What people call the attributes of an element, in the order in which they are offered. */
export const ADDITIONAL_DETAIL_SELECTORS_HUMANIZED: Readonly<Record<string, string>> = {
  alt: 'Alt',
  aria_controls: 'Aria Controls',
  aria_label: 'Aria Label',
  aria_labelledby: 'Aria Labelled By',
  aria_owns: 'Aria Owns',
  autocomplete: 'Autocomplete',
  automationid: 'Automation ID',
  class_name: 'Class Name',
  css_query: 'CSS Query',
  data_verazud_element_id: 'Data-Verazud-Element-ID',
  data_automation_id: 'Data-Automation-ID',
  data_test_id: 'Data-Test-ID',
  data_testid: 'Data-TestID',
  test_id: 'Test-ID',
  data_tracking: 'Data-Tracking',
  id: 'ID',
  for_attr: 'For',
  form: 'Form',
  height: 'Height',
  href: 'Href',
  inputElementType: 'Input Type',
  value: 'Value',
  label: 'Label',
  label_attr: 'Label Attribute',
  maxlength: 'Maxlength',
  name: 'Name',
  ng_class: 'NC-Class',
  ng_model: 'NG-Model',
  ng_show: 'NG-Show',
  placeholder: 'Placeholder',
  role: 'Role',
  src: 'Src',
  style: 'Style',
  tabindex: 'Tabindex',
  tag_name: 'Tag',
  target: 'Target',
  text: 'Text',
  title_attr: 'Title Attribute',
  width: 'Width',
  xpath: 'XPath',
};

/** The same for the elements of mobile apps. */
export const MOBILE_FULL_ATTRIBUTE_OPTION_SELECTOR_KEYS: Readonly<Record<string, string>> = {
  label: 'Label',
  name: 'Name',
  value: 'Value',
  text: 'Text',
  contentDesc: 'Content Description',
  hint: 'Hint',
  resourceId: 'Resource ID',
  type: 'Type',
  class: 'Class',
  xpath: 'XPath',
};

export interface SelectorDetail {
  key: string;
  label: string;
  value: string;
}

/** The attributes that the selector knows, by what people call them. */
export function listSelectorDetails(selector: ElementSelector): SelectorDetail[] {
  const labels = isMobileElementSelector(selector)
    ? MOBILE_FULL_ATTRIBUTE_OPTION_SELECTOR_KEYS
    : ADDITIONAL_DETAIL_SELECTORS_HUMANIZED;
  return Object.entries(labels).flatMap(([key, label]) => {
    const value = getValueFromSelector(selector, key);
    return value ? [{ key, label, value }] : [];
  });
}

/** What people read on the page has a word of its own, everything else the name that pages give it. */
const textAttributes: unknown[] = ['innerText', 'chosenText', 'textContent', 'slotText', 'body_text', 'text'];

export const attributePhrase = (name: string | undefined): Part =>
  textAttributes.includes(name) ? say`text` : quoted(String(name));
