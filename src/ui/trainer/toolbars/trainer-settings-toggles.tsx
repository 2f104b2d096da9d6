/*
 * Offers three switches for how the trainer behaves while the user works. They draw on two
 * sources: capturing hovers is read from the store and changed by a dispatched action, while
 * scrolling along and ignoring iframes come from the trainer settings and are changed through
 * `updateTrainerSetting`. None keeps a state of its own, so a switch moves only when its source
 * reports the new value.
 */
import { isCapturingHovers } from '../../../trainer/store/selectors.ts';
import { setCaptureHovers } from '../../../trainer/store/slices/training.ts';
import { Icon } from '../../kit/icon.tsx';
import { ToggleSwitch } from '../../kit/toggles.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { updateTrainerSetting, useTrainerSettings } from './trainer-settings.ts';
import styles from './trainer-settings-toggles.module.css';

export function TrainerSettingsToggles() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const capturesHovers = useAppSelector(isCapturingHovers);
  // Each change writes the opposite of the value read in this render.
  const { autoscroll, ignoreIframes } = useTrainerSettings();
  return (
    <div className={styles.toggles}>
      <ToggleSwitch
        label={text('trainer.settings.autoscroll')}
        checked={autoscroll}
        onChange={() => updateTrainerSetting('autoscroll', !autoscroll)}
      />
      <ToggleSwitch
        label={text('trainer.settings.hovers')}
        checked={capturesHovers}
        onChange={() => dispatch(setCaptureHovers(!capturesHovers))}
      />
      <span className={styles.withHelp}>
        <ToggleSwitch
          label={text('trainer.settings.iframes')}
          checked={ignoreIframes}
          onChange={() => updateTrainerSetting('ignoreIframes', !ignoreIframes)}
        />
        <Icon
          name="help_outline"
          size="sm"
          dataTestId="trackIframesHelp"
          ariaLabel={text('trainer.settings.help.text')}
          tooltip={text('trainer.settings.help.text')}
        />
      </span>
    </div>
  );
}
