/*
 * Checks which names are offered at a cursor inside a line: the text behind the cursor must not
 * count, and an unknown name before the dot brings all names.
 */
import { expect, test } from 'vitest';
import { completersOf } from './schema-completers.ts';

const schema = new Map([
  ['orders', ['id', 'total']],
  ['customers', ['name']],
]);

test.each([
  ['SELECT ', 'orders customers id total name'],
  ['SELECT orders.', 'id total'],
  ['SELECT "customers".na', 'name'],
  ['SELECT o.', 'orders customers id total name'],
])('behind %s', (line, offered) => {
  const [completer] = completersOf(schema, 'table');
  const session = { getLine: () => `${line} FROM orders` };
  const position = { row: 0, column: line.length };
  let names: string[] = [];
  // `done` is called synchronously, so `names` is filled before it is compared.
  completer!.getCompletions({} as never, session as never, position, '', (_, found) => {
    names = found.map(({ value }) => value!);
  });
  expect(names.join(' ')).toBe(offered);
});
