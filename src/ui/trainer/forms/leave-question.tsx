import { useState } from 'react';
import { DangerButton, SecondaryButton } from '../../kit/buttons.tsx';
import { ModalDialog } from '../../kit/modal-dialog.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { useClosingWindow } from '../panel/use-closing-window.ts';

interface LeaveQuestionProps {
  open: boolean;
  onStay: () => void;
  onLeave: () => void;
}

/** Whether what somebody has typed may be thrown away. */
function LeaveQuestion({ open, onStay, onLeave }: LeaveQuestionProps) {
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

interface LeaveQuestionSettings {
  wouldLose: () => boolean;
  /** The way out when somebody closes the window. */
  closeWindow: () => void;
}

/** Whatever leads out of a form goes `leaveBy`: where something would be lost, the `question` comes first. */
export function useLeaveQuestion({ wouldLose, closeWindow }: LeaveQuestionSettings) {
  /** The way out that waits for an answer. */
  const [asked, setAsked] = useState<() => void>();
  const leaveBy = (way: () => void) => (wouldLose() ? setAsked(() => way) : way());
  const keepWindow = useClosingWindow(() => leaveBy(closeWindow));
  const stay = () => {
    setAsked(undefined);
    keepWindow();
  };
  const question = <LeaveQuestion open={asked !== undefined} onStay={stay} onLeave={() => asked?.()} />;
  return { leaveBy, question };
}
