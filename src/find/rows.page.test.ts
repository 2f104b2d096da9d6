/*
 * Checks how the row around an element decides whether it is found again, found as a heal, or not
 * found at all. The tests draw a page, record an element, mostly draw the page anew with other
 * data, and replay the record on it. Many go through `judge`, which turns a replay into one of
 * three outcomes, and the others compare the returned element itself. Two tests call `recognise`
 * directly and limit the time it may take on long pages. Drawing replaces all elements, so an
 * expected element has to be taken from the page that is being searched.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { recognise } from './recognition/recognition.ts';
import { record, replay } from './testing/record-and-replay.ts';

afterEach(() => document.body.replaceChildren());

/** A row that says who or what it is about; one of them offers what is recorded. */
type Row = [name: string, button?: string];
/**
 * One set of rows goes through each layout, so a layout has to show the name and the button of a
 * row and keep the order of the rows.
 */
type Layout = (rows: readonly Row[]) => string;

const layouts: Record<string, Layout> = {
  'a table': rows =>
    `<table><tr><th>Name</th><th>Task</th></tr>${rows
      .map(([name, button = '']) => `<tr><td>${name}</td><td>${button}</td></tr>`)
      .join('')}</table>`,
  'a list': rows =>
    `<ul>${rows.map(([name, button = '']) => `<li><span>${name}</span> ${button}</li>`).join('')}</ul>`,
  // The button sits in a foot of its own, so the name is not beside it but in a heading further up
  // in the card. The line about the task is the same in each card and tells none apart.
  cards: rows =>
    rows
      .map(
        ([name, button = '']) =>
          `<div class="card"><h3>${name}</h3><p>Task of today</p><div class="foot">${button}</div></div>`,
      )
      .join(''),
  // Neither a tag nor a class says that these boxes are rows. Just their repetition does.
  boxes: rows =>
    `<div>${rows.map(([name, button = '']) => `<div><span>${name}</span><span>Task</span>${button}</div>`).join('')}</div>`,
};
const done = '<button>Done</button>';
const skip = '<button>Skip</button>';
const start = '<button>Start</button>';
/**
 * All cases are derived from this list by methods that return copies, such as `with` and
 * `toReversed`. Changing it in place would alter the cases that come after.
 */
const before: Row[] = [['Ann Miller'], ['Bob Carter', done + skip], ['Cleo Moss', start], ['Dan Fox']];

/**
 * `healed` is a find that the replay itself marks as a heal, and `missed` is one that returns no
 * element.
 */
type Outcome = 'found' | 'healed' | 'missed';
/**
 * The button reads "Done" throughout, so the outcome hangs on the row. With "Bob Carter, Oslo" the
 * recorded name is still there in full and the button is found. "Bob Cartner" is close enough for
 * a heal. "Robert" is a miss, even though his is the only such button on the page.
 */
const cases: [change: string, after: Row[], outcome: Outcome][] = [
  ['nothing has changed', before, 'found'],
  ['the list is in another order', before.toReversed(), 'found'],
  ['a row was added on top', [['Eve Hill', start], ...before], 'found'],
  ['its row says more', before.with(1, ['Bob Carter, Oslo', done + skip]), 'found'],
  ['its row is called otherwise', before.with(1, ['Robert', done + skip]), 'missed'],
  ['a slip in the name of its row was mended', before.with(1, ['Bob Cartner', done + skip]), 'healed'],
  ['the others have gone', [before[1]!], 'found'],
  ['another row has one now', before.with(0, ['Ann Miller', done]).with(1, ['Bob Carter', skip]), 'missed'],
  ['a row far below has one now', before.with(3, ['Dan Fox', done]).with(1, ['Bob Carter']), 'missed'],
  ['its row has gone, and the next has one now', [before[0]!, ['Cleo Moss', done], before[3]!], 'missed'],
  ['its row has gone, and a new one has one', [before[0]!, ...before.slice(2), ['Eve Hill', done]], 'missed'],
  [
    'it changed places with another row, whose button is called so now',
    [before[1]!.with(1, start) as Row, ['Ann Miller', done], before[2]!, before[3]!],
    'missed',
  ],
];

