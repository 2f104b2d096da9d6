import type { ApiTest } from '../../../../api-tests/document/types.ts';
import type { ApiTestEditorWindow } from '../../../../api-tests/editor-window/contract.ts';
import { PrimaryButton } from '../../../kit/buttons.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { TabGroup } from '../../../kit/tab-group.tsx';
import { TextField } from '../../../kit/text-field.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { useDocumentField, useEditorDocument } from '../document/use-document.ts';
import { AuthForm } from '../request/auth-form.tsx';
import { ScriptEventTab } from '../scripts/script-event-tab.tsx';
import tabStyles from '../tabs/tabs.module.css';
import styles from './editor.module.css';

interface TestSettingsDialogProps {
  editorWindow: Pick<ApiTestEditorWindow, 'onTestPropertiesChange'>;
  onClose: () => void;
}

/** Name and description of the test, and what holds for all its requests. */
export function TestSettingsDialog({ editorWindow, onClose }: TestSettingsDialogProps) {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const close = () => {
    const { name, description, invariant_id } = store.document.test;
    if (invariant_id) {
      void editorWindow.onTestPropertiesChange({
        ...(name && { name }),
        ...(description && { description }),
      });
    }
    onClose();
  };
  const tab = (key: string) => ({ label: text(`test.settings.${key}`), tabKey: key });
  return (
    <ModalDialog
      open
      maxWidth="md"
      title={text('test.settings')}
      onClose={close}
      actions={<PrimaryButton label={text('common:button.close')} onClick={close} />}
    >
      <TabGroup
        showDivider
        ariaLabel={text('test.settings')}
        className={`${tabStyles.tabs} ${styles.settings}`}
        headers={[tab('details'), tab('auth'), tab('before'), tab('after')]}
      >
        <div className={styles.fields}>
          <PropertyField name="name" />
          <PropertyField name="description" />
        </div>
        <div className={styles.fields}>
          <AuthForm path={['test', 'form_api_configuration', 'authentication']} />
        </div>
        <ScriptEventTab listen="prerequest" />
        <ScriptEventTab listen="test" />
      </TabGroup>
    </ModalDialog>
  );
}

function PropertyField({ name }: { name: keyof ApiTest & ('name' | 'description') }) {
  const text = useText('apiTestEditor');
  const [value, setValue] = useDocumentField<string>(['test', name]);
  return (
    <TextField
      label={text(`test.${name}`)}
      value={value ?? ''}
      multiline={name === 'description'}
      onChange={event => setValue(event.target.value)}
    />
  );
}
