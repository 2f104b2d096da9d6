/*
 * Checks, in a real DOM, that the paths written for elements lead back to those same elements.
 * Paths are built from an element or from an event's composed path, then resolved by the browser's
 * XPath engine and by the module's own walk. The tests share one document, which is emptied after
 * each of them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import {
  createXPathFromElement,
  createXpathFromPathArray,
  elementAtOwnPath,
  getAllElementsByXpath,
  getElementByXpath,
  getXPathTagExpression,
} from './index.ts';

// Positions such as li[2] count siblings, so leftovers in the body would shift the paths of the
// next test.
afterEach(() => document.body.replaceChildren());

test('every element is found again by its path', () => {
  // The inputs are named after DOM properties, and a form exposes its controls under their names,
  // so form.children is an input here. The SVG brings names in mixed case and, within
  // foreignObject, HTML again.
  document.body.innerHTML = `
    <p></p><ul><li></li><li><svg><defs><linearGradient><stop/></linearGradient></defs>
      <foreignObject><div><b></b></div></foreignObject><path/><g><path/><path/></g></svg></li></ul>
    <o:p>x</o:p><math><mi>x</mi></math>
    <form><i></i><i></i><input name="children"><input name="parentNode"><input name="nodeName">
      <input name="parentElement"></form>`;
  // The browser's search must find this element and no second one; the path is passed as the
  // message so that a failure shows it.
  for (const element of document.body.querySelectorAll('*')) {
    const xpath = createXPathFromElement(element);
    expect(getAllElementsByXpath(xpath), xpath).toEqual([element]);
    expect(elementAtOwnPath(xpath), xpath).toBe(element);
  }
  expect(createXPathFromElement(document.querySelectorAll('li')[1]!)).toBe('//html[1]/body[1]/ul[1]/li[2]');
  expect(createXPathFromElement(document.querySelector('g')!.lastElementChild!)).toMatch(
    /\/\*\[local-name\(\)='g'\]\[1\]\/\*\[local-name\(\)='path'\]\[2\]$/,
  );
});

test('inside a shadow root', () => {
  document.body.innerHTML = '<x-box></x-box>';
  const root = document.querySelector('x-box')!.attachShadow({ mode: 'open' });
  root.innerHTML = '<p></p><p><b></b></p>';
  const element = root.querySelector('b')!;
  // The path starts at the shadow root, so nothing of the host x-box shows in it.
  expect(createXPathFromElement(element)).toBe('//p[2]/b[1]');
  let path: EventTarget[] = [];
  // composedPath() is empty once dispatch is over, so it has to be read inside the listener.
  element.addEventListener('click', event => {
    path = event.composedPath();
  });
  element.click();
  // The shadow root is not among its host's element children, so its position counts as 0 and its
  // step gets no brackets.
  expect(createXpathFromPathArray(path)).toBe(
    "//html[1]/body[1]/x-box[1]/*[local-name()='#document-fragment']/p[2]/b[1]",
  );
});

test('an invalid path selects nothing, or says so when asked to', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(getElementByXpath('//p[')).toBeNull();
  expect(getAllElementsByXpath('//p[')).toEqual([]);
  // One entry for each of the two swallowed errors; the call below throws instead of logging.
  expect(log).toHaveBeenCalledTimes(2);
  expect(() => getElementByXpath('//p[', document, false)).toThrow(DOMException);
  log.mockRestore();
});

test.each([
  [{ tag_name: 'p' }, true, 'p'],
  [{ tag_name: 'p' }, false, '*'],
  [{}, true, '*'],
  [{ tag_name: 'o:p' }, true, "*[local-name()='o:p']"],
  [{ tag_name: 'g', namespace_uri: 'http://www.w3.org/2000/svg' }, true, "*[local-name()='g']"],
  [{ tag_name: 'p', namespace_uri: 'http://www.w3.org/1999/XHTML' }, true, 'p'],
])('the tag of %o in a path', (selector, useTagName, expected) => {
  expect(getXPathTagExpression(selector, useTagName)).toBe(expected);
});
