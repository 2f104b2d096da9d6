import { useState } from 'react';
import type { FileUpload } from '../../../../api/models/index.ts';
import { NoFileChosen } from '../../../../api-tests/editor-window/local-files.ts';
import type { StagedFile } from '../../../../api-tests/files/staged-file.ts';
import { messageOf } from '../../../../model/page/reporting.ts';
import { validateFileUploadSize } from '../../../../trainer/store/actions/set-files.ts';
import { IconButton, PrimaryButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { ChoiceList } from '../../../kit/choice-list.tsx';
import { Loading } from '../../../kit/loading.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { useNotice } from '../../../kit/notices.tsx';
import { formatFileSize } from '../../../shell/texts/file-size.ts';
import { i18n } from '../../../shell/texts/i18n.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { useApiTestFiles } from './file-context.ts';
import styles from './files.module.css';

interface FileSelectionDialogProps {
  onClose: () => void;
  onChosen: (file: StagedFile | FileUpload) => void;
}

/** The files that a request can send: of this machine, and of the workspace. */
export function FileSelectionDialog({ onClose, onChosen }: FileSelectionDialogProps) {
  const text = useText('apiTestEditor');
  const notify = useNotice();
  const { fileUploads, stagedFiles, isLoading, errorResponse, refreshFileUploads, selectLocalFile } =
    useApiTestFiles();
  const [chosen, setChosen] = useState<StagedFile | FileUpload>();
  const files = [...stagedFiles, ...fileUploads];
  const chooseLocal = async () => {
    try {
      const file = await selectLocalFile();
      validateFileUploadSize({ size: file.file_size });
      onChosen(file);
    } catch (error) {
      if (!(error instanceof NoFileChosen)) notify(messageOf(error), { kind: 'error' });
    }
  };
  return (
    <ModalDialog
      open
      onClose={onClose}
      title={text('file.selection.title')}
      actions={
        <>
          <SecondaryButton
            startIcon="file_upload"
            label={text('file.selection.local')}
            onClick={() => void chooseLocal()}
          />
          <PrimaryButton
            disabled={!chosen}
            label={text('file.selection.use')}
            onClick={() => chosen && onChosen(chosen)}
          />
        </>
      }
    >
      <div className={styles.listHead}>
        <h3>{text('file.selection.known')}</h3>
        <IconButton
          size="sm"
          iconName="sync_no_spin"
          ariaLabel={text('file.selection.refresh')}
          onClick={refreshFileUploads}
        />
      </div>
      {isLoading && <Loading />}
      {errorResponse && <p role="alert">{text('file.selection.error')}</p>}
      {!files.length && !isLoading && !errorResponse && <p>{text('file.selection.none')}</p>}
      <ChoiceList
        ariaLabel={text('file.selection.known')}
        items={files}
        keyOf={file => ('path' in file ? file.path : (file.id ?? ''))}
        labelOf={({ name }) => name}
        noteOf={({ file_size }) => formatFileSize(file_size, i18n.language)}
        iconOf={file => ('path' in file ? 'insertDriveFile' : 'cloud_upload')}
        chosen={chosen}
        onChoose={setChosen}
      />
    </ModalDialog>
  );
}
