/*
 * Builds small pages as HTML strings in `document.body`, records one element of each as a
 * descriptor, changes or rebuilds the page, and checks which element a replay of that descriptor
 * comes up with. The builder functions return markup, and where a page is rebuilt the attribute
 * `it` or a fresh query says which new element is the right one. A descriptor has to be recorded
 * while its element still stands in the page, because setting `innerHTML` throws the old elements
 * away. The document is the state that all tests share, so it is emptied after each of them. Some
 * tests look at the recorded selector itself instead of replaying it, mainly at `stands_by` and
 * `namesakes`.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { getAncestorDescriptor } from '../model/page/index.ts';
import { buildElementSelectorString, createUnifiedExecutionStrategy, FindAction } from './index.ts';
import { createCodeComparison } from './recognition/element/codes.ts';
import { record, replay } from './testing/record-and-replay.ts';

/**
 * The `!` only quiets the type checker: a query without a match still gives null, and the test
 * then breaks at the first use of it. Of several matches, the first in document order is taken.
 */
const element = (query: string) => document.querySelector<HTMLElement>(query)!;
/**
 * Counts from one, not from zero: `numbers(3)` is [1, 2, 3] and `numbers(0)` is empty.
 */
const numbers = (count: number) => Array.from({ length: count }, (_, at) => at + 1);

// Without arguments `replaceChildren` removes every child, so no element of one test can be a
// rival to the elements of the next.
afterEach(() => document.body.replaceChildren());

// The buttons, links and boxes of a list are equal among themselves, so only the row around them
// can tell which one was recorded.
describe('One of many equal elements is pressed in its own row, after a row has been added on top:', () => {
  // The number stands in a span beside the button and not in the button, which has the same words
  // in every row.
  const article = (n: number) => `<li><span>Article ${n}</span> <button>Add to cart</button></li>`;
  // The number appears in two cells, the name and the mail address, while the link is the same in
  // each row.
  const person = (n: number) =>
    `<tr><td>Ann ${n}</td><td>ann${n}@example.com</td><td><a href="#">Edit</a></td></tr>`;
  // The box has neither name, id nor label element; the numbered text is merely its neighbour.
  const task = (n: number) => `<li><input type="checkbox"> <span>Task ${n}</span></li>`;
  type ListCase = [name: string, list: string, toRow: (n: number) => string, count: number, target: string];
  // `satisfies` makes the compiler read each literal as a tuple. Without it the mapped rows would
  // widen to arrays of mixed type and would not fit `ListCase`.
  const lists: ListCase[] = [
    ...[5, 20, 29, 31, 40, 100].map(count => ['articles', 'ul', article, count, 'button'] satisfies ListCase),
    ['people', 'table', person, 50, 'a'],
    ['tasks', 'ul', task, 5, 'input'],
    ['tasks', 'ul', task, 20, 'input'],
    ['tasks', 'ul', task, 40, 'input'],
  ];

  // The tuple is spread over the parameters, and the title uses up the first two: "articles in a
  // ul (0)". The index keeps the titles apart where name and list are the same and only the count
  // differs.
  test.each(lists)('%s in a %s (%#)', async (_name, list, toRow, count, target) => {
    document.body.innerHTML = `<${list}>${numbers(count).map(toRow).join('')}</${list}>`;
    // Each row holds one target, so index 3 is the one in row 4. The shortest list has five rows,
    // which is why the element is always there.
    const recorded = document.querySelectorAll(target)[3]!;
    const descriptor = record(recorded);
    // Row 4 holds a 4 and no 5, whereas the whole list holds both, having at least five rows. The
    // two checks together therefore show that the ancestor kept in the descriptor is no wider than
    // the row.
    expect(getAncestorDescriptor(descriptor)?.selector.text).toMatch(/4/);
    expect(getAncestorDescriptor(descriptor)?.selector.text).not.toMatch(/5/);
    // Row 0 goes in front of the first row, inside the same parent, so the recorded element moves
    // from index 3 to index 4. A find by position alone would now end in row 3.
    element('li, tr').insertAdjacentHTML('beforebegin', toRow(0));
    const result = await replay(descriptor);
    // The page was added to and not rebuilt, so the recorded element is still the same object and
    // can be compared by identity.
    expect(result.foundElement).toBe(recorded);
    // A row more in the list must not make the find count as a heal, since the element itself is
    // unchanged.
    expect(result.isHeal).toBe(false);
  });
});

describe('What a button or a choice stands for is kept in the step:', () => {
  // The element meant is the last input or button of `before`. In `after` another one has come, or
  // the order has been turned round, so that only the value leads back to it.
  const cases: [name: string, before: string, after: string][] = [
    [
      'the caption of a submit button',
      '<form><input type="submit" value="Save"></form>',
      '<form><input type="submit" value="Delete"><input type="submit" value="Save"></form>',
    ],
    [
      'the value of a radio button',
      '<input type="radio" name="size" value="s"><input type="radio" name="size" value="m">',
      '<input type="radio" name="size" value="xs"><input type="radio" name="size" value="s"><input type="radio" name="size" value="m">',
    ],
    [
      'the value of a button',
      '<button value="delete">×</button><button value="edit">×</button>',
      '<button value="edit">×</button><button value="delete">×</button>',
    ],
  ];

  test.each(cases)('%s', async (_name, before, after) => {
    document.body.innerHTML = before;
    // No mark is needed here, as the last match is the recorded one: for the plain buttons that is
    // "edit", which comes first in the page afterwards.
    const recorded = [...document.querySelectorAll<HTMLInputElement>('input, button')].at(-1)!;
    // Read before the page is replaced, because it is what the found element is compared with at
    // the end.
    const { value } = recorded;
    const written = buildElementSelectorString(record(recorded).selector);
    // The value has to be in the selector as it is written out, not only in the recorded object.
    expect(written).toContain(`value: "${value}"`);
    const descriptor = record(recorded);
    document.body.innerHTML = after;
    // The elements of the second page are new ones, so identity would prove nothing; the value is
    // compared instead. In none of the three pages do two elements share a value.
    expect(await replay(descriptor)).toMatchObject({ success: true, foundElement: { value } });
  });
});

/**
 * A grid without a table: a field belongs to its column only by standing below the head. `name` is
 * a piece of attribute text such as `aria-label="Filter"`, or empty. With Name, Town and Role the
 * marked field is the second; with Phone put in before Town it is the third, 160 instead of 80
 * pixels from the left edge of the grid.
 */
const gridOfBoxes = (heads: readonly string[], name: string) => {
  const toLine = (boxes: readonly string[]) => `<div style="display: flex">${boxes.join('')}</div>`;
  // Heads and fields have the same width of 80 pixels, which is what lines them up. If one of the
  // two widths changes, the other has to follow, or a field no longer stands below its own head.
  const titles = heads.map(head => `<div role="columnheader" style="width: 80px">${head}</div>`);
  // A size of 4 keeps the input within its box; at the default size of 20 characters it would
  // reach into the next column.
  const fields = heads.map(
    head => `<div style="width: 80px"><input size="4" ${name} ${head === 'Town' ? 'it' : ''}></div>`,
  );
  return `<div role="grid">${toLine(titles)}${toLine(fields)}</div>`;
};

/**
 * `user` is markup, not a name: it is put between the heading and the password. With an empty
 * string the form has no user field at all.
 */
const login = (user: string) =>
  `<form><h2>Log in</h2>${user}<input type="password" placeholder="Password"><button>Log in</button></form>`;
/**
 * Its field has the same label and the same `name` as the user field of a login, so the rest of
 * the form has to show that it is another one.
 */
const invite =
  '<form><h2>Invite</h2><label>User name <input name="user"></label><button>Invite</button></form>';

