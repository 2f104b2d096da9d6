/*
 * Checks that an element recorded on one page is found on a redrawn page by what it belongs to,
 * and that nothing comes back once that is gone. A star in the test data becomes a temporary
 * attribute, by which `show` picks the expected element and which it takes away before anything is
 * recorded. Each case records once and replays that record against two later pages in the same
 * document, so a page must be drawn before its replay. The grid test at the end does the same for
 * a plain value, which has to be told by the name in its row even after the value has changed.
 */
import { afterEach, expect, test } from 'vitest';
import { ask, record, replay } from './testing/record-and-replay.ts';

// Recording and replaying work on the live document, so what one test drew must be gone before the
// next one starts.
afterEach(() => document.body.replaceChildren());

/** `*` stands before what is meant. */
type Entry = [name: string, ...more: string[]];

/**
 * For `*2026` the tag gets a bare `it` attribute, for `2026` it gets nothing.
 */
const it = (name: string) => (name.startsWith('*') ? 'it' : '');
/**
 * The star has to go before the name is shown, or the page itself would say which entry is meant.
 */
const say = (name: string) => name.replace('*', '');
/**
 * The place comes from `at` and not from the order in the markup: with `at` 2, a line lies 60px
 * below the top of its box.
 */
const line = (html: string, at: number) =>
  `<div role="row" data-row="${at}" style="position: absolute; top: ${at * 30}px; height: 30px; width: 100%">${html}</div>`;
/**
 * The lines are positioned absolutely, so the box has to be `relative` for their tops to count
 * from its own edge.
 */
const box = (lines: string[]) => `<div style="position: relative; width: 200px">${lines.join('')}</div>`;

/**
 * The keys are both the titles of the cases and what `show` looks up, so a key and its case must
 * be spelled alike. What the parts after the name mean differs from page to page: files, cells of
 * a row, a day or a state.
 */
