import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { click, control, press, type } from '../../../test/page/person.ts';
import { show } from '../../../test/page/show.tsx';
import { VariableContext } from '../variables/variable-autocomplete.tsx';
import { ExpandableCard } from './frame/expandable-card.tsx';
import { type FieldDef, KeyValueTable, type TableRow } from './key-value-table/key-value-table.tsx';

test('a folded card has no body, and opens with a new one', async () => {
  const chosen = vi.fn();
  const place = await show(
    <ExpandableCard
      initiallyCollapsed
      isCardHeaderClickable
      renderTitle={isOpen => <h2>{isOpen ? 'open' : 'closed'}</h2>}
      moreActionsOptions={[{ key: 'a', label: 'Act', onClick: chosen }]}
      content={<input aria-label="Inside" />}
    />,
  );
  const isClosed = () => vi.waitFor(() => expect(place.querySelector('input')).toBeNull());
  await isClosed();
  await click(place.querySelector('h2')!);
  await click('Inside');
  await type('lost');
  await click('More actions');
  await click('Close');
  await isClosed();
  await click('Show more');
  expect(await control('Inside')).toHaveProperty('value', '');
  await click('More actions');
  await click('Act');
  expect(chosen).toHaveBeenCalledOnce();
  expect(place.querySelector('h2')!.textContent).toBe('open');
});

const columns: FieldDef[] = [
  { name: 'Sent', key: 'disabled', type: 'inverted-checkbox' },
  { name: 'Name', key: 'key' },
  { name: 'Value', key: 'value', variableAutosuggest: true },
];

let rows: TableRow[] = [];
function Fields() {
  const [current, setRows] = useState<TableRow[]>([{ key: 'a', value: '1' }]);
  rows = current;
  return (
    <VariableContext value={['user.name']}>
      <KeyValueTable
        ariaLabel="Fields"
        fieldDefs={columns}
        rows={current}
        onChange={setRows}
        rowAriaLabel={({ key }) => `Field ${key}`}
      />
    </VariableContext>
  );
}

test('rows are added by typing, completed with variables, switched off and removed', async () => {
  await show(<Fields />);
  const has = (expected: TableRow[]) => vi.waitFor(() => expect(rows).toEqual(expected));
  await click('Name');
  await type('b');
  await type('c');
  await press('Tab');
  await type('{{@u');
  await press('Enter');
  await has([
    { key: 'a', value: '1' },
    { key: 'bc', value: '{{@user.name}}' },
  ]);
  await click('Sent');
  await has([
    { key: 'a', value: '1' },
    { key: 'bc', value: '{{@user.name}}', disabled: true },
  ]);
  await click('Delete Field a');
  await has([{ key: 'bc', value: '{{@user.name}}', disabled: true }]);
});
