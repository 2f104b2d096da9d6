/*
 * Renders variable rows with their initial value and an editable current one. It keeps no values
 * itself: leaving or restoring a field hands the parent a new list in which that one row is
 * replaced. The filter only narrows what is displayed, so positions and callbacks keep referring
 * to the full list.
 */
import { DataTable, type TableColumn } from '../../kit/data-table.tsx';
import { Icon } from '../../kit/icon.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { RestorableField } from '../../variables/restorable-field.tsx';
import styles from './variables.module.css';

export interface VariableRow {
  /** With its namespaces. */
  name: string;
  /**
   * This is the name that is displayed and that the filter searches.
   */
  humanizedName: string;
  /** Before the first step. */
  value: string;
  /** Where that comes from: in a word, and more exactly. */
  source?: string;
  sourceDetails?: string[];
  /** What counts in this session; empty where the initial value does. */
  currentValue: string;
  /** The current value is not the user's to choose. */
  disabled?: boolean;
}

interface VariablesTableProps {
  variablesList: readonly VariableRow[];
  /** Only rows whose name has it. */
  variableNameFilterValue?: string;
  defaultPageSize?: number;
  /**
   * The list includes the rows that the filter hides, in the same order, so it can be compared
   * with the previous one by position.
   */
  onCurrentValueChange: (list: VariableRow[]) => void;
}

/** Stands inside a form, whose fields hold what is being typed. */
export function VariablesTable({
  variablesList,
  variableNameFilterValue = '',
  defaultPageSize,
  onCurrentValueChange,
}: VariablesTableProps) {
  const text = useText('variables');
  // The row is found by identity and the others are passed on as the same objects. An empty string
  // stands for going back to the initial value.
  const setCurrentValue = (changed: VariableRow, currentValue: string) =>
    onCurrentValueChange(variablesList.map(row => (row === changed ? { ...row, currentValue } : row)));

  const columns: TableColumn<VariableRow>[] = [
    {
      key: 'name',
      label: text('variables.table.name.label'),
      render: ({ humanizedName }) => <code className={styles.name}>{humanizedName}</code>,
    },
    {
      key: 'value',
      label: text('variables.table.initial.value.label'),
      render: row => <InitialValue {...row} />,
    },
    {
      key: 'currentValue',
      label: text('variables.table.current.value.label'),
      render: row => {
        // The position is that in the unfiltered list. If b is third, its field stays
        // variables.2.currentValue even when the filter leaves it as the only row. Counting
        // displayed rows would tie text held by the form to another variable.
        const name = `variables.${variablesList.indexOf(row)}.currentValue`;
        return (
          <RestorableField
            fullWidth
            name={name}
            ariaLabel={name}
            initialValue={row.currentValue}
            disabled={row.disabled ?? false}
            label={text('restore.initial.button')}
            placeholder={text('variables.table.default.placeholder', { defaultValue: row.value })}
            onBlur={value => setCurrentValue(row, value)}
            onRestore={() => setCurrentValue(row, '')}
          />
        );
      },
    },
  ];
  // The filter distinguishes upper and lower case, and an empty one matches every row. Rows are
  // keyed by the full name rather than the displayed one.
  return (
    <DataTable
      ariaLabel={text('view.title')}
      rows={variablesList.filter(({ humanizedName }) => humanizedName.includes(variableNameFilterValue))}
      keyOf={({ name }) => name}
      columns={columns}
      defaultPageSize={defaultPageSize}
      empty={text('variables.table.empty.filter')}
    />
  );
}

/**
 * The details sit in the icon's tooltip, one per line, and are joined by commas for screen
 * readers. Without a source neither label nor icon appears.
 */
function InitialValue({ value, source, sourceDetails = [] }: VariableRow) {
  return (
    <div className={styles.initial}>
      <span>{value}</span>
      {source && (
        <small>
          {source}
          {sourceDetails.length > 0 && (
            <Icon
              name="info"
              size="xs"
              ariaLabel={sourceDetails.join(', ')}
              tooltipPlacement="right"
              tooltip={sourceDetails.map(line => <div key={line}>{line}</div>)}
            />
          )}
        </small>
      )}
    </div>
  );
}
