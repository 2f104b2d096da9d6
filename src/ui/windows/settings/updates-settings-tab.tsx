import { DEFAULT_MIN_APP_UPDATE_PROMPT_FREQUENCY_MILLIS } from '../../../shell/channels/settings.ts';
import { openReleaseNotes } from '../../../shell/channels/windows.ts';
import { TextButton } from '../../kit/buttons.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { useAppDispatch } from '../../shell/use-store.ts';
import { ChoiceField } from './choice-field.tsx';
import styles from './settings.module.css';

const dayMs = DEFAULT_MIN_APP_UPDATE_PROMPT_FREQUENCY_MILLIS;

export function UpdatesSettingsTab() {
  const text = useText('settings');
  const dispatch = useAppDispatch();
  return (
    <>
      <h2>{text('tab.updates')}</h2>
      <p>{text('updates.question')}</p>
      <ChoiceField
        name="updateSettings.minUpdateDownloadInterval"
        label={text('updates.interval')}
        ariaLabel={text('updates.interval.label')}
        values={[dayMs, 7 * dayMs, 30 * dayMs]}
        texts="updates.interval"
      />
      <p className={styles.note}>{text('updates.note')}</p>
      <div className={styles.plain}>
        <TextButton label={text('updates.notes')} onClick={() => dispatch(openReleaseNotes())} />
      </div>
    </>
  );
}
