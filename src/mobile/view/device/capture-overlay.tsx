/*
 * Draws the message of one capture step, with a spinner if the entry wants it. The dismiss button
 * appears only for an entry with a dismissAction, and what follows from it is left to the caller.
 */
import { SecondaryButton } from '../../../ui/kit/buttons.tsx';
import { Icon } from '../../../ui/kit/icon.tsx';
import { useText } from '../../../ui/shell/texts/use-text.ts';
import type { StepInfoCaptureEntry } from '../../shared/state.ts';
import styles from './screen-covers.module.css';

interface CaptureOverlayProps {
  overlay: StepInfoCaptureEntry;
  /**
   * Gets the same entry back, since DeviceSide reads triggeringType and dismissAction from it.
   */
  onDismiss: (overlay: StepInfoCaptureEntry) => void;
}

/** Covers the screen while the device is busy. What takes only a moment is never seen. */
export function CaptureOverlay({ overlay, onDismiss }: CaptureOverlayProps) {
  const text = useText('trainer');
  return (
    <div className={styles.capture} role="status">
      {overlay.showSpinner && <Icon name="spinner" size="lg" ariaLabel="" />}
      <p>{text(overlay.overlayTextKey)}</p>
      {overlay.dismissAction && (
        <SecondaryButton
          label={text('trainer.mobile.overlay.dismiss')}
          size="small"
          onClick={() => onDismiss(overlay)}
        />
      )}
    </div>
  );
}
