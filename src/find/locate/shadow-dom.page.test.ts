/*
 * Builds a small page of nested shadow trees and checks how hosts are listed, how an element's
 * path is written and followed back, and which elements the locators find there. The page is
 * rebuilt before each test, and `a` and `nested` hold its shadow roots. The logger is shared and
 * not reset, so the last test reads only its newest entry.
 */
import { beforeEach, expect, test } from 'vitest';
import * as create from '../match/locator-factories.ts';
import { Logger } from '../report/logger.ts';
import type { ElementLocator } from '../types.ts';
import {
  createXpathFromPathArrayForShadowDom,
  getChildrenShadowRoots,
  getElementInShadowRootByXpath,
  getPathForElement,
  getShadowParents,
  getShadowRootsForContext,
} from './shadow-dom.ts';
import { xpathToCss } from './xpath-to-css.ts';

const logger = new Logger();

function addHost(id: string, root: ParentNode, html: string): ShadowRoot {
  const host = document.createElement('x-card');
  host.id = id;
  root.append(host);
  // Must be open: `shadowRoot` of a closed host reads as null, and the search would pass it by.
  const shadowRoot = host.attachShadow({ mode: 'open' });
  shadowRoot.innerHTML = html;
  return shadowRoot;
}

let a: ShadowRoot;
let nested: ShadowRoot;

beforeEach(() => {
  document.body.innerHTML = '';
  a = addHost(
    'a',
    document.body,
    `<p><div><span>x</span><span id="deep">Save</span></div></p>
     <div id="row"><span>y</span><span id="save">SAVE</span></div>
     <label for="mail">Mail</label><input id="mail"><button id="slotted"><slot></slot></button>
     <svg><path></path><path id="icon"></path></svg>`,
  );
  // Light DOM text of the host, which the bare slot inside `slotted` displays; the button has no
  // text of its own.
  a.host.append('Send it');
  nested = addHost('nested', a, '<b id="b">Save</b>');
  // Same text and tag as `deep`, but in another host's tree, so a find that leaves `a` would show
  // up.
  addHost('c', document.body, '<span id="elsewhere">Save</span>');
});

test('hosts are listed with those inside them first', () => {
  const ids = getChildrenShadowRoots(document).map(({ id }) => id);
  expect(ids).toEqual(['nested', 'a', 'c']);
  // A key adds the host's index to the key of its surroundings: `a` is `-0`, `nested` inside it
  // `-0-0`, `c` `-1`. The document comes last, under the empty key.
  expect([...getShadowRootsForContext(document).shadowMap.keys()]).toEqual(['-0-0', '-0', '-1', '']);
  expect(getShadowParents(nested.querySelector('b')!).map(({ id }) => id)).toEqual(['nested', 'a']);
  expect(getShadowParents(document.body)).toEqual([]);
});

test('a path into a shadow tree leads back to its element, past look-alikes further down', () => {
  const save = a.querySelector('#save')!;
  const xpath = createXpathFromPathArrayForShadowDom(getPathForElement(save));
  // The div's index may be any one digit; the span must be the second.
  expect(xpath).toMatch(/^\/\/div\[\d\]\/span\[2\]$/);
  expect(getElementInShadowRootByXpath(xpath, a)).toBe(save);
  expect(createXpathFromPathArrayForShadowDom(getPathForElement(a.host))).toBe('//html[1]/body[1]/x-card[1]');
});

test.each([
  ['//html[1]/body[1]/div[2]', 'html:nth-of-type(1) > body:nth-of-type(1) > div:nth-of-type(2)'],
  ['//div//*[2]/a', 'div *:nth-child(2) > a'],
  ['./x-card/span[1]', 'x-card > span:nth-of-type(1)'],
  ["//*[local-name()='svg']/*[local-name()='path'][2]", 'svg > path:nth-of-type(2)'],
])('%s as a CSS selector', (xpath, css) => {
  expect(xpathToCss(xpath)).toBe(css);
});

test.each(['//a[@id="x"]', '//a/..', '//text()', '', '//a[last()]'])('%s has no CSS selector', xpath => {
  expect(() => xpathToCss(xpath)).toThrow('No CSS selector can express');
});

test('locators look inside the shadow tree that the find runs in, and not beyond it', () => {
  const locate = (locator: ElementLocator, selector: object, currentContextNode: Node = a) =>
    Array.from(locator.locateNoWait({ ...selector, currentContextNode }, logger) ?? [], ({ id }) => id);
  const text = create.createAllTextAndTagTypeLocator([]);
  expect(locate(text, { text: 'save', tag_name: 'span' })).toEqual(['deep', 'save']);
  // `deep` lies in the same shadow tree but outside the row, so the narrower context drops it.
  expect(locate(text, { text: 'save', tag_name: 'span' }, a.querySelector('#row')!)).toEqual(['save']);
  const label = create.createInputByLabelLocator([]);
  expect(locate(label, { label: 'Mail', tag_name: 'input' })).toEqual(['mail']);
  // The input stands beside the label, not beneath it.
  expect(locate(label, { label: 'Mail', tag_name: 'input' }, a.querySelector('label')!)).toEqual([]);
  const slotText = create.createSlotTextAndTagTypeLocator([]);
  expect(locate(slotText, { slot_text: 'Send it', tag_name: 'button' })).toEqual(['slotted']);
  // The document is not within a shadow root, so the slot search gives up at once.
  expect(locate(slotText, { slot_text: 'Send it', tag_name: 'button' }, document)).toEqual([]);
  expect(locate(create.createXpathLocator([]), { xpath: '//svg[1]/path[2]' })).toEqual(['icon']);
  // An attribute test has no CSS form; the conversion error is logged and nothing is located. This
  // has to stay the last find, as the next line reads the newest log entry.
  expect(locate(create.createXpathLocator([]), { xpath: '//a[@id]' })).toEqual([]);
  expect(logger.dump().at(-1)!.message).toContain('converting and then locating an element by xpath');
});
