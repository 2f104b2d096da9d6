import { useCallback, useEffect, useRef, useState } from 'react';
import type { ApiTestFormValues } from '../../../../api-tests/document/types.ts';
import type { ApiTestEditorWindow, UnsavedApiTest } from '../../../../api-tests/editor-window/contract.ts';
import { loadApiTest, type RunContext, suppliedVariables } from '../../../../api-tests/saving/load-test.ts';
import { MASTER_BRANCH } from '../../../../trainer/store/slices/branches.ts';
import { Loading } from '../../../kit/loading.tsx';
import { useGetApiWrapper } from '../../../shell/api-wrapper.ts';
import { ApiTestEditor } from '../editor/api-test-editor.tsx';
import { fetchRequestParts } from '../editor/later-parts.ts';
import { EntityLoadErrorPage } from './entity-load-error-page.tsx';
import { useLoadMetric } from './use-load-metric.ts';

interface ApiTestEditorLoaderProps {
  editorWindow: ApiTestEditorWindow;
  workspaceId: string;
  testId: string;
}

/** Brings a stored test into the editor. */
export function ApiTestEditorLoader({ editorWindow, workspaceId, testId }: ApiTestEditorLoaderProps) {
  const { config } = editorWindow;
  const branch = config.branchName ?? MASTER_BRANCH.name;
  const { load, retry, data, isLoading, isError, responseError } = useLoadApiTestForEditing({
    ...config,
    testId,
    branch,
  });
  useLoadMetric({ config, testId, isLoaded: data !== undefined });
  const hasEditor = useRef(false);
  hasEditor.current = data !== undefined;
  useEffect(() => {
    editorWindow.onCloseRequested(() => {
      // Until the test is there, nobody has anything to lose.
      if (!hasEditor.current) void editorWindow.handleClose();
    });
  }, [editorWindow]);

  if (isLoading) return <Loading isFullScreen />;
  if (isError || !data) {
    return (
      <EntityLoadErrorPage entityId={testId} entityType="test" errorResponse={responseError} retry={retry} />
    );
  }
  return (
    <ApiTestEditor
      initialValues={data}
      editorWindow={editorWindow}
      workspaceId={workspaceId}
      initialBranch={branch}
      suppliedVariables={suppliedVariables({ ...config, test: data.test })}
      loadFromBranch={load}
    />
  );
}

interface LoadedTest {
  isLoading: boolean;
  data?: ApiTestFormValues;
  isError: boolean;
  responseError?: Response | Error;
}

/** The test with its flows; `load` gives it as another branch has it. */
function useLoadApiTestForEditing(
  wanted: RunContext & { testId: string; branch: string; unsaved?: UnsavedApiTest },
) {
  const getApi = useGetApiWrapper();
  const { document } = wanted.unsaved ?? {};
  const [state, setState] = useState<LoadedTest>({
    isLoading: !document,
    isError: false,
    ...(document && { data: document }),
  });
  const latest = useRef(wanted);
  latest.current = wanted;
  const load = useCallback(
    async (branch: string) => loadApiTest(await getApi(), { ...latest.current, branch }),
    [getApi],
  );
  const { testId, branch } = wanted;
  const [round, setRound] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another test is loaded anew, and this one when the user tries again
  useEffect(() => {
    if (latest.current.unsaved) return;
    let isWanted = true;
    const settle = (next: LoadedTest) => isWanted && setState(next);
    Promise.all([load(branch), fetchRequestParts()]).then(
      ([data]) => settle({ isLoading: false, data, isError: false }),
      responseError => settle({ isLoading: false, isError: true, responseError }),
    );
    return () => {
      isWanted = false;
    };
  }, [testId, branch, load, round]);
  const retry = () => {
    setState({ isLoading: true, isError: false });
    setRound(round + 1);
  };
  return { ...state, load, retry };
}
