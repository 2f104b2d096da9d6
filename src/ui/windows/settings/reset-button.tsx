import { useFormContext } from 'react-hook-form';
import { TextButton } from '../../kit/buttons.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './settings.module.css';
import { type EditedSettings, firstBrowserAndProxy } from './settings-messages.ts';

/** Browser and proxy go back to how they were at first, once somebody saves that. */
export function ResetButton() {
  const text = useText('settings');
  const { setValue } = useFormContext<EditedSettings>();

  function fillIn(): void {
    const changed = { shouldDirty: true, shouldValidate: true };
    for (const [name, value] of Object.entries({ ...firstBrowserAndProxy(), beginAnew: true })) {
      setValue(name as keyof EditedSettings, value, changed);
    }
  }
  return (
    <div className={styles.plain}>
      <TextButton label={text('reset')} onClick={fillIn} />
    </div>
  );
}
