import { expect, test } from 'vitest';
import { filterFlows } from './flow-filter.ts';

const flows = [
  { description: 'Log in', labels: [{ name: 'Account' }] },
  { description: 'Delete the account' },
  { labels: [{ name: 'shop' }, {}] },
];

test.each([
  ['', [0, 1, 2]],
  [' ACCOUNT ', [0, 1]],
  ['Label: account', [0]],
  ['label:', [0, 1, 2]],
  ['shop x', []],
])('flows for "%s"', (filter, expected) => {
  expect(filterFlows(flows as never, filter)).toEqual(expected.map(at => flows[at]));
});
