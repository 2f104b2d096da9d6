import { beforeEach, expect, test } from 'vitest';
import type { ElementSelector } from '../../model/page/index.ts';
import * as create from '../match/locator-factories.ts';
import { Logger } from '../report/logger.ts';
import type { ElementLocator, PropertyPreferences } from '../types.ts';
import { CandidateTracker } from './candidate-tracker.ts';
import { CompleteLocator, FastLocator } from './composite-locators.ts';
import { BASE_DECORATOR, INVISIBLE_DECORATOR, withElementConstraints } from './decorators.ts';

const logger = new Logger();

beforeEach(() => {
  logger.clear();
  document.body.innerHTML = `
    <form id="f">
      <label id="l1">Your name <input id="name" name="email"></label>
      <label for="city">City</label><p><input id="city" name="email2"></p>
      <div><label>Street "B"</label></div><input id="street">
      <p>Zip &amp; town</p><label for="colour">Colour</label><select id="colour"></select>
      <label>Size <select id="size"><option>Any</option></select></label>
    </form>
    <a id="help" href="/help" title="it's">Help</a><area id="area" href="/help"><img id="logo" src="/logo.png">
    <div id="tabs" ng-show="tab=='home'">Tabs</div>
    <button id="save" class="btn primary">SIGN &nbsp; IN</button>
    <button id="joined">Log<b>out</b></button>
    <button id="scripted"><script>/* Pay */</script>Pay<style>i {}</style> now</button>
    <section id="outer"><section id="inner">Don't "ask"</section></section>
    <ul>${'<li>Same</li>'.repeat(12)}</ul>
    <button id="hidden" style="visibility:hidden">Hidden</button>
    <input id="upload" type="file" style="display:none">`;
});

const ids = (elements: Iterable<Element> | undefined) => elements && Array.from(elements, ({ id }) => id);
const contains = (key: string): PropertyPreferences => ({ [key]: { comparator: 'contains' } });
const text = create.createAllTextAndTagTypeLocator([]);
const label = create.createInputByLabelLocator([]);
const name = create.createNameAndTagTypeLocator([]);
const href = (limitByTag: boolean) => create.createHrefLocator([], limitByTag);

test.each<[string, ElementLocator, ElementSelector, string[] | undefined, PropertyPreferences?]>([
  ['a name', name, { name: 'email', tag_name: 'input' }, ['name']],
  ['a part of a name', name, { name: 'email', tag_name: 'input' }, ['name', 'city'], contains('name')],
  ['no recorded tag', name, { name: 'email' }, undefined],
  ['another tag', name, { name: 'email', tag_name: 'select' }, undefined],
  [
    'a value with a quote',
    create.createTitleAttrAndTagTypeLocator([]),
    { title_attr: "it's", tag_name: 'a' },
    ['help'],
  ],
  [
    'a value that looks like a query',
    create.createNgShowAndTagTypeLocator([]),
    { ng_show: "tab=='home'", tag_name: 'div' },
    ['tabs'],
  ],
  ['an id, whatever its tag', create.createIdLocator([]), { id: 'save', tag_name: 'a' }, ['save']],
  ['a link', href(true), { href: `${location.origin}/help`, tag_name: 'a' }, ['help']],
  [
    'what it shows',
    create.createSrcAndTagTypeLocator([]),
    { src: `${location.origin}/logo.png`, tag_name: 'img' },
    ['logo'],
  ],
  ['an address', href(false), { href: `${location.origin}/help`, tag_name: 'a' }, ['help', 'area']],
  ['a text in other case and spacing', text, { text: 'Sign in', tag_name: 'button' }, ['save']],
  ['a text without its spaces', text, { text: 'Log out', tag_name: 'button' }, ['joined']],
  ['a text beside a script', text, { text: 'Pay now', tag_name: 'button' }, ['scripted']],
  ['a part of a text', text, { text: 'ign', tag_name: 'button' }, ['save'], contains('text')],
  [
    'a text with both quotes, on its element and its wrapper',
    text,
    { text: 'Don\'t \\"ask\\"', tag_name: 'section' },
    ['outer', 'inner'],
  ],
  ['a label around its input', label, { label: 'Your name', tag_name: 'input' }, ['name']],
  ['a label that names its input', label, { label: 'city', tag_name: 'input' }, ['city']],
  ['a label somewhere before its input', label, { label: 'Street \\"B\\"', tag_name: 'input' }, ['street']],
  ['a label of a list', label, { label: 'Colour', tag_name: 'select' }, ['colour']],
  ['a label around a list', label, { label: 'Size', tag_name: 'select' }, ['size']],
  ['a label that is gone', label, { label: 'Country', tag_name: 'input' }, undefined],
  ['a rare tag', create.createAnyByTagTypeLocator([]), { tag_name: 'a' }, ['help']],
  ['a common tag', create.createAnyByTagTypeLocator([]), { tag_name: 'button' }, undefined],
  ['a path', create.createXpathLocator([]), { xpath: '//html[1]/body[1]/a[1]' }, ['help']],
  ['a path that XPath rejects', create.createXpathLocator([]), { xpath: '//a[' }, undefined],
  ['a hidden element', create.createIdLocator([BASE_DECORATOR]), { id: 'hidden' }, undefined],
  ['a hidden file input', create.createIdLocator([BASE_DECORATOR]), { id: 'upload' }, ['upload']],
  ['hidden elements too', create.createIdLocator([INVISIBLE_DECORATOR]), { id: 'hidden' }, ['hidden']],
])('locates by %s', (_, locator, selector, expected, preferences) => {
  expect(ids(locator.locateNoWait(selector, logger, preferences))).toEqual(expected);
});