describe('After a change to the page', () => {
  // There is a difference between no mark and an empty one: `rules('large')` leaves out "Add rule"
  // altogether, while `rules('large', '')` draws it without marking it. "Add group" is there in
  // both cases.
  const rules = (look: string, mark?: string) =>
    `<div>${mark === undefined ? '' : `<button class="${look}" ${mark}>Add rule</button>`} <button class="${look}">Add group</button></div>`;
  // None of the rows is marked here. The cases put `it` in by replacing the first `<button`, which
  // is enough because a row has just one.
  const people = ['Ann', 'Bob', 'Cleo'].map(
    name => `<tr><td>${name}</td><td><button>Edit</button></td></tr>`,
  );
  // Size and structure are the same for every icon, so two of them differ in nothing but the path
  // data.
  const icon = (path: string) => `<svg width="16" height="16"><path d="${path}"/></svg>`;
  const [bin, pen] = [icon('M0 0h8v8z'), icon('M2 2h4v9z')];
  // The text is part of the document but is cut off to a single pixel, as pages do with words
  // meant for screen readers. It counts in `textContent` and is not seen.
  const readOut = (text: string) =>
    `<i style="position: absolute; width: 1px; height: 1px; overflow: hidden">${text}</i>`;
  // Two lists share these choices, so that neither can be known by what it offers.
  const cities = '<option>Lima</option><option>Oslo</option>';
  // `n` becomes the first and the last digit and has to be a single one, or the groups lose their
  // lengths of 8, 4, 4, 4 and 12. Two values give ids that differ in these two places only.
  const uuid = (n: number) => `${n}a499d79-0141-ef28-befa-0e306a946aa${n}`;
  /** `it` in Bob's row; another row has come on top since then. */
  const inRows = (part: (it: string, at: number) => string): [before: string, after: string] => {
    // `part` gets the mark, or an empty string in the other rows, and the place of the row counted
    // from zero. A part that writes the place into the page thereby gives Bob another number as
    // soon as a row has come on top.
    const list = (names: string[]) =>
      `<ul>${names.map((name, at) => `<li>${part(name === 'Bob' ? 'it' : '', at)} ${name}</li>`).join('')}</ul>`;
    // Bob stands at place 1 before and at place 2 after. With `data-index`, the 1 that was
    // recorded for him belongs to Ann in the second list.
    return [list(['Ann', 'Bob', 'Cleo']), list(['Zoe', 'Ann', 'Bob', 'Cleo'])];
  };
  // The numbering starts one above `first`: `words(0, 200)` runs from word1 to word200, and
  // `words(500, 60)` from word501 to word560. The two texts have no word in common.
  const words = (first: number, count: number) =>
    numbers(count)
      .map(n => `word${first + n}`)
      .join(' ');
  /** `it` in Bob's row, for writing. */
  const rights = (names: string[]) => {
    // Name and right are joined for the comparison, so exactly the box in Bob's row and the Write
    // column is marked. The boxes have no names themselves, and it takes both row and column to
    // tell one from the others.
    const box = (name: string, right: string) =>
      `<td><input type="checkbox" ${name + right === 'Bobwrite' ? 'it' : ''}></td>`;
    const row = (name: string) =>
      `<tr><td>${name}</td>${['read', 'write', 'share'].map(right => box(name, right)).join('')}</tr>`;
    // Without Bob among the names no box is marked, which means that nothing may be found.
    return `<table><tr><th>Who</th><th>Read</th><th>Write</th><th>Share</th></tr>${names.map(row).join('')}</table>`;
  };
  // For the two parts together there are four buttons called "Red", under two headings each. Only
  // the pair of headings, such as Outlined and Rounded, belongs to a single one. The mark goes to
  // the Rounded kind, and an empty `it` marks none.
  const colours = (part: string, it: string) =>
    `<section><h2>${part}</h2>${['Default', 'Rounded']
      .map(
        kind =>
          `<div><h3>${kind}</h3><button ${kind === 'Rounded' ? it : ''}>Red</button> <button>Blue</button></div>`,
      )
      .join('')}</section>`;
  // `own` is the open order and gets the marked button. Without it the details come under order 17
  // and are not marked, so a button is there, but of another order. The parameter `numbers` hides
  // the helper of that name in here.
  const orders = (numbers: number[], own?: number) => {
    // The details are a row of their own behind the row of the order. The number is therefore not
    // in the button's row but in the one before it.
    const toDetails = (isIt: boolean) =>
      `<tr class="more"><td>By mail <button ${isIt ? 'it' : ''}>Refund</button></td></tr>`;
    const toRow = (number: number) =>
      `<tr class="order"><td>Order ${number}</td></tr>${number === (own ?? 17) ? toDetails(number === own) : ''}`;
    return `<table>${numbers.map(toRow).join('')}</table>`;
  };
  // Two icons lie on top of each other, and the round ground is the same for every link. Only the
  // class of the second icon says which link it is.
  const onGround = (icon: string, isIt: boolean) =>
    `<a href="#" ${isIt ? 'it' : ''}><i class="fa fa-circle fa-stack-2x"></i><i class="fa fa-${icon} fa-stack-1x"></i></a>`;
  const onFoot = (copyright: string) =>
    `<main>Ann <ul><li><a href="#"><i class="fa fa-github"></i></a></li></ul></main>
    <footer><p>${copyright}</p><ul><li><a href="#" it><i class="fa fa-github"></i></a></li></ul></footer>`;
  // The class is made from the first word of the name: "Github of Ann" and "Github" both give
  // `fa-github`. The two links thus show the same icon under different labels.
  const iconCalled = (name: string, mark = '') =>
    `<a class="icon" href="#" aria-label="${name}" ${mark}><i class="fa fa-${name.split(' ')[0]!.toLowerCase()}"></i></a>`;
  // The button has no text, label or tooltip. The name of the icon appears solely at the end of
  // the address that `use` points to.
  const drawn = (icon: string, mark = '') =>
    `<button ${mark}><svg width="9" height="9"><use href="/icons.svg#i-${icon}"/></svg></button>`;
  // `name` is attribute text that all filters get alike, so it never helps to choose among them.
  // What identifies the marked one is the head "Town" above it. The search field before the table
  // is a further input that belongs to no column.
  const filters = (columns: string[], name: string) =>
    `<input placeholder="Search"><table><tr>${columns.map(column => `<th>${column}</th>`).join('')}</tr>
    <tr>${columns.map(column => `<td><input ${name} ${column === 'Town' ? 'it' : ''}></td>`).join('')}</tr></table>`;
  // Both fields carry the same hint, and it is the second, below "Ready to start?", that is
  // marked. When the hint is reworded, it is reworded for both, so the surroundings must decide.
  const signUps = (title: string, hint: string) =>
    `<header><h1>${title}</h1><form><input placeholder="${hint}"></form></header>
    <main><h2>Ready to start?</h2><form><input placeholder="${hint}" it></form></main>`;
  // Both labels point to the same id, so the browser counts two for the input. With their texts
  // simply joined, the name would read "Name Name" instead of "Name".
  const twiceLabelled = (name: string, id: string, mark = '') =>
    `<p><label for="${id}" style="visibility: hidden">${name}</label><label for="${id}">${name}</label><input id="${id}" ${mark}></p>`;
  // Names and buttons are in two separate blocks side by side. A button and its name share no row
  // element, only their height on the page.
  const grid = (names: string[], own: string) => {
    // The fixed height of 30 pixels keeps the two blocks level: the second row of each runs from
    // 30 to 60 pixels. When Kay moves to the third place, name and button both run from 60 to 90.
    const rows = (toCell: (name: string) => string) =>
      `<div>${names.map(name => `<div role="row" style="height: 30px">${toCell(name)}</div>`).join('')}</div>`;
    // If `own` is not among the names, no button is marked and the replay has to come back without
    // an element.
    const buttons = rows(name => `<button ${name === own ? 'it' : ''}>Edit</button>`);
    return `<div style="display: flex">${rows(name => name)}${buttons}</div>`;
  };
  // The marked shape is an empty rectangle drawn after the group that holds the text, so it has no
  // words itself. All of these rectangles have the same size and class, and only the task in the
  // group beside them differs.
  const diagram = (tasks: string[]) =>
    `<svg>${tasks
      .map(
        task =>
          `<g><g><rect width="9" height="9"/><text>${task}</text></g><rect width="9" height="9" class="hit" ${task === 'Send' ? 'it' : ''}/></g>`,
      )
      .join('')}</svg>`;
  // The tooltip is the same on every tag, so the text of the tag around it has to tell which link
  // it is.
  const remove = (mark = '') => `<a href="#" title="Remove" ${mark}>×</a>`;
  // A tag without the second argument has no link at all, which is how the marked one disappears
  // in the page afterwards.
  const tag = (name: string, button = '') => `<div class="tag">${name}${button}</div>`;
  const send = (mark = '') => `<p><button ${mark}>Send</button></p>`;
  // The length of the name goes into a class, giving 10 for "Add a book", 14 for "List all books"
  // and 13 for "Return a book". Each form can thus be told apart by class as well as by heading,
  // even after its button has gone.
  const request = (name: string, button: string) =>
    `<div class="request of-books of-${name.length}"><div><h2>${name}</h2></div><form><p>Title</p>${button}</form></div>`;
  // Events are looked up by day, and a day without one shows just its number. The days 4 to 7 and
  // 11 to 14 are two rows of the same columns, and only the first row can hold events: an entry
  // for 12 would be left out.
  const week = (events: Record<number, string>) =>
    `<table><tr>${[4, 5, 6, 7].map(day => `<td><span>${day}</span>${events[day] ?? ''}</td>`).join('')}</tr>
    <tr>${[11, 12, 13, 14].map(day => `<td><span>${day}</span></td>`).join('')}</tr></table>`;
  // The same names occur twice: as options in a box of no height, where nobody sees them, and as
  // visible entries. `copies` changes the hidden ones only. The marked element is always the
  // visible Lima, which must be found even when its hidden copy has gone.
  const suggestions = (copies: string[]) =>
    `<div><div style="height: 0; overflow: hidden">${copies.map(name => `<p role="option">${name}</p>`).join('')}</div>
      ${['Lisbon', 'Lima'].map(name => `<div title="${name}"><div ${name === 'Lima' ? 'it' : ''}>${name}</div></div>`).join('')}</div>`;
  // Only the heading varies. The text and both buttons stay word for word the same.
  const consent = (title: string) =>
    `<h1>News</h1><div><h2>${title}</h2><p>Small files count visits.</p><button it>Accept</button> <button>Refuse</button></div>`;
  // The help is in the document but hidden, and it stays so in both pages. It must not pass for
  // visible words beside the button.
  const besideClosedHelp =
    '<h1>Ovens</h1><div><button it>Save</button> <div hidden><b>Help</b><p>Press F1.</p></div></div>';
  /** What the page makes itself gets another address at each load. */
  const madeInPage = (load: number, at: number) =>
    `blob:http://localhost/3970${load}c9${at}-97a4-463d-8baa-08b3e3eeac8d`;
  // Label and handle stand in different branches and are tied by the id alone. As a `div` is not
  // an element that a browser gives labels to, its `labels` cannot be asked. The id changes
  // between the pages, and `for` changes with it.
  const slider = (id: string) =>
    `<p>Speed</p><div><div><label for="${id}">Speed</label><div>30</div></div><div><div><div><div><div it role="slider" id="${id}" tabindex="0" style="width: 24px; height: 24px"></div></div></div></div></div></div>`;
  // Every handle but the first is marked, and with two numbers that is the second: in `range('5',
  // '25')` the one showing 25. Empty strings still draw both handles, just without text.
  const range = (...numbers: string[]) =>
    `<p>Price</p><div>${numbers.map((number, at) => `<div role="slider" ${at ? 'it' : ''} style="width: 16px; height: 16px">${number}</div>`).join('')}</div><p>Size</p>`;
  // The month is found in the tooltips of the days and nowhere else, while the arrow has the same
  // label in each month. Every month has 28 days here, so the number of cells does not change with
  // it.
  const calendar = (month: string) => {
    const days = Array.from(
      { length: 28 },
      (_, at) => `<button title="${month} ${at + 1} 2026">${at + 1}</button>`,
    );
    // Spreading the string gives seven single letters for the weekdays, which makes 35 cells
    // together with the days.
    return `<section><div><div><button>Copy</button><button>Delete</button></div></div><div><div><div><button it aria-label="Next month">›</button></div>
      <div>${[...'SMTWTFS', ...days].map(each => `<div>${each}</div>`).join('')}</div></div></div></section>`;
  };
  // Exactly two months stand side by side, and the types allow a second one that follows the
  // first. The arrow beside the second is marked.
  const twoMonths = (...months: ['Jun' | 'Jul', 'Jul' | 'Aug']) =>
    months
      .map((month, at) => {
        // Turns the name into the number used in the dates: Jun is at index 0 and gives 6, Jul
        // gives 7 and Aug gives 8.
        const number = ['Jun', 'Jul', 'Aug'].indexOf(month) + 6;
        const days = Array.from(
          { length: 28 },
          (_, day) => `<td title="2026-0${number}-${day + 1}">${day + 1}</td>`,
        );
        // Both months have an arrow with the same label, but the first is invisible and merely
        // keeps its space. After turning the page Jul stands beside the invisible arrow, so going
        // by the recorded month name alone would lead to the wrong one.
        return `<div><div><button>${month}</button> <button ${at ? 'it' : 'style="visibility: hidden"'} aria-label="Next month"></button></div>
        <table><tr>${days.join('')}</tr></table></div>`;
      })
      .join('');
  // Link and picture of one file share an address, and each load gives new ones. With no words
  // either, the two links differ only in their order.
  const files = (load: number) =>
    ['it', '']
      .map((mark, at) => `<a ${mark} href="${madeInPage(load, at)}"><img src="${madeInPage(load, at)}"></a>`)
      .join(' ');
  // The first picture has the same address in every row, so even within one load it does not tell
  // the rows apart. The name in the last span does. In a tree without "Party" nothing is marked.
  const tree = (load: number, names: string[]) => {
    // The tag is left open on purpose: the row adds the mark, where there is one, and then closes
    // it.
    const picture = (at: number) => `<img src="${madeInPage(load, at)}"`;
    const toRow = (name: string, at: number) =>
      `<tr><td>${picture(0)} ${name === 'Party' ? 'it' : ''}>${picture(at + 1)}><span>${name}</span></td></tr>`;
    return `<table>${names.map(toRow).join('')}</table>`;
  };
  /** The element with `it` is recorded, and has to be found where it still stands. */
  const cases: [change: string, before: string, after: string, isHeal?: boolean][] = [
    [
      'the row above has gone',
      `<table>${people[0]}${people[1]!.replace('<button', '<button it')}${people[2]}</table>`,
      `<table>${people[1]!.replace('<button', '<button it')}${people[2]}</table>`,
      false,
    ],
    [
      'its own row has gone',
      `<table>${people[0]}${people[1]!.replace('<button', '<button it')}${people[2]}</table>`,
      `<table>${people[0]}${people[2]}</table>`,
    ],
    [
      'a note has come above it, and the help beside it is still closed',
      besideClosedHelp,
      `<p>Saved at noon</p>${besideClosedHelp}`,
    ],
    [
      'the pictures of a tree have other addresses',
      tree(1, ['Party', 'Company', 'Product']),
      tree(2, ['Party', 'Company', 'Product']),
    ],
    ['files to save that show only pictures have other addresses', files(1), files(2)],
    [
      'the pictures of a tree have other addresses, and another row stands in its place',
      tree(1, ['Party', 'Company', 'Product']),
      tree(2, ['Banking', 'Company', 'Product']),
    ],
    [
      'two fields of one name have gone, and a search has their only class',
      '<p><label>Name <input class="wide" it></label></p><p><label>Name <input class="wide"></label></p>',
      '<p><input class="wide" placeholder="Search the guide"></p>',
    ],
    [
      'a button became a link',
      '<p><button it>Save changes</button> <button>Cancel</button></p>',
      '<p><a it href="#">Save changes</a> <button>Cancel</button></p>',
      true,
    ],
    [
      'it was replaced by something else',
      '<p><button it id="go">Save changes</button> <button>Cancel</button></p>',
      '<p><button id="all">Delete everything</button> <button>Cancel</button></p>',
    ],
    [
      'it says more',
      '<p><button it>Draft</button> <button>Send</button></p>',
      '<p><button it>Save draft</button> <button>Send</button></p>',
      true,
    ],
    [
      'a tooltip became an ARIA label',
      `<button it title="Delete">${bin}</button><button title="Edit">${pen}</button>`,
      `<button aria-label="Edit">${pen}</button><button it aria-label="Delete">${bin}</button>`,
      false,
    ],
    [
      'icons changed places',
      `<button it>${bin}</button><button>${pen}</button>`,
      `<button>${pen}</button><button it>${bin}</button>`,
    ],
    ['the icon has gone', `<button it>${bin}</button><button>${pen}</button>`, `<button>${pen}</button>`],
    [
      'ids are made anew at each load',
      '<p><button it id="b-71f3">Save</button> <button id="b-0c9a">Save as</button></p>',
      '<p><button id="b-e51d">Save as</button> <button it id="b-4a02">Save</button></p>',
      false,
    ],
    [
      'a slider has another number, as more has been loaded before it',
      slider('slider-1'),
      slider('slider-4'),
    ],
    ['a calendar beside another menu opens at the next month', calendar('May'), calendar('June')],
    [
      'so does one of two months, with an arrow beside the second',
      twoMonths('Jun', 'Jul'),
      twoMonths('Jul', 'Aug'),
    ],
    ['the handles of a slider show other numbers', range('5', '25'), range('12', '30')],
    ['or none as long as the pointer is elsewhere', range('5', '25'), range('', '')],
    [
      'a list with the same choices, but another label, stands before it',
      `<p><label>From <select it>${cities}</select></label> <label>To <select>${cities}</select></label></p>`,
      `<p><label>To <select>${cities}</select></label> <label>From <select it>${cities}</select></label></p>`,
    ],
    [
      'there is one more of them',
      '<nav><a it href="#inbox">Inbox (3)</a> <a href="#sent">Sent</a></nav>',
      '<nav><a href="#sent">Sent</a> <a it href="#inbox">Inbox (4)</a></nav>',
      true,
    ],
    [
      'its name got another ending',
      '<nav><a href="#a">Page</a> <a it href="#b">Setting</a></nav>',
      '<nav><a it href="#b">Settings</a> <a href="#a">Page</a></nav>',
      true,
    ],
    [
      'the menu keeps its entry, the page has lost its own',
      '<aside><a it href="#">Home</a> <a href="#">Mail</a></aside><p><a href="#">Home</a> All mails</p>',
      '<aside><a href="#">Contacts</a> <a it href="#">Home</a></aside><p>All mails of today</p>',
    ],
    [
      'the page keeps its entry, the menu has lost its own',
      '<aside><a it href="#">Home</a> <a href="#">Mail</a></aside><p><a href="#">Home</a> All mails</p>',
      '<aside><a href="#">Contacts</a></aside><p><a href="#">Home</a> All mails</p>',
    ],
    [
      'a button of its name belongs to something else',
      '<form><p>Write to us <input placeholder="Subject"></p> <button it type="button">Send</button></form>',
      '<div><p>Chat with Ann Miller</p> <button>Send</button></div>',
    ],
    [
      'nameless equal fields changed places',
      '<p><input it> EUR</p><p><input> USD</p><p><input> GBP</p>',
      '<p><input> GBP</p><p><input> USD</p><p><input it> EUR</p>',
    ],
    [
      'its icon stands for something else now',
      `<button it title="Send">${bin}</button> <button title="Edit">${pen}</button>`,
      `<button title="Delete">${bin}</button> <button title="Edit">${pen}</button>`,
    ],
    [
      'a number beside an icon has grown',
      `<button>${pen} 3</button><button it>${bin} 3</button>`,
      `<button it>${bin} 15</button><button>${pen} 3</button>`,
    ],
    [
      'tooltips are written in another language, and there is one more',
      '<i class="tool copy-tool" title="Copy" it>&nbsp;</i><i class="tool trash-tool" title="Delete">&nbsp;</i>',
      '<i class="tool undo-tool" title="Annuler">&nbsp;</i><i class="tool trash-tool" title="Supprimer">&nbsp;</i><i class="tool copy-tool" title="Copier" it>&nbsp;</i>',
    ],
    [
      'a row has come, of which each has an arrow and a folder that say nothing',
      ...inRows(it => `<i class="shape arrow" ${it}>&nbsp;</i><i class="shape folder">&nbsp;</i>`),
    ],
    [
      'a row has come, and boxes are counted by their place',
      ...inRows((it, at) => `<input type="checkbox" data-index="${at}" ${it}>`),
    ],
    [
      'a row has come, of which each says the same in a box in a box',
      ...inRows(it => `<span><span ${it}>Here</span></span>`),
    ],
    [
      'others stand before it, and each holds more than it shows',
      '<ul><li class="text field" it><b>Name</b><i hidden>Help</i></li></ul>',
      '<ul><li class="date field"><b>Birth</b><i hidden>Help</i></li><li class="text field" it><b>Name</b><i hidden>Help</i></li></ul>',
    ],
    [
      'a table of rights has one more row',
      rights(['Ann', 'Bob', 'Cleo']),
      rights(['Zoe', 'Ann', 'Bob', 'Cleo']),
    ],
    ['a table of rights is in another order', rights(['Ann', 'Bob', 'Cleo']), rights(['Cleo', 'Ann', 'Bob'])],
    ['a table of rights has lost its row', rights(['Ann', 'Bob', 'Cleo']), rights(['Ann', 'Cleo', 'Dan'])],
    [
      'it is the only field of its component, and says more',
      '<input placeholder="Name" it>',
      '<input placeholder="Your name" it>',
    ],
    [
      'the pointer was on it then, and is on something else now',
      '<ul><li data-focus="true" it>As text</li><li data-focus="false">As page</li></ul>',
      '<ul><li data-focus="true">Export</li><li data-focus="false">As page</li></ul>',
    ],
    [
      'drawn boxes stand in another order, with one more',
      '<div it role="checkbox">Milk</div><div role="checkbox">Eggs</div><div role="checkbox">Rice</div>',
      '<div role="checkbox">Salt</div><div role="checkbox">Rice</div><div it role="checkbox">Milk</div><div role="checkbox">Eggs</div>',
    ],
    [
      'ids are unique in all the world, and made anew at each load',
      `<div><div it id="p-${uuid(1)}">Small</div></div><div>Large</div>`,
      `<div><div it id="p-${uuid(2)}">Small</div></div><div>Large</div>`,
      false,
    ],
    [
      'the same buttons stand under the same headings of several parts, one of which has changed',
      ['Filled', 'Outlined'].map(part => colours(part, part === 'Outlined' ? 'it' : '')).join(''),
      `${colours('Outlined', 'it').replace('Default', 'Default <b>new</b>')}${colours('Filled', '')}`,
    ],
    [
      'parts of a diagram stand in another order, and each has a frame that nobody sees',
      diagram(['Check', 'Send', 'Bill']),
      diagram(['Plan', 'Bill', 'Send', 'Check']),
    ],
    [
      'a news card has come among equal ones, so that nobody could tell which of them it is',
      `<ul><li>Card <button>Open</button></li><li>Card <button it>Open</button></li><li>Card <button>Open</button></li></ul>`,
      `<ul><li>News <a href="#">Read</a></li>${'<li>Card <button>Open</button></li>'.repeat(3)}</ul>`,
    ],
    [
      'a row was copied with the id that its label names',
      '<ul><li><input type="checkbox" id="a" it> <label for="a">Mails</label></li></ul>',
      '<ul><li><input type="checkbox" id="c"> <label for="b">Calls</label></li><li><input type="checkbox" id="b" it> <label for="b">Mails</label></li></ul>',
    ],
    [
      'others with like ids stand in another order',
      '<button id="user_role_id" it>Open</button> <button id="user_rate_id">Open</button>',
      '<button id="user_rate_id">Open</button> <button id="user_role_id" it>Open</button>',
    ],
    [
      'a line has come into a text from an office program',
      '<o:p id="line-1" it>One</o:p>',
      '<o:p id="line-0">None</o:p><o:p id="line-1" it>One</o:p>',
    ],
    [
      'a long notice stands before a text that is longer than any name',
      `<main><p>Intro</p><p it>${words(0, 200)}</p><p>End</p></main>`,
      `<main><p>${words(500, 60)}</p><p>Intro</p><p it>${words(0, 200)}</p><p>End</p></main>`,
      false,
    ],
    [
      'it can no longer be told from its role that it is pressed',
      '<div class="entry" role="link" tabindex="0" it>Keys</div><div class="entry" role="link">Servers</div>',
      '<p>Keys</p><div class="entry">Servers</div><div class="entry" it>Keys</div>',
    ],
    [
      'it is the only one of its name, in a box that says the same, and all around it is new',
      '<div><i>Width Height Margin</i><div><div it>Fonts</div></div><i>Family Size Weight</i></div>',
      '<div><i>General</i><div><div it>Fonts</div></div><i>Extra</i></div>',
    ],
    [
      'the only frame has lost its title',
      '<div><iframe title="Canvas" it></iframe></div>',
      '<iframe it></iframe>',
      true,
    ],
    [
      'the only frame has another title',
      '<div><iframe title="Canvas" it></iframe></div>',
      '<iframe title="Offers"></iframe>',
    ],
    [
      'its grid keeps the buttons in a part of their own, and its row has moved',
      grid(['Ann', 'Kay', 'Tom'], 'Kay'),
      grid(['Tom', 'Ann', 'Kay'], 'Kay'),
    ],
    [
      'its grid keeps the buttons in a part of their own, and its row has gone',
      grid(['Ann', 'Kay', 'Tom'], 'Kay'),
      grid(['Ann', 'Hugo', 'Tom'], 'Kay'),
    ],
    [
      'only the open order has buttons, and it stands elsewhere',
      orders([17, 18, 19], 18),
      orders([19, 18, 17], 18),
    ],
    [
      'only the open order has buttons, and another one is open',
      orders([17, 18, 19], 18),
      orders([17, 18, 19]),
    ],
    [
      'arrows have got names, and other drawings',
      '<button class="cal-prev btn"><i class="icon-left-arrow"></i></button><button it class="cal-next btn"><i class="icon-right-arrow"></i></button>',
      '<button class="cal-prev button" title="Previous month"><i class="icon-chevron-l"></i></button><button it class="cal-next button" title="Next month"><i class="icon-chevron-r"></i></button>',
      true,
    ],
    [
      'arrows that only their classes draw have got names',
      '<button class="cal-prev old"></button><button it class="cal-next old"></button> <button>Today</button>',
      '<button class="cal-prev new" title="Previous month"></button><button it class="cal-next new" title="Next month"></button> <button>Today</button>',
      true,
    ],
    [
      'the arrows of a calendar have gone, and pages can be turned',
      '<p>May</p><button class="prev"></button><button it class="next"></button><p>Ann</p>',
      '<p>Ann</p><button class="prev" title="Previous page"></button><button class="next" title="Next page"></button>',
    ],
    [
      'the cross of a search has gone, and another one clears the list',
      '<p>Inbox</p><i it role="button" class="icon-cross clear"></i><p>Lunch on Friday</p>',
      '<p>Lunch on Friday</p><p>Photos from Rome</p><button class="icon-cross clear" title="Clear all messages"></button>',
    ],
    [
      'a new year stands in the copyright beside it',
      onFoot('Copyright © Shop 2025'),
      onFoot('Copyright © Shop 2026'),
    ],
    [
      'the first of several icons in a line has got a name, as all have',
      onFoot('Copyright © Shop 2026'),
      `<main>Ann <p>${iconCalled('Github of Ann')}</p></main>
      <footer style="display: flex"><div>Copyright © Shop 2026</div><p>${iconCalled('Github', 'it')} ${iconCalled('Mail')} ${iconCalled('Map')}</p></footer>`,
    ],
    [
      'it asks for the same in other words',
      '<input placeholder="Enter your email…" it> <input placeholder="Your town">',
      '<h1>Join us</h1><input placeholder="Town"> <input placeholder="Email address" it>',
      true,
    ],
    [
      'it has gone, and a field for something else asks for the same in other words',
      '<h1>Log in</h1><input placeholder="Email" it> <input type="password" placeholder="Password"><button>Log in</button>',
      '<h1>Welcome back, Ann</h1><p>Read our news every week:</p><input placeholder="Enter your email"> <button>Subscribe</button>',
    ],
    [
      'it has gone, and a field for something else is labelled as it was captioned',
      '<h1>Log in</h1><div>Email <p><input it></p></div> <input type="password" placeholder="Password"><button>Log in</button>',
      '<h1>Welcome back, Ann</h1><p>Read our news every week:</p><label>Email <input></label> <button>Subscribe</button>',
    ],
    [
      'it has gone, and a field for something else is drawn like it',
      '<h1>Shop</h1><input class="search-field" aria-label="Search orders" it> <button>Go</button>',
      '<h1>Shop</h1><input class="search-field" aria-label="Search users"> <button>Go</button>',
    ],
    [
      'it asks for the same in other words, and so does another',
      signUps('Build a page', 'Enter your email…'),
      signUps('Find more customers', 'Email address'),
      true,
    ],
    [
      'its label is written twice, once out of sight',
      '<label for="a">Name</label><input id="a" it> <label for="b">Town</label><input id="b">',
      twiceLabelled('Town', 'x') + twiceLabelled('Name', 'y', 'it'),
    ],
    [
      'the text beside a field became its label',
      '<input placeholder="Search"> <div>Title <p><input it></p></div> <div>Town <p><input></p></div>',
      '<input placeholder="Search"> <label for="b">Town</label><input id="b"> <label for="a">Title</label><input id="a" it>',
    ],
    [
      'icons lie on a round ground no more, and stand in another order',
      ['twitter', 'facebook', 'github'].map(name => onGround(name, name === 'facebook')).join(' '),
      '<a href="#"><i class="fab fa-github"></i></a> <a href="#"><i class="fab fa-twitter"></i></a> <a href="#" it><i class="fab fa-facebook-f"></i></a>',
    ],
    [
      'its number is another one',
      '<div><button>Table 3</button> <button it>Table 4</button></div>',
      '<div><button>Table 3</button> <button>Table 7</button></div>',
    ],
    [
      'its time is another one',
      '<div><button it>10:30</button> <button>Other day</button></div>',
      '<div><button>11:30</button> <button>Other day</button></div>',
    ],
    [
      'a number beside its name has grown',
      '<div><button it>Inbox <span>3</span></button> <button>Sent</button></div>',
      '<div><button it>Inbox <span>5</span></button> <button>Sent</button></div>',
      true,
    ],
    [
      'the only field for a password asks for a new one, elsewhere',
      '<form><label>User <input></label><label>Password <input type="password" it></label><button>Log in</button></form>',
      '<form><label>User <input></label><button>Log in</button></form><form><label>New password <input type="password"></label></form>',
    ],
    [
      'the fields of a form have changed places and names',
      '<h1>Log in</h1><label>Email <input></label><label>Password <input type="password" it></label><p>Enter four letters.</p><button>Log in</button>',
      '<h1>Log in</h1><label>Your password <input type="password" it></label><label>E-mail address <input></label><p>Enter four letters.</p><button>Sign in</button>',
      true,
    ],
    [
      'the text beside a box became its label',
      '<label><input type="checkbox"> <span it>Remember me</span></label><button>Sign in</button>',
      '<input type="checkbox" id="keep"><label for="keep" it>Remember me</label><button>Log in</button>',
      true,
    ],
    [
      'a list is drawn by a library',
      '<label>Country <select it><option>Peru</option></select></label> <label>City <select><option>Lima</option></select></label>',
      '<p id="a">City</p><div role="combobox" aria-labelledby="a">Lima</div><p id="b">Country</p><div it role="combobox" aria-labelledby="b">Peru</div>',
      true,
    ],
    [
      'the entries of a menu became icons that only their makers name, in another order',
      '<a href="#">Mail</a> <a href="#" it>GitHub</a> <a href="#">Search</a>',
      `${drawn('magnifier')} ${drawn('github', 'it')} ${drawn('envelope')}`,
      true,
    ],
    [
      'an icon that only its maker names has become a word',
      `${drawn('trash', 'it')} ${drawn('pen')}`,
      '<button>Edit</button> <button it>Delete</button>',
      true,
    ],
    [
      'its switch is another part of it now, and is called what stood beside it',
      `<ul>${['Wifi', 'Sound'].map(name => `<li>${name} <div role="switch" ${name === 'Sound' ? 'it' : ''}><i>&nbsp;</i></div></li>`).join('')}</ul>`,
      `<div>${['Sound', 'Wifi'].map(name => `<p aria-label="${name}"><button role="switch" ${name === 'Sound' ? 'it' : ''}>&nbsp;</button></p>`).join('')}</div>`,
      true,
    ],
    [
      'it asks for the same kind of thing in another language',
      '<h1>Shop</h1><input placeholder="Town"> <input type="email" placeholder="Where do we write to?" it> <button>OK</button>',
      '<h1>Shop</h1><input placeholder="メールアドレスを入力してください" it> <input placeholder="市"> <button>OK</button>',
      true,
    ],
    [
      'three fields shared a hint, and have got names in another order',
      ['year', 'hour', 'minute']
        .map(
          part => `<input title="Scroll to change" class="num cur-${part}" ${part === 'hour' ? 'it' : ''}>`,
        )
        .join(' '),
      ['hour', 'minute', 'year']
        .map(part => `<input aria-label="${part}" class="num cur-${part}" ${part === 'hour' ? 'it' : ''}>`)
        .join(' '),
    ],
    [
      'it is called by its row, too, and the row has moved',
      `<table>${people[0]}${people[1]!.replace('<button', '<button it')}${people[2]}</table>`,
      `<table>${['Cleo', 'Bob', 'Ann'].map(name => `<tr><td>${name}</td><td><button aria-label="Edit ${name}" ${name === 'Bob' ? 'it' : ''}>${pen}</button></td></tr>`).join('')}</table>`,
    ],
    [
      'icons are no links any more, only drawn like them',
      `<a href="#" class="icon cut">${pen}</a> <a href="#" class="icon bin" it>${bin}</a>`,
      `<div class="icon bin" it>${bin}</div> <div class="icon cut">${pen}</div>`,
      true,
    ],
    [
      'a text stands in another kind of element, and more stands before it',
      '<div><div>2:00 AM</div><div it>Team lunch</div></div><div><div>4:00 AM</div><div>Dentist</div></div>',
      '<article><time>4:00</time><h4>Dentist</h4></article><article><time>2:00</time><h4 it>Team lunch</h4></article>',
      true,
    ],
    [
      'what its makers call its box is kept, and it has got a name',
      ['town', 'role']
        .map(id => `<div id="${id}"><p><input ${id === 'role' ? 'it' : ''}></p></div>`)
        .join(''),
      ['role', 'town']
        .map(id => `<div id="${id}"><input placeholder="Filter" ${id === 'role' ? 'it' : ''}></div>`)
        .join(''),
    ],
    [
      'what nobody has a name for shows something else now',
      `<button class="only tool"><i class="i-link" it>&nbsp;</i></button>`,
      `<button class="only tool"><i class="i-undo">&nbsp;</i></button>`,
    ],
    [
      'it does the same under another name',
      '<button onclick="empty()" it>Clear inbox</button> <button onclick="load()">Refresh</button>',
      '<button onclick="load()">Reload</button> <button onclick="empty()" it>Delete all mails</button>',
      true,
    ],
    [
      'the filter of a column has got the name that all filters have, and a column has come',
      filters(['Name', 'Town', 'Role'], ''),
      filters(['Name', 'Phone', 'Town', 'Role'], 'aria-label="Filter"'),
    ],
    [
      'its form has moved, and says all in other words',
      `${login('<label>User name <input name="user" it></label>')}`,
      `${invite}${login('<input name="user" placeholder="Username" it>').replaceAll('Log in', 'Sign in')}`,
    ],
    [
      'who logs in is asked for no user name any more, but who is invited is',
      login('<label>User name <input name="user" it></label>'),
      `${invite}${login('')}`,
    ],
    [
      'another form stands in the place of the one that has gone',
      login('<label>User name <input name="user" it></label>'),
      invite,
    ],
    [
      'the filters of a grid made of boxes have got one name, and a column has come',
      gridOfBoxes(['Name', 'Town', 'Role'], ''),
      gridOfBoxes(['Name', 'Phone', 'Town', 'Role'], 'aria-label="Filter"'),
    ],
    [
      'a tag can no longer be removed, another can',
      `<div>${['bug', 'urgent'].map(name => tag(name, name === 'bug' ? remove('it') : remove())).join('')}</div>`,
      `<div>${tag('bug')}${tag('urgent', remove())}</div>`,
    ],
    [
      'a form has lost its button, and others have theirs',
      ['Add a book', 'List all books', 'Return a book']
        .map((name, at) => request(name, at ? send() : send('it')))
        .join(''),
      ['Add a book', 'List all books', 'Return a book']
        .map((name, at) => request(name, at ? send() : ''))
        .join(''),
    ],
    [
      'an event has gone, and one of its name stands on another day of the week',
      week({ 4: '<a>Stand-up</a>', 6: '<a it>Stand-up</a>' }),
      week({ 4: '<a>Stand-up</a>' }),
    ],
    [
      'a slider has gone, and one with another name is left',
      '<p>12:00</p><div><input type="range" name="hours" it></div><div><input type="range" name="minutes"></div>',
      '<p>12:00</p><div><input type="range" name="minutes"></div>',
    ],
    [
      'a bin has gone, and a button with more words stands in its place',
      `<p>Your picture</p>${drawn('trash', 'it')}<p>Version 3</p>`,
      '<p>Your picture</p><button>Delete account</button><p>Version 3</p>',
    ],
    [
      'so has a bin that is read out as "Delete"',
      `<p>Your picture</p><button aria-label="Delete" it>${bin}</button><p>Version 3</p>`,
      '<p>Your picture</p><button>Delete account</button><p>Version 3</p>',
    ],
    [
      'a link has gone, and only the tooltip of another one has its name',
      '<a href="#books">Books</a> <a href="#loans" it>Loans</a> <a href="#return">Return a book</a>',
      '<a href="#books">Books</a> <a href="#return" title="/loans/:id">Return a book</a>',
    ],
    [
      'what a site asks everybody is asked in other words',
      consent('We use cookies'),
      consent('We value your privacy'),
    ],
    [
      'of suggestions, the copies for screen readers are other ones',
      suggestions(['Lisbon', 'Lima']),
      suggestions(['Lisbon']),
      false,
    ],
    [
      'a button that opens a list says by now that it does',
      '<a>Home</a> <div role="button" it>Two guests</div> <a>Help</a>',
      '<p><a>Home</a> <div role="combobox" tabindex="0" it>Two guests</div> <a>Help</a></p>',
    ],
    [
      'one of several fields has got a name',
      '<a>Home</a> <input it> <a>Help</a> <input> <a>More</a> <input>',
      '<p><a>Home</a> <input aria-label="Town" it> <a>Help</a> <input> <a>More</a> <input></p>',
      true,
    ],
    [
      'a short name is written out',
      '<button it>prev</button> <button>next</button>',
      '<button aria-label="Previous month" it>‹</button> <button aria-label="Next month">›</button>',
      true,
    ],
    [
      'another word stands in its name, between the same neighbours',
      '<a>Home</a> <button it>Call the bank</button> <a>Help</a>',
      '<a>Home</a> <button>Call the school</button> <a>Help</a>',
    ],
    [
      'all buttons are drawn anew, and its group has lost it',
      rules('small', 'it') + rules('small', ''),
      rules('large') + rules('large', ''),
    ],
    [
      'who logs in has gone, and who registers is asked for the same and more',
      login('<label>Email <input type="email" it></label>'),
      `<form><h2>Log in</h2><label>Name <input></label><label>Email <input type="email"></label><input type="password" placeholder="Password"><button>Log in</button></form>`,
    ],
    [
      'what a tooltip names is no link any more',
      `<a href="#" title="One hour more" it>${bin}</a> <a href="#" title="One hour less">${pen}</a>`,
      `<p><span title="One hour less">${pen}</span> <span title="One hour more" it>${bin}</span></p>`,
      true,
    ],
    [
      'what an id named among equal pictures is named by a class, in another way of writing',
      `<ul>${['crop', 'flip', 'undo'].map(name => `<li class="tool" id="tool-${name}" ${name === 'flip' ? 'it' : ''}>${pen}</li>`).join('')}</ul>`,
      `<ul>${['undo', 'crop', 'flip'].map(name => `<li class="tool tool${name[0]!.toUpperCase()}${name.slice(1)}" ${name === 'flip' ? 'it' : ''}>${pen}</li>`).join('')}</ul>`,
    ],
    [
      'so is another one, and it has gone',
      `<ul>${['crop', 'flip', 'undo'].map(name => `<li class="tool" id="tool-${name}" ${name === 'flip' ? 'it' : ''}>${pen}</li>`).join('')}</ul>`,
      `<ul>${['undo', 'crop'].map(name => `<li class="tool tool-${name}">${pen}</li>`).join('')}</ul>`,
    ],
    [
      'it is read out with more words than it shows',
      '<a href="#add" it>Add a pet <b>POST</b></a> <a href="#find">Find a pet <b>GET</b></a>',
      `<p><button it>Add a pet ${readOut('Method of the request:')} <b>POST</b></button> <button>Find a pet ${readOut('Method of the request:')} <b>GET</b></button></p>`,
    ],
    [
      'a button that opened a list has become two of one name',
      `<a role="button" aria-label="Align" it>${pen}</a> <a role="button" aria-label="Undo">${bin}</a>`,
      `<button aria-label="Undo">${bin}</button> <span><button aria-label="Align" it>${pen}</button><b role="button" aria-haspopup="true" aria-label="Align">${bin}</b></span>`,
    ],
    [
      'a form without a space in it names a list in another way',
      '<form><div>Name<input></div><div>Zone<input placeholder="Select a zone" readonly it></div><button>Go</button></form>',
      '<form><div><label for="n">Name</label><input id="n"></div><div><label for="z">Zone</label><div><input id="z" role="combobox" readonly it><span>Select a zone</span></div></div><button>Go</button></form>',
    ],
    [
      'who logs in is asked for one thing more',
      login('<label>Email <input type="email" id="mail" it></label>'),
      login('<label>Shop <input></label> <label>Email <input type="email" id="mail" it></label>'),
    ],
    [
      'who registers is asked for the same by the same id',
      login('<label>Email <input type="email" id="mail" it></label>'),
      `<form><h2>Join</h2><label>Name <input></label> <label>Email <input type="email" id="mail"></label><input type="password" placeholder="Password"><input type="password" placeholder="Repeat it"><button>Join</button></form>`,
    ],
    [
      'it has lost its class, and others of its name have none',
      '<p><a>\n View details</a></p><p><a>\n View details</a></p><h2>Sales</h2><p><a class="wide" it>View details</a></p>',
      '<p><a>\n View details</a></p><p><a>\n View details</a></p><h2>Sales</h2><p><a it>View details</a></p>',
    ],
    [
      'buttons exclude each other',
      '<button>Day</button> <button it>Week</button>',
      '<div role="radio">Day</div> <div role="radio" it>Week</div>',
      true,
    ],
  ];

  // The title shows the first entry, the change. A case may leave out its fourth entry, and
  // `isHeal` is then undefined and not checked. A page after the change that has no `it` means
  // that the element is gone, and that finding any other one would be a mistake.
  test.each(cases)('%s', async (_change, before, after, isHeal) => {
    // Serves for both pages: it replaces the whole body and hands back the marked element of the
    // new one. Elements returned by an earlier call are no longer in the document from then on.
    const show = (html: string) => {
      document.body.innerHTML = html;
      // `querySelector` gives null when nothing is marked. It is turned into undefined because the
      // result is compared with `toBe`, for which null and undefined are different.
      const it = document.querySelector('[it]') ?? undefined;
      // The mark has to go before anything is recorded or searched. Otherwise it would be an
      // attribute like any other and could itself lead to the right element.
      it?.removeAttribute('it');
      return it;
    };
    // Each page before the change needs a marked element, as `record` has nothing to work on
    // without one. The second page may only be shown after this line.
    const descriptor = record(show(before)!);
    const expected = show(after);
    const result = await replay(descriptor);
    // Compares by identity with the element of the second page. An equal-looking neighbour fails,
    // and so does any element at all where undefined is expected.
    expect(result.foundElement).toBe(expected);
    // Whether the find counts as a heal matters only to the cases that say so, for either true or
    // false.
    if (isHeal !== undefined) expect(result.isHeal).toBe(isHeal);
  });
});

