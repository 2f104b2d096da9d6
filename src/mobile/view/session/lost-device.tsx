/*
 * Tells the person that the device is gone and offers a new one; the button dispatches the action
 * that starts it. An expired session and a lost connection differ only in the heading.
 */
import { startNewDevice } from '../../../trainer/store/actions/mobile.ts';
import { PrimaryButton } from '../../../ui/kit/buttons.tsx';
import { Icon } from '../../../ui/kit/icon.tsx';
import { useAppDispatch } from '../../../ui/shell/store-hooks.ts';
import { useText } from '../../../ui/shell/texts/use-text.ts';
import styles from './placeholder.module.css';

/** In the frame of a device that answers no more. */
export function LostDevice({ isExpired }: { isExpired: boolean }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  // As an alert, it is announced by screen readers when it appears in place of the device.
  return (
    <div className={styles.screen} role="alert">
      <Icon name="smart_phone" size="lg" ariaLabel="" iconClassName={styles.picture ?? ''} />
      <h2>{text(isExpired ? 'trainer.mobile.session.expired.label' : 'trainer.mobile.lost.title')}</h2>
      <p>{text('trainer.mobile.lost.text')}</p>
      <PrimaryButton label={text('trainer.mobile.lost.again')} onClick={() => dispatch(startNewDevice())} />
    </div>
  );
}
