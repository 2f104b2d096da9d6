/*
 * Uploads the staged files through a queue, shows a row for each, and writes the ids they receive
 * into the steps of the document. useUploads keeps the queue as state, and an effect there starts
 * a file whenever the current one is waiting. The dialog carries each change of the queue into the
 * flows, then reads from the document, not from the queue, whether every step has its file.
 * Closing aborts the running upload and prunes the staged list; continuing empties it.
 */
import { useEffect, useRef, useState } from 'react';
import type { ApiTestFormValues } from '../../../../api-tests/document/types.ts';
import {
  allFileBodiesUploaded,
  applyUploadedFilesToFlows,
  flowsInUse,
  pruneStagedFiles,
  stepsWithoutUpload,
} from '../../../../api-tests/files/file-references.ts';
import { type StagedFile, StagedFileState } from '../../../../api-tests/files/staged-file.ts';
import {
  currentUpload,
  retryFailedUploads,
  startUploadQueue,
} from '../../../../api-tests/files/upload-queue.ts';
import { AlertBanner } from '../../../kit/alert-banner.tsx';
import { PrimaryButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { DataTable } from '../../../kit/data-table.tsx';
import { Icon } from '../../../kit/icon.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { useNotice } from '../../../kit/notices.tsx';
import { formatFileSize } from '../../../shell/texts/file-size.ts';
import { i18n } from '../../../shell/texts/i18n.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { useDerivedValue, useEditorDocument } from '../document/use-document.ts';
import { toListRows } from '../steps/outline.ts';
import { useApiTestFiles } from './file-context.ts';
import styles from './files.module.css';

interface UploadFilesDialogProps {
  /** Every file of the test is in the service's store. */
  onComplete: () => void;
  onClose: () => void;
  title?: string;
}

/** Uploads the staged files, one after the other. */
export function UploadFilesDialog({ onComplete, onClose, title }: UploadFilesDialogProps) {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const { stagedFiles, setStagedFiles, refreshFileUploads } = useApiTestFiles();
  const { files, current, retry, stop } = useUploads();
  // Each change of the queue goes into the document at once, so finished uploads are kept even
  // when the dialog is closed early. The flows are cloned so that the store's present ones stay
  // untouched until replace. The document is left out of the dependencies because the effect
  // itself replaces it and would set itself off again.
  useEffect(() => {
    const flows = applyUploadedFilesToFlows(structuredClone(store.document.flows), files);
    store.replace({ ...store.document, flows });
  }, [store, files]);

  const hasFailed = files.some(({ state }) => state === StagedFileState.failed);
  // A finished queue is not enough: a step can have a file body for which no file was chosen, and
  // that shows only in the document.
  const isWhole = useDerivedValue([], (test: ApiTestFormValues) => allFileBodiesUploaded(flowsInUse(test)));
  const incomplete = useDerivedValue([], numbersOfIncomplete);
  const close = () => {
    // The signal is aborted first, so a rejection that follows is taken for the close and not for
    // a failed upload.
    stop();
    // What is in the store by now is not uploaded again.
    pruneStagedFiles(flowsInUse(store.document), stagedFiles, setStagedFiles);
    onClose();
  };
  return (
    <ModalDialog
      open
      maxWidth="md"
      onClose={close}
      title={title ?? text('upload.files.title')}
      actions={
        <>
          {hasFailed && (
            <SecondaryButton
              label={text('upload.files.retry')}
              disabled={current !== undefined}
              onClick={retry}
            />
          )}
          <PrimaryButton
            label={text('upload.files.continue')}
            disabled={hasFailed || current !== undefined || !isWhole}
            onClick={() => {
              // The button is enabled only when nothing has failed, no file has its turn and every
              // file body of the flows in use is uploaded, so the staged list can be dropped
              // whole.
              setStagedFiles([]);
              refreshFileUploads();
              onComplete();
            }}
          />
        </>
      }
    >
      {!isWhole && !hasFailed && !current && (
        <AlertBanner color="error" className={styles.intro ?? ''}>
          {text('upload.files.incomplete', { steps: incomplete })}
        </AlertBanner>
      )}
      <DataTable
        ariaLabel={title ?? text('upload.files.title')}
        rows={files}
        keyOf={({ path }) => path}
        defaultPageSize={10}
        columns={[
          { key: 'name', label: text('files.name'), render: ({ name }) => name },
          {
            key: 'size',
            label: text('files.size'),
            width: 120,
            render: ({ file_size }) => formatFileSize(file_size, i18n.language),
          },
          {
            key: 'state',
            label: text('files.status'),
            width: 80,
            render: file => <UploadSign file={file} />,
          },
        ]}
      />
    </ModalDialog>
  );
}

/** Begins with what is staged, and goes through it file by file. */
function useUploads() {
  const text = useText('apiTestEditor');
  const notify = useNotice();
  const { stagedFiles, uploadFile, refreshFileUploads } = useApiTestFiles();
  // The queue is built once, when the dialog mounts. Later changes of stagedFiles do not reach it.
  const [files, setFiles] = useState(() => startUploadQueue(stagedFiles));
  const current = currentUpload(files);
  // The path of the file that was begun. It is a ref because it must hold at once, while a change
  // of state is seen only in the next render.
  const begun = useRef<string>(undefined);
  // One controller serves all uploads of this dialog. An aborted one cannot be reset, so uploading
  // again takes a newly mounted dialog.
  const [stopped] = useState(() => new AbortController());

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the file whose turn it is begins anything
  useEffect(() => {
    // Effects can run twice, an upload must not.
    if (current?.state !== StagedFileState.waiting || begun.current === current.path) return;
    // A second run of the effect for the same render still sees the file as waiting; only this
    // mark holds it back.
    begun.current = current.path;
    const { path, name } = current;
    // Answers arrive after later renders, so the change is applied to the latest queue. The file
    // is found by its path, which therefore has to be unique among the files.
    const change = (fields: Partial<StagedFile>) =>
      setFiles(before => before.map(file => (file.path === path ? { ...file, ...fields } : file)));
    change({ state: StagedFileState.uploading });
    uploadFile(current, stopped.signal)
      .then(({ id }) => {
        // The steps need the id to name the stored file, so an answer without one is thrown into
        // the same catch as a failed upload.
        if (!id) throw new Error(text('upload.files.no.id'));
        change({ state: StagedFileState.uploaded, id });
        refreshFileUploads();
      })
      .catch((error: Error) => {
        // After a stop the rejection is expected: no row is marked as failed and no notice
        // appears.
        if (stopped.signal.aborted) return;
        change({ state: StagedFileState.failed, errorMessage: error.message });
        notify(text('upload.files.failed', { name, message: error.message }), { kind: 'error' });
      })
      .finally(() => {
        // Cleared after success and failure alike. Otherwise a retry of the file begun last would
        // match its own path and never start.
        begun.current = undefined;
      });
  }, [current]);

  return {
    files,
    current,
    // This only changes the queue. The effect starts an upload once the current file is waiting
    // again.
    retry: () => setFiles(retryFailedUploads),
    stop: () => stopped.abort(),
  };
}

/** The numbers of the steps that cannot send their file. */
function numbersOfIncomplete(test: ApiTestFormValues): string {
  // The incomplete steps are matched by id, and their numbers are taken from the outline's rows.
  // In a single flow of three steps whose last has no file, the result is "3"; several numbers are
  // joined with commas.
  const ids = new Set(stepsWithoutUpload(flowsInUse(test)).map(({ id }) => id));
  const rows = toListRows(test, new Set());
  return rows.flatMap(row => (row.kind === 'step' && ids.has(row.stepId) ? row.number : [])).join(', ');
}

const signs = {
  [StagedFileState.failed]: { name: 'error', key: 'upload.files.state.failed', look: styles.failed },
  [StagedFileState.waiting]: { name: 'cloud_upload', key: 'upload.files.state.waiting', look: '' },
  [StagedFileState.uploading]: { name: 'sync', key: 'upload.files.state.uploading', look: '' },
  [StagedFileState.uploaded]: { name: 'check_circle', key: 'upload.files.state.uploaded', look: styles.done },
};

function UploadSign({ file }: { file: StagedFile }) {
  const text = useText('apiTestEditor');
  // A file that carries no state yet is shown as waiting.
  const { name, key, look } = signs[file.state ?? StagedFileState.waiting];
  const state = text(key, { message: file.errorMessage });
  return <Icon name={name} ariaLabel={state} tooltip={state} iconClassName={look ?? ''} />;
}
