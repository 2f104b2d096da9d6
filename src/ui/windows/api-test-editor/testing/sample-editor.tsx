import { useState } from 'react';
import { Provider } from 'react-redux';
import type { ApiTestFormValues } from '../../../../api-tests/document/types.ts';
import {
  type ApiTestEditorWindow,
  type RunRequest,
  stepExecutionKey,
} from '../../../../api-tests/editor-window/contract.ts';
import { createTrainerStore } from '../../../../trainer/store/create-store.ts';
import { receiveAccount } from '../../../../trainer/store/requests/workspace-data.ts';
import { AccountFeaturesProvider, API_TEST_FLOWS } from '../../frame/account-features.tsx';
import { ApiTestEditor } from '../editor/api-test-editor.tsx';
import type { EditorProperties } from '../editor/editor-properties.ts';
import { answered } from './sample-test.ts';

/** Of the main process only what the editor's page relies on. */
export const sampleWindow = (operations: Partial<ApiTestEditorWindow> = {}): ApiTestEditorWindow => ({
  config: { workspaceId: 'w' },
  onCloseRequested: () => {},
  keepUnsaved: () => {},
  keepSave: async () => {},
  afterSave: async () => {},
  handleClose: async () => {},
  handleCancelClose: () => {},
  onTestPropertiesChange: async () => {},
  runApiTest: async (request, onSteps) => {
    onSteps?.(stepsIn(request));
    return { steps: new Map(stepsIn(request).map(({ step, result }) => [step, result])), variables: {} };
  },
  stopApiTest: () => {},
  importPostmanCollection: async () => undefined,
  exportPostmanCollection: () => {},
  ...operations,
});

const stepsIn = ({ document: { flows, flowInstances }, at }: RunRequest) =>
  flowInstances.flatMap(({ id, flowReferenceId }, flowIndex) =>
    (flows[flowReferenceId]?.api_steps?.item ?? [])
      .filter((_, index) => !at || (at.flowIndex === flowIndex && (at.stepIndex ?? index) === index))
      .map(item => ({
        step: stepExecutionKey(id, item.id!),
        result: { ...answered(item.request), ...(item.name !== 'Create an invoice' && { assertions: [] }) },
      })),
  );

interface SampleEditorProps extends Partial<EditorProperties> {
  initialValues: ApiTestFormValues;
  features?: string[];
}

/** The whole editor around a document. */
export function SampleEditor({ features = [API_TEST_FLOWS], ...properties }: SampleEditorProps) {
  const [store] = useState(() => {
    const created = createTrainerStore([]);
    created.dispatch(receiveAccount({ id: 'a', effective_features: features.map(id => ({ id })) } as never));
    return created;
  });
  return (
    <Provider store={store as never}>
      <AccountFeaturesProvider workspaceId="w">
        <ApiTestEditor
          editorWindow={sampleWindow()}
          workspaceId="w"
          initialBranch="master"
          suppliedVariables={{ values: {}, secretNames: [] }}
          {...properties}
        />
      </AccountFeaturesProvider>
    </Provider>
  );
}

/** The desktop and the service as the page finds them; the workspace has nothing but its first branch. */
export function prepareSurroundings(
  answer: (path: string, init?: RequestInit) => unknown = () => ({}),
): void {
  window.__vorn_envConfig = { baseApiUrl: 'http://api', basePendoTrackingURL: '', env: 'test', version: '1' };
  window.desktopApi = {
    send: () => {},
    sendSync: () => '{}',
    invoke: async () => 'token',
    on: () => {},
    initialAppLanguage: 'en',
  };
  window.fetch = async (url, init) => {
    const { pathname } = new URL(String(url instanceof Request ? url.url : url));
    const found = (await answer(pathname, init)) ?? {};
    return found instanceof Response ? found : Response.json(found);
  };
}
