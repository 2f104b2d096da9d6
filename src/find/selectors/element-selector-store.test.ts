import { expect, test } from 'vitest';
import type { SelectorPrototype } from '../../model/page/index.ts';
import { ElementSelectorStore, selectorPrototypeToSelector } from './index.ts';

const button = {
  tagName: 'button',
  text: 'Save',
  xPath: '//button[1]',
  uuid: '',
  inputValue: 7,
  boundingX: '10',
  appState: [],
};

test('a selector holds the texts that the page reported', () => {
  expect(selectorPrototypeToSelector(button)).toEqual({
    uuid: '',
    tag_name: 'button',
    text: 'Save',
    xpath: '//button[1]',
    bounding_x: '10',
    app_state: [],
  });
  expect(selectorPrototypeToSelector(undefined)).toEqual({ uuid: '' });
  const valueOfField = (type: string, dropIgnoredValue?: boolean) => {
    const field: SelectorPrototype = { tagName: 'input', inputElementType: type, inputValue: 'v' };
    return selectorPrototypeToSelector(field, dropIgnoredValue).value;
  };
  expect([valueOfField('text'), valueOfField('radio'), valueOfField('text', false)]).toEqual([
    undefined,
    'v',
    'v',
  ]);
});

test('steps on one element share its selector', () => {
  const store = new ElementSelectorStore();
  const first = store.generateSelector(button, 'frame');
  expect(first).toMatchObject({ text: 'Save', uuid: expect.stringMatching(/^[\da-f-]{36}$/) });
  const again = store.generateSelector({ ...button, boundingX: '99' }, 'frame');
  expect(again).toEqual({ ...first, bounding_x: '99' });
  expect(store.generateSelector(button, 'another frame')).not.toBe(first);
  expect(store.generateSelector({ ...button, text: 'Cancel' }, 'frame')).not.toBe(first);

  const target = { xpath: '//a', tag_name: 'a' };
  const pair = store.generateSelector({ ...button, elementSelectors: [target, { xpath: '//p' }] });
  expect(pair).toEqual([
    { ...target, uuid: expect.any(String) },
    { xpath: '//p', uuid: expect.any(String) },
  ]);
});

test('mobile elements are compared by the record of their platform', () => {
  const store = new ElementSelectorStore();
  const phone = (x: number, label: string) => ({
    android: { class: 'Button', rect: { x, y: 0, width: 1, height: 1 } },
    iOS: { label },
  });
  const first = store.generateSelector(phone(1, 'a'));
  expect(store.generateSelector(phone(1, 'b'))).toBe(first);
  expect(store.generateSelector(phone(2, 'a'))).not.toBe(first);
  expect(store.matchingSelector(phone(1, 'a'), {})).toBe(false);
});
