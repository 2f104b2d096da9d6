/*
 * Checks which row of a list an element is found in after rows have moved, changed or gone. A page
 * is written as a short string, in which `; ` parts the rows, a bar parts the cells and a star
 * marks the wanted row; a `Draw` function turns the cells into HTML. `find` draws the page before,
 * records the marked element, draws the page after and replays. Tests then compare the found
 * element with the one marked in the new page, or expect none where its row no longer exists.
 */
import { afterEach, expect, test } from 'vitest';
import { record, replay } from './testing/record-and-replay.ts';

// Clears the page that the tests share, so that no row is left for the next one.
afterEach(() => document.body.replaceChildren());

/**
 * Returns the HTML of one row with a `$` inside the tag of the element that matters. `show` turns
 * the first `$` into a mark or removes it, so none may stand in the text before it.
 */
type Draw = (cells: readonly string[], at: number) => string;

/** What has a star is wanted. */
function show(draw: Draw, rows: string, foot = ''): Element | null {
  // `*Chair|Paid|€ 9` gives the cells `Chair`, `Paid` and `€ 9`, and its `$` becomes `data-it`. In
  // a row without a star the `$` becomes nothing.
  const toRow = (row: string, at: number) =>
    draw(row.replace('*', '').split('|'), at).replace('$', row.startsWith('*') ? 'data-it' : '');
  document.body.innerHTML = `<main><h1>Overview</h1><div>${rows.split('; ').map(toRow).join('')}</div>${foot}</main>`;
  const wanted = document.querySelector('[data-it]');
  // The mark must not be there while recording or replaying, or it could serve to find the
  // element. Without a star there is no such element, and null is returned.
  wanted?.removeAttribute('data-it');
  return wanted;
}

/**
 * `before` needs a star, while `after` may go without one if the wanted row has gone.
 */
async function find(draw: Draw, before: string, after: string, foot?: string) {
  const descriptor = record(show(draw, before, foot)!);
  // This replaces the whole page, so no element of the old one can be found; what is returned has
  // been recognised by the descriptor.
  const wanted = show(draw, after, foot);
  const { foundElement, isHeal } = await replay(descriptor);
  // Null becomes undefined, the value of `foundElement` when nothing is found, so the two can be
  // compared directly.
  return { foundElement, wanted: wanted ?? undefined, isHeal };
}

/**
 * The buttons are alike in every row, so just the cells beside them tell the rows apart.
 */
const line: Draw = cells =>
  `<div class="row">${cells.map(cell => `<span>${cell}</span>`).join(' ')} <button $>Open</button></div>`;
/**
 * The first cell is written to `alt` alone and does not appear in the caption.
 */
const picture: Draw = ([name, ...others]) =>
  `<figure><img alt="${name}" src="data:," width="9" height="9"><figcaption>${others.join(' · ')}</figcaption><a href="#" $>Open</a></figure>`;

test.each([
  [
    'a match of the same team against another',
    line,
    '*Badgers|Foxes|€ 12; Owls|Crows|€ 9',
    'Owls|Crows|€ 9; *Badgers|Herons|€ 12',
  ],
  [
    'another letter of the same sender',
    line,
    'Ann|Lunch?; *Bob|Keys|2 h ago',
    '*Bob|Invoice|2 h ago; Ann|Lunch?',
  ],
] as const)('What nobody can tell is used, and told to have changed: %s', async (_, draw, before, after) => {
  // The Badgers keep their name and price but meet the Herons instead of the Foxes. The row is
  // still taken, and `isHeal` reports that something about it is different.
  const { foundElement, wanted, isHeal } = await find(draw, before, after);
  expect([foundElement, isHeal]).toEqual([wanted, true]);
});

