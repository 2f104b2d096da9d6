/*
 * Records an element in one state of a list, shows another state and checks what the replay makes
 * of it: the element of the same row, or nothing. Each kind of list brings three states: `before`,
 * `there` with the row still in it, and `gone` without it. The later tests turn the direction
 * round, take away recorded signs, ask for the most similar row and let a stripped selector learn
 * its signs again.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { findMostSimilar, learnRow } from './index.ts';
import { furtherLists, type ListKind, lists, looseLists, showList } from './testing/lists.ts';
import { record, replay } from './testing/record-and-replay.ts';

/** What says the time of just now is taken for a clock. */
beforeEach(() => {
  // Only `Date` stands still, so timers go on running while a replay is awaited. Months count from
  // 0, which makes this the 4th of March, 15:30 local time.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 4, 15, 30) });
});
afterEach(() => {
  vi.useRealTimers();
  document.body.replaceChildren();
});

/** Recorded in the list as it was, and looked for in what became of it. */
async function find(kind: ListKind, after: readonly string[], signs = {}) {
  // The recording has to be finished before the second list is shown, since it must know nothing
  // of the later data.
  const descriptor = record(showList(kind, kind.before)!);
  // A sign given as undefined overwrites the recorded one, which is how a test takes signs away.
  Object.assign(descriptor.selector, signs);
  const expected = showList(kind, after);
  const { foundElement } = await replay(descriptor);
  return { foundElement, expected };
}

describe('With other data than yesterday, the element of a row is found in that row or not at all, among', () => {
  test.each(Object.entries({ ...lists, ...furtherLists, ...looseLists }))('%s', async (_name, kind) => {
    const there = await find(kind, kind.there);
    expect(there.foundElement).toBe(there.expected);
    expect((await find(kind, kind.gone)).foundElement).toBeUndefined();
  });
});

// Here the two states change places: recorded in `there`, looked for in `before`.
test('So it is when a list goes back to what it was', async () => {
  const missed: string[] = [];
  for (const [name, { there, before, ...kind }] of Object.entries({
    ...lists,
    ...furtherLists,
    ...looseLists,
  })) {
    const { foundElement, expected } = await find({ ...kind, before: there, there }, before);
    // Finding nothing is tolerated and collected by name, but an element of another row fails at
    // once.
    if (foundElement) expect(foundElement, name).toBe(expected);
    else missed.push(name);
  }
  // In the longer list nobody else has the row or the address, and one number less tells them. Nobody moves to a taken seat.
  expect(missed).toEqual([
    'seats at a price',
    'rules of a wall against strangers',
    'passengers, one of whom changes to another seat',
  ]);
});

test.each([
  'users of one role in one town',
  'backup files, of which four are kept',
  'flights of one airline',
  'cards of a board with a menu',
  'bills in a grid of boxes',
  'ticks with their words behind them',
  'articles of two lines without a box around them',
  'the only card',
])('So it is for steps that were recorded without the name of their row: %s', async name => {
  const kind = { ...lists, ...looseLists }[name]!;
  // Laid over the recorded selector by `find`, these blank the signs that tell of the row and its
  // surroundings.
  const earlier = {
    own_row: undefined,
    row_linkage: undefined,
    lone_row: undefined,
    value_of: undefined,
    stands_by: undefined,
    bystanders: undefined,
    page_language: undefined,
  };
  const there = await find(kind, kind.there, earlier);
  expect(there.foundElement).toBe(there.expected);
  expect((await find(kind, kind.gone, earlier)).foundElement).toBeUndefined();
});

test('Who is missed hears which row is the most similar', () => {
  const kind = lists['users of one role in one town']!;
  const { selector } = record(showList(kind, kind.before)!);
  showList(kind, kind.gone);
  // The recorded row is gone from the page by now, so the answer is the same button in the row of
  // somebody else.
  expect(findMostSimilar(selector, document)).toMatchObject({
    selector: { text: 'Delete' },
    row: 'Hugo Weiss',
  });
});

test('Steps of earlier versions learn the name of their row where nothing has changed, and from no other row', () => {
  const untold: string[] = [];
  for (const [name, kind] of Object.entries({ ...lists, ...furtherLists, ...looseLists })) {
    // Within this loop `find` is the rest of the descriptor and hides the function of that name.
    const { selector, ...find } = record(showList(kind, kind.before)!);
    const {
      own_row,
      row_linkage: _,
      lone_row,
      stands_by,
      own_column: __,
      page_language: ___,
      ...earlier
    } = selector;
    // Yields what was learned, or undefined when nothing stands at the recorded path or the
    // element there teaches nothing. Whenever something is learned, the element must be the one
    // that the list expects.
    const learnFrom = (list: readonly string[]) => {
      const expected = showList(kind, list);
      // The bare XPath leads to whatever stands at the old place now, which may well be part of
      // another row.
      const present = document.evaluate(earlier.xpath!, document, null, XPathResult.FIRST_ORDERED_NODE_TYPE);
      const element = present.singleNodeValue as Element | null;
      const learned = element && learnRow({ ...find, selector: earlier }, element);
      if (learned) expect(element, name).toBe(expected);
      return learned ?? undefined;
    };
    // Without the row in the list, anything learned would be the name of somebody else.
    expect(learnFrom(kind.gone), name).toBeUndefined();
    // Both outcomes are fine here; the check inside `learnFrom` only forbids learning from a wrong
    // row.
    learnFrom(kind.there);
    const learned = learnFrom(kind.before);
    // In the unchanged list, what is learned has to equal the very signs that were taken out of
    // the selector above.
    if (learned)
      expect([learned.own_row, learned.lone_row, learned.stands_by]).toEqual([own_row, lone_row, stands_by]);
    else untold.push(name);
  }
  // Nothing that was recorded around these names their rows.
  expect(untold).toEqual([
    'people whose names are written in fields',
    'settings below each other',
    'lines of a form',
    'faces to follow',
    'pictures, some of them with a badge',
    'drafts that only their codes tell',
    'orders of two rows',
    'offices of each country',
    'rooms with two prices',
    'recordings that only their addresses tell',
    'chats that are pressed as a whole',
    'orders that open, and say how they are',
    'parts of a form that open, and say in one text how they are',
    'films in links that count them',
    'notes about what has happened',
    'mails that are read out as a whole',
    'numbered lines whose names are written in fields',
    'rows that are components',
    'rows that are components, each with its buttons in a further one',
    'people, each in two rows of a table',
    'colours without a word',
    'orders, each in two rows of a table that are built alike',
    'rooms in three lines of boxes each',
    'ideas, each under a heading, with nothing around them',
    'lines of a bill that are written in fields, which only their columns name',
    'seats to choose',
  ]);
});