test('A star that grows under the pointer does not belong to what is as high then', () => {
  // The `u` elements are empty and equal, and the label of each star is on the `b` beside it.
  const stars = [1, 2, 3].map(at => `<i><b aria-label="${at}"></b><u></u></i>`).join('');
  // The numbers put star and text close together once the star has grown. In layout both take 18
  // pixels, the text by 20 less its two margins, and it reaches from -1 to 19. The third star
  // reaches from 0 to 18, and scaled by 1.1 about its middle from -0.9 to 18.9, which makes it
  // nearly as high as "Hot".
  document.body.innerHTML = `<style>div { display: flex } i { height: 18px } p { height: 20px; margin: -1px 0 }</style>
    <div><div>${stars}</div><p>Hot</p></div>`;
  const [, , star] = document.querySelectorAll('u');
  // Records anew at each call, so the second reading sees the star in its grown state.
  const read = () => ({ ...record(star!).selector, uuid: '' }).stands_by;
  const before = read();
  // The scale is set on the parent of the recorded element. A transform leaves the layout as it is
  // and changes only the box as measured on the screen.
  star!.parentElement!.style.transform = 'scale(1.1)';
  expect(read()).toBe(before);
});

test('A clock beside one of several tells nothing', () => {
  // The time string begins like "14:05:09 GMT", so the part before the first space is the time of
  // day with seconds.
  const [now] = new Date().toTimeString().split(' ');
  // Both tooltips hold a time, but only the first is the present one. The second is a fixed text
  // and stays usable.
  document.body.innerHTML = `<p><i title="Now: ${now}"></i><u></u></p><p><i title="Since: 1:02"></i><u></u></p>`;
  // The running clock must leave no `stands_by`, while the fixed time is kept in lower case with
  // its signs turned into spaces: "Since: 1:02" becomes "since 1 02".
  expect([...document.querySelectorAll('u')].map(each => record(each).selector.stands_by)).toEqual([
    undefined,
    'since 1 02',
  ]);
});