test('What costs something else or is in another state has not changed', async () => {
  // Chair moves to the top, goes from Paid to Shipped and from € 9 to € 7. State and price are
  // expected to vary, so `isHeal` stays false.
  const { foundElement, wanted, isHeal } = await find(
    line,
    'Lamp|Open|€ 12; *Chair|Paid|€ 9; Desk|Open|€ 80',
    '*Chair|Shipped|€ 7; Lamp|Open|€ 12',
  );
  expect([foundElement, isHeal]).toEqual([wanted, false]);
});

test('A picture names its row, whatever stands below it', async () => {
  // Van 9 has the place and the caption of Van 4, so a finder that overlooked `alt` would take it.
  const { foundElement } = await find(
    picture,
    'Van 3|Kay; *Van 4|Tom; Van 7|Ivo',
    'Van 3|Kay; Van 9|Tom; Van 7|Ivo',
  );
  expect(foundElement).toBeUndefined();
});

test('A match on the same day of September is another match', async () => {
  const match: Draw = ([day, who, where]) =>
    `<p><i>${day}</i> <b>${who}</b> <span>${where}</span> <input type="number" value="0" $></p>`;
  // Date, place in the list, `Away` and even the word `Juniors` stay; only Castle has become
  // Thorn, and that is enough for another match.
  const { foundElement } = await find(
    match,
    'Sat 6 Sept|Rovers|Home; *Sat 13 Sept|Castle Juniors|Away; Sat 20 Sept|Moor End|Home',
    'Sat 6 Sept|Rovers|Home; Sat 13 Sept|Thorn Juniors|Away; Sat 20 Sept|Moor End|Home',
  );
  expect(foundElement).toBeUndefined();
});

test('A card with a number goes to another lane', async () => {
  // A row is a whole lane here, and its cells after the title are cards.
  const lane: Draw = ([title, ...cards]) => {
    const toCard = (card: string) => {
      const [number, name, who] = card.split('/');
      // The `$` is written for card 4412 alone, as `show` replaces one per row. The star must
      // therefore be on the lane that holds this card.
      return `<div class="card"><small>#${number}</small><p>${name}</p><span>${who}</span><button ${number === '4412' ? '$' : ''}>Take</button></div>`;
    };
    return `<section style="float: left; width: 200px"><h2>${title}</h2>${cards.map(toCard).join('')}</section>`;
  };
  // Card 4412 goes from New to Waiting with its text unchanged, while New gets another card of
  // Jim's.
  const { foundElement, wanted } = await find(
    lane,
    '*New|4410/Printer jams/Rosa|4412/VPN drops/Jim; Waiting|4398/New laptop/Rosa; Solved|4377/Reset password/Ute',
    'New|4415/Slow network/Jim|4419/Scanner jams/Ute; *Waiting|4398/New laptop/Rosa|4412/VPN drops/Jim; Solved|4410/Printer jams/Rosa',
  );
  expect(foundElement).toBe(wanted);
});

/**
 * An icon without any text, so buttons that contain one differ by the path of the drawing.
 */
const drawing = (path: string) => `<svg width="16" height="16" viewBox="0 0 24 24"><path d="${path}"/></svg>`;
/**
 * Cases in which the row still exists, though its place or details differ. The boat shows what
 * counts more: Northern Star has gone from A 4 to C 12 and Albatross has A 4, yet the name is
 * followed and not the berth. `foot` is HTML below the list, used for a button that could be
 * mistaken for one in a row.
 */
