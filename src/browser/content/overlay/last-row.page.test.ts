/*
 * Picks the last element among its like, changes the page and replays, to show that the descriptor
 * leads to whichever element is last by then. `pickLast` stands in for the user's choice: it turns
 * the group selector of the picked element into a descriptor that counts from the end. Each layout
 * builds its page from a list of names, so one test can draw it with six names for the pick and
 * with seven and five for the replay. The other tests cover lists that could be confused, shadow
 * trees, and elements that have no repeats.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { elementToSelector, toFindOneDescriptor } from '../../../find/index.ts';
import { replay } from '../../../find/testing/record-and-replay.ts';
import { searchSelector } from '../records/element-description.ts';
import { getSelectionRepeats } from './selection-repeats.ts';

// Without this, rows of one test would count as repeats in the next.
afterEach(() => document.body.replaceChildren());

/**
 * First place, counted from the end.
 */
const last = { ordinalPreference: { position: 1, ascending: false } };

/** Whoever picks the element means the last of those that are like it. */
async function pickLast(element: Element) {
  // Throws where no group was found, so a layout that is not recognised fails here and not at the
  // replay.
  const { selector } = searchSelector(element).chosenGroupSelectorCandidate!;
  const root = element.getRootNode();
  const repeats = await getSelectionRepeats(selector, root instanceof ShadowRoot ? root : undefined);
  const descriptor = toFindOneDescriptor(structuredClone(selector));
  // Where the repeats are those of an ancestor, the first auxiliary descriptor stands for the row
  // and gets the count. Where the element itself repeats, there is none, and the descriptor of the
  // element takes it.
  const [row = descriptor] = descriptor.auxiliaryDescriptors ?? [];
  row.configuration = last;
  return { descriptor, places: repeats.map(({ chosen }) => chosen) };
}

/**
 * `count` lets a row know that it is the last one, as the layout with a selected item needs.
 */
type Row = (name: string, at: number, count: number) => string;
const table =
  (row: Row, more = '') =>
  (names: string[]) =>
    `<table><tr><th>Name</th><th>State</th></tr>${names.map((name, at) => row(name, at, names.length)).join('')}${more}</table>`;
const list =
  (row: Row, more = '') =>
  (names: string[]) =>
    `<ul class="guests">${names.map((name, at) => row(name, at, names.length)).join('')}${more}</ul>`;
/**
 * Six names end with "Here" (5 % 3 is 2) and seven with "Away" (6 % 3 is 0), so the text of the
 * last state cannot be what finds it.
 */
const stateOf = (at: number) => (at % 3 ? 'Here' : 'Away');
const cells = (name: string, at: number) =>
  `<td class="it">${name}</td><td class="state">${stateOf(at)}</td><td><button>Edit</button></td>`;
/**
 * The sixth row is "odd", but the last of seven or of five is "even": the class of the picked row
 * is wrong at each replay.
 */
const striped = table((name, at) => `<tr class="${at % 2 ? 'odd' : 'even'}">${cells(name, at)}</tr>`);
/**
 * Three boxes of 90px fit into the 300px of the grid. Six names fill two lines, a seventh starts a
 * third, and five leave the second one short.
 */
const box = 'style="display: inline-block; width: 90px; height: 80px"';

/**
 * `picked` has to match the wanted element in the last row, whatever the number of names. It may
 * match more, such as the title row of a table, since only the last visible match is used.
 */
const layouts: [what: string, toHtml: (names: string[]) => string, picked: string][] = [
  ['row of a striped table', striped, 'tr'],
  ['name in a striped table', striped, '.it'],
  ['state in a table, which others have, too', striped, '.state'],
  ['button in a striped table', striped, 'button'],
  [
    'row of a table with titles, a sum and a template',
    table(
      (name, at) => `${at % 3 ? '' : '<tr><td colspan="3">Group</td></tr>'}<tr>${cells(name, at)}</tr>`,
      `<tr><td colspan="3">All</td></tr><tr hidden>${cells('', 0)}</tr>`,
    ),
    'tr:has(.it)',
  ],
  ['item that shares only its list', list(name => `<li>${name}</li>`), 'li'],
  [
    'item where the last one is selected',
    list((name, at, count) => `<li class="item ${at === count - 1 ? 'on' : ''}">${name}</li>`),
    'li',
  ],
  [
    'link between separators, before a button for more',
    list(
      name => `<li role="separator"><hr></li><li><a class="it" href="/${name}">${name}</a></li>`,
      '<li><button>More</button></li>',
    ),
    '.it',
  ],
  [
    'button with an id, in an item with an id',
    list(name => `<li id="${name}">${name} <button id="edit-${name}">Edit</button></li>`),
    'button',
  ],
  [
    'choice',
    list(name => `<li>${name} <select name="of-${name}"><option>Guest<option>Host</select></li>`),
    'select',
  ],
  [
    'card of a grid',
    names =>
      `<main style="width: 300px">${names.map((name, at) => `<div class="card ${at % 2 ? 'new' : ''}" ${box}><h3>${name}</h3><p>Guest</p></div>`).join('')}</main>`,
    '.card',
  ],
  [
    'card of a grid whose lines are boxes',
    names =>
      `<main>${[0, 3, 6]
        .map(
          start =>
            `<div style="display: flex">${names
              .slice(start, start + 3)
              .map((name, at) => `<div class="card ${at ? '' : 'new'}"><h3>${name}</h3><p>Guest</p></div>`)
              .join('')}</div>`,
        )
        .join('')}</main>`,
    'h3',
  ],
  [
    'cell of a table made of boxes',
    names =>
      `<div><div class="head"><div>Name</div><div>State</div></div>${names.map((name, at) => `<div class="line" style="display: flex"><div class="it">${name}</div><div>${stateOf(at)}</div></div>`).join('')}</div>`,
    '.it',
  ],
];

