import { zodResolver } from '@hookform/resolvers/zod';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { Form } from '../../kit/form.tsx';
import { useNotice } from '../../kit/notices.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { SettingsForm } from './settings-form.tsx';
import { type EditedSettings, readSettings, saveSettings } from './settings-messages.ts';
import { settingsRules } from './settings-rules.ts';

/** The window "Preferences". */
export default function SettingsWindow() {
  const text = useText('settings');
  const notify = useNotice();
  const [saved] = useState(readSettings);
  const form = useForm<EditedSettings>({
    defaultValues: saved,
    mode: 'onChange',
    resolver: zodResolver(settingsRules) as never,
  });

  function save({ beginAnew, ...values }: EditedSettings): void {
    const { alwaysOnTop, autoRelocateWindow } = values.trainerSettings;
    // The trainer window may have changed its own settings meanwhile.
    const trainerSettings = { ...readSettings().trainerSettings, alwaysOnTop, autoRelocateWindow };
    const reason = saveSettings({ ...values, trainerSettings, ...(beginAnew && { beginAnew }) });
    if (reason) {
      notify(text('not.saved', { reason }), { kind: 'error' });
      return;
    }
    form.reset(values);
    notify(text('saved'), { kind: 'success' });
  }

  return (
    <Form form={form} onSubmit={save}>
      <SettingsForm />
    </Form>
  );
}