/**
 * An input has no text, so its label has to speak for it. Elements without a label have null here
 * and fall back to their text.
 */
const callOf = (element: Element) => element.ariaLabel ?? element.textContent;

/**
 * The heading and the last paragraph are the same before and after, so the two pages differ only
 * in what the caller passes.
 */
async function judge(beforeHtml: string, afterHtml: string, name: string): Promise<Outcome> {
  document.body.innerHTML = `<h1>Tasks</h1>${beforeHtml}<p>All people</p>`;
  const all = [...document.querySelectorAll('button, a, input, em')];
  // The first element of that name in document order is recorded. This has to happen before the
  // next line replaces the page.
  const descriptor = record(all.find(each => callOf(each) === name)!);
  document.body.innerHTML = `<h1>Tasks</h1>${afterHtml}<p>All people</p>`;
  const { foundElement, isHeal } = await replay(descriptor);
  if (!foundElement) return 'missed';
  // An element of another name fails the test at once, whatever outcome was expected. Only names
  // are compared here, so it is the single button of its name that ties an outcome to one row.
  expect(callOf(foundElement)).toBe(name);
  return isHeal ? 'healed' : 'found';
}

// The twelve cases run in each of the four layouts, and the title of a case completes the sentence
// begun here.
describe.each(Object.entries(layouts))(
  'The only button of its name, in a row of %s, when',
  (_name, toHtml) => {
    test.each(cases)('%s', async (_change, after, outcome) => {
      expect(await judge(toHtml(before), toHtml(after), 'Done')).toBe(outcome);
    });
  },
);

