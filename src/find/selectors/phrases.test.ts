import { expect, test } from 'vitest';
import type { ElementSelector, FindDescriptor } from '../../model/page/index.ts';
import {
  humanizeConfiguredProperties,
  humanizeCookieSelector,
  humanizeFindOneDescriptor,
  humanizeOrdinal,
  humanizeSelector,
  humanizeSnippet,
  humanizeTabSelector,
  humanizeTag,
  humanizeText,
  humanizeUrl,
  humanizeValue,
  humanizeValueArray,
} from './index.ts';

const address = `https://${'a'.repeat(40)}/products`;

test.each<[ElementSelector, string]>([
  [{ tag_name: 'BUTTON', text: 'Save', aria_label: 'x' }, 'the "Save" button'],
  [{ tag_name: 'button', text: 'Save', value: '1' }, 'the "Save" button'],
  [{ tag_name: 'button', text: '\uf0d7', caption: 'Age' }, 'the button beside "Age"'],
  [{ tag_name: 'button', text: '\ue710 New case \uf0d7' }, 'the "New case" button'],
  [{ tag_name: 'button', data_testid: 'b1', id: 'x' }, 'the button with data-testid "b1"'],
  [{ tag_name: 'button', data_testid: 'ArrowUp', spoken_owner: 'Seats' }, 'the button of "Seats"'],
  [{ tag_name: 'button', id: 'b2' }, 'the button with ID "b2"'],
  [{ tag_name: 'button', id: 'react-aria97-«r5g»' }, 'a button'],
  [{ tag_name: 'div', class_name: 'view css-9o949r' }, 'the <div> element with class name "view"'],
  [{ tag_name: 'button' }, 'a button'],
  [{ tag_name: 'input', inputElementType: 'submit', value: 'OK', label: 'x' }, 'the "OK" button'],
  [{ tag_name: 'input', inputElementType: 'password', value: 'secret' }, 'a text field'],
  [
    { tag_name: 'input', inputElementType: 'radio', data_testid: 'r1' },
    'the radio input with data-testid "r1"',
  ],
  [{ tag_name: 'input', inputElementType: 'checkbox', placeholder: 'x', label: 'All' }, 'the "All" checkbox'],
  [
    { tag_name: 'input', id: 'el-id-96-13', caption: 'Phone', text_before: 'Account' },
    'the text field beside "Phone"',
  ],
  [
    { tag_name: 'input', inputElementType: 'checkbox', id: 'row_7_left', spoken_row: 'Anna' },
    'the checkbox in the row "Anna"',
  ],
  [{ tag_name: 'a', text: 'Home', href: '/x' }, 'the link "Home" to /x'],
  [{ tag_name: 'a', href: address }, 'the link to https://aaaaaaaaaaaaaaa...aaaaaaaaaaaaaaa/products'],
  [{ tag_name: 'a' }, 'a link'],
  [{ tag_name: 'a', href: 'javascript:;', title_attr: 'Print' }, 'the link "Print" to javascript:;'],
  [{ tag_name: 'input', inputElementType: 'file', label: 'Photo' }, 'the "Photo" file field'],
  [{ tag_name: 'select', text: 'A B', class_name: 'c' }, 'a list'],
  [{ tag_name: 'select', name: 'size', id: 'x' }, 'the "size" list'],
  [{ tag_name: 'div' }, 'a <div> element'],
  // As steps have it that were recorded before elements were called by what they show.
  [{ tag_name: 'div', text: 'Save' }, 'the <div> element with text "Save"'],
  [{ tag_name: 'div', text: 'Save', spoken_name: 'Save' }, '"Save"'],
  [{ tag_name: 'td', text: 'Oslo', spoken_kind: 'cell', spoken_name: 'Oslo' }, 'the "Oslo" cell'],
  [
    { tag_name: 'i', spoken_kind: 'star', spoken_place: '4', spoken_name: 'Class' },
    'the fourth star of "Class"',
  ],
  [
    { tag_name: 'i', spoken_kind: 'icon', spoken_name: 'close', namesakes: '2/5', text_before: 'Driving' },
    'the "close" icon beside "Driving"',
  ],
  [{ tag_name: 'path', spoken_kind: 'icon', text_before: 'Pump Tank' }, 'an icon'],
  [{ tag_name: 'my-el' }, 'the <my-el> element'],
  [{ tag_name: 'div', slot_text: 'a\n b', id: 'x' }, 'the <div> element with a slot with text "a b"'],
  [{ tag_name: 'embed', id: '__vorn_pdf_viewer_1' }, 'the vorn PDF viewer'],
  [{}, 'a <unknown> element'],
])('%o is %s', (selector, expected) => {
  expect(humanizeFindOneDescriptor({ selector })).toBe(expected);
});

test('the button of a component has the name of the component', () => {
  const shadowParents = [
    { tag_name: 'my-dialog', text: 'Sure?' },
    { tag_name: 'my-button', text: 'Save' },
  ];
  const selector = { tag_name: 'button' };
  expect(humanizeFindOneDescriptor({ selector, shadowParents })).toBe('the "Save" button');
  expect(humanizeFindOneDescriptor({ selector, shadowParents: shadowParents.slice(0, 1) })).toBe('a button');
});

