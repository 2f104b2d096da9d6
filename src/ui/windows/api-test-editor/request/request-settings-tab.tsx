/*
 * Edits the step's list of sending settings as plain pairs of key and value, without the checkbox
 * and description that other request tables have. The body tab's button for sending a body all the
 * same writes to this list too, so its row shows up here.
 */
import { useMemo } from 'react';
import { useText } from '../../../shell/texts/use-text.ts';
import type { FieldDef } from '../../key-value-table/key-value-table.tsx';
import { itemPath } from '../document/use-document.ts';
import { DocumentTable } from './document-table.tsx';
import styles from './request.module.css';

/** Settings of how the request is sent, such as "followRedirects" with "false". */
export function RequestSettingsTab({ flowId, stepIndex }: { flowId: string; stepIndex: number }) {
  const text = useText('apiTestEditor');
  // Built anew only when the text function changes, so the table gets the same column definitions
  // from one render to the next.
  const columns = useMemo(
    (): FieldDef[] => [
      {
        name: text('api.test.editor.params.key'),
        key: 'key',
        width: '62%',
        ariaLabel: text('settings.tab.setting.key'),
        variableAutosuggest: true,
      },
      {
        name: text('api.test.editor.params.value'),
        key: 'value',
        ariaLabel: text('settings.tab.setting.value'),
        variableAutosuggest: true,
      },
    ],
    [text],
  );
  return (
    <div className={styles.table}>
      <DocumentTable
        ariaLabel={text('api.test.editor.tab.header.settings')}
        valueRoot={itemPath(flowId, stepIndex, 'vornTemporaryStorage', 'vornProtocolProfileBehavior')}
        fieldDefs={columns}
        emptyPlaceholder={text('settings.add')}
      />
    </div>
  );
}