describe('In a list', () => {
  const list = layouts['a list']!;
  const kinds: [kind: string, html: string, name: string][] = [
    ['a link that leads nowhere', '<a href="#">Done</a>', 'Done'],
    ['a check box', '<input type="checkbox" aria-label="Done">', 'Done'],
    ['a drawn box', '<a role="checkbox" aria-label="Done">✓</a>', 'Done'],
    ['a status', '<em>Overdue</em>', 'Overdue'],
  ];
  test.each(kinds)('%s belongs to its row, too', async (_kind, html, name) => {
    const rows = before.with(1, ['Bob Carter', html]);
    // The element goes from Bob's row to Ann's and looks the same there. That must be a miss,
    // while turning the whole list round leaves it in its row and must be a find.
    const moved = before.with(1, ['Bob Carter']).with(0, ['Ann Miller', html]);
    expect(await judge(list(rows), list(moved), name)).toBe('missed');
    expect(await judge(list(rows), list(rows.toReversed()), name)).toBe('found');
  });

  test('the name of a row is found wherever it stands', async () => {
    // Apart from the name, everything in the row depends on the rank. Ann goes from "1. Ann 300
    // points" to "3. Ann 200 points" when the order is reversed.
    const rank = (name: string, at: number) => `<li>${at + 1}. <em>${name}</em> ${300 - 50 * at} points</li>`;
    const ranked = (names: string[]) => `<ol>${names.map(rank).join('')}</ol>`;
    const names = ['Ann', 'Bob', 'Cleo'];
    expect(await judge(ranked(names), ranked(names.toReversed()), 'Ann')).toBe('found');
  });

  test('a cell of a table belongs to its column, too', async () => {
    // All buttons say "Free" and both rows have the same cells, so a button is told by its time
    // and its doctor together.
    const toHtml = (doctors: string[]) => {
      const cells = doctors.map(doctor => `<td><button class="${doctor}">Free</button></td>`).join('');
      const heads = doctors.map(doctor => `<th>Dr ${doctor}</th>`).join('');
      return `<table><tr><th>Time</th>${heads}</tr><tr><td>9:00</td>${cells}</tr><tr><td>9:30</td>${cells}</tr></table>`;
    };
    document.body.innerHTML = toHtml(['Weiss', 'Abara', 'Petit']);
    // The second of the two is the one at 9:30. It is in the second column of doctors now and in
    // the first on the next page.
    const descriptor = record(document.querySelectorAll('.Abara')[1]!);
    document.body.innerHTML = toHtml(['Abara', 'Petit']);
    expect((await replay(descriptor)).foundElement).toBe(document.querySelectorAll('.Abara')[1]);
    // Another doctor has the column in the same place, and the free slot there must not be taken
    // for the recorded one.
    document.body.innerHTML = toHtml(['Weiss', 'Holm', 'Petit']);
    expect((await replay(descriptor)).foundElement).toBeUndefined();
  });

  test('fields in a line belong to the titles that stand over them', async () => {
    // The titles and the fields are all children of one grid and share no row element. With as
    // many columns as titles, each field comes to lie right below its own title.
    const toHtml = (titles: string[]) =>
      `<div style="display: grid; grid-template-columns: repeat(${titles.length}, 1fr)">${titles
        .map(title => `<b>${title}</b>`)
        .join('')}${titles.map(title => `<div><input data-of="${title}"></div>`).join('')}</div>`;
    document.body.innerHTML = toHtml(['Small', 'Medium', 'Large']);
    const descriptor = record(document.querySelector('[data-of=Medium]')!);
    // `data-of` is there for the test to pick its fields. The record is replayed without its other
    // attributes, so that nothing kept in them can stand in for the title.
    delete descriptor.selector.other_attributes;
    document.body.innerHTML = toHtml(['Tiny', 'Small', 'Medium', 'Large']);
    expect((await replay(descriptor)).foundElement).toBe(document.querySelector('[data-of=Medium]'));
    // The field in the middle is still there, but the title over it is another one.
    document.body.innerHTML = toHtml(['Small', 'Middle', 'Large']);
    expect((await replay(descriptor)).foundElement).toBeUndefined();
  });

  test('a row that says the same as others cannot be told in another order', async () => {
    // With three rows of the same name, only the place is left to go by. Turned round, the button
    // goes from the first row to the last, and finding it there counts as a heal.
    const rows: Row[] = [['Task', done], ['Task'], ['Task', start]];
    expect(await judge(list(rows), list(rows), 'Done')).toBe('found');
    expect(await judge(list(rows), list(rows.toReversed()), 'Done')).toBe('healed');
  });

  test('one of two is not taken for the other, nor for a third', async () => {
    const rows = before.with(2, ['Cleo Moss', done]);
    // Bob's button is recorded, being the first of two. Afterwards Ann has one and Cleo still has
    // hers, and neither may be returned in place of his.
    const moved = rows.with(1, ['Bob Carter']).with(0, ['Ann Miller', done]);
    expect(await judge(list(rows), list(moved), 'Done')).toBe('missed');
  });

  test('a button that has left its row for the head of the list may be another', async () => {
    // The button is now outside of any row. It is still returned, but as a heal and not as a plain
    // find.
    const moved = `<div>${done}</div>${list(before.with(1, ['Bob Carter']))}`;
    expect(await judge(list(before), moved, 'Done')).toBe('healed');
  });

  test('a long one that has no rows is not read whole for each of its buttons', () => {
    // Heading, text and button follow each other directly in `main`, without a box around the
    // three that belong together.
    const toHtml = (name: string) => `<h3>${name}</h3><p>Free</p><button>Install</button>`;
    const names = Array.from({ length: 1_000 }, (_, n) => `Plan${n}`);
    document.body.innerHTML = `<main>${names.map(toHtml).join('')}</main>`;
    // The clock covers recording, drawing the second page and the search, as reading too much
    // could slow down the first as well as the last.
    const start = performance.now();
    const { selector } = record(document.querySelectorAll('button')[500]!);
    // Exactly the recorded plan is taken out, which leaves 999 buttons that read the same and
    // nothing to be found.
    document.body.innerHTML = `<main>${names.toSpliced(500, 1).map(toHtml).join('')}</main>`;
    expect(recognise(selector, document)).toBeUndefined();
    expect(performance.now() - start).toBeLessThan(5_000);
  });

  test('a long one does not stand still while a row that has gone is looked for', () => {
    // Spells a number in letters, digit by digit: 1500 becomes "bfaa". The names of the rows
    // differ without containing any digits.
    const inLetters = (n: number) => String(n).replace(/\d/g, digit => 'abcdefghij'[Number(digit)]!);
    const rows = Array.from({ length: 3_000 }, (_, n): Row => [inLetters(n), `<button>Edit ${n}</button>`]);
    document.body.innerHTML = list(rows);
    const { selector } = record(document.querySelectorAll('button')[1_500]!);
    document.body.innerHTML = list(rows.toSpliced(1_500, 1));
    // Only the search for the missing row is timed here, after recording and drawing are done.
    const start = performance.now();
    expect(recognise(selector, document)).toBeUndefined();
    expect(performance.now() - start).toBeLessThan(5_000);
  });
});