const pages: Record<string, (entries: readonly Entry[]) => string> = {
  'files of a folder in a tree whose folders have the same button': entries =>
    `<ul>${entries
      .map(([folder, ...files]) => {
        const toFile = (file: string) => `<li>${say(file)} <button ${it(file)}>Share</button></li>`;
        return `<li>${folder} <button>Share</button><ul>${files.map(toFile).join('')}</ul></li>`;
      })
      .join('')}</ul>`,
  'homework of several children, each with the first letter of the name': entries =>
    entries
      .map(([child, ...tasks]) => {
        // The check box says nothing of itself. Its task stands in the span beside it, and the
        // same task may stand under another child.
        const toTask = (task: string) =>
          `<div class="task"><span>${say(task)}</span><input type="checkbox" ${it(task)}></div>`;
        // The single letter stands right before the name, so the text of the head runs together as
        // "MMia" and not as "Mia".
        return `<div class="child"><div class="top"><i>${child[0]}</i><b>${child}</b></div>${tasks.map(toTask).join('')}</div>`;
      })
      .join(''),
  'courses in the cells of a timetable': entries => {
    // An empty course gives an empty cell instead of no cell, which keeps the courses after it in
    // their columns.
    const toCell = (course: string) =>
      `<td>${course && `<b>${say(course)}</b> <button ${it(course)}>Book</button>`}</td>`;
    // The place in the entry decides the column. In `18:00`, `Yoga`, `*Yoga` both cells read the
    // same, so only the heading Wednesday tells the marked one from its neighbour.
    const toRow = ([time, ...courses]: Entry) => `<tr><th>${time}</th>${courses.map(toCell).join('')}</tr>`;
    return `<table><thead><tr><th></th><th>Monday</th><th>Wednesday</th></tr></thead><tbody>${entries.map(toRow).join('')}</tbody></table>`;
  },
  'things of a table that is drawn again for its last column': entries => {
    // The first drawing shows thing and place, the copy shows just the button. The mark goes into
    // the copy, as the button below it is hidden.
    const toTable = (isCopy: boolean) => {
      // Hidden cells keep their space. If they were taken out of the layout, the button column of
      // the copy would no longer lie over that of the first table.
      const hide = (isHidden: boolean) => (isHidden ? 'style="visibility: hidden"' : '');
      const toRow = ([thing, place = '']: Entry) =>
        `<tr style="height: 30px"><td ${hide(isCopy)}>${say(thing)}</td><td ${hide(isCopy)}>${place}</td>
          <td ${hide(!isCopy)}><button ${isCopy ? it(thing) : ''}>Return</button></td></tr>`;
      // Fixed columns, a fixed width and rows of 30px give both drawings the same measures,
      // whatever their cells say.
      return `<table style="table-layout: fixed; width: 450px">${entries.map(toRow).join('')}</table>`;
    };
    // The copy lies exactly over the first table, so a button and the name of its row share a
    // height on the screen but no row in the markup.
    return `<div style="position: relative"><div>${toTable(false)}</div><div style="position: absolute; top: 0; left: 0">${toTable(true)}</div></div>`;
  },
  'what is on in two weeks of a month': entries => {
    const toDay = (day: number) => {
      // Days are compared as text, because the parts of an entry are strings.
      const events = entries.filter(([, on]) => on === String(day));
      const buttons = events.map(([event]) => `<div role="button" ${it(event)}>${say(event)}</div>`);
      return `<td><i>${day}</i>${buttons.join('')}</td>`;
    };
    // A first day of 1 gives the days 1 to 7, and 8 gives 8 to 14. The concert on the 8th thus
    // begins the second week, and moving it to the 4th puts it into another row and another
    // column.
    const weeks = [1, 8].map(first => [0, 1, 2, 3, 4, 5, 6].map(day => toDay(first + day)).join(''));
    return `<table>${weeks.map(week => `<tr>${week}</tr>`).join('')}</table>`;
  },
  'customers in lines of boxes, the first of which has heads': entries =>
    `<div><p class="head"><b>Customer</b><b>State</b><b>Sum</b><b></b></p>${entries
      .map(
        ([name, state, sum]) =>
          `<p><span>${say(name)}</span><span>${state}</span><span>${sum}</span><span><button ${it(name)}>Remind</button></span></p>`,
      )
      .join('')}</div>`,
  'places in teams whose names are lines of the same list': entries =>
    `<div>${entries
      .map(([team, ...places]) => {
        const toPlace = (place: string) =>
          `<div class="line"><span>${say(place)}</span><button ${it(place)}>Swap</button></div>`;
        return `<div class="line head"><span>${team}</span></div>${places.map(toPlace).join('')}`;
      })
      .join('')}</div>`,
  'the only club': entries =>
    `<div class="clubs">${entries
      .map(
        ([club, price]) =>
          `<div class="club-card"><div>${say(club)}</div><p>${price}</p><button ${it(club)}>Pause membership</button></div>`,
      )
      .join('')}</div>`,
  'servers whose classes say how they are': entries =>
    `<table>${entries
      .map(
        ([server, state = '']) =>
          `<tr class="${state}"><td>${say(server)}</td><td>${state}</td><td><button ${state === 'stopped' ? it(server) : ''}>${state === 'stopped' ? 'Start' : 'Stop'}</button></td></tr>`,
      )
      .join('')}</table>`,
  'entries of a profile': entries =>
    `<dl>${entries.map(([name, value]) => `<dt>${say(name)}</dt><dd>${value} <a href="#" ${it(name)}>Change</a></dd>`).join('')}</dl>`,
  'guests below the floor that they live on': entries =>
    `<table>${entries
      .map(([floor, ...guests]) => {
        const toGuest = (guest: string) =>
          `<tr><td>${say(guest)}</td><td><button ${it(guest)}>Call</button></td></tr>`;
        return `<tbody><tr><td colspan="2"><b>${floor}</b></td></tr>${guests.map(toGuest).join('')}</tbody>`;
      })
      .join('')}</table>`,
  'devices of which each is the only one of its type': entries =>
    `<table><tr><th>Type</th><th>Place</th><th></th></tr>${entries
      .map(
        ([type, place]) =>
          `<tr><td>${say(type)}</td><td>${place}</td><td><button ${it(type)}>Reset</button></td></tr>`,
      )
      .join('')}</table>`,
  'what is in a menu that is open over a row': ([[open] = [''], ...entries]) =>
    `<ul>${entries
      .map(
        ([name]) =>
          `<li>${name} <button aria-haspopup="menu" aria-expanded="${name === say(open)}">⋯</button></li>`,
      )
      .join('')}</ul>
      <div role="menu" style="position: absolute"><p role="menuitem">Rename</p><p role="menuitem" ${it(open)}>Delete</p></div>`,
  'what is in a menu that says whose it is': ([[open] = ['']]) =>
    `<div role="menu" aria-label="Actions for ${say(open)}"><p role="menuitem" ${it(open)}>Delete</p></div>`,
};

