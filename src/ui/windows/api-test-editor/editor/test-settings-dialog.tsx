import type { ApiTest } from '../../../../api-tests/document/types.ts';
import type { ApiTestEditorWindow } from '../../../../api-tests/editor-window/contract.ts';
import { TextField } from '../../../kit/text-field.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { useDocumentField, useEditorDocument } from '../document/use-document.ts';
import { AuthForm } from '../request/auth-form.tsx';
import { ScriptEventTab } from '../scripts/script-event-tab.tsx';
import styles from './editor.module.css';
import { SettingsFrame } from './settings-frame.tsx';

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
  return (
    <SettingsFrame
      title={text('test.settings')}
      onClose={close}
      tabs={{
        details: (
          <div className={styles.fields}>
            <PropertyField name="name" />
            <PropertyField name="description" />
          </div>
        ),
        auth: (
          <div className={styles.fields}>
            <AuthForm of="test" owner={['test', 'form_api_configuration']} />
          </div>
        ),
        before: <ScriptEventTab listen="prerequest" />,
        after: <ScriptEventTab listen="test" />,
      }}
    />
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
