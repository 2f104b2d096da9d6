/*
 * Imports Postman collections into flows, exports flows as collections, and shows the dialogs that
 * belong to both. An import gets a collection from the window, asks where it goes if the flow
 * already has steps, resolves its files, and only then writes to the document, moves the selection
 * and reports missing files. An export gathers the snippets the flow uses, hands all to the
 * window, and opens a further dialog if the flow has uploaded files. The two functions given out
 * through the context read their helpers from a ref, so they stay the same from render to render.
 */
import { createContext, type ReactNode, useContext, useMemo, useRef, useState } from 'react';
import { flowKey } from '../../../../api-tests/document/form-values.ts';
import { createFlowInstance } from '../../../../api-tests/document/new-flows.ts';
import type {
  ApiFlow,
  ApiTest,
  ApiTestFormValues,
  PostmanCollection,
  PostmanItem,
} from '../../../../api-tests/document/types.ts';
import type { ApiTestEditorWindow } from '../../../../api-tests/editor-window/contract.ts';
import { uploadedFilesOf } from '../../../../api-tests/files/file-references.ts';
import { importCollectionIntoFlow } from '../../../../api-tests/files/import-collection.ts';
import { CollectionProblem } from '../../../../api-tests/files/read-collection.ts';
import type { MissingFilesReport, StagedFile } from '../../../../api-tests/files/staged-file.ts';
import { emptyFlowFor } from '../../../../api-tests/flow-operations/flow-operations.ts';
import { byKey, withPositions } from '../../../../api-tests/flow-operations/positions.ts';
import { messageOf } from '../../../../model/page/reporting.ts';
import { later } from '../../../kit/later.tsx';
import { useNotice } from '../../../kit/notices.tsx';
import { useGetApiWrapper } from '../../../shell/api-wrapper.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { useSelectedStep } from '../document/contexts.ts';
import { flowPath, useEditorDocument } from '../document/use-document.ts';
import { reusableApiSnippets } from '../workspace/queries.ts';
import { useWorkspace } from '../workspace/workspace.ts';
import { useApiTestFiles } from './file-context.ts';
import { ImportQuestion, type Place } from './import-question.tsx';

const ExportFilesDialog = later(async () => (await import('./export-files-dialog.tsx')).ExportFilesDialog);
const MissingFilesDialog = later(async () => (await import('./missing-files-dialog.tsx')).MissingFilesDialog);

type AskWhereTo = (count: number) => Promise<Place | undefined>;
type ImportFunction = ApiTestEditorWindow['importPostmanCollection'];