test('each day of two months that stand side by side is found, though both show days of the next month', async () => {
  const month = (name: string, first: number, days: number) => {
    const cells = Array.from({ length: 42 }, (_, at) => {
      // `first` is the index of the column in which the month begins. With 3, cell 0 gives day -2,
      // which is shown as 28, and cell 3 gives day 1. In a month of 30 days, cell 33 gives 31,
      // which is shown as 1 of the next month.
      const day = at - first + 1;
      return `<td class="${day < 1 || day > days ? 'other' : 'own'}">${day < 1 ? 30 + day : day > days ? day - days : day}</td>`;
    });
    const weeks = [0, 7, 14, 21, 28, 35].map(at => `<tr>${cells.slice(at, at + 7).join('')}</tr>`);
    const head = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'].map(day => `<th>${day}</th>`);
    return `<section><h2>${name}</h2><table><tr>${head.join('')}</tr>${weeks.join('')}</table></section>`;
  };
  // April's table ends with the days 1 to 9 of the next month, so these numbers stand on the page
  // once more as May's own.
  document.body.innerHTML = month('April', 3, 30) + month('May', 5, 31);
  // Misses are collected rather than asserted one by one, so that a failure names all the days
  // concerned.
  const missed: string[] = [];
  for (const day of document.querySelectorAll('.own')) {
    const { foundElement } = await replay(record(day));
    if (foundElement !== day)
      missed.push(`${day.textContent} of ${day.closest('section')!.textContent.slice(0, 5)}`);
  }
  expect(missed).toEqual([]);
});

test('an answer is found below its question, though that has no box of its own, whatever else is said in the form', async () => {
  // An element with `display: contents` has no box, so its own measures cannot tell that the
  // question lies above the answers. Only the element inside it has a place on the screen.
  const field = (name: string, ...answers: string[]) =>
    `<div class="field"><u style="display: contents"><i class="field-name">${name}</i></u>
      <p>${answers.map(each => `<button>${each}</button>`).join('')}</p></div>`;
  // The client is the part that changes. It stands in a field made like the others and must not
  // count as what the answer belongs to.
  const form = (client: string) =>
    `<div><div class="field"><b>Client</b><a>${client}</a></div>${field('Way', 'Site', 'Office')}${field('Tools', 'Drill', 'Saw', 'Ladder')}</div>`;
  document.body.innerHTML = form('Casa Verde');
  // The buttons are counted through the whole form, so the second one is "Office", below "Way".
  const descriptor = record(document.querySelectorAll('button')[1]!);
  for (const client of ['Casa Verde', 'Tallship']) {
    document.body.innerHTML = form(client);
    expect((await replay(descriptor)).foundElement?.textContent).toBe('Office');
  }
});

