import { type ReactNode, useMemo, useRef, useState } from 'react';
import {
  getFileMetadata,
  selectDirectory,
  selectLocalFile,
  uploadFile,
} from '../../../../api-tests/editor-window/local-files.ts';
import type { StagedFile } from '../../../../api-tests/files/staged-file.ts';
import { PrimaryButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { ApiTestFileContext, useFileUploads } from './file-context.ts';
import styles from './files.module.css';

interface Question {
  paths: string[];
  answer: (isAllowed: boolean) => void;
}

/** The files of the workspace and of this machine that the test may send. */
export function FilesProvider({ workspaceId, children }: { workspaceId: string; children: ReactNode }) {
  const uploads = useFileUploads(workspaceId);
  const [stagedFiles, setStagedFiles] = useState<StagedFile[]>([]);
  const [question, setQuestion] = useState<Question>();
  const staged = useRef(stagedFiles);
  staged.current = stagedFiles;
  const permission = useMemo(() => {
    const agreed = new Set<string>();
    const allowedFiles = () => [...agreed, ...staged.current.map(({ path }) => path)];
    const maySend = async (paths: string[]) => {
      const known = allowedFiles();
      const others = paths.filter(path => !known.includes(path));
      if (!others.length) return true;
      const isAllowed = await new Promise<boolean>(answer => setQuestion({ paths: others, answer }));
      setQuestion(undefined);
      if (!isAllowed) return false;
      for (const path of others) agreed.add(path);
      // From now on their steps show them like those that were chosen.
      const found = (await Promise.allSettled(others.map(getFileMetadata))).flatMap(file =>
        file.status === 'fulfilled' ? [file.value] : [],
      );
      setStagedFiles(before => [...before.filter(({ path }) => !others.includes(path)), ...found]);
      return true;
    };
    return { allowedFiles, maySend };
  }, []);
  return (
    <ApiTestFileContext
      value={{
        ...uploads,
        ...permission,
        stagedFiles,
        setStagedFiles,
        selectLocalFile,
        getFileMetadata,
        selectDirectory,
        uploadFile: (file, signal) => uploadFile(file, workspaceId, signal),
      }}
    >
      {children}
      {question && <LocalFilesQuestion {...question} />}
    </ApiTestFileContext>
  );
}

function LocalFilesQuestion({ paths, answer }: Question) {
  const text = useText('apiTestEditor');
  return (
    <ModalDialog
      open
      maxWidth="sm"
      onClose={() => answer(false)}
      title={text('local.files.title', { count: paths.length })}
      actions={
        <>
          <SecondaryButton label={text('local.files.refuse')} onClick={() => answer(false)} />
          <PrimaryButton label={text('local.files.allow')} onClick={() => answer(true)} />
        </>
      }
    >
      {text('local.files.question')}
      <ul className={styles.paths}>
        {paths.map(path => (
          <li key={path}>{path}</li>
        ))}
      </ul>
    </ModalDialog>
  );
}
