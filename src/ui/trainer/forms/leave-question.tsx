import { DangerButton, SecondaryButton } from '../../kit/buttons.tsx';
import { ModalDialog } from '../../kit/modal-dialog.tsx';
import { useText } from '../../shell/texts/use-text.ts';

interface LeaveQuestionProps {
  open: boolean;
  onStay: () => void;
  onLeave: () => void;
}

/** Whether what somebody has typed may be thrown away. */
export function LeaveQuestion({ open, onStay, onLeave }: LeaveQuestionProps) {
  const text = useText('trainer');
  return (
    <ModalDialog
      open={open}
      maxWidth="xs"
      title={text('form.leave.title')}
      onClose={onStay}
      actions={
        <>
          <SecondaryButton label={text('form.leave.stay')} onClick={onStay} />
          <DangerButton label={text('form.leave.discard')} onClick={onLeave} />
        </>
      }
    >
      {text('form.leave.question')}
    </ModalDialog>
  );
}
