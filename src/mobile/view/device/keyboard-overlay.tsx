import { useState } from 'react';
import { IconButton } from '../../../ui/kit/buttons.tsx';
import { Icon } from '../../../ui/kit/icon.tsx';
import { useText } from '../../../ui/shell/texts/use-text.ts';
import type { Bounds, Size } from '../../shared/state.ts';
import styles from './screen-covers.module.css';

interface KeyboardOverlayProps {
  /** Where the device's keyboard is, and the device's size in the same unit; Android tells no place. */
  keyboardBounds?: Bounds | undefined;
  windowSize?: Size | undefined;
}

/** Lies over the device's keyboard: who types has a better one. */
export function KeyboardOverlay({ keyboardBounds, windowSize }: KeyboardOverlayProps) {
  const text = useText('trainer');
  const [isDismissed, setDismissed] = useState(false);
  if (isDismissed) return null;
  const isPlaced = keyboardBounds && windowSize?.height;
  return (
    <section
      className={styles.keyboard}
      aria-label={text('trainer.mobile.keyboard.overlay.title')}
      {...(isPlaced && {
        style: { top: `${(100 * keyboardBounds.y) / windowSize.height}%`, height: 'auto' },
      })}
    >
      <Icon name="keyboard" ariaLabel="" />
      <h2>{text('trainer.mobile.keyboard.overlay.title')}</h2>
      <p>{text('trainer.mobile.keyboard.overlay.text')}</p>
      <IconButton
        iconName="close"
        size="sm"
        ariaLabel={text('trainer.mobile.keyboard.overlay.dismiss')}
        className={styles.dismiss ?? ''}
        onClick={() => setDismissed(true)}
      />
    </section>
  );
}
