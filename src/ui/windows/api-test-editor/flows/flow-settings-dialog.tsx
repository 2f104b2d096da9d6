/*
 * Edits what one flow of the test passes on to its requests: log-in, scripts before and after, and
 * variables. The dialog gets a position and looks up the flow's id in the document. The log-in and
 * variables tabs address the flow by that id, while the script tabs take the position itself. No
 * draft is held here and there is no confirm callback, only onClose, because the forms work on
 * document paths directly.
 */
import { useText } from '../../../shell/texts/use-text.ts';
import { flowPath, useDocumentValue } from '../document/use-document.ts';
import styles from '../editor/editor.module.css';
import { SettingsFrame } from '../editor/settings-frame.tsx';
import { AuthForm } from '../request/auth-form.tsx';
import { DocumentTable } from '../request/document-table.tsx';
import { useRowColumns } from '../request/use-row-columns.ts';
import { ScriptEventTab } from '../scripts/script-event-tab.tsx';

interface FlowSettingsDialogProps {
  /** Position in the test. */
  flowIndex: number;
  onClose: () => void;
}

/** What a flow, often one that was imported, brings along for all its requests. */
export function FlowSettingsDialog({ flowIndex, onClose }: FlowSettingsDialogProps) {
  const text = useText('apiTestEditor');
  const columns = useRowColumns();
  // A save gives the flow another key.
  const flowId = useDocumentValue<string | undefined>(['flowInstances', flowIndex, 'flowReferenceId']) ?? '';
  // Both paths are rebuilt from flowId on each render, so they follow the id when it changes while
  // the dialog is open.
  return (
    <SettingsFrame
      title={text('flow.settings')}
      onClose={onClose}
      tabs={{
        auth: (
          <div className={styles.fields}>
            <AuthForm of="flow" owner={flowPath(flowId, 'api_steps')} />
          </div>
        ),
        before: <ScriptEventTab listen="prerequest" flowIndex={flowIndex} />,
        after: <ScriptEventTab listen="test" flowIndex={flowIndex} />,
        variables: (
          <DocumentTable
            ariaLabel={text('test.settings.variables')}
            valueRoot={flowPath(flowId, 'api_steps', 'variable')}
            fieldDefs={columns}
            emptyPlaceholder={text('flow.settings.variable.add')}
          />
        ),
      }}
    />
  );
}
