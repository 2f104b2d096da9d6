import { carryOutHeldEdit, dropHeldEdit } from '../../../trainer/store/slices/flows.ts';
import { DangerButton, SecondaryButton } from '../../kit/buttons.tsx';
import { ModalDialog } from '../../kit/modal-dialog.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';

/** Before the steps of a flow change that other tests use, too. */
export function SharedStepsQuestion() {
  const text = useText('trainer');
  const common = useText('common');
  const dispatch = useAppDispatch();
  const held = useAppSelector(state => state.flows.heldEdit);
  if (!held) return null;
  const { name, steps, otherTests } = held;
  const losing = steps > 0;
  const stay = () => dispatch(dropHeldEdit());
  return (
    <ModalDialog
      open
      maxWidth="xs"
      title={text(losing ? 'flow.shared.title' : 'flow.shared.change.title', { name })}
      onClose={stay}
      actions={
        <>
          <SecondaryButton label={common('button.cancel')} onClick={stay} />
          <DangerButton
            label={losing ? text('flow.shared.take', { count: steps }) : text('flow.shared.change')}
            onClick={() => dispatch(carryOutHeldEdit())}
          />
        </>
      }
    >
      {text(losing ? 'flow.shared.text' : 'flow.shared.change.text', { count: otherTests })}
    </ModalDialog>
  );
}