const found: [name: string, draw: Draw, before: string, after: string, foot?: string][] = [
  [
    'one of two icons, after another row has gone',
    ([name]) =>
      `<p><b>${name}</b> <button class="icon">${drawing('M3 17v4h4L20 8z')}</button><button class="icon" $>${drawing('M3 6h18l-2 15H5z')}</button></p>`,
    'Lamp; *Chair; Desk',
    '*Chair; Desk',
  ],
  [
    'a button that another one below the list is called nearly like',
    line,
    '*Pie|three stars|€ 7; Soup|five stars|€ 5; Fish|four stars|€ 12',
    '*Pie|three stars|€ 8; Soup|five stars|€ 5; Fish|four stars|€ 12',
    '<button>Open another</button>',
  ],
  [
    'a boat whose berth another one has now',
    line,
    'A 3|Seagull|until Sunday; *A 4|Northern Star|until Sunday; B 1|Old Tom|until Monday',
    'A 4|Albatross|until Sunday; B 1|Old Tom|until Friday; A 3|Seagull|until Sunday; *C 12|Northern Star|until Tuesday',
  ],
  [
    'one in a line that says several things',
    ([text]) => `<p>${text} <button $>Call</button></p>`,
    'Ann Bell, +44 20 1100, Home; *Kay Lind, +44 20 2200, Mobile',
    '*Kay Lind, +44 20 2255, Mobile; Ann Bell, +44 20 1100, Home',
  ],
  [
    'a box to tick whose label says more than its name',
    cells =>
      `<label><input type="radio" name="place" $>${cells.map(cell => `<span>${cell}</span>`).join('')}</label>`,
    'Home|Hill Road 4, York|free; *Office|Main Street 10, York|free',
    'Home|Hill Road 4, York|€ 2; Station|Open day and night|free; *Office|Main Street 10, York|€ 2',
  ],
  [
    'an icon beside fields only',
    cells =>
      `<div class="line">${cells.map((cell, at) => `<input value="${cell}" aria-label="Field ${at}">`).join('')}<button aria-label="Remove" $>${drawing('M3 6h18')}</button></div>`,
    'Ann Bell|0151 2233|doctor; *Kay Lind|0151 2244|son; Tom Reed|07121 88|daughter',
    'Ann Bell|0151 2233|doctor; Ivo Marsh|07121 500|nurse; *Kay Lind|0170 9090|son; Tom Reed|07121 88|daughter',
  ],
];
test.each(found)('Found again: %s', async (_, draw, before, after, foot) => {
  const { foundElement, wanted } = await find(draw, before, after, foot);
  expect(foundElement).toBe(wanted);
});

test('A button below the cards of a list is found where nothing has changed', async () => {
  // `Measure, Ann, Low` is split at the commas into title, person and rank.
  const card = ([title, by, rank]: readonly string[]) =>
    `<div><span class="t">${title}</span><small><span class="w">${by}</span> · <span class="p">${rank}</span></small></div>`;
  // The form comes after the cards and before the footer, so its button belongs to the list and to
  // no card.
  const list = (name: string, cards: readonly string[], form = '') =>
    `<div><div>${name}</div>${cards.map(each => card(each.split(', '))).join('')}${form}<footer><button>+ Add card</button></footer></div>`;
  document.body.innerHTML = [
    list('To do', ['Measure, Ann, Low', 'Order boxes, Ben, High']),
    list(
      'In progress',
      ['Choose a carrier, Ben, Low', 'Floor plan, Chloe, High'],
      '<form><div></div><div><button type="submit">Add</button></div></form>',
    ),
    list('Done', ['Sign the lease, Ann, Low']),
  ].join('');
  const add = document.querySelector('[type=submit]')!;
  // Nothing changes between the two calls. Cards that look like rows must not make the finder
  // reject a button that is just below them.
  expect((await replay(record(add))).foundElement).toBe(add);
});

test('A lesson is found on the day that it has moved to', async () => {
  const lesson = (name: string, time: string) =>
    `<div role="button" tabindex="0" aria-label="${time}, ${name}, Room 1"><div>${name}</div><div>${time}</div></div>`;
  const week = (...days: string[][]) =>
    `<div>${days.map(day => `<div class="day">${day.join('')}</div>`).join('')}</div>`;
  // Both lessons are drawn once and used in both weeks, so they stay exactly the same.
  const [flute, violin] = [lesson('Flute, Leonie', '14:00 – 14:30'), lesson('Violin, Ruth', '15:00 – 15:45')];
  document.body.innerHTML = week([flute, lesson('Piano, Oskar', '14:30 – 15:00')], [violin]);
  // The buttons count through the days: 0 is the flute, 1 the piano and 2 the violin.
  const descriptor = record(document.querySelectorAll('[role=button]')[1]!);
  // The drums take over the piano's old time and place. The piano comes last on the second day,
  // which makes it button 3.
  document.body.innerHTML = week(
    [flute, lesson('Drums, Amir', '14:30 – 15:00')],
    [violin, lesson('Piano, Oskar', '16:00 – 16:30')],
  );
  expect((await replay(descriptor)).foundElement).toBe(document.querySelectorAll('[role=button]')[3]);
});