/**
 * `before` is recorded, `there` still holds what was meant among other data, and `gone` holds only
 * lookalikes. In the first case 2026 of Invoices is meant: `there` also has a 2026 in Archive and
 * in Contracts, and `gone` keeps just the one in Contracts. Each `there` needs a star, since
 * without one the expected element would be undefined and a failed find would pass. For the menu
 * that is open over a row, the first entry names that row and is not a row itself.
 */
const cases: [page: string, before: Entry[], there: Entry[], gone: Entry[]][] = [
  [
    'files of a folder in a tree whose folders have the same button',
    [
      ['Contracts', '2025', '2026'],
      ['Invoices', '2025', '*2026'],
    ],
    [
      ['Archive', '2026'],
      ['Invoices', '2025', '*2026', '2027'],
      ['Contracts', '2026'],
    ],
    [
      ['Contracts', '2025', '2026'],
      ['Invoices', '2025', '2027'],
    ],
  ],
  [
    'homework of several children, each with the first letter of the name',
    [
      ['Mia', 'Maths, p. 12', 'Read a chapter'],
      ['Ben', '*Maths, p. 12', 'Draw a map'],
    ],
    [
      ['Ben', 'Draw a map', '*Maths, p. 12'],
      ['Tom', 'Maths, p. 12'],
      ['Mia', 'Read a chapter'],
    ],
    [
      ['Mia', 'Maths, p. 12', 'Read a chapter'],
      ['Ben', 'Draw a map'],
    ],
  ],
  [
    'courses in the cells of a timetable',
    [
      ['17:00', 'Boxing', ''],
      ['18:00', 'Yoga', '*Yoga'],
    ],
    [
      ['17:00', 'Yoga', 'Boxing'],
      ['18:00', 'Yoga', '*Yoga'],
    ],
    [
      ['17:00', 'Boxing', 'Yoga'],
      ['18:00', 'Yoga', 'Pilates'],
    ],
  ],
  [
    'things of a table that is drawn again for its last column',
    [
      ['Projector', 'Room 12'],
      ['*Laptop 7', 'Ines Park'],
      ['Camera', 'Room 12'],
    ],
    [
      ['Camera', 'Room 12'],
      ['Microphone', 'Ines Park'],
      ['Projector', 'Room 12'],
      ['*Laptop 7', 'Ines Park'],
    ],
    [
      ['Projector', 'Room 12'],
      ['Microphone', 'Ines Park'],
      ['Camera', 'Room 12'],
    ],
  ],
  [
    'what is on in two weeks of a month',
    [
      ['Dentist', '3'],
      ['*Concert', '8'],
      ['Bins', '10'],
    ],
    [
      ['*Concert', '4'],
      ['Bins', '8'],
    ],
    [
      ['Dentist', '3'],
      ['Market', '8'],
      ['Bins', '10'],
    ],
  ],
  [
    'customers in lines of boxes, the first of which has heads',
    [
      ['*Birch & Co', 'Open', '€ 120'],
      ['Hollow Farm', 'Paid', '€ 80'],
      ['Tern Boats', 'Open', '€ 80'],
    ],
    [
      ['Tern Boats', 'Open', '€ 80'],
      ['*Birch & Co', 'Late', '€ 90'],
    ],
    [
      ['Alder Ltd', 'Open', '€ 120'],
      ['Hollow Farm', 'Paid', '€ 80'],
      ['Tern Boats', 'Open', '€ 80'],
    ],
  ],
  [
    'places in teams whose names are lines of the same list',
    [
      ['Red', 'Keeper', 'Striker'],
      ['Blue', 'Keeper', '*Striker'],
    ],
    [
      ['Blue', '*Striker', 'Keeper'],
      ['Green', 'Striker'],
      ['Red', 'Striker'],
    ],
    [
      ['Red', 'Keeper', 'Striker'],
      ['Blue', 'Keeper', 'Coach'],
    ],
  ],
  [
    'the only club',
    [['*City Gym', '€ 29 a month']],
    [
      ['*City Gym', '€ 31 a month'],
      ['Rowing Club', '€ 15 a month'],
    ],
    [['Rowing Club', '€ 29 a month']],
  ],
  [
    'servers whose classes say how they are',
    [
      ['mail', 'stopped'],
      ['*shop', 'stopped'],
      ['wiki', 'running'],
    ],
    [
      ['wiki', 'stopped'],
      ['mail', 'running'],
      ['*shop', 'stopped'],
    ],
    [
      ['mail', 'stopped'],
      ['*shop', 'running'],
      ['wiki', 'stopped'],
    ],
  ],
  [
    'entries of a profile',
    [
      ['E-mail', 'kay@example.org'],
      ['*Phone', '0151 22'],
      ['Address', '4 Mill Lane'],
    ],
    [
      ['Name', 'Kay Garland'],
      ['Address', '9 Park Road'],
      ['*Phone', '0151 99'],
    ],
    [
      ['E-mail', 'kay@example.org'],
      ['Mobile', '0151 22'],
      ['Address', '4 Mill Lane'],
    ],
  ],
  [
    'what is in a menu that is open over a row',
    [['*Kay Garland'], ['Kay Garland'], ['Hugo Weiss'], ['Mina Rao']],
    [['*Kay Garland'], ['Nils Berg'], ['Mina Rao'], ['Kay Garland']],
    [['Hugo Weiss'], ['Hugo Weiss'], ['Mina Rao'], ['Nils Berg']],
  ],
  [
    'guests below the floor that they live on',
    [
      ['Floor 1', 'Ann Bell', 'Tom Reed'],
      ['Floor 2', '*Kay Lund'],
      ['Floor 3', 'Pia Voss'],
    ],
    [
      ['Floor 1', 'Ann Bell'],
      ['Floor 2', 'Max Orr'],
      ['Floor 3', 'Pia Voss', '*Kay Lund'],
    ],
    [
      ['Floor 1', 'Ann Bell', 'Tom Reed'],
      ['Floor 2', 'Max Orr'],
      ['Floor 3', 'Pia Voss'],
    ],
  ],
  [
    'devices of which each is the only one of its type',
    [
      ['Scanner', 'Attic'],
      ['*Printer', 'Hall'],
      ['Camera', 'Gate'],
    ],
    [
      ['Camera', 'Gate'],
      ['Printer', 'Attic'],
      ['*Printer', 'Hall'],
    ],
    [
      ['Scanner', 'Attic'],
      ['Printer', 'Kitchen'],
      ['Camera', 'Gate'],
    ],
  ],
  ['what is in a menu that says whose it is', [['*Kay Garland']], [['*Kay Garland']], [['Hugo Weiss']]],
];

