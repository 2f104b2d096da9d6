import { useEffect } from 'react';
import type { KeyValueRow, PostmanUrl } from '../../../../api-tests/document/types.ts';
import { rawAfterQueryChange } from '../../../../api-tests/document/url.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { itemPath, useDocumentValue, useEditorDocument } from '../document/use-document.ts';
import { DocumentTable } from './document-table.tsx';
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
    const url = store.read(urlPath) as PostmanUrl | undefined;
    const raw = url && rawAfterQueryChange(url);
    if (url && raw !== (url.raw ?? '')) store.write([...urlPath, 'raw'], raw);
  }, [store, flowId, stepIndex, query]);
  return (
    <div className={styles.table}>
      <DocumentTable
        ariaLabel={text('api.test.editor.tab.header.params')}
        valueRoot={[...urlPath, 'query']}
        fieldDefs={columns}
        emptyPlaceholder={text('params.add')}
      />
    </div>
  );
}