test('A class that the pointer had brought does not keep a find waiting', async () => {
  document.body.innerHTML = '<button class="wide hot">Save</button><button class="wide">Send</button>';
  const recorded = element('.hot');
  // Recorded while the class is still there, so the descriptor knows "wide hot" and the page will
  // have just "wide".
  const descriptor = record(recorded);
  // Without "hot" both buttons have the same class, and the text is what remains to tell them
  // apart.
  recorded.classList.remove('hot');
  const strategy = createUnifiedExecutionStrategy(undefined, descriptor);
  // Runs `FindAction` directly instead of `replay`, so that the test sets the strategy and the
  // 30_000 itself.
  const result = await new FindAction(strategy, 30_000).execute(descriptor, undefined, true);
  // Finding the button is not enough here: the strategy that found it must be the exact one, and
  // the find must not count as a heal. A button found by a later, more lenient way would fail.
  expect(result).toMatchObject({
    foundElement: recorded,
    isHeal: false,
    strategyId: 'ModelExactFindStrategy',
  });
});

// Each pair is a name and another button that reads the same: with a hyphen, with "ß" shown in
// capitals as "STRASSE", with the name only in a tooltip, or only in the alternative text of a
// picture.
test.each([
  ['Email', '<button>E-mail</button>'],
  ['Strasse', '<button style="text-transform: uppercase">Straße</button>'],
  ['Export', '<button title="Export"></button>'],
  ['Print', '<button><img alt="Print"></button>'],
])('Another "%s" counts as such, however the page writes or draws it', (name, other) => {
  // The recorded button comes first, and "Send" between the two is there as one that must not be
  // counted.
  document.body.innerHTML = `<button>${name}</button> <button>Send</button> ${other}`;
  // Three buttons are in the page and two bear the name, so a 3 in these places would mean that
  // "Send" had been counted too. The pattern is open at its end, and whatever follows the fourth
  // number is not checked.
  expect(record(element('button')).selector.namesakes).toMatch(/^1\/2\/2\/2/);
});