/**
 * Draws the page and returns the element that is meant, or undefined where no tag got the mark. A
 * stopped server has a marked button, for example, while the same starred server has none once it
 * is running.
 */
function show(page: string, entries: readonly Entry[]): Element | undefined {
  document.body.innerHTML = `<h1>Overview</h1>${pages[page]!(entries)}`;
  const meant = document.querySelector('[it]') ?? undefined;
  // The mark must not be there when the element is recorded or looked for, as it would give the
  // answer away.
  meant?.removeAttribute('it');
  return meant;
}

test.each(cases)('With other data, it is found where it belongs or not at all: %s', async (page, ...data) => {
  const [before, there, gone] = data;
  const step = record(show(page, before)!);
  // Drawing replaces the whole body, so the expected element has to be taken from the new page.
  // The recorded one is no longer in the document.
  const meant = show(page, there);
  expect((await replay(step)).foundElement).toBe(meant);
  // The same record is used again, now on a page where a button of the same kind is still on offer
  // but belongs to something else.
  show(page, gone);
  expect((await replay(step)).foundElement).toBeUndefined();
});

const cell = (html: string) => `<div role="gridcell" style="height: 30px">${html}</div>`;
/**
 * Entries are read by the index of these heads, so each one needs five parts in this order.
 */
const heads = ['Name', 'Town', 'State', 'Since', 'Sum'];
const inLine = (parts: readonly string[]) => `<div style="display: flex">${parts.join('')}</div>`;
const headLine = inLine(heads.map(head => `<div role="columnheader" style="width: 200px">${head}</div>`));
/**
 * The first two grids are drawn column by column: the outer loop runs over the heads, the inner
 * one over the entries. What belongs to one person is then spread over five boxes and shares only
 * its height on the screen.
 */