const names = ['Ann', 'Bob', 'Cleo', 'Dan', 'Eve', 'Finn', 'Gus', 'Hal'];

describe('The last one stays the last one, whatever is added or goes:', () => {
  test.each(layouts)('%s', async (_what, toHtml, picked) => {
    const lastPicked = () => {
      // The hidden template row has an ".it" cell as well and stands at the very end; without this
      // filter it would be taken for the last row.
      const all = [...document.querySelectorAll(picked)].filter(each => each.checkVisibility());
      return all.at(-1)!;
    };
    document.body.innerHTML = toHtml(names.slice(0, 6));
    const { descriptor, places } = await pickLast(lastPicked());
    // Exactly six places: rows for titles, groups, sums, separators or "More" must not be among
    // them.
    expect(places).toEqual([false, false, false, false, false, true]);
    // One row more, then one row less. The page is drawn anew each time, so no element of the pick
    // is left to be found again.
    for (const count of [7, 5]) {
      document.body.innerHTML = toHtml(names.slice(0, count));
      const { foundElement, isHeal } = await replay(descriptor, 6_500);
      expect(foundElement).toBe(lastPicked());
      // The descriptor itself has to fit, without being healed.
      expect(isHeal).toBe(false);
    }
  });
});

const items = (all: string[]) => all.map(name => `<li>${name}</li>`).join('');
/**
 * Its items are built like those of the guests, and only the class of the list tells them apart.
 */
const menu = `<ul>${items(['Home', 'Shop', 'Help', 'About'])}</ul>`;

// In the first case "About" would be the answer if the menu were taken, as it now comes first and
// inside a box. In the second case finding nothing is right, although the menu still offers a last
// item.
test.each([
  ['stands lower', `<p>News</p><div>${menu}</div><ul class="guests">${items(names)}</ul>`, 'Hal'],
  ['is still empty', `<ul class="guests"></ul>${menu}`, undefined],
])('No other list is taken for one that %s', async (_what, after, expected) => {
  document.body.innerHTML = `<ul class="guests">${items(names.slice(0, 5))}</ul>${menu}`;
  const { descriptor } = await pickLast(document.querySelector('li:nth-child(5)')!);
  document.body.innerHTML = after;
  expect((await replay(descriptor, 6_000)).foundElement?.textContent).toBe(expected);
});

// The paths of these rows start at the shadow root, so `pickLast` has to hand that root on for the
// repeats to be found.
test('Rows are counted inside a component, too', async () => {
  document.body.innerHTML = '<x-list></x-list>';
  const host = document.querySelector('x-list')!;
  const root = host.attachShadow({ mode: 'open' });
  const show = (all: string[]) => {
    root.innerHTML = all.map(name => `<li><b>${name}</b></li>`).join('');
  };
  show(names.slice(0, 5));
  const { descriptor, places } = await pickLast(root.querySelector('li:last-child b')!);
  expect(places).toHaveLength(5);
  // The selector knows only the inside of the component. The replay gets the way to its host from
  // here.
  descriptor.shadowParents = [elementToSelector(host)];
  // Five rows become eight in the same shadow root, so the last one moves from "Eve" to "Hal".
  show(names);
  expect((await replay(descriptor, 6_500)).foundElement?.textContent).toBe('Hal');
});

test.each([
  ['another button than the others', (at: number) => `<button>${at === 4 ? 'Approve' : 'Edit'}</button>`],
  ['a field of a form', (at: number) => `<label>Field ${at} <input></label>`],
])('No place is offered for %s', async (_what, toHtml) => {
  document.body.innerHTML = names.map((_, at) => `<div><i>Row</i> ${toHtml(at)}</div>`).join('');
  // There is one control in each row, so this is the one of the row with `at` 4, the only
  // "Approve".
  const element = document.querySelectorAll('button, input')[4]!;
  const group = searchSelector(element).chosenGroupSelectorCandidate;
  // Two outcomes will do: no group at all, or a group whose only member is the picked element.
  expect(group ? await getSelectionRepeats(group.selector) : []).toHaveLength(group ? 1 : 0);
});
