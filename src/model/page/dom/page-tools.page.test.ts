import { afterEach, expect, test, vi } from 'vitest';
import {
  adjustTarget,
  destroySelectionOverlay,
  getAllElementBySelectors,
  getAncestorElements,
  getAttributePropertyMap,
  getCssPropertyMap,
  getElementMatchingSelectionTarget,
  getIframesInfo,
  getInputLabelFromElement,
  highlightElements,
  positionSelectionHighlight,
  removeParentElements,
  renderSelectionOverlay,
  selectOption,
  VORN_HIGHLIGHT_ID,
  VORN_OVERLAY_ID,
} from './index.ts';

afterEach(() => document.body.replaceChildren());

const find = (query: string) => document.querySelector<HTMLElement>(query)!;

test('events are recorded against the element that people mean', () => {
  document.body.innerHTML = `
    <button><span><svg><g><path/></g></svg></span></button>
    <em><svg><path/></svg></em><p><input></p>`;
  const hit = (element: Element) => {
    let path: EventTarget[] = [];
    element.addEventListener('click', event => (path = event.composedPath()), { once: true });
    element.dispatchEvent(new MouseEvent('click', { bubbles: true, composed: true }));
    const adjusted = adjustTarget(element, path);
    expect(adjusted.path?.[0]).toBe(adjusted.target);
    expect(adjusted.path?.at(-1)).toBe(adjusted.target && window);
    return adjusted.target;
  };
  expect(hit(find('button path'))).toBe(find('button'));
  expect(hit(find('button span'))).toBe(find('button'));
  expect(hit(find('em path'))).toBe(find('em'));
  expect(hit(find('input'))).toBe(find('input'));
  expect(hit(document.documentElement)).toBeUndefined();
});

test('what can be asserted of an element', () => {
  document.body.innerHTML = `
    <input aria-label="a  b" data-x="1" required style="color: red">
    <input type="password" value="secret"><p __proto__="odd"></p>`;
  const [text, password] = document.querySelectorAll('input');
  const values = getAttributePropertyMap(text!);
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
  expect(Object.keys(getAttributePropertyMap(find('p')))).toContain('__proto__');

  const css = getCssPropertyMap(text!);
  expect(css).toMatchObject({ color: 'rgb(255, 0, 0)', display: 'inline-block' });
  expect(Object.values(css)).not.toContain('');
});

test('a property that cannot be read does not hide the others', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  document.body.innerHTML = '<p title="t"></p>';
  Object.defineProperty(find('p'), 'lang', {
    enumerable: true,
    get: () => {
      throw new Error('no');
    },
  });
  expect(getAttributePropertyMap(find('p'))).toMatchObject({ title: 't', tagName: 'P' });
  expect(log).toHaveBeenCalledOnce();
  log.mockRestore();
});

test('elements by the queries that users write', () => {
  document.body.innerHTML = '<i id="a"></i><i id="b"></i><i id="c"></i>';
  const match = (type: 'find_first' | 'find_last', primarySelectors: object) =>
    getElementMatchingSelectionTarget({ find: { type, primarySelectors }, xPath: '//i' })?.id;
  expect(match('find_first', { css_query: 'i' })).toBe('a');
  expect(match('find_last', { css_query: 'i' })).toBe('c');
  expect(match('find_last', { xpath: '//i[position() < 3]' })).toBe('b');
  expect(match('find_first', { css_query: '{{@query}}', value: '#b' })).toBe('b');
  expect(match('find_first', { css_query: 'u' })).toBeUndefined();
  expect(getElementMatchingSelectionTarget({ find: { selector: {} }, xPath: '//i[2]' })?.id).toBe('b');
  expect(getAllElementBySelectors({ css_query: 'i' })).toHaveLength(3);
  expect(getAllElementBySelectors({ css_query: 'i[' })).toEqual([]);
  expect(getAllElementBySelectors({})).toEqual([]);
});

test('a field inside a web component has the label that names it there', () => {
  document.body.innerHTML = '<label for="mail">Outside</label><x-form></x-form>';
  const root = find('x-form').attachShadow({ mode: 'open' });
  root.innerHTML = '<label for="mail">E-mail</label><p><input id="mail"></p>';
  expect(getInputLabelFromElement(root.querySelector('input')!)).toBe('E-mail');
});

test('walks through the tree', () => {
  document.body.innerHTML = '<div><p><i><b></b></i></p></div>';
  const names = (elements: Element[]) => elements.map(element => element.localName);
  expect(names(getAncestorElements(find('b'), 2, ['P']))).toEqual(['i', 'div']);
  expect(names(getAncestorElements(find('b')))).toEqual(['i', 'p', 'div', 'body', 'html']);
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

test('the selection overlay marks what is under the pointer and what a query finds', () => {
  const place = 'position: absolute; left: 20.4px; top: 30.5px; width: 40px; height: 10px';
  document.body.innerHTML = `<i style="${place}"></i><b style="${place}; top: 60px"></b>`;
  const box = (id: string) => document.getElementById(id)!.getAttribute('style');
  renderSelectionOverlay('Pick one');
  positionSelectionHighlight({ clientX: 30, clientY: 35 });
  const overlay = document.getElementById(VORN_OVERLAY_ID)!;
  expect(overlay.textContent).toBe('Pick one');
  expect(overlay.getBoundingClientRect().width).toBe(innerWidth);
  expect(document.elementFromPoint(1, 1)).toBe(overlay);
  expect(box(VORN_HIGHLIGHT_ID)).toMatch(/left: 20px; top: 31px; width: 40px; height: 10px/);

  highlightElements([find('i'), find('b')]);
  highlightElements([find('b')]);
  expect(box(`${VORN_HIGHLIGHT_ID}-0`)).toMatch(/top: 60px/);
  expect(document.getElementById(`${VORN_HIGHLIGHT_ID}-1`)).toBeNull();
  expect(overlay.textContent).toContain('1 elements found');

  destroySelectionOverlay();
  expect(document.getElementById(VORN_OVERLAY_ID)).toBeNull();
});

test('options are selected as by a user', () => {
  document.body.innerHTML = '<select><option>One</option><option>  Two </option></select>';
  const select = find('select') as HTMLSelectElement;
  const events: string[] = [];
  for (const type of ['change', 'input']) {
    select.addEventListener(type, () => events.push(`${type} ${select.selectedIndex}`));
  }
  selectOption(select, 'any');
  expect(events).toEqual(['change 1', 'input 1']);
  selectOption(select, 'any');
  expect(select.selectedIndex).toBe(0);
  selectOption(select, 'text', 'Two');
  expect(select.selectedIndex).toBe(1);
  selectOption(select, 'text', 'Three');
  expect(select.selectedIndex).toBe(-1);
});
