/*
 * Shows the parameters of one flow with a name, a default and the value used at this position.
 * Names and defaults are stored with the flow, while the values of a position are stored in its
 * flow instance, keyed by parameter name. Renaming or removing a parameter therefore has to update
 * two places in the document, the instances first and then the parameter rows. The owner adds rows
 * through the ref handle.
 */
import { type Ref, useImperativeHandle, useMemo, useRef } from 'react';
import type { ApiFlowInstance } from '../../../../api-tests/document/types.ts';
import {
  removeParameterOverrides,
  renameParameterOverrides,
  setParameterOverride,
} from '../../../../api-tests/flow-operations/flow-parameters.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { type FieldDef, KeyValueTable, type TableRow } from '../../key-value-table/key-value-table.tsx';
import { flowPath, useDocumentField, useEditorDocument } from '../document/use-document.ts';
import { focusLastName, type VariableTableOperations } from './test-variables-table.tsx';
import { NameCell, ValueCell } from './value-cells.tsx';
import styles from './variables.module.css';

interface FlowParametersTableProps {
  /** Position in the test. */
  flowIndex: number;
  hideAddRow?: boolean;
  ref?: Ref<VariableTableOperations>;
}

/**
 * One array for all renders, so a flow without parameters does not get a new default each time.
 */
const none: TableRow[] = [];

/** The parameters of a flow, which all its positions share, with the values of this one. */
export function FlowParametersTable({ flowIndex, hideAddRow = false, ref }: FlowParametersTableProps) {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const [instances = []] = useDocumentField<ApiFlowInstance[]>(['flowInstances']);
  // An index without an instance gives undefined fields instead of throwing, and the table then
  // has no overrides to show.
  const { id, flowReferenceId: flowId = '', flowConfiguration } = instances[flowIndex] ?? {};
  const [parameters = none, setParameters] = useDocumentField<TableRow[]>(flowPath(flowId, 'parameters'));
  const overrides = flowConfiguration?.parameters as Record<string, string> | undefined;
  const around = useRef<HTMLDivElement>(null);
  // Without a dependency list the handle is renewed on each render, so addRow appends to the
  // current parameters and not to an older array.
  useImperativeHandle(ref, () => ({
    addRow: () => {
      setParameters([...parameters, { name: '', default_value: '' }]);
      // The new row is not in the page yet at this point; the helper waits for the next frame
      // before it looks for the input.
      focusLastName(around.current);
    },
  }));
  const columns = useMemo((): FieldDef[] => {
    // Reads the instances when it is called, not when the columns are built, so a change starts
    // from the latest document.
    const change = (next: (before: ApiFlowInstance[]) => ApiFlowInstance[]) =>
      store.write(['flowInstances'], next(store.document.flowInstances));
    return [
      {
        name: text('variables.name'),
        key: 'name',
        type: 'custom',
        width: '32%',
        render: ({ row, change: changeRow, def }) => (
          <NameCell
            ariaLabel={def.name}
            value={row.name ?? ''}
            onWrite={name => {
              const { name: before } = row;
              // Overrides are found by name, so they have to move along with a rename or they
              // would stay behind under the old one. A row that had no name cannot have any,
              // because its value cell is disabled.
              if (before) change(all => renameParameterOverrides(all, flowId, before, name));
              changeRow({ name });
            }}
          />
        ),
      },
      {
        name: text('variables.default'),
        key: 'default_value',
        type: 'custom',
        render: ({ row, change: changeRow, def }) => (
          <ValueCell
            ariaLabel={def.name}
            value={row.default_value ?? ''}
            onWrite={value => changeRow({ default_value: value })}
          />
        ),
      },
      {
        name: text('variables.here'),
        key: 'override',
        type: 'custom',
        // Stays blank while this position has no override. Without a name there is no key to store
        // a value under, hence the disabled cell.
        render: ({ row: { name = '' }, def }) => (
          <ValueCell
            ariaLabel={def.name}
            value={overrides?.[name] ?? ''}
            disabled={!name}
            onWrite={value => change(before => setParameterOverride(before, flowIndex, name, value))}
          />
        ),
      },
    ];
  }, [text, store, flowId, flowIndex, overrides]);
  // The key is the id of the instance: another instance mounts a new table, so unfinished input in
  // a cell does not carry over.
  return (
    <div ref={around} className={styles.table} key={id}>
      <KeyValueTable
        hideAddRow={hideAddRow}
        ariaLabel={text('variables.accordion.flow.parameters')}
        fieldDefs={columns}
        rows={parameters}
        onChange={setParameters}
        onRemove={index => {
          // The name is taken before the row goes, since the overrides can be found by it alone.
          // The call gets the flow's id rather than this position, because the parameter
          // disappears for each position that uses the flow.
          const { name } = parameters[index]!;
          const { flowInstances } = store.document;
          if (name) store.write(['flowInstances'], removeParameterOverrides(flowInstances, flowId, name));
          setParameters(parameters.toSpliced(index, 1));
        }}
        rowAriaLabel={({ name }) => name || text('variables.unnamed')}
        empty={text('variables.parameters.none')}
      />
    </div>
  );
}
