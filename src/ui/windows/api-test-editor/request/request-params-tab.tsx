/*
 * Edits the query of the address as rows, unescaped on screen and escaped in the document.
 * Document rows pass through plainRow to the table, and its changes come back through escapedRow.
 * The effect then brings the raw address in line with the stored rows.
 */
import { useEffect, useMemo } from 'react';
import type { KeyValueRow, PostmanUrl } from '../../../../api-tests/document/types.ts';
import { escapedQueryText, plainQueryText, rawAfterQueryChange } from '../../../../api-tests/document/url.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { KeyValueTable, type TableRow } from '../../key-value-table/key-value-table.tsx';
import { itemPath, useDocumentValue, useEditorDocument } from '../document/use-document.ts';
import styles from './request.module.css';
import { useRowColumns } from './use-row-columns.ts';

interface TabProps {
  flowId: string;
  stepIndex: number;
}

/** The rows of the address's query. The address follows them. */
export function RequestParamsTab({ flowId, stepIndex }: TabProps) {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const columns = useRowColumns();
  const urlPath = itemPath(flowId, stepIndex, 'request', 'url');
  const query = useDocumentValue<KeyValueRow[] | undefined>([...urlPath, 'query']);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the path is made anew each time
  useEffect(() => {
    // Reads the address afresh, as the effect runs after the query has changed. Writing only on a
    // difference, with a missing raw taken as empty, spares the document a write when the tab is
    // merely opened.
    const url = store.read(urlPath) as PostmanUrl | undefined;
    const raw = url && rawAfterQueryChange(url);
    if (url && raw !== (url.raw ?? '')) store.write([...urlPath, 'raw'], raw);
  }, [store, flowId, stepIndex, query]);
  const rows = useMemo(() => (query ?? []).map(plainRow), [query]);
  return (
    <div className={styles.table}>
      <KeyValueTable
        ariaLabel={text('api.test.editor.tab.header.params')}
        rows={rows}
        onChange={next => store.write([...urlPath, 'query'], next.map(escapedRow))}
        fieldDefs={columns}
        emptyPlaceholder={text('params.add')}
      />
    </div>
  );
}

/** The table shows what the server reads; the address has it escaped. */
interface PlainRow extends TableRow {
  [asWritten]?: KeyValueRow;
}
/**
 * Spreading an object copies symbol properties too, so an edited copy made that way still knows
 * the row it came from.
 */
const asWritten = Symbol('as written');

/** Rows that stay the same are not drawn again. */
const plainRows = new WeakMap<KeyValueRow, PlainRow>();

/**
 * One document row gives the same plain object each time, and the identity test in escapedRow
 * relies on that. The plain row points back to its key, yet a WeakMap still lets both go.
 */
function plainRow(row: KeyValueRow): PlainRow {
  const { key, value } = row;
  const plain: PlainRow = plainRows.get(row) ?? {
    ...row,
    key: key && plainQueryText(key),
    value: value && plainQueryText(value),
    [asWritten]: row,
  };
  plainRows.set(row, plain);
  return plain;
}

/** What nobody has changed stays as it was written. */
function escapedRow(row: PlainRow): KeyValueRow {
  // Takes the symbol off, so the link to the old row does not end up in the document.
  const { [asWritten]: before, ...written } = row as PlainRow & KeyValueRow;
  const shown = before && plainRow(before);
  if (row === shown) return before!;
  for (const field of ['key', 'value'] as const) {
    const text = written[field];
    // Decided field by field: if only the key was edited, the value gets its stored spelling back
    // instead of being escaped anew. A new row has no earlier spelling, so its texts are escaped.
    if (before && text === shown?.[field]) written[field] = before[field] as string;
    else if (text) written[field] = escapedQueryText(text);
  }
  return written;
}
