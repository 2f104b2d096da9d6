import { useMemo, useState } from 'react';
import type { Snippet } from '../../../../api/models/index.ts';
import { describeRequestForScript } from '../../../../api-tests/document/script-description.ts';
import type {
  Listen,
  PostmanItem,
  SnippetEntry,
  StepExecutionResult,
} from '../../../../api-tests/document/types.ts';
import { messageOf } from '../../../../model/page/reporting.ts';
import { MASTER_BRANCH } from '../../../../trainer/store/slices/branches.ts';
import { SnippetConflict, writeSnippet } from '../../../../trainer/store/write-snippet.ts';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { useNotice } from '../../../kit/notices.tsx';
import { useGetApiWrapper } from '../../../shell/api-wrapper.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import type { SnippetRecord } from '../../../snippets/parameters.ts';
import type { SaveSnippetInfo } from '../../../snippets/save-snippet.ts';
import { SnippetEditorForm } from '../../../snippets/snippet-editor-form.tsx';
import { letWindowClose } from '../../../trainer/panel/use-closing-window.ts';
import { useApiTestVariables } from '../document/contexts.ts';
import type { Path } from '../document/document-store.ts';
import { itemPath, useEditorDocument } from '../document/use-document.ts';
import { useFlowInstanceVariableValues } from '../variables/use-variable-values.ts';
import { useWorkspace } from '../workspace/workspace.ts';
import { useApiSnippets } from './api-snippets.ts';
import styles from './scripts.module.css';

interface ApiSnippetDialogProps {
  isOpen: boolean;
  mode: 'editing' | 'creating';
  eventType: Listen;
  /** Of the entry in the document. */
  valueRoot: Path;
  flowIndex: number | undefined;
  stepIndex: number | undefined;
  apiStepExecutionResult: StepExecutionResult | undefined;
  afterSave: (entry: SnippetEntry) => void;
  handleCancel: () => void;
}

/** Writes a snippet of an API test, by hand or with the AI. */
export function ApiSnippetDialog({
  isOpen,
  mode,
  eventType,
  valueRoot,
  flowIndex,
  stepIndex,
  apiStepExecutionResult,
  afterSave,
  handleCancel,
}: ApiSnippetDialogProps) {
  const text = useText('apiTestEditor');
  const notify = useNotice();
  const store = useEditorDocument();
  const getApi = useGetApiWrapper();
  const { workspaceId, branchName } = useWorkspace();
  const { snippets, find, reload } = useApiSnippets();
  const [opened, setOpened] = useState<SnippetRecord>();
  const variables = useFlowInstanceVariableValues()(flowIndex);
  const { secretNames } = useApiTestVariables();

  const entry = mode === 'editing' ? (store.read(valueRoot) as SnippetEntry | undefined) : undefined;
  const snippetInvariantId = entry?.reusable ? entry.invariantId : undefined;
  const stored = snippetInvariantId === undefined ? entry : find(snippetInvariantId);
  const inlineOrStored = useMemo(() => toRecord(stored), [stored]);
  const flowId =
    flowIndex === undefined ? undefined : store.document.flowInstances[flowIndex]?.flowReferenceId;
  const item =
    flowId !== undefined && stepIndex !== undefined
      ? (store.read(itemPath(flowId, stepIndex)) as PostmanItem)
      : undefined;

  const save = async ({ snippet }: SaveSnippetInfo) => {
    if (!snippet.reusable) {
      const { id: _, invariant_id: __, reusable: ___, ...content } = snippet;
      return afterSave({ ...content, reusable: false } as SnippetEntry);
    }
    const api = await getApi();
    const record = { ...snippet, workspace_id: workspaceId, organization_id: workspaceId } as Snippet;
    // Other branches have versions of their own, and the list is that of the main one.
    const isListed = branchName === MASTER_BRANCH.name;
    const saved = await writeSnippet(api, isListed ? record : withoutVersion(record), branchName);
    reload();
    afterSave({ reusable: true, invariantId: saved.invariant_id ?? '' });
  };
  // Values that only the credentials know stay out of what the service is told.
  const told = Object.fromEntries(
    Object.entries(variables).map(([name, value]) => [name, secretNames.includes(name) ? '' : value]),
  );
  return (
    <ModalDialog
      open={isOpen}
      maxWidth="lg"
      fixedHeight
      onClose={handleCancel}
      ariaLabel={text('snippet.dialog')}
      className={styles.dialog ?? ''}
    >
      <SnippetEditorForm
        snippet={opened ?? inlineOrStored}
        snippetType="postman"
        {...(mode === 'creating' && { existingSnippets: snippets, onSnippetSelected: setOpened })}
        onSave={info =>
          void save(info).catch(error => {
            const isOther = error instanceof SnippetConflict;
            const message = isOther ? text('snippets:changed.elsewhere') : messageOf(error);
            notify(text('snippet.save.failed', { message }), { kind: 'error' });
          })
        }
        onCancel={handleCancel}
        onWindowClosing={() => {
          handleCancel();
          letWindowClose();
        }}
        isCodeGenerationEnabled
        promptContext={describeRequestForScript(apiStepExecutionResult, eventType, item, told) ?? ''}
        testType="api"
        workspaceId={workspaceId}
      />
    </ModalDialog>
  );
}

const toRecord = (stored: SnippetEntry | Snippet | undefined): SnippetRecord | undefined =>
  stored && { ...(stored as SnippetRecord), snippet_type: 'postman' };

const withoutVersion = ({ version: _, ...record }: Snippet & { version?: unknown }): Snippet => record;
