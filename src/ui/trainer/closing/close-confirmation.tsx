import { closeCloseConfirmationWindow } from '../../../trainer/store/actions/secondary-windows.ts';
import { closeAndResetTraining, SAVE_AND_CLOSE } from '../../../trainer/store/requests/saving.ts';
import { getPresentRecordingState, hasWorkToSave } from '../../../trainer/store/selectors.ts';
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
  return (
    <CloseConfirmationDialog
      journeyName={sessionName}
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
  isSaving?: boolean;
  cancelClose: () => void;
  discardChanges: () => void;
  saveAndClose: () => void;
  t: Text;
}

function CloseConfirmationDialog({
  journeyName,
  isSaving = false,
  cancelClose,
  discardChanges,
  saveAndClose,
  t,
}: CloseConfirmationDialogProps) {
  useEscapeKey(cancelClose);
  const test = journeyName ? `'${journeyName}'` : t('trainer.details.test');
  return (
    <MessageScreen
      buttonApart={<DangerButton label={t('trainer:trainer.closing.discard')} onClick={discardChanges} />}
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
      <p>{t('trainer:trainer.closing.message', { test })}</p>
    </MessageScreen>
  );
}

const takeFocus = (button: HTMLElement | null) => button?.focus();
