/*
 * Shows the variables of the test with a name, an initial value and a current value. Names and
 * initial values are rows of the document, while current values come from the variables context
 * and are looked up by name. Current values that have no row of their own appear above as extra
 * rows without inputs. The table's own add row is hidden, so new rows come through the ref handle.
 * The handle type and the focus helper exported here also serve the table of flow parameters.
 */
import { type Ref, useImperativeHandle, useMemo, useRef } from 'react';
import type { UserDefinedInputVariable } from '../../../../api-tests/document/types.ts';
import { HIDDEN_VALUE } from '../../../../model/page/index.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { type FieldDef, KeyValueTable, type TableRow } from '../../key-value-table/key-value-table.tsx';
import { useApiTestVariables } from '../document/contexts.ts';
import { useDocumentField } from '../document/use-document.ts';
import { NameCell, ValueCell } from './value-cells.tsx';
import styles from './variables.module.css';

/** What the owner of a table of variables can do with it. */
export interface VariableTableOperations {
  addRow: () => void;
}

/** Puts the cursor into the name of the last row, once it is there. */
export const focusLastName = (table: HTMLElement | null): void => {
  // Waits a frame so that React can render the new row first. The first input of the last row is
  // the name, as long as the name stays the first column; a table that is gone or empty is
  // skipped.
  requestAnimationFrame(() => table?.querySelector<HTMLElement>('tbody tr:last-child input')?.focus());
};

/**
 * Shared between renders, so a test without inputs keeps the same empty array.
 */
const none: TableRow[] = [];

/** The variables of the whole test. */
export function TestVariablesTable({ ref }: { ref: Ref<VariableTableOperations> }) {
  const text = useText('apiTestEditor');
  const [inputs = none, setInputs] = useDocumentField<TableRow[]>(['test', 'variables', 'inputs']);
  // Current values can hold names that no input has: with an input a and current values for a and
  // b, b ends up in the extra rows. With no inputs, all of them do.
  const { variableCurrentValues, updateVariable, removeVariable, secretNames } = useApiTestVariables();
  const around = useRef<HTMLDivElement>(null);
  // Renewed on each render, so addRow builds on the inputs of that render.
  useImperativeHandle(ref, () => ({
    addRow: () => {
      setInputs([...inputs, { name: '', default_value: '' }]);
      focusLastName(around.current);
    },
  }));
  const columns = useMemo(
    (): FieldDef[] => [
      {
        name: text('variables.name'),
        key: 'name',
        type: 'custom',
        width: '32%',
        render: ({ row, change, def }) => (
          <NameCell
            ariaLabel={def.name}
            value={row.name ?? ''}
            onWrite={name => {
              // Current values are kept by name, apart from the row, so a rename has to write the
              // value under the new name as well or the renamed row would lose it. Clearing the
              // name copies nothing.
              const current = variableCurrentValues[row.name ?? ''];
              if (current !== undefined && name) updateVariable(name, current);
              change({ name });
            }}
          />
        ),
      },
      {
        name: text('variables.initial'),
        key: 'default_value',
        type: 'custom',
        // Whether a value is secret is decided by the row's name, so a rename can change how this
        // cell is shown.
        render: ({ row, change, def }) => (
          <ValueCell
            ariaLabel={def.name}
            value={row.default_value ?? ''}
            isSecret={secretNames.includes(row.name ?? '')}
            onWrite={value => change({ default_value: value })}
          />
        ),
      },
      {
        name: text('variables.current'),
        key: 'current',
        type: 'custom',
        // An absent current value is passed as empty together with the initial value as fallback.
        // Editing goes to the context and leaves the row in the document alone; without a name
        // there is nothing to store it under.
        render: ({ row: { name = '', default_value }, def }) => (
          <ValueCell
            ariaLabel={def.name}
            value={variableCurrentValues[name] ?? ''}
            fallback={default_value ?? ''}
            disabled={!name}
            isSecret={secretNames.includes(name)}
            onWrite={value => updateVariable(name, value)}
          />
        ),
      },
    ],
    [text, variableCurrentValues, updateVariable, secretNames],
  );
  /** From where the test runs, and from earlier answers: no part of the test. */
  const given = Object.entries(variableCurrentValues).filter(([name]) =>
    inputs.every(input => input.name !== name),
  );
  // In the extra rows a secret is replaced by the hidden marker and gets no title either, since
  // the hover text would otherwise reveal it.
  return (
    <div ref={around} className={styles.table}>
      <KeyValueTable
        hideAddRow
        extraRowsTop={given.map(([name, value]) => (
          <tr key={name} className={styles.given}>
            <td>{name}</td>
            <td />
            <td title={secretNames.includes(name) ? undefined : value}>
              {secretNames.includes(name) ? HIDDEN_VALUE : value}
            </td>
            <td />
          </tr>
        ))}
        ariaLabel={text('variables.accordion.test.variables')}
        fieldDefs={columns}
        rows={inputs}
        onChange={rows => setInputs(rows as UserDefinedInputVariable[])}
        onRemove={removeVariable}
        rowAriaLabel={({ name }) => name || text('variables.unnamed')}
        empty={given.length ? undefined : text('variables.none')}
      />
    </div>
  );
}
