import { useState } from 'react';
import { DangerButton, PrimaryButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { useText } from '../../../shell/texts/use-text.ts';

interface UnsavedChangesDialogProps {
  /** Of the test. */
  name?: string | null | undefined;
  handleDiscard: () => void;
  /** The dialog stays until its owner takes it away. */
  handleSave?: () => Promise<unknown>;
  onCloseDialog: () => void;
}

export function UnsavedChangesDialog({
  name,
  handleDiscard,
  handleSave,
  onCloseDialog,
}: UnsavedChangesDialogProps) {
  const text = useText('common');
  const [isSaving, setSaving] = useState(false);
  return (
    <ModalDialog
      open
      maxWidth="xs"
      title={text('unsaved.changes.title')}
      onClose={onCloseDialog}
      actions={
        <>
          <DangerButton label={text('button.discard')} disabled={isSaving} onClick={handleDiscard} />
          <SecondaryButton label={text('button.cancel')} disabled={isSaving} onClick={onCloseDialog} />
          <PrimaryButton
            label={text(isSaving ? 'button.saving' : 'button.save')}
            disabled={isSaving}
            onClick={() => {
              if (!handleSave) return;
              setSaving(true);
              void handleSave();
            }}
          />
        </>
      }
    >
      {name ? text('unsaved.changes.message', { name }) : text('unsaved.changes.message.unnamed')}
    </ModalDialog>
  );
}