test('a row is not told by when it was changed just now, as each run changes it at another time', async () => {
  const show = (minutesAgo: number) => {
    // Times are reckoned from now. The second row says ten minutes ago in `show(9)` and one minute
    // ago in `show(0)`, so the text of the row differs between recording and replay.
    const timeOf = (at: number) => new Date(Date.now() - (minutesAgo + at) * 60_000).toLocaleString('en-GB');
    const row = (name: string, at: number) =>
      `<li>Prices <i>${timeOf(at)}</i> <b>${name}</b> <button>Edit</button></li>`;
    document.body.innerHTML = `<ul>${['Rolls 1', 'Bread 2', 'Rolls 3'].map(row).join('')}</ul>`;
    return document.querySelectorAll('button')[1]!;
  };
  const descriptor = record(show(9));
  // The name is kept in lower case. It has to be in the record, since "Prices" and "Edit" are the
  // same in all three rows.
  expect(descriptor.selector.row_linkage).toContain('bread 2');
  // Each time is written with its year, so finding the year in the record would mean that the time
  // had been taken along.
  expect(descriptor.selector.row_linkage).not.toContain(new Date().getFullYear());
  const now = show(0);
  expect((await replay(descriptor)).foundElement).toBe(now);
});

test.each(['role="dialog"', 'role="tooltip"', 'class="confirm"'])(
  'A question that names a row is in none of them: <div %s>',
  async kind => {
    // The question asks about Graz each time, whichever rows there are. The buttons in the rows
    // are titled "Delete", too, and must not be mistaken for the one that answers the question.
    const show = (names: string[]) => {
      const rows = names.map(name => `<tr><td>${name}</td><td><button title="Delete">✕</button></td></tr>`);
      document.body.innerHTML = `<table>${rows.join('')}</table>
        <div ${kind}><p>Delete Graz?</p><button>Cancel</button> <button id="">Delete</button></div>`;
      return document.querySelector('div button:last-child')!;
    };
    const step = record(show(['Graz', 'Oslo', 'Rome']));
    // Graz is first, then second, then last among the rows. The answer must not depend on where
    // the row named in the question stands.
    for (const names of [
      ['Graz', 'Oslo', 'Rome'],
      ['Bern', 'Graz', 'Oslo', 'Rome'],
      ['Oslo', 'Graz'],
    ]) {
      const button = show(names);
      expect((await replay(step)).foundElement).toBe(button);
    }
  },
);

test('Of two buttons in a row that both name it, each is found again', async () => {
  const row = (name: string) =>
    `<li>${name} <button title="Remove ${name}">✕</button> <button id="">Remove ${name}</button></li>`;
  // Both buttons of the second row come back in order. One is called "Remove Urgent" by its title,
  // the other by its text.
  const show = () => {
    document.body.innerHTML = `<ul>${['Roof', 'Urgent', 'Photo'].map(row).join('')}</ul>`;
    return [...document.querySelectorAll('li:nth-child(2) button')];
  };
  for (const at of [0, 1]) {
    const step = record(show()[at]!);
    // The page has to be drawn again after recording and before the replay, as the result is
    // compared with this new element.
    const now = show()[at];
    expect((await replay(step)).foundElement).toBe(now);
  }
});

test('What folds out of the tool that is switched on belongs to that, and not to the one before it', async () => {
  const show = (on: string) => {
    // All four "Finish" links are in the document, but three are hidden. The visible one lies
    // below the tool that is switched on.
    const tools = ['Draw marker', 'Draw line', 'Draw area', 'Draw text'].map(
      name =>
        `<div class="tool ${name === on ? 'active' : ''}" title="${name}"><a role="button" href="#"><i class="icon"></i></a>
          <p style="display: ${name === on ? 'block' : 'none'}"><a role="button" href="#">Finish</a></p></div>`,
    );
    document.body.innerHTML = `<div class="tools">${tools.join('')}</div>`;
    return document.querySelector('.active p a')!;
  };
  const step = record(show('Draw line'));
  // The title of its own tool is kept, in lower case, and not that of "Draw marker", which comes
  // before it.
  expect(step.selector.stands_by).toBe('draw line');
  const now = show('Draw line');
  expect((await replay(step)).foundElement).toBe(now);
});

