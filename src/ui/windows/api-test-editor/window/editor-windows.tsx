import { useParams, useSearchParams } from 'react-router';
import type { ApiTestEditorWindow } from '../../../../api-tests/editor-window/contract.ts';
import { openEditorWindow } from '../../../../api-tests/editor-window/editor-window.ts';
import { ApiTestEditorLoader } from './api-test-editor-loader.tsx';
import { NewApiTestEditor } from './new-api-test-editor.tsx';

/** React may begin with a page and throw that away, but the way to the main process is opened once. */
const opened = new Map<string, ApiTestEditorWindow>();

function openOnce(channelId: string): ApiTestEditorWindow {
  const editorWindow = opened.get(channelId) ?? openEditorWindow(channelId);
  opened.set(channelId, editorWindow);
  return editorWindow;
}

/** The window's own way to the main process. */
function useEditorWindow(): { editorWindow: ApiTestEditorWindow; workspaceId: string; testId: string } {
  const { workspaceId = '', testId = '' } = useParams();
  const [query] = useSearchParams();
  return { editorWindow: openOnce(query.get('channel') ?? ''), workspaceId, testId };
}

export const EditApiTestWindow = () => <ApiTestEditorLoader {...useEditorWindow()} />;

/** Loaded again after a save, it shows what was saved. */
export function CreateApiTestWindow() {
  const { editorWindow, workspaceId } = useEditorWindow();
  const { savedTestId: testId } = editorWindow.config;
  const shown = { editorWindow, workspaceId };
  return testId ? <ApiTestEditorLoader {...shown} testId={testId} /> : <NewApiTestEditor {...shown} />;
}
