import { useState } from 'react';
import { SecondaryButton } from '../kit/buttons.tsx';
import { ConfirmDeleteDialog } from '../kit/confirm-delete-dialog.tsx';
import { Sample } from '../kit/gallery/gallery.tsx';
import { PasswordField } from '../kit/password-field.tsx';
import { VariableContext } from '../variables/variable-autocomplete.tsx';
import { ExpandableCard } from './frame/expandable-card.tsx';
import { WindowBar, WindowPage } from './frame/window-page.tsx';
import { type FieldDef, KeyValueTable, type TableRow } from './key-value-table/key-value-table.tsx';

const columns: FieldDef[] = [
  { name: 'Sent', key: 'disabled', type: 'inverted-checkbox' },
  { name: 'Name', key: 'key', width: '112px', variableAutosuggest: true },
  { name: 'Value', key: 'value', variableAutosuggest: true },
  {
    name: 'Type',
    key: 'type',
    type: 'select',
    width: '88px',
    defaultValue: 'text',
    options: [
      { value: 'text', label: 'Text' },
      { value: 'file', label: 'File' },
    ],
  },
  { name: 'Description', key: 'description', width: '120px' },
];

export default function Windows() {
  const [rows, setRows] = useState<TableRow[]>([
    { key: 'customer', value: '{{@customer.name}} and {{@customer.city}}, wherever they may be at the time' },
    { key: 'amount', value: '1200', description: 'Without tax' },
    { key: 'discount', value: '15', description: 'Only in June', disabled: true },
  ]);
  const [isAsked, setAsked] = useState(false);
  return (
    <>
      <div style={{ width: 640, height: 420, border: '1px solid var(--line)' }}>
        <WindowPage
          header={
            <WindowBar title="Invoices" note="Changes not saved yet">
              <SecondaryButton label="Delete" onClick={() => setAsked(true)} />
            </WindowBar>
          }
        >
          <ExpandableCard
            renderTitle={() => <h2>Fields</h2>}
            titleContentRight="3 rows"
            moreActionsOptions={[{ key: 'clear', label: 'Clear', onClick: () => setRows([]) }]}
            content={
              <VariableContext value={['customer.name', 'customer.city']}>
                <KeyValueTable
                  ariaLabel="Fields"
                  emptyPlaceholder="Add a field"
                  fieldDefs={columns}
                  rows={rows}
                  onChange={setRows}
                />
              </VariableContext>
            }
          />
          <ExpandableCard
            initiallyCollapsed
            isCardHeaderClickable
            renderTitle={isOpen => <h2>{isOpen ? 'Open' : 'Closed'}</h2>}
            content="What is inside"
          />
        </WindowPage>
      </div>
      <Sample title="Password">
        <PasswordField label="Password" defaultValue="secret" />
      </Sample>
      <ConfirmDeleteDialog
        entityName="Step"
        entityCount={3}
        openDeleteModal={isAsked}
        setOpenDeleteModal={setAsked}
        onConfirm={() => setRows([])}
      />
    </>
  );
}
