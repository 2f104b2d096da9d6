import { useState } from 'react';
import { useFormContext } from 'react-hook-form';
import { isAppTrafficProxied, isTestTrafficProxied } from '../../../shell/channels/proxy.ts';
import { SettingsMessageTypes, type SettingsValues } from '../../../shell/channels/settings.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { ModalDialog } from '../../kit/modal-dialog.tsx';
import { useNotice } from '../../kit/notices.tsx';
import { TextField } from '../../kit/text-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { buildProxyValidationRequest } from './proxy-validation-request.ts';
import styles from './settings.module.css';
import { sendSettingsMessage } from './settings-messages.ts';

interface ProxyValidationDialogProps {
  isOpen: boolean;
  handleClose: () => void;
}

/** Tries the settings of the form, saved or not. The main process shows what came of it. */
export function ProxyValidationDialog({ isOpen, handleClose }: ProxyValidationDialogProps) {
  const text = useText('settings');
  const notify = useNotice();
  const values = useFormContext<SettingsValues>().getValues();
  const [testUrl, setTestUrl] = useState('https://example.com/');
  const state = (isOn: boolean) => text(isOn ? 'proxy.enabled' : 'proxy.disabled');

  function check(isTest: boolean): void {
    try {
      const request = buildProxyValidationRequest(values, !isTest, isTest, testUrl);
      sendSettingsMessage({ type: SettingsMessageTypes.testProxy, values: request });
      notify(text('proxy.checking'));
    } catch {
      notify(text('invalid.address'), { kind: 'error' });
    }
  }

  return (
    <ModalDialog open={isOpen} title={text('proxy.validate.title')} onClose={handleClose} maxWidth="xs">
      <div className={styles.check}>
        <h3>{text('proxy.app.are', { state: state(isAppTrafficProxied(values.applyProxyTo)) })}</h3>
        <SecondaryButton label={text('proxy.app.verify')} onClick={() => check(false)} />
        <hr />
        <h3>{text('proxy.test.are', { state: state(isTestTrafficProxied(values.applyProxyTo)) })}</h3>
        <TextField
          id="testUrl"
          label={text('proxy.test.url')}
          value={testUrl}
          error={!testUrl}
          helperText={testUrl ? undefined : text('proxy.test.url.missing')}
          onChange={event => setTestUrl(event.target.value)}
        />
        <SecondaryButton label={text('proxy.test.verify')} disabled={!testUrl} onClick={() => check(true)} />
      </div>
    </ModalDialog>
  );
}
