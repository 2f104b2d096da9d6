import { carryOutHeldEdit, dropHeldEdit } from '../../../trainer/store/slices/flows.ts';
import { DangerButton, SecondaryButton } from '../../kit/buttons.tsx';
import { ModalDialog } from '../../kit/modal-dialog.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';

/** Before steps leave a flow that other tests use, too. */
export function SharedStepsQuestion() {
  const text = useText('trainer');
  const common = useText('common');
  const dispatch = useAppDispatch();
  const held = useAppSelector(state => state.flows.heldEdit);
  if (!held) return null;
  const { name, steps, otherTests } = held;
  const stay = () => dispatch(dropHeldEdit());
  return (
    <ModalDialog
      open
      maxWidth="xs"
      title={text('flow.shared.title', { name })}
      onClose={stay}
      actions={
        <>
          <SecondaryButton label={common('button.cancel')} onClick={stay} />
          <DangerButton
            label={text('flow.shared.take', { count: steps })}
            onClick={() => dispatch(carryOutHeldEdit())}
          />
        </>
      }
    >
      {text('flow.shared.text', { count: otherTests })}
    </ModalDialog>
  );
}
