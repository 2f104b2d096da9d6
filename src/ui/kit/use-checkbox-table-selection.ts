import { type RefObject, useRef, useState } from 'react';

/** What a selection has to know of the table that it belongs to. */
interface TableHandle {
  /** All rows in the order in which the table shows them, whatever page it is on. */
  sortedData: readonly (object | undefined)[];
  /** Turns to the page that has it. */
  showRow: (index: number) => void;
}

export interface TableSelection {
  selectType: 'checkbox';
  keyField: string;
  tableRef: RefObject<TableHandle | null>;
  selectedKeys: readonly string[];
  selectAll: boolean;
  isSelected: (key: string) => boolean;
  toggleSelection: (key: string) => void;
  toggleAll: () => void;
  clearAll: () => void;
}

interface TableSelectionOptions {
  /** Tells the rows apart. */
  keyField?: string;
  initialSelectAll?: boolean;
  initialSelectedKeys?: readonly string[];
}

/** Which rows of a `DataTable` are ticked. */
export function useCheckboxTableSelection({
  keyField = '_id',
  initialSelectAll = false,
  initialSelectedKeys = [],
}: TableSelectionOptions = {}): TableSelection {
  const tableRef = useRef<TableHandle>(null);
  const [{ selectedKeys, selectAll }, select] = useState({
    selectedKeys: initialSelectedKeys,
    selectAll: initialSelectAll,
  });
  const keysOfTable = () =>
    (tableRef.current?.sortedData ?? []).flatMap(row =>
      row ? [(row as Record<string, string>)[keyField]!] : [],
    );
  const isSelected = (key: string) => selectedKeys.includes(key);
  return {
    selectType: 'checkbox',
    keyField,
    tableRef,
    selectedKeys,
    selectAll,
    isSelected,
    toggleSelection: key => {
      const keys = isSelected(key) ? selectedKeys.filter(other => other !== key) : [...selectedKeys, key];
      const table = tableRef.current;
      select({
        selectedKeys: keys,
        selectAll: table ? keys.length === table.sortedData.length : selectAll,
      });
    },
    toggleAll: () =>
      select(
        selectAll ? { selectedKeys: [], selectAll: false } : { selectedKeys: keysOfTable(), selectAll: true },
      ),
    clearAll: () => select({ selectedKeys: [], selectAll: false }),
  };
}