test('A button with nothing but a sign is found again, whatever the page has drawn at random for it', async () => {
  // Two for each drawing, all four different, so that no tooltip of the first page comes back in
  // the second.
  const tips = [
    'j6NMEFByDrJMkEqU0jkQz',
    'qSuMAVaJwM0paovU4uY27',
    'QUHdlZn9zz4AIRVQ_3Nkg',
    'p0Xk4TzvQ9sLr2BwNeYa8',
  ];
  // `own` has to hold a tooltip for each of the two signs. The names of the icons stay the same
  // from one drawing to the next.
  const draw = (own: string[]) => {
    const sign = (name: string, at: number) =>
      `<button class="button icon" data-tooltip="${own[at]}"><i><svg data-icon="${name}"></svg></i></button>`;
    document.body.innerHTML = `<header>${['back', 'check'].map(sign).join('')}</header>`;
  };
  draw(tips);
  // The sign itself is easy to query, but the button around it is what gets recorded, and that is
  // the element with the random tooltip.
  const descriptor = record(element('[data-icon=check]').closest('button')!);
  // Leaves the third and fourth tooltip, so both buttons are built anew with values that were
  // never recorded.
  draw(tips.slice(2));
  const result = await replay(descriptor);
  // Queried again after the redraw, since the button that was recorded is no longer in the page.
  expect(result.foundElement).toBe(element('[data-icon=check]').closest('button'));
  expect(result.isHeal).toBe(false);
});

