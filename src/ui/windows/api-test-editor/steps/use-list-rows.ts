import { useCallback, useRef, useSyncExternalStore } from 'react';
import type { ApiTestFormValues } from '../../../../api-tests/document/types.ts';
import { useEditorDocument } from '../document/use-document.ts';
import { type ListRow, toListRows } from './outline.ts';

/** The same rows, one by one, for as long as they say the same: what is typed into a step moves nothing. */
export function useListRows(closed: ReadonlySet<string>): ListRow[] {
  const store = useEditorDocument();
  const last = useRef<{ shape: unknown[]; rows: ListRow[] }>({ shape: [], rows: [] });
  const listen = useCallback((listener: () => void) => store.listen([], listener), [store]);
  return useSyncExternalStore(listen, () => {
    const shape = shapeOf(store.document, closed);
    if (!isSameList(shape, last.current.shape)) {
      const before = new Map(last.current.rows.map(row => [row.key, row]));
      const rows = toListRows(store.document, closed).map(row => {
        const earlier = before.get(row.key);
        return earlier && isSameList(Object.values(earlier), Object.values(row)) ? earlier : row;
      });
      last.current = { shape, rows };
    }
    return last.current.rows;
  });
}

/** All that the rows are made of; much quicker to compare than to make them. */
function shapeOf({ test, flows, flowInstances }: ApiTestFormValues, closed: unknown): unknown[] {
  const shape: unknown[] = [closed, test.name];
  for (const { id, flowReferenceId } of flowInstances) {
    const { reusable, description, api_steps } = flows[flowReferenceId] ?? {};
    shape.push(id, flowReferenceId, reusable, description);
    for (const item of api_steps?.item ?? []) shape.push(item.id);
  }
  return shape;
}

const isSameList = (one: readonly unknown[], other: readonly unknown[]) =>
  one.length === other.length && one.every((value, index) => value === other[index]);
