import { closeAndResetTraining } from '../../../trainer/store/requests/saving.ts';
import { hasWorkToSave } from '../../../trainer/store/selectors.ts';
import { resetWalkthroughState } from '../../../trainer/store/slices/walkthrough.ts';
import { PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { Icon } from '../../kit/icon.tsx';
import { ModalDialog } from '../../kit/modal-dialog.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './walkthrough-dialog.module.css';

/** The end of a guided tour: the test is saved, and there are two ways to go on. */
export function WalkthroughCompleted() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const isCompleted = useAppSelector(
    state => state.walkthrough.completed === true && !state.walkthrough.isInProgress && !hasWorkToSave(state),
  );
  if (!isCompleted) return null;
  const stay = () => dispatch(resetWalkthroughState());
  return (
    <ModalDialog
      open
      ariaLabel={text('trainer.walkthrough.completed')}
      maxWidth="xs"
      onClose={stay}
      className={styles.dialog ?? ''}
    >
      <div className={styles.question}>
        <Icon name="check_circle" size="lg" ariaLabel="" iconClassName={styles.good ?? ''} />
        <h2>{text('trainer.walkthrough.completed')}</h2>
        <p>{text('trainer.walkthrough.completed.text')}</p>
        <div className={styles.buttons}>
          <PrimaryButton
            ref={focus}
            size="large"
            label={text('trainer.walkthrough.completed.close')}
            onClick={() => dispatch(closeAndResetTraining())}
          />
          <SecondaryButton size="large" label={text('trainer.walkthrough.completed.stay')} onClick={stay} />
        </div>
      </div>
    </ModalDialog>
  );
}

const focus = (button: HTMLElement | null) => button?.focus();