test('An element is not taken for another one because the page notes when it has drawn it', () => {
  document.body.innerHTML = '<button data-drawn="22-1798890073338-651">Remove</button>';
  // The selector keeps the attribute as it was at this moment; the element is changed only
  // afterwards.
  const { selector } = record(element('button'));
  // `dataset.drawn` is the attribute `data-drawn`. It is the same element with the same text, and
  // all three numbers of the value are new.
  element('button').dataset.drawn = '19-1798890151204-448';
  // The comparison is made from the recorded selector and then applied to the element as it is
  // now. Zero means that the new value of `data-drawn` is not counted as a change.
  expect(createCodeComparison(selector, [])(element('button')).changed).toBe(0);
});

test('Of boxes in boxes that say the same, the one that was pressed is found again', async () => {
  // Three spans, one in the other, and the paragraph around them all have the same text, so the
  // words alone fit each of them.
  const option = (text: string) => `<p><span><span><span>${text}</span></span></span></p>`;
  document.body.innerHTML = `<main>Rows ${['10 lines', '20 lines'].map(option).join('')} Columns</main>`;
  // The outermost span of the second paragraph, the one with "20 lines". The page stays as it is,
  // so the replay must give back this very span and neither its paragraph nor a span inside it.
  const outer = element('p + p > span');
  expect((await replay(record(outer))).foundElement).toBe(outer);
});

