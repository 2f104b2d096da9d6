import { useState } from 'react';
import { useWatch } from 'react-hook-form';
import { ApplyProxyToList, NetworkSetting } from '../../../shell/channels/settings.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { ChoiceField } from './choice-field.tsx';
import { ProxyValidationDialog } from './proxy-validation-dialog.tsx';
import { ResetButton } from './reset-button.tsx';
import styles from './settings.module.css';

export function ProxySettingsTab() {
  const text = useText('settings');
  const isOwnProxy = useWatch({ name: 'networkConfig' }) === NetworkSetting.node;
  const [isChecking, setChecking] = useState(false);
  const field = (name: string, more = {}) => (
    <FormField
      name={`proxyConfig.${name}`}
      label={text(`proxy.${name}`)}
      disabled={!isOwnProxy}
      autoComplete="off"
      {...more}
    />
  );
  return (
    <>
      <h2>{text('tab.proxy')}</h2>
      <div>
        {Object.values(NetworkSetting).map(value => (
          <FormField
            key={value}
            name="networkConfig"
            _component="radio"
            value={value}
            label={text(`proxy.network.${value}`)}
          />
        ))}
      </div>
      {field('url', { placeholder: 'http://proxy.example:3128' })}
      <div className={styles.row}>
        {field('username')}
        {field('password', { type: 'password' })}
      </div>
      <ChoiceField
        name="applyProxyTo"
        label={text('proxy.applyTo')}
        values={Object.values(ApplyProxyToList)}
        texts="proxy.applyTo"
      />
      <div>
        <FormField name="proxyConfig.sslVerify" _component="checkbox" label={text('proxy.sslVerify')} />
        {field('applyToRenderer', { _component: 'checkbox' })}
      </div>
      {window.__vorn_envConfig?.keepsSecrets === false && (
        <p className={styles.note}>{text('proxy.notKept')}</p>
      )}
      <div className={styles.row}>
        <SecondaryButton label={text('proxy.validate')} onClick={() => setChecking(true)} />
        <ResetButton />
      </div>
      <ProxyValidationDialog isOpen={isChecking} handleClose={() => setChecking(false)} />
    </>
  );
}
