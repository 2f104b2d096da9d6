import { expect, test } from 'vitest';
import { ElementFullSelectorCache, humanizeFindOneDescriptor } from '../../../find/index.ts';
import { describeElement } from './element-description.ts';

const rows = ['Carl', 'Emil', 'Dora']
  .map(
    name =>
      `<tr><td>${name}</td><td><input type="checkbox" aria-label="Unchecked"></td><td><button>Delete</button></td></tr>`,
  )
  .join('');
const star = '<span role="radio"><svg width="9" height="9"></svg></span>';

test.each([
  [
    'button',
    '<button aria-labelledby="b"><svg></svg><span id="b" hidden>Bold</span></button>',
    '"Bold" button',
  ],
  ['i', '<span title="Open Blocks"><i class="fa"></i></span>', '"Open Blocks"'],
  ['td', '<table><tr><td aria-label="Filter by value:"></td></tr></table>', '"Filter by value"'],
  ['p', '<table><tr><td data-date="2027-03-24"><p class="events"></p></td></tr></table>', '"24 March"'],
  ['span + span', `<div role="radiogroup" aria-label="Rating">${star.repeat(5)}</div>`, 'second of "Rating"'],
  [
    'tr:nth-child(3) input',
    `<table><tr style="visibility: hidden"><th>Name</th><th>Paid</th><th></th></tr>${rows}</table>`,
    '"Paid" checkbox in the row "Emil"',
  ],
  ['tr + tr button', `<table>${rows}</table>`, '"Delete" button in the row "Emil"'],
  // The first row of a table without a head names nothing but itself.
  [
    'tr + tr select',
    `<table>${rows.replaceAll('<button>Delete</button>', '<select><option>Open<option>Done</select>')}</table>`,
    'list in the row "Emil"',
  ],
  [
    'tr + tr button',
    `<table>${rows.replaceAll('Carl', '東京サーバー').replaceAll('Emil', '大阪サーバー')}</table>`,
    '"Delete" button in the row "大阪サーバー"',
  ],
  [
    'textarea',
    '<div><i style="visibility: hidden">xxxxx</i><textarea></textarea>Prices</div>',
    'text field beside "Prices"',
  ],
  ['p', '<p title="Later">Words</p>', '<p> element with text "Words"'],
])('%s in %s is called as people call it', (selector, html, expected) => {
  document.body.innerHTML = html;
  const element = document.querySelector(selector)!;
  const { elementSelectors } = describeElement(element, new ElementFullSelectorCache());
  const phrase = humanizeFindOneDescriptor({ selector: [elementSelectors].flat()[0]! });
  expect(phrase.replace(/^the /, '')).toBe(expected);
});
