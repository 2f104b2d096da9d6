import { memo, useEffect, useState } from 'react';
import { createEmptyRequest } from '../../../../api-tests/document/items.ts';
import type { ApiTestFormValues, PostmanItem } from '../../../../api-tests/document/types.ts';
import { PrimaryButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { EmptyStatePanel } from '../../../kit/empty-states.tsx';
import { useSaveKey } from '../../../kit/use-save-key.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { WindowBar } from '../../frame/window-page.tsx';
import { useApiTestEditor, useSelectedStep } from '../document/contexts.ts';
import { flowPath, useDerivedValue, useDocumentValue, useEditorDocument } from '../document/use-document.ts';
import { useCollections } from '../files/use-collections.tsx';
import { useFilesToChoose } from '../files/use-files-to-choose.ts';
import { useApiTestError, useRuns, useTestIsRunning } from '../running/run-state.ts';
import { useSelectedExecution } from '../running/use-selected-execution.ts';
import { UnsavedChangesDialog } from '../saving/unsaved-changes-dialog.tsx';
import { useSaving } from '../saving/use-saving.tsx';
import { useVariableNames } from '../variables/use-variable-values.ts';
import { BranchControl } from './branch-control.tsx';
import styles from './editor.module.css';
import { EditorMenu } from './editor-menu.tsx';
import type { EditorProperties } from './editor-properties.ts';
import { ApiStepDetails, fetchRequestParts, StepList, TestGenerationPanel } from './later-parts.ts';

interface EditorLayoutProps extends EditorProperties {
  branchName: string;
  setBranchName: (branchName: string) => void;
}

export function EditorLayout({ branchName, setBranchName, ...properties }: EditorLayoutProps) {
  const { editorWindow, initialValues, planForNewTest, loadFromBranch } = properties;
  const { unsaved } = editorWindow.config;
  useFilesToChoose(unsaved);
  const store = useEditorDocument();
  const saving = useSaving({
    stored: unsaved ? unsaved.stored : initialValues.test.invariant_id ? initialValues : undefined,
    branchName,
    planForNewTest,
    afterSave: editorWindow.afterSave,
    keepUnsaved: editorWindow.keepUnsaved,
    keepSave: editorWindow.keepSave,
  });
  const close = useClosing(properties, saving);
  useSaveKey(saving.saveAndTell);
  useEffect(() => void fetchRequestParts(), []);
  return (
    <main className={styles.window}>
      <EditorBar {...{ branchName, setBranchName, loadFromBranch, editorWindow, saving }} />
      <Panes />
      {saving.dialog}
      {close.isAsked && (
        <UnsavedChangesDialog
          name={store.document.test.name}
          handleDiscard={close.discard}
          handleSave={close.save}
          onCloseDialog={close.stay}
        />
      )}
    </main>
  );
}

interface EditorBarProps extends Pick<EditorLayoutProps, 'branchName' | 'setBranchName' | 'editorWindow'> {
  loadFromBranch: EditorProperties['loadFromBranch'] | undefined;
  saving: ReturnType<typeof useSaving>;
}

function EditorBar({ branchName, setBranchName, loadFromBranch, editorWindow, saving }: EditorBarProps) {
  const text = useText('apiTestEditor');
  const name = useDocumentValue<string | undefined>(['test', 'name']);
  const isRunning = useTestIsRunning();
  const runs = useRuns();
  const hasSteps = useHasSteps();
  const note = saving.isSaving
    ? 'saving'
    : saving.isChanged
      ? 'unsaved'
      : saving.isSaved
        ? 'saved'
        : undefined;

  return (
    <WindowBar title={name || text('test.unnamed')} note={note && text(`test.${note}`)}>
      <BranchControl {...{ branchName, setBranchName, saving }} {...(loadFromBranch && { loadFromBranch })} />
      <EditorMenu editorWindow={editorWindow} />
      {isRunning ? (
        <SecondaryButton startIcon="stop" label={text('test.stop')} onClick={runs.stop} />
      ) : (
        <SecondaryButton
          startIcon="play"
          label={text('test.run')}
          disabled={!hasSteps}
          onClick={() => runs.run()}
        />
      )}
      <PrimaryButton
        label={text('common:button.save')}
        disabled={saving.isSaving || !saving.isChanged}
        onClick={() => void saving.saveAndTell()}
      />
    </WindowBar>
  );
}

/** Apart from the bar, which has its own reasons to be drawn anew. */
const Panes = memo(() => (
  <div className={styles.panes}>
    {useHasSteps() && <StepList />}
    <Details />
  </div>
));

/** What the window is about now: the selected request, or how to get one. */
function Details() {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const [selectedStep, select] = useSelectedStep();
  const { generateTestMutation, intent } = useApiTestEditor();
  const collections = useCollections();
  const runs = useRuns();
  const variableNames = useVariableNames(selectedStep.stepSelected ? selectedStep.flowIndex : undefined);
  const hasSteps = useHasSteps();
  const [isGenerating, setGenerating] = useState(generateTestMutation !== undefined);
  // Asked for when it is needed: saving gives flows other keys.
  const firstFlow = () => store.document.flowInstances[0]?.flowReferenceId ?? '';
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, with the words that the window was opened with
  useEffect(() => {
    if (isGenerating) generateTestMutation?.start({ intent });
  }, []);

  const begin = (steps: PostmanItem[]) => {
    setGenerating(false);
    const flowId = firstFlow();
    store.write(flowPath(flowId, 'api_steps', 'item'), steps);
    select({
      stepSelected: true,
      flowId,
      flowIndex: 0,
      stepId: steps[0]!.id ?? '',
      stepIndex: 0,
    });
  };
  const props = {
    apiStepExecutionResult: useSelectedExecution(),
    apiTestError: useApiTestError(),
    testIsRunning: useTestIsRunning(),
  };
  if (hasSteps) {
    return (
      <ApiStepDetails
        {...props}
        runTest={runs.run}
        selectedStep={selectedStep}
        variableNames={variableNames}
      />
    );
  }
  return (
    <div className={styles.start}>
      {isGenerating ? (
        <TestGenerationPanel handleAddStep={() => begin([createEmptyRequest()])} handleUseSteps={begin} />
      ) : (
        <EmptyStatePanel
          title={text('start.title')}
          description={text('start.description')}
          primaryAction={
            <PrimaryButton
              label={text('api.test.editor.step.add')}
              onClick={() => begin([createEmptyRequest()])}
            />
          }
          secondaryAction={
            <SecondaryButton
              label={text('start.import')}
              onClick={() => collections.importInto(firstFlow())}
            />
          }
        />
      )}
    </div>
  );
}

/** False for a new test, and for one whose last step was deleted. */
const useHasSteps = (): boolean =>
  useDerivedValue([], ({ flows, flowInstances }: ApiTestFormValues) =>
    flowInstances.some(({ flowReferenceId }) => flows[flowReferenceId]?.api_steps?.item?.length),
  );

/** The window asks before it closes with changes that are not saved. */
function useClosing({ editorWindow }: EditorProperties, saving: ReturnType<typeof useSaving>) {
  const [isRequested, setRequested] = useState(false);
  const [isAsked, setAsked] = useState(false);
  useEffect(() => editorWindow.onCloseRequested(() => setRequested(true)), [editorWindow]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each request
  useEffect(() => {
    if (!isRequested) return;
    setRequested(false);
    if (saving.hasChanges()) setAsked(true);
    else void editorWindow.handleClose();
  }, [isRequested]);
  const stay = () => {
    setAsked(false);
    editorWindow.handleCancelClose();
  };
  return {
    isAsked,
    stay,
    discard: () => void editorWindow.handleClose(),
    save: async () => {
      const saved = await saving.save();
      if (saved) await editorWindow.handleClose(...saved);
      else stay();
    },
  };
}
