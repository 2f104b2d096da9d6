import type { Snippet } from '../../api/models/index.ts';
import { b64EncodeUnicode, RollbarUtil, type SnippetParameterOverride } from '../../model/page/index.ts';
import { EvaluateJSStep } from '../../model/steps/index.ts';
import { CloseSecondaryWindowMessageEnum } from '../../shell/channels/local-pages.ts';
import { trainerPorts } from '../host/ports.ts';
import type { Thunk } from '../store/action.ts';
import { B_TEST_CURRENT_CODE, loadSnippet } from '../store/actions/snippets.ts';
import { registerBackgroundRequest } from '../store/background-requests.ts';
import { getPresentRecordingState, getPresentVariableState } from '../store/selectors.ts';
import {
  receiveNewSnippet,
  SnippetActionTypes,
  setSnippetEditorOpen,
  setSnippetRunError,
  setSnippetRunSuccess,
  startSnippetRun,
} from '../store/slices/snippets.ts';
import {
  calculateRunExecutionHash,
  convertStepParametersToParameterOverrides,
  type StepParameter,
} from '../store/snippet-functions.ts';

interface SaveRequest {
  snippet: Snippet;
  parameterOverrides?: SnippetParameterOverride[];
  closeEditor?: boolean;
  skipLoadIntoEditor?: boolean;
}

/** Keeps the snippet in the service for the whole workspace, and gives it as it was stored. */
export const saveAndLoadSnippet =
  ({ snippet, parameterOverrides, closeEditor, skipLoadIntoEditor }: SaveRequest): Thunk<Promise<Snippet>> =>
  async (dispatch, getState) => {
    snippet.workspace_id = getPresentRecordingState(getState()).activeOrgId;
    snippet.reusable = true;
    snippet.snippet_type ??= 'javascript';
    let saved: Snippet;
    try {
      const { snippets } = await trainerPorts().service.api();
      const { invariant_id } = snippet;
      saved = await (invariant_id
        ? snippets.updateSnippet(invariant_id, snippet)
        : snippets.createSnippet(snippet));
    } catch (error) {
      console.error(`Failed to save snippet: ${error}`);
      RollbarUtil.error('Failed to save snippet', error);
      throw error;
    }
    dispatch(receiveNewSnippet(saved, getPresentVariableState(getState()).variables));
    if (!skipLoadIntoEditor) dispatch(loadSnippet(saved as any, parameterOverrides));
    if (closeEditor) {
      dispatch(setSnippetEditorOpen(false));
      const { CLOSE_CODE_EDITOR_MESSAGE } = CloseSecondaryWindowMessageEnum;
      trainerPorts().trainerWindow.closeSecondaryWindow(CLOSE_CODE_EDITOR_MESSAGE);
    }
    return saved;
  };

/** Runs the editor's code in the page that the session is on. */
const testCurrentCode =
  ({ code, parameters }: { code: string; parameters: StepParameter[] }): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const body = b64EncodeUnicode(code);
    const parameterOverrides = convertStepParametersToParameterOverrides(parameters);
    const { variables } = getPresentVariableState(getState());
    const executionHash = calculateRunExecutionHash(body, parameters, parameterOverrides, variables);
    const inlineSnippet = { snippet_type: 'javascript', body, parameters };
    const step = new EvaluateJSStep({ inlineSnippet, parameterOverrides }, false, undefined, inlineSnippet);
    dispatch(startSnippetRun());
    try {
      const { success, message, logInfo, data } = await trainerPorts().testBrowser.runStep(step, false);
      if (!success) throw new Error(message ?? logInfo);
      dispatch(setSnippetRunSuccess({ executionHash, success: true, value: data?.value }));
    } catch (error) {
      const { message } = error as Error;
      dispatch(setSnippetRunError({ executionHash, success: false, message, value: message }));
    }
  };

export function answerSnippetRequests(): void {
  registerBackgroundRequest(SnippetActionTypes.B_SAVE_AND_LOAD_SNIPPET, saveAndLoadSnippet);
  registerBackgroundRequest(B_TEST_CURRENT_CODE, testCurrentCode);
}
