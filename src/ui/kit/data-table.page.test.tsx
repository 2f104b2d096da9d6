/*
 * Takes a table of three rows, two to a page, through its buttons and checkboxes and compares the
 * text and the selection after each step. The steps build on each other, so their order matters.
 */
import { expect, test, vi } from 'vitest';
import { click, control } from '../../../test/page/person.ts';
import { show } from '../../../test/page/show.tsx';
import { DataTable } from './data-table.tsx';
import { useCheckboxTableSelection } from './use-checkbox-table-selection.ts';

const rows = ['a', 'b', 'c'].map(_id => ({ _id }));
/**
 * Set again on each render, so that the test can read the hook's state from outside the component.
 */
let selection: ReturnType<typeof useCheckboxTableSelection>;

function Letters() {
  selection = useCheckboxTableSelection();
  const letter = {
    key: 'letter',
    label: 'Letter',
    // With the index in the text, `c2` proves that counting goes on across pages.
    render: ({ _id }: { _id: string }, at: number) => _id + at,
  };
  return (
    <DataTable
      ariaLabel="Letters"
      rows={rows}
      keyOf={({ _id }) => _id}
      columns={[letter]}
      defaultPageSize={2}
      selection={selection}
    />
  );
}

test('a table shows its rows by pages, and its ticks count on all of them', async () => {
  const place = await show(<Letters />);
  const shows = (text: string) =>
    vi.waitFor(() => expect(place.querySelector('tbody')?.textContent).toBe(text));
  const ticks = (keys: string[], all: boolean) =>
    vi.waitFor(() => expect([selection.selectedKeys, selection.selectAll]).toEqual([keys, all]));
  await shows('a0b1');
  await click('Select b');
  await click('Select a');
  await ticks(['b', 'a'], false);
  await click('Next page');
  await shows('c2');
  expect(await control('Next page')).toHaveProperty('disabled', true);
  await click('Select c');
  // Ticking the last open row turns `selectAll` on, although the other two are on another page.
  await ticks(['b', 'a', 'c'], true);
  await click('Select c');
  await ticks(['b', 'a'], false);
  await click('Select all rows');
  // Here the keys come in the order of the rows, not in that of the clicks.
  await ticks(['a', 'b', 'c'], true);
  await click('Select all rows');
  await ticks([], false);
});
