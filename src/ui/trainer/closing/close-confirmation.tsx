import { closeCloseConfirmationWindow } from '../../../trainer/store/actions/secondary-windows.ts';
import { closeAndResetTraining, SAVE_AND_CLOSE } from '../../../trainer/store/requests/saving.ts';
import {
  getPresentRecordingState,
  getTrainingSessionState,
  hasWorkToSave,
} from '../../../trainer/store/selectors.ts';
import { DangerButton, PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { useEscapeKey } from '../../kit/use-escape-key.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { type Text, useText } from '../../shell/texts/use-text.ts';
import { TrainerErrorBoundary } from '../errors/trainer-error-boundary.tsx';
import { MessageScreen } from '../forms/message-screen.tsx';
import { useSaveTest } from '../toolbars/use-save-test.ts';

export default function CloseConfirmationScreen() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const cancel = () => dispatch(closeCloseConfirmationWindow());
  return (
    <TrainerErrorBoundary escapeFunction={cancel} escapeMessage={text('common:button.cancel')}>
      <CloseConfirmation cancelClose={cancel} />
    </TrainerErrorBoundary>
  );
}

function CloseConfirmation({ cancelClose }: { cancelClose: () => void }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const saveTest = useSaveTest();
  const { sessionName, saveInProgress } = useAppSelector(getPresentRecordingState);
  const hasWork = useAppSelector(hasWorkToSave);
  const isNew = useAppSelector(state => !getTrainingSessionState(state).journey.id);
  return (
    <CloseConfirmationDialog
      journeyName={sessionName}
      isNew={isNew}
      isSaving={saveInProgress}
      cancelClose={cancelClose}
      discardChanges={() => {
        dispatch(closeAndResetTraining());
        cancelClose();
      }}
      saveAndClose={() => {
        if (hasWork) saveTest(SAVE_AND_CLOSE);
        // A save that still ran when this was asked has ended meanwhile.
        else dispatch(closeAndResetTraining());
        cancelClose();
      }}
      t={text}
    />
  );
}

interface CloseConfirmationDialogProps {
  journeyName?: string;
  /** The test is nowhere but in this session: also one without any steps of the user's own would be lost. */
  isNew?: boolean;
  isSaving?: boolean;
  cancelClose: () => void;
  discardChanges: () => void;
  saveAndClose: () => void;
  t: Text;
}

function CloseConfirmationDialog({
  journeyName,
  isNew = false,
  isSaving = false,
  cancelClose,
  discardChanges,
  saveAndClose,
  t,
}: CloseConfirmationDialogProps) {
  useEscapeKey(cancelClose);
  const test = journeyName ? `'${journeyName}'` : t('trainer.details.test');
  const [message, discard] = isNew
    ? [t('trainer:trainer.closing.new.message', { test }), t('trainer:trainer.closing.new.discard')]
    : [t('trainer:trainer.closing.message', { test }), t('trainer:trainer.closing.discard')];
  return (
    <MessageScreen
      buttonApart={<DangerButton label={discard} onClick={discardChanges} />}
      buttons={
        <>
          <SecondaryButton label={t('common:button.cancel')} onClick={cancelClose} />
          <PrimaryButton
            label={t('common:button.save')}
            disabled={isSaving}
            onClick={saveAndClose}
            ref={takeFocus}
          />
        </>
      }
    >
      <p>{message}</p>
    </MessageScreen>
  );
}

const takeFocus = (button: HTMLElement | null) => button?.focus();
