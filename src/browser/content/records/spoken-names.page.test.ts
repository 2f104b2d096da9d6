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

const tick = (name: string) =>
  `<p role="treeitem" aria-label="${name}"><i role="checkbox" aria-label="Check"></i></p>`;
const icon = (name: string, more = '') => `<i role="button" aria-label="${name}" ${more}></i>`;
const list = '<span role="combobox" id="s" aria-controls="l"><u>Slow</u></span>';
const box = (place: string) => {
  const [left, width, height] = place.split(', ');
  return `position: absolute; margin: 0; top: 0; left: ${left}; width: ${width}; height: ${height}`;
};
const at = (place: string) => `style="${box(place)}"`;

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
  // Whose it is.
  ['p + p i', `${tick('Rome')}${tick('Paris')}`, '"Check" checkbox of "Paris"'],
  ['i', `<div>${icon('Select')}<input aria-label="Since"></div>`, '"Select" of "Since"'],
  ['i', `<div>${icon('Settings', 'tabindex="0"')}<input aria-label="Search"></div>`, '"Settings"'],
  ['a', '<p><input aria-label="Count"><a tabindex="-1" class="spin-up">▲</a></p>', 'link "up" of "Count"'],
  ['b + b i', `<b>Red${icon('close')}</b><b>Green${icon('close')}</b>`, '"close" of "Green"'],
  ['th i', `<table><tr><th>Town${icon('filter')}<th>Age</table>`, '"filter" of "Town"'],
  ['i', `<div>${icon('Undo')}${icon('Undo')}<a href="/draft">Draft</a></div>`, '"Undo"'],
  [
    '#o',
    `<label for="s">Speed</label>${list}<ul role="listbox" id="l"><li role="option" id="o">Fast</ul>`,
    '"Fast" of "Speed"',
  ],
  ['#s u', `<label for="s">Speed</label>${list}`, '"Speed" list'],
  ['i', '<div><i><input role="combobox" aria-label="Tags" style="width: 9px"></i></div>', '"Tags" list'],
  [
    '#o',
    '<div>Chairs <u role="combobox" aria-controls="l">All</u></div><ul role="listbox" id="l"><li role="option" id="o">Rugs</ul>',
    '<li> element with text "Rugs"',
  ],
  ['th i', '<table><tr><th>Price <i></i><th>Age</table>', '<i> element of "Price"'],
  ['i', '<label><input type="checkbox"><i></i></label> Office', '"Office" checkbox'],
  ['li', `<ul><li>West <b ${at('-999px, 90px, 9px')}>West</b></ul>`, '"West"'],
  ['td', `<table><tr><td>14 <b ${at('0, 1px, 1px')}>May 14, 2025</b></table>`, '"May 14, 2025"'],
  ['input', '<b>01/02/2027</b><i data-testid="payee"><input id="x"></i>', '"payee" text field'],
  [
    'tr + tr input',
    `<table>${rows.replaceAll('Unchecked', 'Press Space to choose the row')}</table>`,
    'checkbox in the row "Emil"',
  ],
  // What the page says elsewhere.
  ['u', '<table><tr><td aria-label="Friday, April 17, 2026"><u>17</u></table>', '"Friday, April 17, 2026"'],
  ['a', '<a href="#">Menu</a>', 'link "Menu"'],
  ['i', `<p ${at('0, 90px, 40px')}>Build<i ${at('0, 90px, 40px')}></i></p>`, '"Build"'],
  [
    'i',
    `<p ${at('0, 90px, 40px')}>Build<i style="cursor: e-resize; ${box('80px, 10px, 40px')}"></i></p>`,
    'right edge of "Build"',
  ],
  ['u', `<p ${at('0, 50px, 30px')}>Ada</p><u ${at('50px, 300px, 30px')}></u>`, '"Ada"'],
  [
    'u',
    `<p ${at('0, 50px, 30px')}>March</p><u ${at('50px, 30px, 30px')} class="next"></u>`,
    '<u> element with class name "next"',
  ],
  ['u', `<u ${at('0, 100vw, 100vh')} class="board"></u>`, 'page'],
  ['u', '<u contenteditable class="editor"></u>', 'a text field'],
  ['b + b', ['red', '#fc0', 'blue'].map(each => `<b style="background: ${each}"></b>`).join(''), '"#ffcc00"'],
])('%s in %s is called as people call it', (selector, html, expected) => {
  document.body.innerHTML = html;
  const element = document.querySelector(selector)!;
  const { elementSelectors } = describeElement(element, new ElementFullSelectorCache());
  const phrase = humanizeFindOneDescriptor({ selector: [elementSelectors].flat()[0]! });
  expect(phrase.replace(/^the /, '')).toBe(expected);
});
