import { useFormContext, useFormState } from 'react-hook-form';
import { SettingsMessageTypes } from '../../../shell/channels/settings.ts';
import { PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { TabGroup } from '../../kit/tab-group.tsx';
import { WindowName } from '../../kit/window-name.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { BrowserSettingsTab } from './browser-settings-tab.tsx';
import { HttpHeadersSettingsTab } from './http-headers-settings-tab.tsx';
import { MobileSettingsTab } from './mobile-settings-tab.tsx';
import { ProxySettingsTab } from './proxy-settings-tab.tsx';
import styles from './settings.module.css';
import { sendSettingsMessage } from './settings-messages.ts';
import { TrainerSettingsTab } from './trainer-settings-tab.tsx';
import { UpdatesSettingsTab } from './updates-settings-tab.tsx';

export function SettingsForm() {
  const text = useText('settings');
  const { control } = useFormContext();
  const { isDirty, isValid, isSubmitting } = useFormState({ control });
  const tabs = ['browser', 'proxy', 'headers', 'trainer', 'mobile', 'updates'];
  return (
    <main className={styles.window}>
      <WindowName />
      <TabGroup
        orientation="vertical"
        headerVariant="scrollable"
        ariaLabel={text('tabs')}
        headers={tabs.map(tab => ({ label: text(`tab.${tab}`), tabKey: tab }))}
        renderHiddenTabs
        className={styles.tabs ?? ''}
        tabPanelClassName={styles.panel ?? ''}
      >
        <BrowserSettingsTab />
        <ProxySettingsTab />
        <HttpHeadersSettingsTab />
        <TrainerSettingsTab />
        <MobileSettingsTab />
        <UpdatesSettingsTab />
      </TabGroup>
      <footer className={styles.actions}>
        <SecondaryButton
          label={text('cancel')}
          onClick={() => sendSettingsMessage({ type: SettingsMessageTypes.cancel })}
        />
        <PrimaryButton
          type="submit"
          label={text('save')}
          disabled={!isDirty || !isValid || isSubmitting}
          tooltip={isValid ? undefined : text('save.invalid')}
        />
      </footer>
    </main>
  );
}
