import { afterEach, beforeEach, expect, test } from 'vitest';
import { elementToSelector } from '../match/element-to-selector.ts';
import { Logger } from '../report/logger.ts';
import {
  ElementFullSelectorCache,
  ElementSelectorStore,
  escapeCssSelector,
  getNextSiblings,
  isSameTarget,
} from './index.ts';

const logger = new Logger();
const find = (query: string) => document.querySelector(query)!;

beforeEach(() => {
  document.body.innerHTML = '<ul id="list"><li>One</li><li>Two</li></ul>';
});
afterEach(() => document.body.replaceChildren());

test('an element is known by its chain while its ancestor is in the page', () => {
  const cache = new ElementFullSelectorCache();
  const target = { ...elementToSelector(find('li')), relative_xpath: './li[1]', selector_type: 'element' };
  const ancestor = elementToSelector(find('ul'));
  const chain = cache.addFullSelector([target, ancestor])!;
  expect(target.uuid).toBe('');
  expect(chain[0]).toMatchObject({
    text: 'One',
    relative_xpath: './li[1]',
    uuid: expect.stringMatching(/./),
  });
  expect(chain[0]).not.toHaveProperty('selector_type');

  expect(cache.fullSelectorForElement(find('li'), logger)).toBe(chain);
  expect(cache.fullSelectorForElement(find('ul'), logger)).toBeUndefined();
  find('ul').id = 'other';
  expect(cache.fullSelectorForElement(find('li'), logger)).toBeUndefined();
  find('ul').id = 'list';
  expect(cache.fullSelectorForElement(find('li'), logger)).toBe(chain);

  const alone = cache.addFullSelector({ ...elementToSelector(find('li')), uuid: chain[0]!.uuid! });
  find('ul').id = 'other';
  expect(cache.fullSelectorForElement(find('li'), logger)).toBe(alone);
  expect(cache.addFullSelector([])).toBeUndefined();
});

test('equal fields in equal components are two fields', () => {
  document.body.innerHTML = '<code-digit></code-digit><code-digit></code-digit>';
  const fields = Array.from(document.querySelectorAll('code-digit'), host => {
    host.attachShadow({ mode: 'open' }).innerHTML = '<input maxlength="1">';
    return host.shadowRoot!.querySelector('input')!;
  });
  const cache = new ElementFullSelectorCache();
  const [first] = cache.addFullSelector(elementToSelector(fields[0]!))!;
  expect(cache.fullSelectorForElement(fields[0]!, logger)).toEqual([first]);
  expect(cache.fullSelectorForElement(fields[1]!, logger)).toBeUndefined();
  const store = new ElementSelectorStore();
  const steps = fields.map(field => store.generateSelector({ elementSelectors: elementToSelector(field) }));
  expect(isSameTarget({ selector: steps[0] as never }, { selector: steps[1] as never })).toBe(false);
});

test('an ancestor whose path cannot be read is logged', () => {
  const cache = new ElementFullSelectorCache();
  cache.addFullSelector([elementToSelector(find('li')), { xpath: '//p[' }]);
  expect(cache.fullSelectorForElement(find('li'), logger)).toBeUndefined();
  expect(logger.dump().map(entry => entry.message)).toEqual([
    expect.stringContaining('DOMException caught in fullSelectorFor function. Error: '),
  ]);
});

test.each([
  ["[id='x.y']", "[id='x\\.y']"],
  ["div[title='a b']", "div[title='a\\ b']"],
  ["a[x='1.0'][y*='a\nb']", "a[x='1.0'][y*='a\\a b']"],
  ["p\na[x='v.0'] > b", "a[x='v\\.0']"],
  ['div > a', 'div > a'],
])('the value in %j is escaped', (query, expected) => {
  expect(escapeCssSelector(query)).toBe(expected);
});

test('the siblings that follow', () => {
  expect(getNextSiblings(find('li'))).toEqual([find('li:last-child')]);
  expect(getNextSiblings(find('ul'))).toEqual([]);
});
