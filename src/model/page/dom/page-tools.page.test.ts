/*
 * Runs the page helpers on small documents written into the body and compares what they return.
 * Most of it rests on what the browser itself computes, such as inherited cursors, resolved
 * colours, reflected properties and shadow roots. The tests share one document, which is emptied
 * after each of them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import {
  getAllElementBySelectors,
  getAncestorElements,
  getAttributePropertyMap,
  getCssPropertyMap,
  getFirstElementBySelectors,
  getIframesInfo,
  getInputLabelFromElement,
  getLastElementBySelectors,
  isIdle,
  removeParentElements,
} from './index.ts';

// Without this, leftover markup would change the counts and the iframe[1] path that later tests
// expect.
afterEach(() => document.body.replaceChildren());

const find = (query: string) => document.querySelector<HTMLElement>(query)!;

test('nobody presses a heading; an entry of a menu is pressed, also where the pointer stays an arrow', () => {
  document.body.innerHTML = `
    <div style="cursor: default"><h2>View</h2><p role="menuitemcheckbox" tabindex="-1"><b>Ruler</b></p></div>`;
  // Both inherit the default cursor, and tabindex -1 does not make anything pressable, so the role
  // on the paragraph around the b alone decides.
  expect(['h2', 'b'].map(query => isIdle(find(query)))).toEqual([true, false]);
});

test('what can be asserted of an element', () => {
  document.body.innerHTML = `
    <input aria-label="a  b" data-x="1" required style="color: red">
    <input type="password" value="secret"><p __proto__="odd"></p>`;
  const [text, password] = document.querySelectorAll('input');
  const values = getAttributePropertyMap(text!);
  // The markup has no type and an empty required, so 'text' and 'true' come from the element's
  // properties, turned into strings. White space in the label shrinks to one space.
  expect(values).toMatchObject({
    value: '',
    type: 'text',
    required: 'true',
    'aria-label': 'a b',
    'data-x': '1',
    tagName: 'INPUT',
  });
  expect(values).not.toHaveProperty('title');
  expect(values).not.toHaveProperty('dataset');
  expect(getAttributePropertyMap(password!).value).toBe('');
  // Plain assignment to this name on an ordinary object would add no key, so the map has to hold
  // it as its own.
  expect(Object.keys(getAttributePropertyMap(find('p')))).toContain('__proto__');

  const css = getCssPropertyMap(text!);
  expect(css).toMatchObject({ color: 'rgb(255, 0, 0)', display: 'inline-block' });
  expect(Object.values(css)).not.toContain('');
});

test('a property that cannot be read does not hide the others', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  document.body.innerHTML = '<p title="t"></p>';
  // An own property hides the inherited lang, and being enumerable it is met by a loop over the
  // element's names.
  Object.defineProperty(find('p'), 'lang', {
    enumerable: true,
    get: () => {
      throw new Error('no');
    },
  });
  expect(getAttributePropertyMap(find('p'))).toMatchObject({ title: 't', tagName: 'P' });
  expect(log).toHaveBeenCalledOnce();
  // The shared clean-up only empties the body, so the console has to be given back here.
  log.mockRestore();
});

test('elements by the queries that users write', () => {
  document.body.innerHTML = '<i id="a"></i><i id="b"></i><i id="c"></i>';
  expect(getFirstElementBySelectors({ css_query: 'i' })?.id).toBe('a');
  expect(getLastElementBySelectors({ css_query: 'i' })?.id).toBe('c');
  // The condition keeps a and b, so the last one is b, not c.
  expect(getLastElementBySelectors({ xpath: '//i[position() < 3]' })?.id).toBe('b');
  expect(getFirstElementBySelectors({ css_query: '{{@query}}', value: '#b' })?.id).toBe('b');
  expect(getAllElementBySelectors({ css_query: 'i' })).toHaveLength(3);
  // A selector that does not parse gives an empty list instead of an exception.
  expect(getAllElementBySelectors({ css_query: 'i[' })).toEqual([]);
  expect(getAllElementBySelectors({})).toEqual([]);
});

test('a field inside a web component has the label that names it there', () => {
  document.body.innerHTML = '<label for="mail">Outside</label><x-form></x-form>';
  // Both labels point to "mail", but an id counts only within its own root.
  const root = find('x-form').attachShadow({ mode: 'open' });
  root.innerHTML = '<label for="mail">E-mail</label><p><input id="mail"></p>';
  expect(getInputLabelFromElement(root.querySelector('input')!)).toBe('E-mail');
});

test('walks through the tree', () => {
  document.body.innerHTML = '<div><p><i><b></b></i></p></div>';
  const names = (elements: Element[]) => elements.map(element => element.localName);
  // The skipped P does not use up the limit of two, so the div still comes in.
  expect(names(getAncestorElements(find('b'), 2, ['P']))).toEqual(['i', 'div']);
  expect(names(getAncestorElements(find('b')))).toEqual(['i', 'p', 'div', 'body', 'html']);
  // The div and the p both contain the b, so only the innermost is left.
  expect(names(removeParentElements(['div', 'b', 'p'].map(find)))).toEqual(['b']);
  expect(removeParentElements(undefined)).toEqual([]);
});

test('frames of the page, without our own', () => {
  document.body.innerHTML = `
    <iframe name="shop" src="/shop?a"></iframe>
    <iframe id="vorn-iframe-22b76b1b-4c57-4644-98ab-6f2ff555d1cc"></iframe>`;
  const frames = getIframesInfo();
  expect(frames).toHaveLength(1);
  expect(frames[0]).toMatchObject({
    action: 'record',
    listener: 'switch-context-to',
    xPath: '//html[1]/body[1]/iframe[1]',
    name: 'shop',
    absoluteSrc: `${location.origin}/shop?a`,
  });
  expect(frames[0]).not.toHaveProperty('appState');
});