const grids: Record<string, (entries: readonly Entry[]) => string> = {
  'whose columns are boxes with rows': entries =>
    `<div role="grid">${headLine}${inLine(heads.map((_, at) => box(entries.map((entry, place) => line(cell(entry[at]!), place)))))}</div>`,
  'whose columns are boxes with nothing but cells': entries =>
    `<div role="grid">${headLine}${inLine(heads.map((_, at) => `<div style="width: 200px">${entries.map(entry => cell(entry[at]!)).join('')}</div>`))}</div>`,
  'that has nothing around its cells': entries =>
    `<div style="display: grid; grid-template-columns: repeat(5, 200px)">${[heads, ...entries]
      .flat()
      .map(text => `<div>${text}</div>`)
      .join('')}</div>`,
  'that is drawn again for its first column': entries => {
    const toRow = (texts: readonly string[]) =>
      `<tr style="height: 30px">${texts.map(text => `<td>${text}</td>`).join('')}</tr>`;
    // Replacing `td>` catches the opening and the closing tags at once, which turns the cells of
    // the first row into heads.
    const table = `<table style="table-layout: fixed; width: 1000px"><thead>${toRow(heads).replaceAll('td>', 'th>')}</thead>${entries.map(toRow).join('')}</table>`;
    // The whole table is drawn a second time and cut off after 200px. That is one of five columns
    // in 1000px, so just the names are seen twice.
    return `<div style="position: relative"><div>${table}</div>
      <div style="position: absolute; top: 0; width: 200px; overflow: hidden">${table}</div></div>`;
  },
};

test.each(Object.entries(grids))('A value is that of the same name in a grid %s', async (_name, toHtml) => {
  /** The only state that is written so. */
  const showGrid = (entries: readonly Entry[], state = '') => {
    document.body.innerHTML = `<h1>People</h1>${toHtml(entries)}`;
    // The last selector is for the grid without roles, whose cells are plain boxes right below the
    // one after the heading. In the other grids it also matches wrappers, but their text is longer
    // than a single state.
    const found = [...document.querySelectorAll('td, [role=gridcell], h1 + div > div')];
    return found.find(each => each.textContent === state);
  };
  const ann: Entry = ['Ann Bell', 'York', 'Active', '4 May', '€ 12.00'];
  const tom: Entry = ['Tom Reed', 'York', 'Invited', '9 May', '€ 12.00'];
  // Hugo has the very town, state, date and sum that Kay has when her state is recorded.
  const hugo: Entry = ['Hugo Weiss', 'Leeds', 'Away', '9 May', '€ 40.00'];
  const step = record(showGrid([ann, ['Kay Garland', 'Leeds', 'Away', '9 May', '€ 40.00'], tom], 'Away')!);
  // Kay's state now reads "Blocked", while the recorded "Away" stands in Hugo's row. The right
  // answer is the cell with the new text, found by her name.
  const state = showGrid([['Kay Garland', 'York', 'Blocked', '9 May', '€ 8.00'], hugo, tom, ann], 'Blocked');
  expect((await ask('value', step)).foundElement).toBe(state);
  // Without Kay nothing may be returned, although Hugo's row still matches all her recorded
  // values.
  showGrid([ann, hugo, tom]);
  expect((await ask('value', step, 700)).foundElement).toBeUndefined();
});
