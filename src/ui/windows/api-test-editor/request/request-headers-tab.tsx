/*
 * Edits the headers of one request in a table bound to the document's header list. Above the
 * user's rows it can show a Content-Type that follows from the step itself; that row is only
 * drawn, never stored or edited here.
 */
import { impliedContentType } from '../../../../api-tests/document/items.ts';
import type { PostmanItem } from '../../../../api-tests/document/types.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import type { TableRow } from '../../key-value-table/key-value-table.tsx';
import { itemPath, useDerivedValue } from '../document/use-document.ts';
import { DocumentTable } from './document-table.tsx';
import styles from './request.module.css';
import { useRowColumns } from './use-row-columns.ts';

export function RequestHeadersTab({ flowId, stepIndex }: { flowId: string; stepIndex: number }) {
  const text = useText('apiTestEditor');
  const columns = useRowColumns();
  // Derived from the whole step, not from the header list alone. Without a step or an implied type
  // no extra row is drawn. The cells of that row follow the column order of useRowColumns: a blank
  // under the checkbox, then name and value.
  const contentType = useDerivedValue(
    itemPath(flowId, stepIndex),
    (item: PostmanItem | undefined) => item && impliedContentType(item),
  );
  return (
    <div className={styles.table}>
      <DocumentTable
        ariaLabel={text('api.test.editor.tab.header.headers')}
        valueRoot={itemPath(flowId, stepIndex, 'request', 'header')}
        fieldDefs={columns}
        emptyPlaceholder={text('headers.add')}
        rowAriaLabel={({ key }: TableRow) =>
          key ? text('headers.tab.row', { key }) : text('headers.tab.empty.row')
        }
        extraRowsTop={
          contentType && (
            <tr aria-label={text('headers.tab.header.content.type')} className={styles.implied}>
              <td />
              <td>Content-Type</td>
              <td>{contentType}</td>
              <td colSpan={2}>{text('headers.tab.automatically.added')}</td>
            </tr>
          )
        }
      />
    </div>
  );
}
