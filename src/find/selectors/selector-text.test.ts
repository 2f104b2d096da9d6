import { expect, test } from 'vitest';
import {
  buildCookieSelectorString,
  buildElementSelectorString,
  buildFindDescriptorString,
  buildFindHintsString,
  buildTabSelectorString,
  STARTING_TAB_SELECTOR,
  TabSelectors,
} from './index.ts';

const link = { tag_name: 'a', uuid: 'u2' };
const linkText = '{selector_type: "element", tag_name: "a", uuid: "u2"}';
const ordinalPreference = { ascending: true, position: 2 };

test.each<[string, string]>([
  [
    buildElementSelectorString({
      xpath: '//p',
      value: 'x',
      uuid: 'u1',
      text: 'a "b"\n',
      relative_xpath: './p',
    }),
    '{relative_xpath: "./p", selector_type: "element", text: "a \\"b\\"\\n", uuid: "u1", value: "x", xpath: "//p"}',
  ],
  [
    buildElementSelectorString({
      selector_type: '',
      repeat_xpaths: ['//p', '//b'],
      other_attributes: [{ id: 'x"', value: 'v', is_truncated: false }],
      currentContextNode: {} as Node,
    }),
    '{other_attributes: [{"id":"x\\"","is_truncated":false,"value":"v"}], repeat_xpaths: ["//p","//b"], selector_type: "element"}',
  ],
  [buildElementSelectorString({ selector_type: 'tab' }), '{selector_type: "tab"}'],
  [
    buildElementSelectorString({
      android: { text: 'Go', class: 'B', rect: { x: 1 } as any, value: 'v' },
      iOS: {},
    }),
    '{class: "B", rect: "", text: "Go", value: "v"}',
  ],
  [buildFindDescriptorString({ selector: link, configuration: { propertyPreferences: {} } }), linkText],
  [
    buildFindDescriptorString({ selector: link, configuration: { ordinalPreference } }),
    `{selector: ${linkText}, configuration: {"ordinalPreference":{"ascending":true,"position":2}}}`,
  ],
  [
    buildFindDescriptorString({ selector: link, shadowParents: [link, link] }),
    `{selector: ${linkText}, shadowParents: [${linkText},${linkText}]}`,
  ],
  [
    buildFindDescriptorString({ selector: link, shadowParents: [] }),
    `{selector: ${linkText}, shadowParents: []}`,
  ],
  [buildFindHintsString(undefined), ''],
  [buildFindHintsString({}), '{hints:{}}'],
  [buildFindHintsString({ b: '2', a: '1"', a1: '0' } as object), '{hints:{a:"1\\"",a1:"0",b:"2"}}'],
  [buildTabSelectorString(STARTING_TAB_SELECTOR), '"initial"'],
  [
    buildTabSelectorString({ title: 'Home', url: 'u', uuid: 'initial', id: '7' }),
    '{selector_type: "tab", title: "Home", url: "u", uuid: "initial"}',
  ],
  [
    buildCookieSelectorString({ name: 's"id', path: undefined, size: 3 } as object),
    '{name: "s\\"id", size: ""}',
  ],
])('%s', (text, expected) => {
  expect(text).toBe(expected);
});

test('tabs are the same by what they show, not by their uuid', () => {
  const tabs = new TabSelectors();
  const first = tabs.generateSelector({ title: 'Home', url: '', uuid: 't1' });
  expect(first).toEqual({ selector_type: 'tab', title: 'Home', uuid: 't1' });
  expect(tabs.generateSelector({ title: 'Home', uuid: 't2' })).toBe(first);
  expect(tabs.generateSelector({ url: 'u' })).not.toBe(first);
});
