import { createContext, type ReactNode, useContext, useMemo, useRef, useState } from 'react';
import type { ApiFlow } from '../../../../api-tests/document/types.ts';
import type { ApiTestEditorWindow } from '../../../../api-tests/editor-window/contract.ts';
import { uploadedFilesOf } from '../../../../api-tests/files/file-references.ts';
import { importCollectionIntoFlow } from '../../../../api-tests/files/import-collection.ts';
import type { MissingFilesReport, StagedFile } from '../../../../api-tests/files/staged-file.ts';
import { useNotice } from '../../../kit/notices.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { flowPath, useEditorDocument } from '../document/use-document.ts';
import { ExportFilesDialog } from './export-files-dialog.tsx';
import { useApiTestFiles } from './file-context.ts';
import { MissingFilesDialog } from './missing-files-dialog.tsx';

type ImportFunction = ApiTestEditorWindow['importPostmanCollection'];

/** Gives the function that puts a chosen collection in the place of a flow's own. */
export function useImportCollection(): (
  flowId: string,
  getFileMetadata: (path: string) => Promise<StagedFile>,
  setMissingFiles: (report: MissingFilesReport) => void,
  stagedFiles: StagedFile[],
  importPostmanCollection: ImportFunction,
) => Promise<void> {
  const text = useText('apiTestEditor');
  const notify = useNotice();
  const store = useEditorDocument();
  const { setStagedFiles } = useApiTestFiles();
  return async (flowId, getFileMetadata, setMissingFiles, stagedFiles, importPostmanCollection) => {
    try {
      const collection = await importPostmanCollection(store.document.test);
      if (!collection) return;
      const values = store.document;
      const imported = await importCollectionIntoFlow({
        collection,
        flowId,
        values,
        stagedFiles,
        getFileMetadata,
      });
      setStagedFiles(imported.stagedFiles);
      store.write(flowPath(flowId, 'api_steps'), imported.collection);
      setMissingFiles(imported.missingFiles);
      notify(text('import.completed'), { kind: 'success' });
    } catch (error) {
      const message =
        error instanceof Error ? error.message : typeof error === 'string' ? error : text('import.unknown');
      notify(text('import.failed', { message }), { kind: 'error' });
    }
  };
}

interface Collections {
  importInto: (flowId: string) => void;
  exportFrom: (flowId: string) => void;
}

const CollectionsContext = createContext<Collections>(undefined as never);
CollectionsContext.displayName = 'CollectionsContext';
export const useCollections = (): Collections => useContext(CollectionsContext);

interface CollectionsProviderProps {
  editorWindow: Pick<ApiTestEditorWindow, 'importPostmanCollection' | 'exportPostmanCollection'>;
  children: ReactNode;
}

/** Brings collections in and out, with the dialogs about their files. */
export function CollectionsProvider({ editorWindow, children }: CollectionsProviderProps) {
  const store = useEditorDocument();
  const files = useApiTestFiles();
  const importCollection = useImportCollection();
  const [missingFiles, setMissingFiles] = useState<MissingFilesReport>();
  const [exported, setExported] = useState<ApiFlow>();
  const latest = useRef({ files, importCollection });
  latest.current = { files, importCollection };
  const collections = useMemo(
    (): Collections => ({
      importInto: flowId => {
        const { stagedFiles, getFileMetadata } = latest.current.files;
        void latest.current.importCollection(
          flowId,
          getFileMetadata,
          setMissingFiles,
          stagedFiles,
          editorWindow.importPostmanCollection,
        );
      },
      exportFrom: flowId => {
        const flow = store.document.flows[flowId]!;
        editorWindow.exportPostmanCollection(flow);
        if (uploadedFilesOf(flow).length) setExported(flow);
      },
    }),
    [store, editorWindow],
  );
  return (
    <CollectionsContext value={collections}>
      {children}
      {missingFiles && <MissingFilesDialog {...{ missingFiles, setMissingFiles }} />}
      {exported && <ExportFilesDialog flow={exported} onClose={() => setExported(undefined)} />}
    </CollectionsContext>
  );
}
