import { useMemo } from 'react';
import { variableValuesAt } from '../../../../api-tests/document/form-values.ts';
import type { ApiTestEditorWindow } from '../../../../api-tests/editor-window/contract.ts';
import { requestApiTestGeneration } from '../../../../api-tests/saving/generate-steps.ts';
import { newApiTestFormValues, suppliedVariables } from '../../../../api-tests/saving/load-test.ts';
import { planForNewTest } from '../../../../api-tests/saving/save-test.ts';
import { MASTER_BRANCH } from '../../../../trainer/store/slices/branches.ts';
import { useGetApiWrapper } from '../../../shell/api-wrapper.ts';
import { ApiTestEditor } from '../editor/api-test-editor.tsx';
import type { EditorProperties } from '../editor/editor-properties.ts';

interface NewApiTestEditorProps {
  editorWindow: ApiTestEditorWindow;
  workspaceId: string;
}

/** Begins a test, with the steps that the AI makes of the user's words where there are any. */
export function NewApiTestEditor({ editorWindow, workspaceId }: NewApiTestEditorProps) {
  const { config } = editorWindow;
  const values = useNewApiTestFormValues(editorWindow, workspaceId);
  const plan = useMemo(
    () =>
      planForNewTest({ plan: config.plan, workspaceId: config.workspaceId, deployment: config.deployment }),
    [config],
  );
  return (
    <ApiTestEditor
      {...values}
      editorWindow={editorWindow}
      workspaceId={workspaceId}
      initialBranch={config.branchName ?? MASTER_BRANCH.name}
      planForNewTest={plan}
    />
  );
}

type NewTest = Pick<EditorProperties, 'initialValues' | 'suppliedVariables' | 'generation'>;

function useNewApiTestFormValues({ config }: ApiTestEditorWindow, workspaceId: string): NewTest {
  const getApi = useGetApiWrapper();
  return useMemo((): NewTest => {
    const { test = {}, testGenerationInfo, unsaved } = config;
    if (unsaved) {
      const { document: initialValues } = unsaved;
      return { initialValues, suppliedVariables: suppliedVariables({ ...config, test: initialValues.test }) };
    }
    const initialValues = newApiTestFormValues({ ...config, test, workspaceId });
    // The user adds the first request, or imports a collection in its place.
    for (const flow of Object.values(initialValues.flows)) flow.api_steps!.item = [];
    const supplied = suppliedVariables({ ...config, test });
    const { testIntent, apiDescription } = testGenerationInfo ?? {};
    if (!testIntent || !apiDescription) return { initialValues, suppliedVariables: supplied };

    const { values, secretNames } = supplied;
    const open = Object.fromEntries(Object.entries(values).filter(([name]) => !secretNames.includes(name)));
    return {
      initialValues,
      suppliedVariables: supplied,
      generation: {
        intent: testIntent,
        generate: async intent => {
          const { steps } = await requestApiTestGeneration(
            getApi,
            {
              intent,
              apiDescription,
              environmentId: config.environmentOverride?.id ?? undefined,
              workspaceId,
            },
            variableValuesAt(initialValues, open),
          );
          return { steps: (steps ?? []) as never[] };
        },
      },
    };
  }, [config, workspaceId, getApi]);
}
