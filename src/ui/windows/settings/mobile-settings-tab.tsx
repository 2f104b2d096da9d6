import { MobileLogLevel, MobileTrainingStepRecordOptions } from '../../../shell/channels/settings.ts';
import { FormField } from '../../kit/form-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { ChoiceField } from './choice-field.tsx';
import styles from './settings.module.css';

export function MobileSettingsTab() {
  const text = useText('settings');
  return (
    <>
      <h2>{text('tab.mobile')}</h2>
      <div className={styles.row}>
        <ChoiceField
          name="mobileSettings.trainedStepMode"
          label={text('mobile.mode')}
          values={Object.values(MobileTrainingStepRecordOptions)}
          texts="mobile.mode"
        />
        <ChoiceField
          name="mobileSettings.logLevel"
          label={text('mobile.log')}
          values={Object.values(MobileLogLevel)}
          texts="mobile.log"
        />
      </div>
      <div className={styles.row}>
        {['ios', 'android'].map(system => (
          <FormField
            key={system}
            name={`mobileSettings.${system}PageSourceTimeoutSeconds`}
            type="number"
            label={text(`mobile.timeout.${system}`)}
          />
        ))}
      </div>
      <FormField
        name="mobileSettings.fullIosPageSource"
        _component="checkbox"
        label={text('mobile.fullIosPageSource')}
      />
    </>
  );
}
