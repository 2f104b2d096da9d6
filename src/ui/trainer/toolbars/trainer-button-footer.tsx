import { FlowValidation } from '../../../model/steps/index.ts';
import {
  SAVE_AND_CLOSE,
  SAVE_AND_CONTINUE,
  saveTrainingToAPI,
} from '../../../trainer/store/save-requests.ts';
import { getPresentRecordingState } from '../../../trainer/store/selectors.ts';
import { setReplayResponseFromPopup } from '../../../trainer/store/slices/replay.ts';
import { classNames } from '../../kit/attributes.ts';
import { PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { SplitButton } from '../../kit/split-button.tsx';
import {
  useAppDispatch,
  useAppSelector,
  useIsWalkthroughInProgress,
  useWalkthroughOnlyShowSaveButton,
  useWalkthroughShouldHandleSave,
} from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useCurrentBranch } from '../header/branch-dropdown.tsx';
import { useFlattenedHumanizedSteps } from '../steps/use-flattened-humanized-steps.ts';
import styles from './trainer-button-footer.module.css';

interface TrainerButtonFooterProps {
  onCancel: () => void;
  saveDisabled: boolean;
}

export function TrainerButtonFooter({ onCancel, saveDisabled }: TrainerButtonFooterProps) {
  const text = useText('common');
  const showsOnlySave = useWalkthroughOnlyShowSaveButton();
  return (
    <footer className={styles.footer}>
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

/** Nothing is saved as long as a step can't run as it is. */
export function SaveControl({ className, saveDisabled }: SaveControlProps) {
  const dispatch = useAppDispatch();
  const workspaceId = useAppSelector(state => state.organizations.current ?? '');
  const saveInProgress = useAppSelector(state => getPresentRecordingState(state).saveInProgress);
  const branch = useCurrentBranch();
  const steps = useFlattenedHumanizedSteps();

  const save = (actionAfterSave: string) => {
    if (saveDisabled) return;
    const faulty = [...FlowValidation.validateStepsForSave(steps).keys()];
    if (faulty.length) {
      const isNested = (index: string) => index.includes('.');
      const lines = [...faulty.filter(index => !isNested(index)), ...faulty.filter(isNested)].join(', ');
      dispatch(
        setReplayResponseFromPopup({ level: 'error', message: `Validation errors on line(s) ${lines}` }),
      );
      return;
    }
    dispatch(saveTrainingToAPI(workspaceId, actionAfterSave, branch));
  };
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

export function SaveButtons({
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
  const look = classNames('journey-save', !saveDisabled && 'journey-save-active', className);
  const save = () => {
    if (!(isInTour && tourSaves)) initiateSaveAndContinue();
  };
  const label = text('common:button.save');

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
  const reason = text(
    saveInProgress ? 'trainer.messaging.saving.test' : 'trainer.messaging.saving.no.changes',
  );
  return (
    <SplitButton
      label={label}
      defaultOnClick={save}
      disabled={saveDisabled}
      popperPlacement="top-end"
      className={classNames('pair-button', look)}
      options={[{ key: 'save-and-close', label: text('trainer.save.close'), onClick: initiateSaveAndClose }]}
      {...(saveDisabled && { tooltip: reason, tooltipPlacement: 'top' })}
    />
  );
}