test('elements that were chosen by position or by properties', () => {
  const save = { tag_name: 'button', text: 'Save' };
  const phrase = (configuration: FindDescriptor['configuration'], selector: ElementSelector = save) =>
    humanizeFindOneDescriptor({ selector, ...(configuration && { configuration }) });
  expect(phrase({ ordinalPreference: { position: 2, ascending: true } })).toBe(
    'the second button that meets the selected criteria',
  );
  expect(phrase({ ordinalPreference: { position: 1 } }, { tag_name: 'div', id: 'x' })).toBe(
    'the last <div> element that meets the selected criteria',
  );
  expect(phrase({ propertyPreferences: { text: { intended: true } } })).toBe(
    'the button that meets the selected criteria',
  );
  expect(humanizeTag({ android: { class: 'Button' } })).toBe('<Button> element');
});

test.each<[ElementSelector, string, FindDescriptor['configuration'], string]>([
  [{ tag_name: 'span', label: 'x' }, 'ancestor', undefined, 'a <span> ancestor ("x")'],
  [{ tag_name: 'button', href: '/p' }, 'element', undefined, 'a link to "/p"'],
  [
    { tag_name: 'input', text: 'x'.repeat(61) },
    'element',
    undefined,
    `an input field ("${'x'.repeat(60)}…")`,
  ],
  [{ tag_name: 'input', inputElementType: 'submit', value: 'Go' }, 'element', undefined, 'a button ("Go")'],
  [
    { tag_name: 'input', inputElementType: 'Password', value: 'secret' },
    'element',
    undefined,
    'an input field',
  ],
  [{ tag_name: 'a' }, 'element', { ordinalPreference: { position: 12 } }, 'the 12th to the last link'],
  [
    { tag_name: 'iframe' },
    'element',
    { ordinalPreference: { position: 101, ascending: true } },
    'the 101st frame',
  ],
])('the log of a find names %o, %s', (selector, level, configuration, expected) => {
  expect(humanizeSelector({ selector, ...(configuration && { configuration }) }, level)).toBe(expected);
});

test('configured properties in the log of a find', () => {
  const configured = (propertyPreferences: object, selector: ElementSelector = { text: 'Save' }) =>
    humanizeConfiguredProperties({ selector, configuration: { propertyPreferences } as object });
  expect(humanizeConfiguredProperties({ selector: {} })).toBeUndefined();
  expect(configured({ text: { intended: true, comparator: 'contains' }, id: { intended: true } })).toBe(
    '{text contains Save}',
  );
  expect(
    configured({ text: {}, name: { intended: true, value: 'n' }, id: { intended: true, value: '1' } }),
  ).toBe('{name=n} {id=1}');
  expect(configured({ value: { intended: true } }, { inputElementType: 'password', value: 'secret' })).toBe(
    '',
  );
});

test('ordinals from the start and from the end', () => {
  const fromStart = [0, 1, 9, 10, 11, 13, 21, 22, 101, 111, 112];
  expect(fromStart.map(position => humanizeOrdinal(position, true)).join(' ')).toBe(
    ' first ninth 10th 11th 13th 21st 22nd 101st 111th 112th',
  );
  expect([1, 2, 23].map(position => humanizeOrdinal(position, false))).toEqual([
    'last',
    'second to last',
    '23rd to last',
  ]);
});

test.each<[string | undefined, string | undefined]>([
  [humanizeValue('0123456789', 5), '0123456789'],
  [humanizeValue('0123456789', 6), '012...'],
  [humanizeValue('0123456789', 10), '0123456789'],
  [humanizeValue(undefined, 10), undefined],
  [humanizeUrl('https://a.b/c', 10), 'htt....b/c'],
  [humanizeValueArray([]), ''],
  [humanizeValueArray(['a']), 'a'],
  [humanizeValueArray(['a', 'b']), 'a and b'],
  [humanizeValueArray(['a', 'b', 'c']), 'a, b, and c'],
  [humanizeValueArray(['a', 'b', 'c'], ';'), 'a; b; and c'],
  [humanizeText('{{@web.defaults.url}} {{@user.x}}\n"b"'), '"{{@app.url}} {{@x}} \\"b\\""'],
  [humanizeText('x'.repeat(45)), `"${'x'.repeat(37)}..."`],
  [humanizeSnippet('id', { name: 'My  one' }), 'reusable JavaScript snippet "My one"'],
  [humanizeSnippet('id', {}), 'reusable JavaScript snippet'],
  [humanizeSnippet('id', undefined), 'reusable JavaScript snippet (DELETED: id)'],
  [humanizeSnippet(undefined, { name: 'a' }), 'one-time JavaScript snippet "a"'],
  [humanizeSnippet(undefined, undefined), 'one-time JavaScript snippet'],
  [humanizeTabSelector({ title: 'Home', url: 'u' }), 'the tab "Home"'],
  [humanizeTabSelector({ title: '', url: 'u' }), 'the tab with URL "u"'],
  [humanizeTabSelector({}), 'a different tab'],
  [humanizeCookieSelector({ name: 'sid' }), 'the cookie with name "sid"'],
  [humanizeCookieSelector({}), 'a cookie'],
])('%s', (phrase, expected) => {
  expect(phrase).toBe(expected);
});
