import { afterEach, describe, expect, test } from 'vitest';
import {
  createBaseEventMessage,
  createXPathFromElement,
  getAppState,
  getAttributePropertyMap,
  getCaption,
  getElementByXpath,
  getInnerText,
  getLabelForInput,
  getTextAround,
} from './index.ts';

afterEach(() => {
  document.body.replaceChildren();
  document.title = '';
});

/** Puts the markup into the page and gives the element that carries `data-testid="it"`. */
function page(markup: string): HTMLElement {
  document.body.innerHTML = markup;
  return document.querySelector<HTMLElement>('[data-testid=it]')!;
}

const read = (element: Element) =>
  createBaseEventMessage(element, 'record', 'click', '//x', undefined, false);

test('describes an element by what people and markup say of it', () => {
  const input = page(`
    <label for="mail">E-mail
      address</label>
    <input id="mail" class="wide" placeholder="you@there" data-testid="it" data-a="1" required data-b="2">`);
  (input as HTMLInputElement).value = 'typed';
  expect(createBaseEventMessage(input, 'record', 'click', null, 'frame')).toEqual({
    action: 'record',
    listener: 'click',
    xPath: null,
    context: 'frame',
    src: '',
    elementId: 'mail',
    tagName: 'input',
    text: '',
    label: 'E-mail address',
    placeholder: 'you@there',
    inputElementType: 'text',
    inputValue: 'typed',
    className: 'wide',
    visible: 'true',
    clickable: 'false',
    namespaceURI: 'http://www.w3.org/1999/xhtml',
    dataTestid: 'it',
    appState: expect.any(Array),
    otherAttributes: [
      { id: 'data-a', value: '1', is_truncated: false },
      { id: 'data-b', value: '2', is_truncated: false },
    ],
  });
});

test('texts are compacted, cut, and only then escaped', () => {
  const words = page('<p data-testid="it">one\t\u00a0two\u200b three<br>four <b hidden>five</b></p>');
  expect(read(words).text).toBe('one two three four');
  expect(read(page(`<p data-testid="it">${'"a'.repeat(200)}</p>`)).text).toBe('\\"a'.repeat(150));
});

test('values of 5000 characters are left out, other attributes are cut', () => {
  const kept = read(page(`<p data-testid="it" title="${'t'.repeat(4999)}" data-x="${'x'.repeat(301)}"></p>`));
  expect(kept.titleAttr).toHaveLength(4999);
  expect(kept.otherAttributes).toEqual([{ id: 'data-x', value: 'x'.repeat(300), is_truncated: true }]);
  const element = page(`<p data-testid="it" id="${'i'.repeat(5000)}" a="1" b="1" c="1" d="1"></p>`);
  expect(read(element)).not.toHaveProperty('elementId');
  expect(read(element)).not.toHaveProperty('otherAttributes');
});

test('elements that answer with something else than texts', () => {
  document.body.innerHTML = `
    <svg><a href="/x"><text>Go <tspan>on</tspan></text></a></svg>`;
  const link = read(document.querySelector('svg a')!);
  expect(link).toMatchObject({ tagName: 'a', className: '', text: 'Go on' });
  expect(link).not.toHaveProperty('href');
});

test.each([
  ['<p>Account</p><div><b>Phone</b><i><input class="it"></i></div><input>', 'Phone'],
  [
    '<ul><li><input type="checkbox" class="it"> <i>Milk</i></li><li><input type="checkbox"></li></ul>',
    'Milk',
  ],
  // Of several fields together, none has the text for itself.
  ['<b>Code</b><input class="it"><input>', undefined],
])('the caption of a field without a name in %s', (page, caption) => {
  document.body.innerHTML = `<main>${page}</main>`;
  expect(getCaption(document.querySelector('.it')!)).toBe(caption);
});

test('fields, forms and images that are called like members of the page', () => {
  const names = new Set<string>();
  for (const kind of [HTMLFormElement, HTMLElement, Element, Node, EventTarget]) {
    for (const name of Object.getOwnPropertyNames(kind.prototype)) names.add(name);
  }
  const describe = (fields: string) => {
    document.body.innerHTML =
      '<label>Mail</label><form id="booking" title="Book" class="wide" data-x="1">' +
      `<i>Your trip</i><p><input data-testid="it"></p>${fields}</form>`;
    const form = document.querySelector('body > form')!;
    const field = Document.prototype.querySelector.call(document, '[data-testid=it]')!;
    return [form, field].map(element => ({
      ...createBaseEventMessage(element, 'record', 'click', createXPathFromElement(element)),
      values: getAttributePropertyMap(element).title,
      around: getTextAround(element),
    }));
  };
  const hidden = (name: string) => `<input type="hidden" name="${name}">`;
  const plain = describe([...names].map((_, at) => hidden(`n${at}`)).join(''));
  expect(plain[0]).toMatchObject({
    elementId: 'booking',
    tagName: 'form',
    text: 'Your trip',
    values: 'Book',
  });
  expect(describe([...names].map(hidden).join(''))).toEqual(plain);

  const before = getAppState();
  const forms = ['title', 'body', 'evaluate', 'querySelectorAll', 'getElementsByTagName'].map(name =>
    Object.assign(document.createElement('form'), { name }),
  );
  document.body.replaceChildren(...forms);
  const during = [getAppState(), getElementByXpath('//form')];
  for (const form of forms) form.remove();
  expect(during[1]).toBe(forms[0]);
  expect((during[0] as typeof before)[0]).toEqual(before[0]);
});