describe('Of blocks that only their codes tell, one is found', () => {
  const show = (ids: string[], at?: number) => {
    const blocks = ids.map(id => `<div class="block" data-id="${id}"><button>Edit</button></div>`);
    document.body.innerHTML = `<h1>Handbook</h1>${blocks.join('')}`;
    // Without `at` no button is expected, and the undefined returned here is what the replay is
    // compared with.
    return at === undefined ? undefined : document.querySelectorAll('button')[at]!;
  };
  const drawn = ['VBBvYg6F3h', 'sk31dUg4-n', 'tvpAlFiVXc'];
  const ofAllKeys = ['nG=4@{x]!Qr', 'b/T;9%uK}e2', 'W?3v,mZ(|8d'];
  // These codes are alike except for their last digit, whereas those in the two lists above have
  // no such common part.
  const numbers = ['65f1c09ab2d4e8f70a23c457', '65f1c09ab2d4e8f70a23c458', '65f1c09ab2d4e8f70a23c459'];
  // The second block is recorded each time. If all codes of the irregular kind are new, its place
  // decides. If they are kept behind a new block, its code leads to the third place. If only its
  // own code is replaced while the neighbours keep theirs, another block has taken its place and
  // nothing is found. The numbered records are all changed as well, but there the place is not
  // enough.
  test.each<[then: string, before: string[], after: string[], at?: number]>([
    ['where an editor has drawn all codes anew', drawn, ['a9Zk_2LmQx', 'QfOFuxxKW4', '2jRCLXI2V7'], 1],
    ['where these hold any sign', ofAllKeys, ['p$7Y*c.H~1k', 'R^5o[Lz:6+w', 'f#N0`j)A_3s'], 1],
    ['behind a new one, where they are kept', drawn, ['QfOFuxxKW4', ...drawn], 2],
    ['never, where another has its place', drawn, drawn.with(1, 'QfOFuxxKW4')],
    ['never, among records of other numbers', numbers, numbers.map(id => id.replace('65f1', '71aa'))],
  ])('%s', async (_then, before, after, at) => {
    const step = record(show(before, 1)!);
    const it = show(after, at);
    expect((await replay(step)).foundElement).toBe(it);
  });
});

const line = (html: string) => `<div role="row" style="height: 30px">${html}</div>`;
const side = (lines: string[]) => `<div class="side">${lines.join('')}</div>`;
/**
 * Each layout gets the names and the buttons as two lists and draws them apart. An index in one
 * list belongs to the same index in the other, which on the screen means the same height.
 */
const sides: Record<string, (names: string[], buttons: string[]) => string> = {
  'below a head of its own': (names, buttons) =>
    `<div style="display: flex"><span>Supplier</span></div>
     <div style="display: flex"><div class="names">${names.map(line).join('')}</div>${side(buttons.map(line))}</div>`,
  'whose boxes are made alike, and have more to say': (names, buttons) =>
    `<div style="display: flex">${side(names.map(line))}${side(buttons.map(button => line(`Waiting ${button}`)))}</div>`,
  'in no order that people see': (names, buttons) => {
    const at = (html: string, place: number) =>
      `<div class="line" style="position: absolute; top: ${30 * place}px; height: 30px">${html}</div>`;
    // The buttons are reversed after each was given its place. The first one is thus last in the
    // markup but still at 0px, beside the first name, and only the position on the screen is
    // right.
    const [first, second] = [names.map(at), buttons.map(at).toReversed()].map(side);
    return `<div style="display: flex">${first}<div style="position: relative; left: 200px">${second}</div></div>`;
  },
  'and each column is one': (names, buttons) => {
    const cell = (html: string) => `<div role="gridcell" style="height: 30px; width: 150px">${html}</div>`;
    // The middle column reads the same in each row, so it adds a box to each row but nothing to
    // tell it by.
    const columns = [names, names.map(() => 'Waiting'), buttons].map(column => side(column.map(cell)));
    return `<div style="display: flex">${columns.join('')}</div>`;
  },
  'or in none at all': (names, buttons) =>
    `<div style="display: grid; grid-template-columns: 150px 150px 150px">${names
      .flatMap((name, at) => [name, 'Waiting', buttons[at]])
      .map(html => `<div style="height: 30px">${html}</div>`)
      .join('')}</div>`,
  'such as a plan with its bars': (names, buttons) => {
    const at = (html: string, place: number, style: string) =>
      `<div data-task="${place}" style="${style}">${html}</div>`;
    // Names are 30px high and bars 22px. The margins between two bars collapse to the larger one,
    // 8px, so bars follow each other every 30px as well: the second lies from 34 to 56px, beside
    // the second name from 30 to 60px. The growing side margin shifts each bar further to the
    // right.
    return `<div style="display: flex">${side(names.map((name, place) => at(name, place, 'height: 30px')))}
      <div>${buttons.map((button, place) => at(`Ann ${button}`, place, `height: 22px; margin: 4px ${20 * place}px 8px`)).join('')}</div></div>`;
  },
};

