/*
 * Draws the trainer's footer: a note on the state of the save, the close button and the save
 * control. The control comes in two layers, one that decides whether a save may start and hands it
 * to `useSaveTest`, and one that picks the form of the button and explains why it is disabled. A
 * walkthrough can reduce the footer to the save button and take over the save itself.
 */
import { SAVE_AND_CLOSE, SAVE_AND_CONTINUE } from '../../../trainer/store/requests/saving.ts';
import { getPresentRecordingState, getRecordedSteps } from '../../../trainer/store/selectors.ts';
import { classNames } from '../../kit/attributes.ts';
import { PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { Icon } from '../../kit/icon.tsx';
import { SplitButton } from '../../kit/split-button.tsx';
import { useSaveKey } from '../../kit/use-save-key.ts';
import {
  useAppSelector,
  useIsWalkthroughInProgress,
  useWalkthroughOnlyShowSaveButton,
  useWalkthroughShouldHandleSave,
} from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './trainer-button-footer.module.css';
import { useSaveTest } from './use-save-test.ts';

interface TrainerButtonFooterProps {
  onCancel: () => void;
  saveDisabled: boolean;
}

export function TrainerButtonFooter({ onCancel, saveDisabled }: TrainerButtonFooterProps) {
  const text = useText('common');
  const showsOnlySave = useWalkthroughOnlyShowSaveButton();
  // A running save takes precedence over the note that all is saved.
  const isSaving = useAppSelector(state => getPresentRecordingState(state).saveInProgress);
  // A test without steps has saving disabled too, but should not be called saved, so the check
  // mark needs at least one step.
  const hasSteps = useAppSelector(state => getRecordedSteps(state).length > 0);
  return (
    <footer className={styles.footer}>
      <span role="status" className={styles.saved}>
        {isSaving ? (
          <span className={styles.saving}>
            <Icon name="spinner" size="xs" ariaLabel="" />
            {text('trainer:trainer.messaging.saving.test')}
          </span>
        ) : (
          saveDisabled &&
          hasSteps && (
            <>
              <Icon name="check" size="xs" ariaLabel="" />
              {text('trainer:trainer.saved')}
            </>
          )
        )}
      </span>
      {!showsOnlySave && (
        <SecondaryButton label={text('button.close')} data={{ testid: 'cancel-button' }} onClick={onCancel} />
      )}
      <SaveControl className="button-footer__save" saveDisabled={saveDisabled} />
    </footer>
  );
}

interface SaveControlProps {
  className?: string;
  saveDisabled: boolean;
}

function SaveControl({ className, saveDisabled }: SaveControlProps) {
  const saveInProgress = useAppSelector(state => getPresentRecordingState(state).saveInProgress);
  const saveTest = useSaveTest();
  const save = (actionAfterSave: string) => {
    // The keyboard shortcut does not pass through the button and its disabled state, so the check
    // is made here, for the key and both buttons alike.
    if (!saveDisabled) saveTest(actionAfterSave);
  };
  useSaveKey(() => save(SAVE_AND_CONTINUE));
  return (
    <SaveButtons
      {...(className && { className })}
      saveDisabled={saveDisabled}
      saveInProgress={saveInProgress}
      initiateSaveAndClose={() => save(SAVE_AND_CLOSE)}
      initiateSaveAndContinue={() => save(SAVE_AND_CONTINUE)}
    />
  );
}

interface SaveButtonsProps extends SaveControlProps {
  saveInProgress: boolean;
  initiateSaveAndClose: () => void;
  initiateSaveAndContinue: () => void;
}

function SaveButtons({
  className,
  saveDisabled,
  saveInProgress,
  initiateSaveAndClose,
  initiateSaveAndContinue,
}: SaveButtonsProps) {
  const text = useText('trainer');
  const isInTour = useIsWalkthroughInProgress();
  const showsOnlySave = useWalkthroughOnlyShowSaveButton();
  const tourSaves = useWalkthroughShouldHandleSave();
  const hasSteps = useAppSelector(state => getRecordedSteps(state).length > 0);
  const look = classNames('journey-save', !saveDisabled && 'journey-save-active', className);
  // While a walkthrough handles saving, a click on the button starts no save from here.
  const save = () => {
    if (!(isInTour && tourSaves)) initiateSaveAndContinue();
  };
  const label = text('common:button.save');

  // Such a walkthrough gets a plain button, without the menu that offers to save and close.
  if (isInTour && showsOnlySave) {
    return (
      <PrimaryButton
        label={label}
        disabled={saveDisabled}
        className={classNames(look, styles.onlySave)}
        data={{ 'pendo-id': 'trainer-save-test-button' }}
        onClick={save}
      />
    );
  }
  // Reasons for a disabled button, in order: a save in progress, then no changes if there are
  // steps, else no steps. An empty test with no save running gives
  // 'trainer.messaging.saving.no.steps'. With saving enabled, the tooltip names the shortcut
  // instead.
  const without = hasSteps ? 'no.changes' : 'no.steps';
  const reason = text(`trainer.messaging.saving.${saveInProgress ? 'test' : without}`);
  return (
    <SplitButton
      label={label}
      defaultOnClick={save}
      disabled={saveDisabled}
      popperPlacement="top-end"
      className={classNames('pair-button', look)}
      options={[{ key: 'save-and-close', label: text('trainer.save.close'), onClick: initiateSaveAndClose }]}
      tooltip={saveDisabled ? reason : saveKey}
      tooltipPlacement="top"
    />
  );
}

/**
 * Worked out once, when the module loads. It may stand below the component that uses it, since
 * that reads it only when rendering.
 */
const saveKey = navigator.userAgent.includes('Macintosh') ? '⌘S' : 'Ctrl+S';