test('what a component shows in its only slot', () => {
  document.body.innerHTML = '<x-card> Hello  you <b>!</b></x-card><x-pair>Hi</x-pair>';
  const shadowOf = (tag: string, markup: string) => {
    const root = document.querySelector(tag)!.attachShadow({ mode: 'open' });
    root.innerHTML = markup;
    return root.firstElementChild!;
  };
  expect(read(shadowOf('x-card', '<div><slot></slot></div>')).slotText).toBe('Hello you');
  expect(read(shadowOf('x-pair', '<div><slot></slot><slot name="b"></slot></div>'))).not.toHaveProperty(
    'slotText',
  );
});

test.each([
  [
    'around the field, before one that names it',
    '<label>Yes <input id="a" data-testid="it"></label><label for="a">No</label>',
  ],
  [
    'that names the field',
    `<label for="it's \\ here">Yes</label><p><input id="it's \\ here" data-testid="it"></p>`,
  ],
  [
    'among the siblings before',
    '<p>No<label>No</label></p><p><label>Yes</label></p><i></i><textarea data-testid="it"></textarea>',
  ],
  ['before the parent', '<div><label>Yes</label></div><div><input data-testid="it"></div>'],
  ['taken by another field', '<label>Free</label><input><input data-testid="it">', null],
  ['for another field', '<label for="b">B</label><input data-testid="it"><input id="b">', null],
  ['for a field that is not there', '<label for="b">Yes</label><input data-testid="it">'],
  ['of a list', '<label>Free <select data-testid="it"></select></label>', null],
])('the label %s', (_, markup, expected: string | null = 'Yes') => {
  expect(getLabelForInput(page(markup))?.textContent.trim() ?? null).toBe(expected);
});

test.each([
  ['around it', '<label>Size <select data-testid="it"><option>S</select></label>'],
  ['that names it', '<p><label for="size">Size</label></p><select id="size" data-testid="it"></select>'],
  ['just before it', '<label>Size</label><select data-testid="it"></select>'],
])('a list is called like the label %s', (_, markup) => {
  expect(read(page(markup)).label).toBe('Size');
  const ofAnother = '<label>Note <textarea></textarea></label><select data-testid="it"></select>';
  expect(read(page(ofAnother))).not.toHaveProperty('label');
});

describe('visible', () => {
  test.each([
    ['<p data-testid="it">x</p>', 'true'],
    ['<input type="HIDDEN" data-testid="it">', 'false'],
    ['<p data-testid="it" style="opacity: 0">x</p>', 'false'],
    ['<p style="opacity: 0"><b data-testid="it">x</b></p>', 'true'],
    ['<p style="visibility: hidden"><b data-testid="it">x</b></p>', 'false'],
    ['<p data-testid="it" style="visibility: collapse">x</p>', 'false'],
    ['<div hidden><svg data-testid="it"></svg></div>', 'false'],
    ['<p data-testid="it" style="display: contents">x</p>', 'false'],
  ])('%s', (markup, visible) => {
    expect(read(page(markup)).visible).toBe(visible);
  });
});

test('clickable: by a handler, by the cursor, or through what lies on top', () => {
  expect(read(page('<p data-testid="it" onpointerup="1">x</p>')).clickable).toBe('true');
  expect(read(page('<a href="#" data-testid="it">x</a>')).clickable).toBe('true');
  expect(read(page('<p data-testid="it">x</p>')).clickable).toBe('false');
  const place = 'position: absolute; left: 10px; top: 10px; width: 50px; height: 50px';
  const covered = `<img data-testid="it" style="${place}"><i onclick="1" style="${place}"></i>`;
  expect(read(page(covered)).clickable).toBe('true');
  const inCorner = covered.replaceAll('left: 10px; top: 10px', 'left: -25px; top: -25px');
  expect(read(page(inCorner)).clickable).toBe('false');
});

test('the state of the page, of this document alone', () => {
  document.title = 't'.repeat(301);
  document.body.innerHTML = '<h1>One</h1><h4></h4><a></a><a></a><input><x-box></x-box><p hidden>No</p>';
  document.querySelector('x-box')!.attachShadow({ mode: 'open' }).innerHTML = '<input><a></a>';
  const state = Object.fromEntries(getAppState().map(entry => [entry.attribute_id, entry]));
  expect(Object.keys(state)).toEqual([
    ...['pageTitle', 'urlPathname', 'urlSearch', 'urlHash', 'innerTextLength'],
    ...['elementCount', 'inputCount', 'anchorCount', 'headingCount'],
  ]);
  expect(state.pageTitle).toMatchObject({ found_value: 't'.repeat(300), is_found_value_truncated: true });
  expect(state.urlPathname!.found_value).toBe(location.pathname);
  expect(state.innerTextLength).toEqual({
    attribute_id: 'innerTextLength',
    value_type: 'number',
    found_value: 3,
  });
  expect([state.inputCount, state.anchorCount, state.headingCount].map(entry => entry!.found_value)).toEqual([
    1, 2, 1,
  ]);
});

test('an open list also gives the texts of its options', () => {
  const list = page('<select data-testid="it" size="3"><option>A</option><option>B</option></select>');
  expect(getInnerText(list)).toContain('A');
  expect(getInnerText(page('<select data-testid="it" hidden><option>A</option></select>'))).toBe('');
  expect(getInnerText(page('<p data-testid="it">A <b>B</b></p>'))).toBe('A B');
});
