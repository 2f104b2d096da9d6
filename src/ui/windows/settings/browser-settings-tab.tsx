import { useFormContext } from 'react-hook-form';
import { RazarevoFileActions } from '../../../shell/channels/local-pages.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { ChoiceField } from './choice-field.tsx';
import { ResetButton } from './reset-button.tsx';
import styles from './settings.module.css';

const speeds = ['FAST', 'NORMAL', 'SLOW', 'SLOWER'];
const switches = ['enableExtensions', 'bypassContentSecurityPolicy', 'runTrainerInApplicationContext'];

export function BrowserSettingsTab() {
  const text = useText('settings');
  const { setValue } = useFormContext();

  async function choose(): Promise<void> {
    const path = await window.desktopApi.invoke(RazarevoFileActions.SELECT_EXECUTABLE);
    if (path) setValue('browserSettings.path', path, { shouldDirty: true, shouldValidate: true });
  }

  return (
    <>
      <h2>{text('tab.browser')}</h2>
      <div className={styles.row}>
        <FormField
          name="browserSettings.path"
          label={text('browser.path')}
          placeholder={text('browser.path.none')}
          _className={styles.wide}
        />
        <SecondaryButton label={text('browser.path.choose')} onClick={() => void choose()} />
      </div>
      <div className={styles.row}>
        <FormField
          name="browserSettings.locale"
          label={text('browser.locale')}
          placeholder={text('browser.locale.example')}
        />
        <FormField
          name="browserSettings.timezone"
          label={text('browser.timezone')}
          placeholder={text('browser.timezone.example')}
        />
        <ChoiceField
          name="browserSettings.pageInteractionSpeed"
          label={text('browser.speed')}
          values={speeds}
          texts="browser.speed"
          usual="NORMAL"
        />
      </div>
      <div>
        {switches.map(name => (
          <FormField
            key={name}
            name={`browserSettings.${name}`}
            _component="checkbox"
            label={text(`browser.${name}`)}
          />
        ))}
      </div>
      <p className={styles.note}>{text('browser.next')}</p>
      <ResetButton />
    </>
  );
}