/** Gives the function that puts a chosen collection in the place of a flow's own. */
function useImportCollection(): (
  flowId: string,
  getFileMetadata: (path: string) => Promise<StagedFile>,
  setMissingFiles: (report: MissingFilesReport) => void,
  stagedFiles: StagedFile[],
  importPostmanCollection: ImportFunction,
  ask: AskWhereTo,
) => Promise<void> {
  const text = useText('apiTestEditor');
  const notify = useNotice();
  const store = useEditorDocument();
  const { setStagedFiles, maySend } = useApiTestFiles();
  const [, setSelectedStep] = useSelectedStep();
  return async (into, getFileMetadata, setMissingFiles, stagedFiles, importPostmanCollection, ask) => {
    try {
      const collection = await importPostmanCollection(store.document.test);
      // Without a collection the import ends quietly, before anything in the document has changed.
      if (!collection) return;
      // Blank steps do not count, so a flow that holds nothing else is filled without a question.
      const steps = store.document.flows[into]?.api_steps?.item?.filter(hasContent) ?? [];
      const place = steps.length ? await ask(steps.length) : 'here';
      if (!place) return;
      // Only "behind" makes a new flow. Otherwise own is false and the collection goes into the
      // flow the import was called for.
      const own = place === 'behind' && newFlowFor(collection, store.document);
      const flowId = own ? flowKey(own) : into;
      // The new flow is so far placed only in the values handed to the import. The store is not
      // touched until that has succeeded, so a failure leaves no empty flow in the document.
      const values = own ? withFlowBehind(into, own, store.document) : store.document;
      const imported = await importCollectionIntoFlow({
        collection,
        flowId,
        values,
        stagedFiles,
        getFileMetadata,
        maySend,
      });
      setStagedFiles(imported.stagedFiles);
      // Placed again from the store's present document, which may have changed during the waits
      // above. This has to come before the next write, whose path leads into the new flow.
      if (own) store.replace(withFlowBehind(into, own, store.document));
      store.write(flowPath(flowId, 'api_steps'), imported.collection);
      store.write(['test', 'variables'], imported.test.variables);
      const [first] = imported.collection.item ?? [];
      // Looked up only now, when a new flow has its position. If the flow is not listed (-1) or
      // the collection has no first step with an id, the selection stays where it was.
      const flowIndex = store.document.test.flows?.indexOf(flowId) ?? -1;
      if (first?.id && flowIndex >= 0) {
        setSelectedStep({ stepSelected: true, flowId, flowIndex, stepId: first.id, stepIndex: 0 });
      }
      setMissingFiles(imported.missingFiles);
      notify(text('import.completed'), { kind: 'success' });
    } catch (error) {
      // A CollectionProblem has a text for its reason. Other errors show their own message, a
      // thrown string is shown as it is, and anything else gets a general text.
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

/**
 * A name alone is enough, and so is a URL alone, but a URL of mere spaces counts as none.
 */
const hasContent = ({ name, request }: PostmanItem): boolean => Boolean(name || request?.url?.raw?.trim());

const newFlowFor = ({ info }: PostmanCollection, values: ApiTestFormValues): ApiFlow => ({
  ...emptyFlowFor(values),
  description: info?.name ?? '',
});

function withFlowBehind(key: string, flow: ApiFlow, values: ApiTestFormValues): ApiTestFormValues {
  // A flow found at index 1 gives 2, the place right behind it. A key that is not found gives -1 +
  // 1 = 0, which puts the new flow first.
  const at = values.flowInstances.findIndex(({ flowReferenceId }) => flowReferenceId === key) + 1;
  const instances = values.flowInstances.toSpliced(at, 0, createFlowInstance(flowKey(flow)));
  // The instance and the flow it refers to go in together, so the result has no instance that
  // points to a flow not yet there.
  return withPositions(values, instances, { ...values.flows, ...byKey(flow) });
}

interface Collections {
  importInto: (flowId: string) => void;
  exportFrom: (flowId: string) => void;
}

/**
 * There is no usable default: outside a CollectionsProvider the hook returns undefined, and using
 * its functions would throw.
 */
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
  const [question, setQuestion] = useState<{ count: number; answer: (place?: Place) => void }>();
  const ask: AskWhereTo = async count => {
    // The promise's own resolve is kept in the state and passed to ImportQuestion, so the import
    // waits until the question is answered. An answer without a place resolves to undefined, which
    // ends the import.
    const place = await new Promise<Place | undefined>(answer => setQuestion({ count, answer }));
    setQuestion(undefined);
    return place;
  };
  const [exported, setExported] = useState<ApiFlow>();
  const notify = useNotice();
  const getApi = useGetApiWrapper();
  const { workspaceId } = useWorkspace();
  /** What the flow takes from the workspace is written into its file. */
  const snippetsOf = async (...users: (ApiFlow | ApiTest)[]) =>
    JSON.stringify(users).includes('"invariantId"') ? reusableApiSnippets(await getApi(), workspaceId) : [];
  // Renewed on each render, so that the memoized functions below use the current files and
  // helpers. As dependencies, these would give all users of the context a new value time and
  // again.
  const latest = useRef({ files, importCollection, notify, snippetsOf, ask });
  latest.current = { files, importCollection, notify, snippetsOf, ask };
  const collections = useMemo(
    (): Collections => ({
      importInto: flowId => {
        const { stagedFiles, getFileMetadata } = latest.current.files;
        // Nothing waits for this promise, because the import catches its errors itself and shows
        // them as a notice.
        void latest.current.importCollection(
          flowId,
          getFileMetadata,
          setMissingFiles,
          stagedFiles,
          editorWindow.importPostmanCollection,
          latest.current.ask,
        );
      },
      exportFrom: async flowId => {
        // Read once, before the wait, so the export takes the flow and the test as they were when
        // it was called.
        const { flows, test } = store.document;
        const flow = flows[flowId]!;
        try {
          // The workspace is asked only if the flow or the test contains an "invariantId" key;
          // otherwise the list is empty. If the request fails, the window is not called and a
          // notice appears.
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
      {question && <ImportQuestion {...question} />}
      {missingFiles && <MissingFilesDialog {...{ missingFiles, setMissingFiles }} />}
      {exported && <ExportFilesDialog flow={exported} onClose={() => setExported(undefined)} />}
    </CollectionsContext>
  );
}
