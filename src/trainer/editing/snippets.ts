import type { Snippet } from '../../api/models/index.ts';
import { b64EncodeUnicode, messageOf, RollbarUtil } from '../../model/page/index.ts';
import { EvaluateJSStep, type Snippet as UsedSnippet } from '../../model/steps/index.ts';
import { CloseSecondaryWindowMessageEnum } from '../../shell/channels/local-pages.ts';
import { translate } from '../../shell/texts/translate.ts';
import { trainerPorts } from '../host/ports.ts';
import type { Thunk } from '../store/action.ts';
import { keepSnippet, loadSnippet, type SnippetToStore, testCurrentCode } from '../store/actions/snippets.ts';
import { answer } from '../store/background-requests.ts';
import { getPresentRecordingState, getPresentVariableState } from '../store/selectors.ts';
import {
  receiveNewSnippet,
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
import { SnippetConflict, writeSnippet } from '../store/write-snippet.ts';

/** Keeps the snippet in the service for the whole workspace, and gives it as it was stored. */
export const storeSnippet =
  ({
    snippet,
    parameterOverrides,
    closeEditor,
    skipLoadIntoEditor,
  }: SnippetToStore): Thunk<Promise<UsedSnippet>> =>
  async (dispatch, getState) => {
    const record = {
      ...snippet,
      workspace_id: getPresentRecordingState(getState()).activeOrgId,
      reusable: true,
      snippet_type: snippet.snippet_type ?? 'javascript',
    } as Snippet;
    let saved: Snippet;
    try {
      saved = await writeSnippet(await trainerPorts().service.api(), record);
    } catch (error) {
      if (error instanceof SnippetConflict) throw new Error(translate('snippets:changed.elsewhere'));
      console.error(`Failed to save snippet: ${messageOf(error)}`);
      RollbarUtil.error('Failed to save snippet', error);
      throw error;
    }
    dispatch(receiveNewSnippet(saved, getPresentVariableState(getState()).variables));
    const used = saved as UsedSnippet;
    if (!skipLoadIntoEditor) dispatch(loadSnippet(used, parameterOverrides));
    if (closeEditor) {
      dispatch(setSnippetEditorOpen(false));
      const { CLOSE_CODE_EDITOR_MESSAGE } = CloseSecondaryWindowMessageEnum;
      trainerPorts().trainerWindow.closeSecondaryWindow(CLOSE_CODE_EDITOR_MESSAGE);
    }
    return used;
  };

/** Runs the editor's code in the page that the session is on. */
const runCurrentCode =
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
  answer(keepSnippet, storeSnippet);
  answer(testCurrentCode, runCurrentCode);
}
