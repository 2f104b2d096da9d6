import { memo, type ReactNode, useCallback, useRef } from 'react';
import { IconButton } from '../../kit/buttons.tsx';
import { SelectInput } from '../../kit/select-input.tsx';
import { CheckboxInput } from '../../kit/toggles.tsx';
import type { SelectOption } from '../../kit/types.ts';
import { stringify } from '../../kit/values.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { ReferenceInput } from '../../variables/reference-input.tsx';
import styles from './key-value-table.module.css';

/** What else it has is told by the columns. */
export interface TableRow {
  name?: string;
  default_value?: string | null;
  [field: string]: unknown;
}

/** A column. Keep the list of them the same from one drawing to the next: then only changed rows are drawn. */
export interface FieldDef {
  /** Title of the column, and what its cells are called without `ariaLabel`. */
  name: string;
  /** The field of the row. */
  key: string;
  type?: 'text' | 'inverted-checkbox' | 'select' | 'custom';
  options?: readonly SelectOption[];
  /** Of a choice that a row has not made. */
  defaultValue?: string;
  render?: (cell: CellProps) => ReactNode;
  variableAutosuggest?: boolean;
  ariaLabel?: string;
  className?: string | undefined;
  /** As CSS; columns without it share what is left. */
  width?: string;
}

export interface CellProps {
  def: FieldDef;
  row: TableRow;
  /** Counts the rows; one more than there are is the empty row at the end. */
  index: number;
  change: (fields: TableRow) => void;
  placeholder?: string | undefined;
}

interface KeyValueTableProps {
  rows: readonly TableRow[];
  onChange: (rows: TableRow[]) => void;
  fieldDefs: readonly FieldDef[];
  ariaLabel: string;
  /** In the empty row, which becomes a row of its own with the first letter. */
  emptyPlaceholder?: string;
  /** Rows above that can only be read. */
  extraRowsTop?: ReactNode;
  rowAriaLabel?: (row: TableRow) => string;
  hideAddRow?: boolean;
  /** In place of leaving the row out of `onChange`. */
  onRemove?: (index: number) => void;
  /** Where there are no rows and none can be begun here. */
  empty?: ReactNode;
}

const noRow: TableRow = {};

/** Rows of named values that are edited in place. */
export function KeyValueTable({
  rows,
  onChange,
  fieldDefs,
  ariaLabel,
  emptyPlaceholder,
  extraRowsTop,
  rowAriaLabel,
  hideAddRow = false,
  onRemove,
  empty,
}: KeyValueTableProps) {
  const text = useText('common');
  const latest = useRef({ rows, onChange, onRemove });
  latest.current = { rows, onChange, onRemove };
  const change = useCallback((index: number, fields: TableRow) => {
    const next = [...latest.current.rows];
    next[index] = { ...next[index], ...fields };
    latest.current.rows = next;
    latest.current.onChange(next);
  }, []);
  const remove = useCallback((index: number) => {
    const { rows, onChange, onRemove } = latest.current;
    if (onRemove) onRemove(index);
    else onChange(rows.toSpliced(index, 1));
  }, []);

  const shown = hideAddRow ? rows : [...rows, noRow];
  return (
    <table className={styles.table} aria-label={ariaLabel}>
      <thead>
        <tr>
          {fieldDefs.map(({ key, name, type, width }) => (
            <th key={key} scope="col" style={{ width: type === 'inverted-checkbox' ? 32 : width }}>
              <span className={type === 'inverted-checkbox' ? 'visually-hidden' : undefined}>{name}</span>
            </th>
          ))}
          <td className={styles.remove} />
        </tr>
      </thead>
      <tbody>
        {extraRowsTop}
        {shown.map((row, index) => {
          const isNew = row === noRow;
          return (
            <Row
              // biome-ignore lint/suspicious/noArrayIndexKey: rows have no name of their own, and the focus stays
              key={index}
              {...{ fieldDefs, row, index, isNew, change, remove }}
              label={isNew ? text('table.row.new') : rowAriaLabel?.(row)}
              placeholder={isNew ? emptyPlaceholder : undefined}
            />
          );
        })}
        {!shown.length && empty && (
          <tr>
            <td colSpan={fieldDefs.length + 1} className={styles.empty}>
              {empty}
            </td>
          </tr>
        )}
      </tbody>
    </table>
  );
}

interface RowProps {
  fieldDefs: readonly FieldDef[];
  row: TableRow;
  index: number;
  change: (index: number, fields: TableRow) => void;
  remove: (index: number) => void;
  isNew: boolean;
  label?: string | undefined;
  placeholder?: string | undefined;
}

const Row = memo(function Row({
  fieldDefs,
  row,
  index,
  change,
  remove,
  isNew,
  label,
  placeholder,
}: RowProps) {
  const text = useText('common');
  const firstText = fieldDefs.findIndex(({ type }) => !type || type === 'text');
  return (
    <tr aria-label={label} className={row.disabled ? styles.off : undefined}>
      {fieldDefs.map((def, at) => (
        <td key={def.key} className={def.className}>
          {!(isNew && def.type === 'inverted-checkbox') && (
            <Cell
              {...{ def, row, index }}
              change={fields => change(index, fields)}
              placeholder={at === firstText ? placeholder : undefined}
            />
          )}
        </td>
      ))}
      <td className={styles.remove}>
        {!isNew && (
          <IconButton
            iconName="delete"
            size="sm"
            ariaLabel={text('table.row.delete', { item: label ?? index + 1 })}
            onClick={() => remove(index)}
          />
        )}
      </td>
    </tr>
  );
});

const Cell = (cell: CellProps) => cells[cell.def.type ?? 'text'](cell);

const cells: Record<NonNullable<FieldDef['type']>, (cell: CellProps) => ReactNode> = {
  'inverted-checkbox': ({ def, row, change }) => (
    <CheckboxInput
      ariaLabel={nameOf(def)}
      checked={!row[def.key]}
      // Absent is the usual state: switching off and on again leaves no trace.
      onChange={isOn => change({ [def.key]: isOn ? undefined : true })}
    />
  ),
  select: ({ def, row, change }) => {
    const chosen = row[def.key] ?? def.defaultValue;
    return (
      <SelectInput
        ariaLabel={nameOf(def)}
        options={def.options ?? []}
        value={def.options?.find(({ value }) => value === chosen)}
        onChange={({ value }) => change({ [def.key]: value })}
        className={styles.select}
      />
    );
  },
  text: ({ def, row, change, placeholder }) => (
    <ReferenceInput
      quiet
      ariaLabel={nameOf(def)}
      placeholder={placeholder}
      offersVariables={def.variableAutosuggest ?? false}
      value={stringify(row[def.key])}
      onChange={value => change({ [def.key]: value })}
    />
  ),
  custom: cell => cell.def.render?.(cell),
};

const nameOf = ({ ariaLabel, name }: FieldDef) => ariaLabel ?? name;
