/*
 * Picks the third button of a list and expects every row to be offered, in document order, with
 * only the third one marked as chosen.
 */
import { afterEach, expect, test } from 'vitest';
import { searchSelector } from '../records/element-description.ts';
import { getSelectionRepeats } from './selection-repeats.ts';

afterEach(() => document.body.replaceChildren());

// Forty rows bring paths with two digits: sorted as plain text, "li[10]" would come before "li[2]"
// and the chosen one would be in the wrong place. The list without classes leaves only structure
// and text to go by.
test.each([
  ['a list', 5, (name: string) => `<li class="row"><b>${name}</b> <button>Edit</button></li>`],
  ['a long list', 40, (name: string) => `<li class="row"><b>${name}</b> <button>Edit</button></li>`],
  ['a list without classes', 5, (name: string) => `<li>${name} <button>Edit</button></li>`],
])('Whoever picks an element of %s is offered all that are like it', async (_, count, row) => {
  const names = Array.from({ length: count }, (_each, at) => `Guest ${at}`);
  document.body.innerHTML = `<ul>${names.map(row).join('')}</ul>`;
  const search = searchSelector(document.querySelectorAll('button')[2]!);
  const repeats = await getSelectionRepeats(search.chosenGroupSelectorCandidate!.selector);
  expect(repeats.map(({ chosen }) => chosen)).toEqual(names.map((_each, at) => at === 2));
  expect(repeats.map(({ targetSelector }) => targetSelector.text)).toEqual(names.map(() => 'Edit'));
});
