import type { PostmanCollection } from '../../../../api-tests/document/types.ts';
import { resolveCollectionFiles } from '../../../../api-tests/files/file-references.ts';
import { isAbsolutePath } from '../../../../api-tests/files/paths.ts';
import type { MissingFilesReport } from '../../../../api-tests/files/staged-file.ts';
import { AlertBanner } from '../../../kit/alert-banner.tsx';
import { PrimaryButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { DataTable } from '../../../kit/data-table.tsx';
import { Icon } from '../../../kit/icon.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { useNotice } from '../../../kit/notices.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { flowPath, useEditorDocument } from '../document/use-document.ts';
import { useApiTestFiles } from './file-context.ts';
import styles from './files.module.css';

interface MissingFilesDialogProps {
  missingFiles: MissingFilesReport;
  setMissingFiles: (report: MissingFilesReport) => void;
}

/** An imported collection names files that are not where it says. */
export function MissingFilesDialog({ missingFiles, setMissingFiles }: MissingFilesDialogProps) {
  const text = useText('apiTestEditor');
  const notify = useNotice();
  const store = useEditorDocument();
  const { stagedFiles, setStagedFiles, getFileMetadata, selectDirectory } = useApiTestFiles();
  const { flowId, files } = missingFiles;
  if (!files.length) return null;
  const close = () => setMissingFiles({ flowId, files: [] });
  const hasRelative = files.some(({ fileName }) => !isAbsolutePath(fileName));

  const search = async () => {
    const directory = await selectDirectory();
    if (!directory) return;
    const path = flowPath(flowId, 'api_steps');
    const collection = structuredClone(store.read(path) as PostmanCollection);
    const staged = [...stagedFiles];
    const report = await resolveCollectionFiles(flowId, collection, staged, getFileMetadata, directory);
    setStagedFiles(staged);
    store.write(path, collection);
    setMissingFiles(report);
    if (report.files.length) {
      notify(text('missingFilesDialog.not.all.files.found'), { kind: 'error' });
    } else {
      notify(text('missingFilesDialog.all.files.imported.successfully'), { kind: 'success' });
    }
  };
  return (
    <ModalDialog
      open
      onClose={close}
      title={
        <>
          <Icon name="warning" ariaLabel="" iconClassName={styles.missing ?? ''} />{' '}
          {text(files.length > 1 ? 'missingFilesDialog.files' : 'missingFilesDialog.file')}{' '}
          {text('missingFilesDialog.not.found')}
        </>
      }
      actions={
        <>
          <SecondaryButton label={text('common:button.close')} onClick={close} />
          {hasRelative && (
            <PrimaryButton
              label={text('missingFilesDialog.select.directory')}
              onClick={() => void search().catch((error: Error) => notify(error.message, { kind: 'error' }))}
            />
          )}
        </>
      }
    >
      <AlertBanner color="error" className={styles.intro ?? ''}>
        {text('missingFilesDialog.dialog.message', { count: files.length })}
        {hasRelative && ` ${text('missingFilesDialog.postman.working.directory')}`}
      </AlertBanner>
      <DataTable
        ariaLabel={text('missingFilesDialog.files')}
        rows={[...files].sort((a, b) => a.stepNumber - b.stepNumber)}
        keyOf={({ stepNumber, fileName }) => `${stepNumber} ${fileName}`}
        isOnePage
        columns={[
          { key: 'step', label: text('files.step'), width: 80, render: ({ stepNumber }) => stepNumber },
          { key: 'name', label: text('files.name'), render: ({ fileName }) => fileName },
        ]}
      />
    </ModalDialog>
  );
}
