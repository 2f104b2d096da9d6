import { createContext, type ReactNode, useContext, useMemo, useRef, useState } from 'react';
import type { ApiFlow, ApiTest } from '../../../../api-tests/document/types.ts';
import type { ApiTestEditorWindow } from '../../../../api-tests/editor-window/contract.ts';
import { uploadedFilesOf } from '../../../../api-tests/files/file-references.ts';
import { importCollectionIntoFlow } from '../../../../api-tests/files/import-collection.ts';
import { CollectionProblem } from '../../../../api-tests/files/read-collection.ts';
import type { MissingFilesReport, StagedFile } from '../../../../api-tests/files/staged-file.ts';
import { messageOf } from '../../../../model/page/reporting.ts';
import { useNotice } from '../../../kit/notices.tsx';
import { useGetApiWrapper } from '../../../shell/api-wrapper.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { useSelectedStep } from '../document/contexts.ts';
import { flowPath, useEditorDocument } from '../document/use-document.ts';
import { reusableApiSnippets } from '../workspace/queries.ts';
import { useWorkspace } from '../workspace/workspace.ts';
import { ExportFilesDialog } from './export-files-dialog.tsx';
import { useApiTestFiles } from './file-context.ts';
import { MissingFilesDialog } from './missing-files-dialog.tsx';

type ImportFunction = ApiTestEditorWindow['importPostmanCollection'];

/** Gives the function that puts a chosen collection in the place of a flow's own. */
function useImportCollection(): (
  flowId: string,
  getFileMetadata: (path: string) => Promise<StagedFile>,
  setMissingFiles: (report: MissingFilesReport) => void,
  stagedFiles: StagedFile[],
  importPostmanCollection: ImportFunction,
) => Promise<void> {
  const text = useText('apiTestEditor');
  const notify = useNotice();
  const store = useEditorDocument();
  const { setStagedFiles, maySend } = useApiTestFiles();
  const [, setSelectedStep] = useSelectedStep();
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
        maySend,
      });
      setStagedFiles(imported.stagedFiles);
      store.write(flowPath(flowId, 'api_steps'), imported.collection);
      store.write(['test', 'variables'], imported.test.variables);
      const [first] = imported.collection.item ?? [];
      const flowIndex = values.test.flows?.indexOf(flowId) ?? -1;
      if (first?.id && flowIndex >= 0) {
        setSelectedStep({ stepSelected: true, flowId, flowIndex, stepId: first.id, stepIndex: 0 });
      }
      setMissingFiles(imported.missingFiles);
      notify(text('import.completed'), { kind: 'success' });
    } catch (error) {
      const message =
        error instanceof CollectionProblem
          ? text(`import.problem.${error.reason}`)
          : error instanceof Error
            ? error.message
            : typeof error === 'string'
              ? error
              : text('import.unknown');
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
  const notify = useNotice();
  const getApi = useGetApiWrapper();
  const { workspaceId } = useWorkspace();
  /** What the flow takes from the workspace is written into its file. */
  const snippetsOf = async (...users: (ApiFlow | ApiTest)[]) =>
    JSON.stringify(users).includes('"invariantId"') ? reusableApiSnippets(await getApi(), workspaceId) : [];
  const latest = useRef({ files, importCollection, notify, snippetsOf });
  latest.current = { files, importCollection, notify, snippetsOf };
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
      exportFrom: async flowId => {
        const { flows, test } = store.document;
        const flow = flows[flowId]!;
        try {
          const snippets = await latest.current.snippetsOf(flow, test);
          const findSnippet = (id: string) => snippets.find(({ invariant_id }) => invariant_id === id);
          editorWindow.exportPostmanCollection(flow, test, findSnippet);
          if (uploadedFilesOf(flow).length) setExported(flow);
        } catch (error) {
          latest.current.notify(messageOf(error), { kind: 'error' });
        }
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