test('a part of a component that shows the words of its page is told from its like by them', async () => {
  const showTabs = (load: number) => {
    // The id depends on the load: "Days" gets 4 + 1234 = 1238 first and 4 + 5678 = 5682 later. Ids
    // are therefore of no use for finding the tab again.
    const tab = (name: string) => `<x-tab id="tab-${name.length + load}" role="tab">${name}</x-tab>`;
    document.body.innerHTML = ['Plants', 'Days'].map(tab).join('');
    // An element with a hyphen in its name can take a shadow root without being registered as a
    // component, so nothing has to be defined first.
    return Array.from(document.querySelectorAll('x-tab'), host => {
      const root = host.attachShadow({ mode: 'open' });
      // The words remain with the host in the page and are only shown through the slot. The
      // returned box has no text of its own, and inside the two roots the markup is exactly the
      // same.
      root.innerHTML = '<div><div class="content"><slot></slot></div><div></div></div>';
      return root.querySelector('.content')!;
    });
  };
  const descriptor = record(showTabs(1234)[1]!);
  // Builds both tabs again with new ids and new roots. The second box is the one in "Days", as
  // before.
  const [, days] = showTabs(5678);
  expect((await replay(descriptor)).foundElement).toBe(days);
});

test('A box without words is known by its column, also where its row has been scrolled behind the head of the grid', async () => {
  // Only the first cell has words. The other two get the same markup, so in one row they differ by
  // nothing but their column.
  const cells = (row: string, part: string) =>
    `<div role="row" style="display: flex">${[row, part, part].map(each => `<div role="gridcell" style="width: 80px; height: 20px">${each}</div>`).join('')}</div>`;
  // As wide as the cells below, so that each head stands exactly over its column.
  const heads = ['Name', 'Paid', 'Sent'].map(
    head => `<div role="columnheader" style="width: 80px">${head}</div>`,
  );
  const rows = ['Ann', 'Bob', 'Cleo', 'Dora', 'Emil'].map(name => cells(name, '<i class="box"></i>'));
  // Five rows of 20 pixels make 100 in a box of 50, which leaves 50 to scroll. The heads stand
  // outside that box and do not move with the rows.
  document.body.innerHTML = `<div role="grid"><div style="display: flex">${heads.join('')}</div>
    <div class="rows" style="height: 50px; overflow: auto">${rows.join('')}</div></div>`;
  // With three cells to a row, index 4 is the second cell of the second row: Bob, Paid. The heads
  // have another role and are not counted.
  const paid = document.querySelectorAll('[role=gridcell]')[4]!;
  const descriptor = record(paid);
  // Scrolls to the very end. Bob's row, at 20 to 40 pixels in the list, then lies 30 to 10 pixels
  // above the upper edge of its box, so it is no longer below the head that names its column.
  element('.rows').scrollTop = 50;
  expect((await replay(descriptor)).foundElement).toBe(paid);
});