/**
 * The two inputs have neither name nor label; the marked one is the second, beside the guest.
 */
const match: Draw = ([home, guest, when]) =>
  `<div class="match"><span class="team">${home}</span><input><input $><span class="team">${guest}</span><i>${when}</i></div>`;
/**
 * Three buttons without a difference, of which the last is marked, so its position within the row
 * has to be remembered too.
 */
const film: Draw = ([name]) =>
  `<p><b>${name}</b>${'<button class="star"></button>'.repeat(2)}<button class="star" $></button></p>`;

// Each case has three pages: the recorded one, one that still has the row and one that does not.
// The last one holds bait: Lars has become mate as Pedro was, and the Kestrels play, but as guests
// of Albion.
test.each([
  [
    'a field for each team',
    match,
    'Rovers|Albion|Sat; *Kestrels|Lions|Sat; Owls|Crows|Sun',
    'Owls|Crows|Sun; Foxes|Herons|Sat; Rovers|Albion|Sat; *Kestrels|Lions|Mon',
    'Lions|Owls|Sat; Albion|Kestrels|Sat; Crows|Rovers|Sun',
  ],
  [
    'two ticks of other names',
    ([name, as]: readonly string[]) =>
      `<section><h3>${name}</h3><p>${as}</p><ul><li><label>On board <input type="checkbox"></label></li><li><label>Has eaten <input type="checkbox" $></label></li></ul></section>`,
    'Marta|cook; *Pedro|mate; Ada|cook',
    'Ada|mate; *Pedro|captain; Lars|cook; Marta|cook',
    'Marta|cook; Lars|mate; Ada|cook',
  ],
  [
    'three stars',
    film,
    'The Long Road; *Two Owls; Harbour',
    'Winter; The Long Road; Harbour; *Two Owls',
    'The Long Road; Paper Moon; Harbour',
  ],
] as const)(
  'Of several in each row, the same is found in its row only: %s',
  async (_, draw, before, after, without) => {
    const { foundElement, wanted } = await find(draw, before, after);
    expect(foundElement).toBe(wanted);
    // Calling `find` again records anew from `before`, so the first search cannot influence the
    // second.
    expect((await find(draw, before, without)).foundElement).toBeUndefined();
  },
);

test('A patient comes at another time, too, and a course is chosen by its time', async () => {
  // Minka goes from 10:15 to 11:00, and Bella now has 10:15. The name and `Cat` remain, so the row
  // is followed to its new time.
  const patients = await find(
    line,
    '10:00|Bella|Dog|Teeth; *10:15|Minka|Cat|Teeth; 10:30|Rocky|Dog|Paw',
    '10:00|Rocky|Dog|Check; 10:15|Bella|Dog|Check; *11:00|Minka|Cat|Check',
  );
  expect(patients.foundElement).toBe(patients.wanted);
  // Pilates is still there, but at 10:00 instead of 17:00 and with other places left. That is a
  // different course to book, so nothing may be found.
  const courses = await find(
    line,
    '16:00|Yoga|3 places; *17:00|Pilates|1 place; 18:00|Boxing|8 places',
    '09:00|Yoga|3 places; 10:00|Pilates|6 places; 11:00|Boxing|2 places',
  );
  expect(courses.foundElement).toBeUndefined();
});