test.each(Object.keys(sides))('A grid may draw each row in several boxes, %s', async kind => {
  const show = (names: string[]) => {
    const buttons = names.map(
      name => `<button class="${name === 'Moss & Sons' ? 'it' : ''}">Approve</button>`,
    );
    document.body.innerHTML = `<h1>Requests</h1><div style="position: relative">${sides[kind]!(names, buttons)}</div>`;
    const it = document.querySelector('.it');
    // The class marks the expected button for the test alone. It is removed from all of them, so
    // that not even an empty attribute sets one apart.
    for (const button of document.querySelectorAll('button')) button.removeAttribute('class');
    return it ?? undefined;
  };
  const step = record(show(['Halden Timber', 'Moss & Sons', 'Kestrel Print'])!);
  // First the row moves from the second place to the third, below a new neighbour. Then it is
  // gone, and Aster Foods has the place where it was recorded.
  for (const names of [
    ['Kestrel Print', 'Aster Foods', 'Moss & Sons'],
    ['Halden Timber', 'Aster Foods', 'Kestrel Print'],
  ]) {
    const it = show(names);
    expect((await replay(step)).foundElement).toBe(it);
  }
});

test('Something else below the heading of the same day is not pressed without a word', async () => {
  const show = (events: string[]) =>
    events
      .map((event, at) => {
        const day = ['Tuesday', 'Wednesday', 'Friday'][at];
        return `<section><h3>${day}</h3><div><time>12:00</time> <span>${event}</span> <button>Move</button></div></section>`;
      })
      .join('');
  // The first of the three buttons is recorded, which is the one for lunch on Tuesday.
  const before = show(['Lunch with Ann', 'Stand-up', 'Review']);
  expect(await judge(before, before, 'Move')).toBe('found');
  // Day, time and button are as before, and just the event is another. A heal or a miss will do,
  // but a plain find would act on the dentist's appointment unnoticed.
  expect(await judge(before, show(['Dentist', 'Stand-up', 'Review']), 'Move')).not.toBe('found');
});

test('What is on in a calendar has no row that is called after its hours', async () => {
  // The hours stand in a column of their own beside the events, so one of them may lie at the
  // height of an event without naming it.
  const hours = [7, 8, 9, 10, 11, 12, 13, 14].map(hour => `<div>${hour}:00</div>`).join('');
  const show = (more = '') => {
    document.body.innerHTML = `<div class="head"><div>Week</div><div>Fri 12</div></div><div class="plan"><div class="hours">${hours}</div>
      <div class="day">${more}<div role="button" id="">8:00 – 9:00 Stocktaking</div></div></div>`;
    // The recorded event is drawn last, so taking the last button gives "Stocktaking" with or
    // without another event before it.
    return [...document.querySelectorAll('[role=button]')].at(-1)!;
  };
  const descriptor = record(show());
  expect((await replay(descriptor)).foundElement).toBe(document.querySelector('[role=button]'));
  // The delivery now comes first and takes the place in which the stocktaking was recorded. The
  // event must be told by what it says itself.
  const now = show('<div role="button">7:00 – 8:00 Delivery</div>');
  expect((await replay(descriptor)).foundElement).toBe(now);
});