// Each case gives the attributes for a box from its row, counted from one. Where they hold a
// number, it moves on when a row is added: Carla's box has id number 3 * 4 + 3 = 15 at first, and
// afterwards 15 is on Bob's box and hers has 19.
test.each([
  ['that count the rows', (row: number) => `aria-label="Select row ${row}"`],
  ['without a name', () => ''],
  ['numbered by their component', (row: number) => `id="input-x-box-${row * 4 + 3}"`],
])(
  'In a grid of cells that stand in no rows, boxes %s are known by the name on their line',
  async (_case, mark) => {
    const draw = (names: string[]) => {
      // The three cells are direct children of the grid with no element around them, so nothing in
      // the markup says which belong together. The button, too, is labelled by its place and says
      // nothing lasting.
      const line = (name: string, at: number) =>
        `<x-cell><x-box><input type="checkbox" ${mark(at + 1)}></x-box></x-cell><x-cell>${name}</x-cell><x-cell><button aria-label="Row ${at + 1}">+</button></x-cell>`;
      // Three columns of 90 pixels break the cells into lines of three. Only this layout puts a
      // name beside its box.
      document.body.innerHTML = `<x-grid style="display: grid; grid-template-columns: repeat(3, 90px)">${names.map(line).join('')}</x-grid>`;
      return document.querySelectorAll('input');
    };
    const names = ['Ann Bee', 'Bob Carter', 'Carla Ruiz', 'Dan Dee', 'Eve Fox'];
    // Index 2 is the box on the line of Carla Ruiz.
    const descriptor = record(draw(names)[2]!);
    const boxes = draw(['Zoe New', ...names]);
    // With Zoe on top, Carla's box is at index 3, while a find by number or place would give 2. If
    // nothing is found, `indexOf` gives -1 and the check fails as well.
    expect([...boxes].indexOf((await replay(descriptor)).foundElement as HTMLInputElement)).toBe(3);
  },
);

test('The lines of a component that stand in nothing but its root', async () => {
  document.body.innerHTML = '<x-week></x-week>';
  // The weeks are put directly into the root. A shadow root is not an element, so a search upwards
  // from a week finds no parent element that holds all of them.
  const root = element('x-week').attachShadow({ mode: 'open' });
  // Two days before the month, 31 in it and two after make 35, which is five full weeks. The
  // numbers 29, 30, 1 and 2 occur twice, and their labels with them.
  const days = [29, 30, ...numbers(31), 1, 2];
  // `first` is an index into the days and not a date: `week(7)` begins with 6. Its seven days need
  // `first` to be 28 at most.
  const week = (first: number) =>
    `<div>${days
      .slice(first, first + 7)
      .map(day => `<span><b aria-label="May ${day}">${day}</b></span>`)
      .join('')}</div>`;
  root.innerHTML = [0, 7, 14, 21, 28].map(week).join('');
  // Index 21 is the first day of the fourth week. As two days stand before the first of the month,
  // it shows 20, a number that occurs once.
  const day = root.querySelectorAll('b')[21]!;
  expect((await replay(record(day))).foundElement).toBe(day);
});

test('A box with a code of its own is still that box once tools have come up in it', async () => {
  // The tools go into all three entries alike, so they do not set one apart from the others. They
  // add words to the recorded box, while its `data-entry` stays the same.
  const show = (tools: string) => {
    const toEntry = (name: string) =>
      `<div data-entry="${name}">${tools}<div><div><label><input type="radio"> ${name}</label></div></div></div>`;
    document.body.innerHTML = ['Garden', 'Street', 'Attic'].map(toEntry).join('');
    return element('[data-entry=Garden]');
  };
  // Recorded without tools, when "Garden" is the only text in the box.
  const descriptor = record(show(''));
  // The entries are built anew, and the box now begins with the words of the tools, before its own
  // name.
  const now = show('<span>Drag the entry</span> <span>Remove</span>');
  // The new Garden box is expected itself, not a part of it that still has just the old text, such
  // as the label.
  expect((await replay(descriptor)).foundElement).toBe(now);
});
