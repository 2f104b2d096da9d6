/*
 * Draws one page of the given rows as a table, with checkboxes if there is a `selection` and with
 * controls for page and page size unless all rows share one page. Page and size are state of the
 * table, while the ticks live in the `selection` of the caller. Through its `tableRef` that object
 * also gets the rows and a way to turn to one of them. Rows appear in the order in which they are
 * passed; nothing here sorts or filters them.
 */
import { type ReactNode, useImperativeHandle, useState } from 'react';
import { useText } from '../shell/texts/use-text.ts';
import { classNames } from './attributes.ts';
import { IconButton } from './buttons.tsx';
import styles from './data-table.module.css';
import { SelectInput } from './select-input.tsx';
import { CheckboxInput } from './toggles.tsx';
import type { TableSelection } from './use-checkbox-table-selection.ts';

const STANDARD_PAGE_SIZE = 25;
const pageSizes = [10, STANDARD_PAGE_SIZE, 50, 100];

/** Below this a table scrolls sideways. */
const smallestColumn = 84;

export interface TableColumn<Row> {
  key: string;
  label: ReactNode;
  /** `index` counts all rows and not only those of the page. */
  render: (row: Row, index: number) => ReactNode;
  /** In pixels; columns without it share what is left. */
  width?: number;
}

interface DataTableProps<Row> {
  rows: readonly Row[];
  /**
   * Must differ for each row: React tells the rows apart by it, and the selection remembers ticks
   * by it, also for rows on other pages.
   */
  keyOf: (row: Row) => string;
  /** What a row is called where its checkbox is read out. */
  nameOf?: (row: Row) => string;
  columns: readonly TableColumn<Row>[];
  /**
   * Values below 1 count as 1. A size that is not among the usual ones is offered in the menu only
   * while it is in use.
   */
  defaultPageSize?: number | undefined;
  /** All rows on one page, which needs nothing to turn it. */
  isOnePage?: boolean;
  selection?: TableSelection;
  /** The user can make columns wider. */
  resizable?: boolean;
  ariaLabel: string;
  /** In place of the rows when there are none. */
  empty?: ReactNode;
}

/** A table that shows its rows page by page. */
export function DataTable<Row extends object>({
  rows,
  keyOf,
  nameOf = keyOf,
  columns,
  defaultPageSize = STANDARD_PAGE_SIZE,
  isOnePage = false,
  selection,
  resizable = false,
  ariaLabel,
  empty,
}: DataTableProps<Row>) {
  const text = useText('common');
  // The default is read on the first render only; after that the size changes through the menu
  // alone.
  const [chosenSize, setPageSize] = useState(Math.max(1, defaultPageSize));
  // At least 1 even without rows, because the page count and `showRow` divide by it.
  const pageSize = isOnePage ? Math.max(1, rows.length) : chosenSize;
  // Counts from 0 and may lie past the last page, which is why the code below works with the
  // limited `page`. The wish itself is kept: with 60 rows at 25 a page, someone on page 2 sees
  // page 0 while a filter leaves 10 rows, and page 2 again when it is lifted.
  const [wantedPage, setPage] = useState(0);
  // Built anew when the rows or the page size change, so that `showRow` never divides by an old
  // size. At 25 a page, index 60 leads to page 2.
  useImperativeHandle(
    selection?.tableRef,
    () => ({ sortedData: rows, showRow: index => setPage(Math.floor(index / pageSize)) }),
    [rows, pageSize],
  );

  // A filter or a deletion can take the page away.
  const page = Math.min(wantedPage, Math.max(0, Math.ceil(rows.length / pageSize) - 1));
  const first = page * pageSize;
  // The last page can be shorter than the others, so the status line takes its end from
  // `shown.length`. Without rows it reads from 0 to 0.
  const shown = rows.slice(first, first + pageSize);

  // Widths of 200, none and none give 200 + 84 + 84 = 368 pixels. The checkbox column is not part
  // of the sum.
  const minWidth = columns.reduce((sum, { width = smallestColumn }) => sum + width, 0);
  return (
    <div className={styles.around}>
      <div className={styles.scrolled}>
        <table
          className={classNames(styles.table, resizable && styles.resizable)}
          style={{ minWidth }}
          aria-label={ariaLabel}
        >
          <thead>
            <tr>
              {selection && (
                <th className={styles.ticks}>
                  <CheckboxInput
                    ariaLabel={text('table.select.all')}
                    checked={selection.selectAll}
                    indeterminate={!selection.selectAll && selection.selectedKeys.length > 0}
                    onChange={selection.toggleAll}
                  />
                </th>
              )}
              {columns.map(({ key, label, width }) => (
                <th key={key} scope="col" style={{ width }}>
                  <div>{label}</div>
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {shown.map((row, at) => {
              const key = keyOf(row);
              return (
                <tr key={key}>
                  {selection && (
                    <td className={styles.ticks}>
                      <CheckboxInput
                        ariaLabel={text('table.select.row', { item: nameOf(row) })}
                        checked={selection.isSelected(key)}
                        onChange={() => selection.toggleSelection(key)}
                      />
                    </td>
                  )}
                  {columns.map(column => (
                    <td key={column.key}>{column.render(row, first + at)}</td>
                  ))}
                </tr>
              );
            })}
          </tbody>
        </table>
        {!rows.length && empty && <p className={styles.empty}>{empty}</p>}
      </div>
      {!isOnePage && (
        <div className={styles.pages}>
          <span>{text('table.page.size')}</span>
          <SelectInput
            autosize
            ariaLabel={text('table.page.size')}
            options={[...new Set([pageSize, ...pageSizes])].sort((a, b) => a - b).map(toOption)}
            value={toOption(pageSize)}
            onChange={({ value }) => {
              // The row that was first on the old page stays in sight: with `first` at 50, a size
              // of 50 leads to page 1 and a size of 10 to page 5.
              setPageSize(value);
              setPage(Math.floor(first / value));
            }}
          />
          <span role="status">
            {text('table.page.rows', {
              first: rows.length && first + 1,
              last: first + shown.length,
              count: rows.length,
            })}
          </span>
          <span className={styles.turn}>
            <IconButton
              iconName="keyboard_arrow_left"
              ariaLabel={text('table.page.previous')}
              disabled={page === 0}
              onClick={() => setPage(page - 1)}
            />
            <IconButton
              iconName="keyboard_arrow_right"
              ariaLabel={text('table.page.next')}
              disabled={first + pageSize >= rows.length}
              onClick={() => setPage(page + 1)}
            />
          </span>
        </div>
      )}
    </div>
  );
}

const toOption = (size: number) => ({ value: size, label: String(size) });
