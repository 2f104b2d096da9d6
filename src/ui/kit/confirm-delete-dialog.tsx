/*
 * Asks before something is deleted. Whether the dialog is open is the caller's state: cancelling,
 * closing and confirming all ask for `false` through `setOpenDeleteModal`.
 */
import { useText } from '../shell/texts/use-text.ts';
import { DangerButton, SecondaryButton } from './buttons.tsx';
import { ModalDialog } from './modal-dialog.tsx';

interface ConfirmDeleteDialogProps {
  /** In the user's language: "Step". */
  entityName: string;
  /**
   * Goes only into the wording of the body and counts as 1 when left out.
   */
  entityCount?: number;
  openDeleteModal: boolean;
  setOpenDeleteModal: (open: boolean) => void;
  onConfirm: () => void;
}

export function ConfirmDeleteDialog({
  entityName,
  entityCount = 1,
  openDeleteModal,
  setOpenDeleteModal,
  onConfirm,
}: ConfirmDeleteDialogProps) {
  const text = useText('common');
  const close = () => setOpenDeleteModal(false);
  return (
    <ModalDialog
      open={openDeleteModal}
      onClose={close}
      disableScrollLock
      maxWidth="xs"
      title={text('confirm.delete.title', { entity: entityName })}
      actions={
        <>
          <SecondaryButton label={text('button.cancel')} onClick={close} />
          <DangerButton
            label={text('confirm.delete')}
            onClick={() => {
              // The request to close goes out before `onConfirm` runs and does not wait for its
              // outcome, so a deletion that fails has to be reported by the caller.
              close();
              onConfirm();
            }}
          />
        </>
      }
    >
      {text('confirm.delete.body', { entity: entityName.toLowerCase(), count: entityCount })}
    </ModalDialog>
  );
}