test('texts: containers of many matches are left out, long ones are equal when they begin alike', () => {
  const locate = (selector: ElementSelector, preferences?: PropertyPreferences) =>
    ids(text.locateNoWait(selector, logger, preferences));
  const wrap = (inner: string, id: string) => `<div id="${id}">${inner}</div>`;
  document.body.innerHTML = [...'fedcba'].reduce(wrap, ' <!-- --> <b>ÉTÉ</b>\u200b');
  expect(locate({ text: 'été', tag_name: 'div' })).toEqual(['b', 'c', 'd', 'e', 'f']);

  const words = 'words '.repeat(60);
  document.body.innerHTML = `<p id="long">${words}<i>and the end</i></p><p id="other">other ${words}</p>`;
  expect(locate({ text: `${words}with another end`, tag_name: 'p' })).toEqual(['long']);
  expect(locate({ text: 'words words', tag_name: 'p' }, contains('text'))).toEqual(['long', 'other']);
  expect(locate({ text: 'the end', tag_name: 'p' }, contains('text'))).toEqual(['long']);
});

test.each([
  ['inside a wrapper', '<button><b>Save</b></button><script type="data">Save</script>', 1],
  ['under another tag too', '<button>Save</button><p> SA<i>VE</i></p>', 2],
  ['in another text too', '<button>Save</button><p>Save it</p>', 1],
])('a text that stands %s is counted once for each innermost element', (_, html, ofAnyTag) => {
  document.body.innerHTML = html;
  const counts = [true, false].map(limitByTag =>
    text.countLocatedInDom({ text: 'Save', tag_name: 'button' }, limitByTag, logger),
  );
  expect(counts).toEqual([1, ofAnyTag]);
});

test('a rejected path is logged, and other attributes are found whatever their name', async () => {
  create.createXpathLocator([]).locateNoWait({ xpath: '//a[' }, logger);
  expect(logger.getLogs()[0]).toMatchObject({ type: 'error', severity: 'error' });
  expect(logger.getLogs()[0]!.message).toContain('DOMException caught in xpathBy function. Error: ');

  document.querySelector('ul')!.innerHTML = '<li id="vue" @click="open">Open</li>';
  const other = create.attributeLocatorFactory({ attributeCanonicalId: '@click', attributeName: '@click' })(
    [],
  );
  const selector = {
    tag_name: 'li',
    other_attributes: [{ id: '@click', value: 'open', is_truncated: false }],
  };
  expect(ids(other.locateNoWait(selector, logger))).toEqual(['vue']);
});

test('a find inside an element stays inside it', () => {
  const currentContextNode = document.querySelector('#f')!;
  const inside = (locator: ElementLocator, selector: ElementSelector) =>
    ids(locator.locateNoWait({ ...selector, currentContextNode }, logger));
  expect(inside(create.createIdLocator([]), { id: 'save', tag_name: 'button' })).toBeUndefined();
  expect(inside(create.createIdLocator([]), { id: 'city', tag_name: 'input' })).toEqual(['city']);
  expect(inside(text, { text: 'Sign in', tag_name: 'button' })).toBeUndefined();
  expect(inside(create.createRelativeXpathLocator([]), { relative_xpath: './p[1]/input[1]' })).toEqual([
    'city',
  ]);
});

test('a matcher-only locator refuses to locate', async () => {
  const visible = create.createVisibleLocator();
  expect(() => visible.locateNoWait({ visible: 'true' }, logger)).toThrow('This locator is only a matcher');
  await expect(visible.locate({ visible: 'true' }, logger)).rejects.toThrow('This locator is only a matcher');
});

test('composites unite or race their members, and the tracker hears of each', () => {
  const members = [create.createIdLocator([]), href(true), create.createXpathLocator([])];
  const selector = {
    uuid: 'u',
    tag_name: 'a',
    id: 'save',
    href: `${location.origin}/help`,
    xpath: '//html[1]/body[1]/ul[1]',
  };
  const tracker = new CandidateTracker();
  const all = new CompleteLocator(members).setTracker(tracker);
  expect(all.getLocatorId()).toBe('Complete(HrefLocator[href tag_name], IdLocator[id], XpathLocator[xpath])');
  expect(ids(all.locateNoWait(selector, logger))).toEqual(['help', 'save', '']);
  expect(tracker.getLocatorsCandidateCount('u')).toEqual({
    'HrefLocator[href tag_name]': 1,
    'IdLocator[id]': 1,
    'XpathLocator[xpath]': 1,
  });
  const link = document.querySelector('#help')!;
  expect(tracker.getCandidateLocatedBy(link, 'u')).toEqual(['href', 'tag_name']);
  expect(ids(new FastLocator(members).locateNoWait(selector, logger))).toEqual(['help']);
});

test('a size limit holds for each member, not for their union', () => {
  const items = create.createAllTextAndTagTypeLocator([]);
  const both = new CompleteLocator([items, create.createIdLocator([])]).decorate([
    withElementConstraints(true, 10),
  ]);
  expect(ids(both.locateNoWait({ text: 'Same', id: 'save', tag_name: 'li' }, logger))).toEqual(['save']);
  document.querySelectorAll('li:nth-child(n + 11)').forEach(item => {
    item.remove();
  });
  expect(both.locateNoWait({ text: 'Same', id: 'save', tag_name: 'li' }, logger)?.size).toBe(11);
  expect(items.countLocatedInDom({ text: 'same', tag_name: 'li' }, true, logger)).toBe(10);
});
