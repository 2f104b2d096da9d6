/*
 * Drives the step search in an opened trainer window as a person would, by clicks and keys, and
 * waits for what the window shows. One test follows the results into a collapsed flow and back,
 * the other reads the marked text.
 */
import { expect, test, vi } from 'vitest';
import { click, press, type } from '../../../../test/page/person.ts';
import { named, namedFlow, openTrainer, readList } from '../../../../test/page/trainer-window.tsx';

test('a search leads into a collapsed flow, which opens first', async () => {
  const { place } = await openTrainer({ test: [named('pear', 'plum'), namedFlow('F', 'fig', 'pear 2')] });
  const results = () => place.querySelector('search [role=status]')?.textContent;
  await click('Find steps');
  await type('PEAR');
  await vi.waitFor(() => expect(results()).toBe('1 of 2'));
  // This press only unfolds the flow, so the count stays at the first result; the second press
  // moves on.
  await press('Enter');
  await vi.waitFor(() => expect(readList(place)).toBe('| pear plum F( fig pear 2 )'));
  expect(results()).toBe('1 of 2');
  await press('Enter');
  await vi.waitFor(() => expect(results()).toBe('2 of 2'));
  await press('Shift+Enter');
  await vi.waitFor(() => expect(results()).toBe('1 of 2'));
  await press('Escape');
  await vi.waitFor(() => expect(place.querySelector('search')).toBeNull());
});

test('what is found is marked, whatever letters stand before it', async () => {
  // Each İ becomes two characters in lower case, which would shift the mark by three.
  await openTrainer({ test: [named('İİİ pear')] });
  await click('Find steps');
  await type('Pear');
  const marked = () => [...(CSS.highlights.get('step-search') ?? [])].map(String);
  await vi.waitFor(() => expect(marked()).toEqual(['pear']));
});
