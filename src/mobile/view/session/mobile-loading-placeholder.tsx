/*
 * Fills the device's frame while a session starts: a picture, a title and, as they become known,
 * the progress, a tip and the current step. All but the tip comes from props; the tip changes by
 * itself on a timer.
 */
import { useEffect, useState } from 'react';
import { MobilePlatformEnum } from '../../../api/models/index.ts';
import { classNames } from '../../../ui/kit/attributes.ts';
import { Icon } from '../../../ui/kit/icon.tsx';
import { useText } from '../../../ui/shell/texts/use-text.ts';
import { TrainingSessionLocation } from '../../shared/vocabulary.ts';
import styles from './placeholder.module.css';

/**
 * Has to match the texts, which are numbered from 1 up to this count.
 */
const tips = 12;
const tipPeriodMs = 8_000;

interface MobileLoadingPlaceholderProps {
  /**
   * Decides the picture only: a cloud, or a phone for any other location.
   */
  location: TrainingSessionLocation;
  /** What is being done now. */
  messageKey: string | undefined;
  platform: string | undefined;
  /** Per cent. */
  progress: number;
  /**
   * Left undefined, it counts as a phone.
   */
  placeholderImageType: 'phone' | 'tablet' | undefined;
}

/** In the device's frame until the device is there. */
export function MobileLoadingPlaceholder({
  location,
  messageKey,
  platform,
  progress,
  placeholderImageType = 'phone',
}: MobileLoadingPlaceholderProps) {
  const text = useText('trainer');
  // Any platform but iOS, an unknown one included, gets the Android frame.
  const isIos = platform === MobilePlatformEnum.Ios;
  const isTablet = placeholderImageType === 'tablet';
  // At 0 per cent there is no bar yet. Without a message neither the step nor the tips are shown,
  // and tips that come back later begin at a new random place.
  return (
    <div
      className={classNames(styles.screen, isTablet && styles.tablet, isIos ? styles.ios : styles.android)}
    >
      <Icon
        name={location === TrainingSessionLocation.Cloud ? 'cloud' : 'smart_phone'}
        size="lg"
        ariaLabel={text('trainer.mobile.stream.placeholder.img.alt')}
        iconClassName={styles.picture ?? ''}
      />
      <h2>{text('trainer.mobile.initialize.title')}</h2>
      {progress > 0 && (
        <progress aria-label={text('trainer.mobile.initialize.title')} max={100} value={progress} />
      )}
      {messageKey && <Tips />}
      {messageKey && (
        <p role="status" className={styles.state}>
          {text(messageKey)}...
        </p>
      )}
    </div>
  );
}

/** One after the other, beginning with any. */
function Tips() {
  const text = useText('trainer');
  // Picked by a function, so that only the first render draws a number, from 0 to 11.
  const [at, setAt] = useState(() => Math.floor(Math.random() * tips));
  // Builds on the last value, so the interval need not be set up again for each tip; after 11
  // comes 0. Clearing it on unmount stops the updates.
  useEffect(() => {
    const timer = setInterval(() => setAt(last => (last + 1) % tips), tipPeriodMs);
    return () => clearInterval(timer);
  }, []);
  // The state counts from 0, the texts from 1: 11 shows tip 12.
  return <p>{text(`trainer.mobile.initialize.tip.${at + 1}`)}</p>;
}
