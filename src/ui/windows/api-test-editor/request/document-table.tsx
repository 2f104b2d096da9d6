/*
 * Ties the key-value table to a list in the document: rows are read from the path, and each change
 * is written back there as a whole list.
 */
import type { ComponentProps } from 'react';
import { KeyValueTable, type TableRow } from '../../key-value-table/key-value-table.tsx';
import type { Path } from '../document/document-store.ts';
import { useDocumentField } from '../document/use-document.ts';

interface DocumentTableProps extends Omit<ComponentProps<typeof KeyValueTable>, 'rows' | 'onChange'> {
  /** Of the list of rows in the document. */
  valueRoot: Path;
}

/**
 * One shared array, so that a missing list doesn't hand the table a new one on each render.
 */
const noRows: TableRow[] = [];

export function DocumentTable({ valueRoot, ...table }: DocumentTableProps) {
  const [rows, setRows] = useDocumentField<TableRow[]>(valueRoot);
  return <KeyValueTable {...table} rows={rows ?? noRows} onChange={setRows} />;
}
