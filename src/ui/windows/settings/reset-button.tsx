import { SettingsMessageTypes } from '../../../shell/channels/settings.ts';
import { TextButton } from '../../kit/buttons.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './settings.module.css';
import { sendSettingsMessage } from './settings-messages.ts';

/** Browser and proxy go back to how they were at first; the window opens anew with them. */
export function ResetButton() {
  const text = useText('settings');
  return (
    <div className={styles.plain}>
      <TextButton
        label={text('reset')}
        onClick={() => sendSettingsMessage({ type: SettingsMessageTypes.reset })}
      />
    </div>
  );
}
