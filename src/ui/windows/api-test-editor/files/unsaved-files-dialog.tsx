/*
 * Asks whether the staged files are to be uploaded, and on a yes gives its place to the dialog
 * that uploads them.
 */
import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { useApiTestFiles } from './file-context.ts';
import { UploadFilesDialog } from './upload-files-dialog.tsx';

interface UnsavedFilesDialogProps {
  onComplete: () => void;
  onClose: () => void;
}

/** Before a save: the service runs the test and needs its files. */
export function UnsavedFilesDialog({ onComplete, onClose }: UnsavedFilesDialogProps) {
  const text = useText('apiTestEditor');
  const { stagedFiles } = useApiTestFiles();
  const [isUploading, setUploading] = useState(false);
  // The question is replaced and not covered, so one dialog is open at a time. onComplete is
  // reached only through the upload dialog, while cancelling here calls just onClose and leaves
  // the staged files as they are.
  if (isUploading) return <UploadFilesDialog onComplete={onComplete} onClose={onClose} />;
  return (
    <ModalDialog
      open
      maxWidth="xs"
      onClose={onClose}
      title={text('unsaved.files.title', { count: stagedFiles.length })}
      actions={
        <>
          <SecondaryButton label={text('common:button.cancel')} onClick={onClose} />
          <PrimaryButton label={text('unsaved.files.upload')} onClick={() => setUploading(true)} />
        </>
      }
    >
      {text('unsaved.files.question')}
    </ModalDialog>
  );
}
