import type { FileUpload } from '../../../../api/models/index.ts';
import type { ApiFlow } from '../../../../api-tests/document/types.ts';
import { saveAsFile } from '../../../../api-tests/editor-window/local-files.ts';
import { uploadedFilesOf } from '../../../../api-tests/files/file-references.ts';
import { AlertBanner } from '../../../kit/alert-banner.tsx';
import { IconButton } from '../../../kit/buttons.tsx';
import { DataTable } from '../../../kit/data-table.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { useNotice } from '../../../kit/notices.tsx';
import { formatMoment } from '../../../shell/texts/dates.ts';
import { formatFileSize } from '../../../shell/texts/file-size.ts';
import { i18n } from '../../../shell/texts/i18n.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { useFileUploads, useSignedFileUploadUrl } from './file-context.ts';
import styles from './files.module.css';

/** The files that an exported flow names, to take along. */
export function ExportFilesDialog({ flow, onClose }: { flow: ApiFlow; onClose: () => void }) {
  const text = useText('apiTestEditor');
  const { fileUploads } = useFileUploads(flow.organization_id ?? undefined);
  const rows = uploadedFilesOf(flow).map(({ id, stepNumbers }) => ({
    key: id,
    stepNumbers,
    upload: fileUploads.find(upload => upload.id === id) ?? ({} as FileUpload),
  }));
  const title = text('exportFilesDialog.fileUploads.used.by.flow');
  return (
    <ModalDialog open maxWidth="md" onClose={onClose} title={title}>
      <AlertBanner className={styles.intro ?? ''}>
        {text('exportFilesDialog.files.used.by.exported.flow')}
      </AlertBanner>
      <DataTable
        ariaLabel={title}
        rows={rows}
        keyOf={({ key }) => key}
        isOnePage
        columns={[
          { key: 'name', label: text('files.name'), render: ({ upload }) => upload.name },
          {
            key: 'size',
            label: text('files.size'),
            width: 90,
            render: ({ upload }) => formatFileSize(upload.file_size, i18n.language),
          },
          {
            key: 'created',
            label: text('files.created'),
            width: 170,
            render: ({ upload: { created_time } }) => created_time && formatMoment(created_time),
          },
          {
            key: 'steps',
            label: text('files.steps'),
            width: 110,
            render: ({ stepNumbers }) => stepNumbers.join(', '),
          },
          {
            key: 'action',
            label: text('common:table.actions'),
            width: 70,
            render: ({ upload: { id, name } }) =>
              id && name && <FileUploadDownloadButton fileUploadId={id} fileName={name} />,
          },
        ]}
      />
    </ModalDialog>
  );
}

interface FileUploadDownloadButtonProps {
  fileUploadId: string;
  fileName: string;
  iconName?: string;
}

function FileUploadDownloadButton({
  fileUploadId,
  fileName,
  iconName = 'cloud_download',
}: FileUploadDownloadButtonProps) {
  const text = useText('apiTestEditor');
  const notify = useNotice();
  const { redirectResponse, isLoading, errorResponse } = useSignedFileUploadUrl(fileUploadId);
  const address = redirectResponse?.redirectUrl;
  const failure = errorResponse instanceof Response ? errorResponse.statusText : errorResponse?.message;
  return (
    <IconButton
      size="sm"
      iconName={isLoading ? 'sync' : iconName}
      ariaLabel={text('files.download', { name: fileName })}
      tooltip={failure}
      disabled={!address || errorResponse !== undefined}
      onClick={() =>
        void download(address!, fileName).catch((error: Error) => notify(error.message, { kind: 'error' }))
      }
    />
  );
}

/** A link alone would open a file of another origin in place of saving it. */
async function download(address: string, fileName: string): Promise<void> {
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(`${answer.status} ${answer.statusText}`);
  saveAsFile(await answer.blob(), fileName);
}
