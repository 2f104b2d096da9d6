import { FormField } from '../../kit/form-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './settings.module.css';

export function TrainerSettingsTab() {
  const text = useText('settings');
  return (
    <>
      <h2>{text('tab.trainer')}</h2>
      <div>
        <h3>{text('trainer.position')}</h3>
        {['autoRelocateWindow', 'alwaysOnTop'].map(name => (
          <FormField
            key={name}
            name={`trainerSettings.${name}`}
            _component="checkbox"
            label={text(`trainer.${name}`)}
          />
        ))}
      </div>
      {window.__vorn_envConfig?.keepsOnTop === false && (
        <p className={styles.note}>{text('trainer.alwaysOnTop.not')}</p>
      )}
    </>
  );
}
