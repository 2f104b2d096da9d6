/*
 * Draws the rows of a result as a virtual table in which each cell is a button. The parent owns
 * the chosen cell: a click or an arrow key reports a new one through `onSelect`, and it comes back
 * as `selected`. Only one place takes part in the tab order, and the arrow keys move it, so choice
 * and keyboard focus travel together.
 */
import { type KeyboardEvent, useRef } from 'react';
import { TableVirtuoso, type TableVirtuosoHandle } from 'react-virtuoso';
import type { DatabaseQueryResultSet } from '../../../api/models/index.ts';
import { stringify } from '../../kit/values.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './database-query.module.css';
import { type ResultCell, targetOf, valueAt } from './result-cell.ts';

interface ResultGridProps {
  result: DatabaseQueryResultSet;
  selected: ResultCell | undefined;
  onSelect: (cell: ResultCell) => void;
}

/**
 * What an arrow key adds to the row and to the column.
 */
const steps: Record<string, [rows: number, columns: number]> = {
  ArrowUp: [-1, 0],
  ArrowDown: [1, 0],
  ArrowLeft: [0, -1],
  ArrowRight: [0, 1],
};

/** The rows of a result; a cell that is chosen can be checked or kept as a variable. */
export function ResultGrid({ result, selected, onSelect }: ResultGridProps) {
  const text = useText('database');
  const table = useRef<TableVirtuosoHandle>(null);
  const rows = (result.rows ?? []) as unknown[];
  const columns = (result.columns ?? []).map(({ name }) => name ?? '');
  // The cell that Tab reaches: the chosen one, or the first of the table while none is chosen. The
  // other cells get a `tabIndex` of -1.
  const focused = selected ?? { row: 0, column: columns[0] ?? '' };

  const move = (event: KeyboardEvent<HTMLElement>) => {
    // Other keys, such as Tab and Enter, keep what the browser does with them.
    const step = steps[event.key];
    if (!step) return;
    event.preventDefault();
    // Stops at the edges instead of wrapping around. With 10 rows, ArrowDown in row 9 asks for 10
    // and gets min(10, 9) = 9; ArrowUp in row 0 asks for -1 and gets 0.
    const within = (index: number, length: number) => Math.min(Math.max(index, 0), length - 1);
    const row = within(focused.row + step[0], rows.length);
    const column = columns[within(columns.indexOf(focused.column) + step[1], columns.length)]!;
    // Taken now, since the event has no `currentTarget` any more when `done` is called later.
    const grid = event.currentTarget;
    onSelect({ row, column });
    // The table draws only the rows near the visible part, so the new cell may not exist yet.
    // Focus has to wait until its row has been scrolled into view.
    table.current?.scrollIntoView({
      index: row,
      done: () => grid.querySelector<HTMLElement>('[tabindex="0"]')?.focus(),
    });
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the cells inside have the keyboard
    <div className={styles.grid} onKeyDown={move}>
      <TableVirtuoso
        ref={table}
        data={rows}
        fixedHeaderContent={() => (
          <tr>
            <td />
            {columns.map((name, at) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: names can be equal, places can't
              <th key={at}>{name}</th>
            ))}
          </tr>
        )}
        itemContent={row => (
          <>
            <th scope="row">{row}</th>
            {columns.map((column, at) => {
              const isSelected = selected?.row === row && selected.column === column;
              const value = stringify(valueAt(result, 'result', targetOf({ row, column })));
              return (
                // biome-ignore lint/suspicious/noArrayIndexKey: names can be equal, places can't
                <td key={at}>
                  <button
                    type="button"
                    title={value}
                    aria-label={value || text('trainer:form.value.empty')}
                    aria-pressed={isSelected}
                    tabIndex={focused.row === row && focused.column === column ? 0 : -1}
                    onClick={() => onSelect({ row, column })}
                  >
                    {value}
                  </button>
                </td>
              );
            })}
          </>
        )}
      />
    </div>
  );
}
