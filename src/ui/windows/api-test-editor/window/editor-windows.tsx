import { useState } from 'react';
import { useParams, useSearchParams } from 'react-router';
import type { ApiTestEditorWindow } from '../../../../api-tests/editor-window/contract.ts';
import { openEditorWindow } from '../../../../api-tests/editor-window/editor-window.ts';
import { ApiTestEditorLoader } from './api-test-editor-loader.tsx';
import { NewApiTestEditor } from './new-api-test-editor.tsx';

/** The window's own way to the main process. */
function useEditorWindow(): { editorWindow: ApiTestEditorWindow; workspaceId: string; testId: string } {
  const { workspaceId = '', testId = '' } = useParams();
  const [query] = useSearchParams();
  const [editorWindow] = useState(() => openEditorWindow(query.get('channel') ?? ''));
  return { editorWindow, workspaceId, testId };
}

export const EditApiTestWindow = () => <ApiTestEditorLoader {...useEditorWindow()} />;

export const CreateApiTestWindow = () => <NewApiTestEditor {...useEditorWindow()} />;