test.each([
  [
    'a line that ends elsewhere',
    line,
    'Line 4|North Harbour; *Line 12|Old Market; Line 31|City Zoo',
    'Line 4|City Zoo; Line 12|North Harbour; Line 31|Old Market',
  ],
  [
    'a group that somebody else leads',
    ([group, leader]: readonly string[]) =>
      `<p><span>${group}</span> <span>${leader}</span> <button $>Delete</button></p>`,
    'Group 1|Ida Fell; *Group 3|Jon Oker; Group 4|Kim Poe',
    'Group 1|Ida Fell; Group 3|Lea Dorn; Group 4|Kim Poe; Group 5|Jon Oker',
  ],
] as const)('What has a number is not looked for by its details: %s', async (_, draw, before, after) => {
  expect((await find(draw, before, after)).foundElement).toBeUndefined();
});

test('A free hour of this week is none of the next one', async () => {
  // Draws three days as columns and three hours as rows. The empty first heading keeps the days
  // above their buttons, which are alike and take their meaning from row and column.
  const week = (...days: string[]) => {
    const row = (hour: string) => `<tr><th>${hour}</th>${'<td><button>free</button></td>'.repeat(3)}</tr>`;
    document.body.innerHTML = `<table><tr><th></th>${days.map(day => `<th>${day}</th>`).join('')}</tr>${['09:00', '09:30', '10:00'].map(row).join('')}</table>`;
    return document.querySelectorAll('button');
  };
  // Buttons count row by row, three to a row, so index 4 is 09:30 on Tue 5 May.
  const descriptor = record(week('Mon 4 May', 'Tue 5 May', 'Wed 6 May')[4]!);
  const shifted = week('Tue 5 May', 'Wed 6 May', 'Thu 7 May');
  // The same Tuesday is the first column now, so 09:30 on that day has index 3. Index 4 would be
  // Wednesday.
  expect((await replay(descriptor)).foundElement).toBe(shifted[3]);
  // Weekday, hour and column are as they were, but the dates are a week later.
  week('Mon 11 May', 'Tue 12 May', 'Wed 13 May');
  expect((await replay(descriptor)).foundElement).toBeUndefined();
});

/**
 * `id` and `name` count the lines: the second one is `q1`, whatever it is for.
 */
const order: Draw = ([name, note], at) =>
  `<p><label for="q${at}">${name}</label> <small>${note}</small> <input id="q${at}" name="q${at}" $></p>`;
/**
 * The expression keeps the first letter of each word, so `Tom Reed` gives `TR`. The full name is
 * also in the label of the button.
 */
const guest: Draw = ([name = '', answer]) =>
  `<span class="chip"><span>${name.replace(/(\w)\w* ?/g, '$1')}</span>${name} <i>${answer}</i><button class="chip__x" aria-label="Remove ${name}" $>${drawing('M18 6L6 18M6 6l12 12')}</button></span>`;

test.each([
  [
    'a field whose name only counts the lines',
    order,
    'Plates|tin; *Glasses|new; Lamps|red',
    'Lamps|red; Ropes|new',
  ],
  [
    'a button that says whom it removes',
    guest,
    'Ida Voss|yes; *Tom Reed|no answer; Leo Blanc|yes',
    'Leo Blanc|no; Ada Petit|no answer',
  ],
] as const)(
  'Whoever has the place of another one is not taken for it: %s',
  async (_, draw, before, others) => {
    // Splitting `Plates|tin; *Glasses|new` at stars and bars gives `Plates`, `tin; ` and
    // `Glasses`, so index 2 is the wanted name. This works as long as the star is on the second
    // row and the first has two cells. The wanted one is added at the end with another note, so
    // neither place nor note leads to it.
    const { foundElement, wanted } = await find(draw, before, `${others}; *${before.split(/[*|]/)[2]}|yes`);
    expect(foundElement).toBe(wanted);
    // Now it is missing, and Ropes has both its old `q1` and its note `new`; in the other case Ada
    // Petit has Tom Reed's place and answer.
    expect((await find(draw, before, others)).foundElement).toBeUndefined();
  },
);
