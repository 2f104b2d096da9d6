import { useCallback, useRef, useSyncExternalStore } from 'react';
import { useEditorDocument } from '../document/use-document.ts';
import { type ListRow, toListRows } from './outline.ts';

/** The same rows, one by one, for as long as they say the same: what is typed into a step moves nothing. */
export function useListRows(closed: ReadonlySet<string>): ListRow[] {
  const store = useEditorDocument();
  const last = useRef<{ from: unknown; closed: unknown; rows: ListRow[] }>({ from: null, closed, rows: [] });
  const listen = useCallback((listener: () => void) => store.listen([], listener), [store]);
  return useSyncExternalStore(listen, () => {
    const { document } = store;
    if (last.current.from === document && last.current.closed === closed) return last.current.rows;
    const before = new Map(last.current.rows.map(row => [row.key, row]));
    const next = toListRows(document, closed).map(row => {
      const earlier = before.get(row.key);
      return earlier && isSame(earlier, row) ? earlier : row;
    });
    const isUnchanged =
      next.length === last.current.rows.length && next.every((row, at) => row === last.current.rows[at]);
    last.current = { from: document, closed, rows: isUnchanged ? last.current.rows : next };
    return last.current.rows;
  });
}

const isSame = (one: ListRow, other: ListRow) =>
  Object.entries(one).every(([name, value]) => other[name as keyof ListRow] === value);
