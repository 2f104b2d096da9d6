import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import { withMadeUpTexts } from '../../../../api-tests/document/made-up-texts.ts';
import type {
  MultiSelection,
  SelectedStep,
  UserDefinedInputVariable,
} from '../../../../api-tests/document/types.ts';
import { relocateSelectedStep } from '../../../../api-tests/flow-operations/flow-operations.ts';
import { deleteStep } from '../../../../api-tests/flow-operations/moving-steps.ts';
import { useRequest } from '../../use-request.ts';
import {
  ApiTestEditorContext,
  ApiTestVariablesContext,
  SelectedStepContext,
  type StepSelection,
} from '../document/contexts.ts';
import { DocumentStore } from '../document/document-store.ts';
import { DocumentContext, type EditorDocument } from '../document/use-document.ts';
import { useApiTestFiles } from '../files/file-context.ts';
import { FilesProvider } from '../files/files-provider.tsx';
import { CollectionsProvider } from '../files/use-collections.tsx';
import { MaskingProvider } from '../results/masking.tsx';
import { RunContext } from '../running/run-state.ts';
import { type RunVariables, useRunState } from '../running/use-run-state.ts';
import { WorkspaceContext } from '../workspace/workspace.ts';
import type { EditorProperties } from './editor-properties.ts';

interface EditorProvidersProps {
  properties: EditorProperties;
  branchName: string;
  children: ReactNode;
}

/** Holds the test and everything about it that its window has to remember. */
export function EditorProviders({ properties, branchName, children }: EditorProvidersProps) {
  const { initialValues, editorWindow, workspaceId } = properties;
  const [store] = useState(() => new DocumentStore(initialValues));
  const [selected, select] = useState<SelectedStep>(() => firstStep(initialValues));
  const selection = useMemo(() => [selected, select] as const, [selected]);
  const workspace = useMemo(() => ({ workspaceId, branchName }), [workspaceId, branchName]);
  return (
    <WorkspaceContext value={workspace}>
      <DocumentContext value={store}>
        <SelectedStepContext value={selection}>
          <EditorState store={store} selection={selection} properties={properties}>
            <FilesProvider workspaceId={workspaceId}>
              <CollectionsProvider editorWindow={editorWindow}>
                <VariablesAndRuns store={store} properties={properties} branchName={branchName}>
                  {children}
                </VariablesAndRuns>
              </CollectionsProvider>
            </FilesProvider>
          </EditorState>
        </SelectedStepContext>
      </DocumentContext>
    </WorkspaceContext>
  );
}

function firstStep({ flows, flowInstances }: EditorProperties['initialValues']): SelectedStep {
  const flowIndex = flowInstances.findIndex(
    ({ flowReferenceId }) => flows[flowReferenceId]?.api_steps?.item?.length,
  );
  if (flowIndex < 0) return { stepSelected: false };
  const flowId = flowInstances[flowIndex]!.flowReferenceId;
  const stepId = flows[flowId]!.api_steps!.item![0]!.id ?? '';
  return { stepSelected: true, flowId, flowIndex, stepId, stepIndex: 0 };
}

interface EditorStateProps {
  store: EditorDocument;
  selection: StepSelection;
  properties: EditorProperties;
  children: ReactNode;
}

function EditorState({ store, selection, properties: { generation }, children }: EditorStateProps) {
  const [multiselectedSteps, setMultiselectedSteps] = useState<MultiSelection>({ selectedSteps: [] });
  const [intent, setIntent] = useState(generation?.intent ?? '');
  const request = useRequest(({ intent: words }: { intent: string }) => generation!.generate(words));
  const generateTestMutation = generation && request;
  const latest = useRef(selection);
  latest.current = selection;
  const remove = useRef((flowIndex: number, stepIndex: number) => {
    const before = store.document;
    const after = deleteStep(flowIndex, stepIndex, before);
    store.replace(after);
    const [selected, select] = latest.current;
    select(relocateSelectedStep(before, after, selected));
  }).current;
  return (
    <ApiTestEditorContext
      value={{
        multiselectedSteps,
        setMultiselectedSteps,
        deleteStep: remove,
        intent,
        setIntent,
        generateTestMutation,
      }}
    >
      {children}
    </ApiTestEditorContext>
  );
}

const hasTemplate = ({ default_value }: UserDefinedInputVariable) => default_value?.includes('{{');

interface VariablesAndRunsProps extends EditorProvidersProps {
  store: EditorDocument;
}

function VariablesAndRuns({ store, properties, branchName, children }: VariablesAndRunsProps) {
  const { suppliedVariables, editorWindow } = properties;
  const [given, setGiven] = useState(suppliedVariables.values);
  const [found, setFound] = useState<Record<string, string>>({});
  const variableCurrentValues = useMemo(() => ({ ...given, ...found }), [given, found]);
  const latest = useRef({ given, variableCurrentValues });
  latest.current = { given, variableCurrentValues };
  /** Made-up texts, which stay until the whole test runs again. */
  const drawn = useRef(new Map<string, string>());
  const runVariables = useMemo(
    (): RunVariables => ({
      read: isWhole => {
        if (isWhole) drawn.current.clear();
        const inputs = (store.document.test.variables?.inputs ?? []).filter(hasTemplate);
        const initial = Object.fromEntries(inputs.map(({ name, default_value }) => [name, default_value!]));
        const current = isWhole ? latest.current.given : latest.current.variableCurrentValues;
        return withMadeUpTexts({ ...initial, ...current }, drawn.current);
      },
      found: (values, isWhole) => setFound(before => (isWhole ? values : { ...before, ...values })),
      suppliedNames: Object.keys(suppliedVariables.values),
    }),
    [suppliedVariables, store],
  );
  const { maySend, allowedFiles } = useApiTestFiles();
  const files = useMemo(() => ({ maySend, allowedFiles }), [maySend, allowedFiles]);
  const runs = useRunState({ store, editorWindow, branchName, variables: runVariables, files });
  // A run that nobody waits for any more.
  useEffect(() => runs.stop, [runs]);

  const variables = useMemo(
    () => ({
      variableCurrentValues,
      secretNames: suppliedVariables.secretNames,
      updateVariable: (name: string, value: string) => {
        setFound(({ [name]: _, ...others }) => others);
        setGiven(({ [name]: _, ...others }) => (value ? { ...others, [name]: value } : others));
      },
      removeVariable: (index: number) => {
        const inputs = store.document.test.variables?.inputs ?? [];
        const name = inputs[index]?.name;
        store.write(['test', 'variables', 'inputs'], inputs.toSpliced(index, 1));
        if (!name) return;
        setFound(({ [name]: _, ...others }) => others);
        setGiven(({ [name]: _, ...others }) => others);
      },
    }),
    [store, variableCurrentValues, suppliedVariables],
  );
  const secrets = useMemo(
    () => suppliedVariables.secretNames.flatMap(name => variableCurrentValues[name] || []),
    [suppliedVariables, variableCurrentValues],
  );
  return (
    <ApiTestVariablesContext value={variables}>
      <RunContext value={runs}>
        <MaskingProvider secrets={secrets}>{children}</MaskingProvider>
      </RunContext>
    </ApiTestVariablesContext>
  );
}
