/*
 * Builds forms whose hidden fields bear the names of DOM members, records one element and checks
 * that the replay finds that same element after a further row has been put in front. A form hands
 * out its controls as properties under their names, so reading such a member straight from the
 * form yields an input where a string, a list or a method is expected.
 */
import { afterEach, expect, test } from 'vitest';
import { record, replay } from './testing/record-and-replay.ts';

/** What a page calls its fields, a form answers with in place of its own members. */
const members = [
  ...[
    'id',
    'name',
    'title',
    'text',
    'style',
    'children',
    'childNodes',
    'parentElement',
    'parentNode',
    'attributes',
  ],
  ...['contains', 'closest', 'matches', 'getAttribute', 'hasAttribute', 'querySelector', 'querySelectorAll'],
  ...[
    'firstElementChild',
    'getRootNode',
    'classList',
    'className',
    'getBoundingClientRect',
    'getClientRects',
  ],
  ...[
    'isConnected',
    'localName',
    'tagName',
    'nodeName',
    'nodeType',
    'textContent',
    'innerText',
    'shadowRoot',
  ],
  ...[
    'compareDocumentPosition',
    'ownerDocument',
    'previousElementSibling',
    'nextElementSibling',
    'namespaceURI',
  ],
  ...['offsetWidth', 'offsetHeight', 'getElementsByTagName', 'getElementsByTagNameNS', 'getAttributeNames'],
];

const row = (name: string) =>
  `<li><form class="row"><b>${name}</b> <label>Amount <input name="amount"></label> <select><option>1</option></select>
    ${members.map(member => `<input type="hidden" name="${member}">`).join('')}
    <a href="#">More</a> <button type="button">Buy</button></form></li>`;

afterEach(() => document.body.replaceChildren());

test.each(['b', '[name=amount]', 'select', 'a', 'button', 'form', 'li'])(
  'Fields that are called like members of their form keep nobody from finding its %s again',
  async tag => {
    // Each row matches every tested selector once, so index 2 below is the part that belongs to
    // Plum.
    document.body.innerHTML = `<ul>${['Apple', 'Pear', 'Plum', 'Fig'].map(row).join('')}</ul>`;
    const element = document.querySelectorAll(tag)[2]!;
    const descriptor = record(element);
    // Kiwi moves Plum from the third place to the fourth; going by position alone would end at
    // Pear.
    document.querySelector('ul')!.insertAdjacentHTML('afterbegin', row('Kiwi'));
    expect((await replay(descriptor)).foundElement).toBe(element);
  },
);
