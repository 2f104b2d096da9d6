import {
  canonicalizeVariablePatternsInObject,
  humanizeVariablePatternsInObject,
  type SnippetParameterOverride,
} from '../../../model/page/index.ts';
import {
  getStepSnippetParameterOverridesForStep,
  isSnippetStep,
  reusableSnippetId,
  type Snippet,
  type StepIndex,
} from '../../../model/steps/index.ts';
import {
  CloseSecondaryWindowMessageEnum,
  OpenSecondaryWindowMessageEnum,
} from '../../../shell/channels/local-pages.ts';
import { closeSecondaryWindow, openSecondaryWindow } from '../../../shell/channels/windows.ts';
import type { Thunk } from '../action.ts';
import { request } from '../background-requests.ts';
import { getCodeEditorPath } from '../navigation.ts';
import { getVariables } from '../selectors.ts';
import { cancelConditionalStep } from '../slices/recording-state/conditionals.ts';
import {
  getLatestSnippet,
  resetSnippetRun,
  SnippetActionTypes,
  setSnippetEditorOpen,
} from '../slices/snippets.ts';
import { isReusable, type StepParameter } from '../snippet-functions.ts';
import type { RootState } from '../state.ts';
import { leaveForm, tracked } from './forms.ts';

type Overrides = SnippetParameterOverride[] | undefined;
type Rewrite = <Value>(variables: unknown, value: Value) => Value;

/** References to variables read otherwise in the editor than where they are kept. */
const rewrite = (rewriteReferences: Rewrite, state: RootState, snippet: Snippet, overrides: Overrides) => {
  const variables = getVariables(state);
  const { parameters } = snippet;
  return {
    snippet: parameters ? { ...snippet, parameters: rewriteReferences(variables, parameters) } : snippet,
    parameterOverrides: overrides && rewriteReferences(variables, overrides),
  };
};

/** Without a snippet the editor is empty. */
export const loadSnippet =
  (snippet?: Snippet, parameterOverrides?: Overrides): Thunk =>
  (dispatch, getState) =>
    dispatch({
      type: SnippetActionTypes.SNIPPET_EDITOR_LOAD,
      ...(snippet && rewrite(humanizeVariablePatternsInObject, getState(), snippet, parameterOverrides)),
    });

export interface SnippetToStore {
  snippet: Snippet;
  parameterOverrides?: Overrides;
  closeEditor?: boolean;
  skipLoadIntoEditor?: boolean;
}

export const keepSnippet = request(
  'B_SAVE_AND_LOAD_SNIPPET',
  (asked: SnippetToStore) => asked,
).answers<Snippet>();

/** The service keeps the snippet for the whole workspace. Gives it as it was stored. */
export const saveAndLoadSnippet =
  (
    snippet: Snippet,
    parameterOverrides?: Overrides,
    closeEditor = false,
    skipLoadIntoEditor = false,
  ): Thunk<Promise<Snippet>> =>
  (dispatch, getState) =>
    dispatch(
      keepSnippet({
        ...rewrite(canonicalizeVariablePatternsInObject, getState(), snippet, parameterOverrides),
        closeEditor,
        skipLoadIntoEditor,
      }),
    );

/** The editor has a window of its own, in which the code has room. */
export const openSnippetEditor =
  (stepIndex?: StepIndex): Thunk =>
  dispatch => {
    dispatch(setSnippetEditorOpen(true));
    openSecondaryWindow(
      OpenSecondaryWindowMessageEnum.OPEN_CODE_EDITOR_MESSAGE,
      getCodeEditorPath(stepIndex),
    );
  };

export const discardAndCloseSnippetEditor = (): Thunk => dispatch => {
  dispatch(setSnippetEditorOpen(false));
  closeSecondaryWindow(CloseSecondaryWindowMessageEnum.CLOSE_CODE_EDITOR_MESSAGE);
};

/** A reusable snippet goes to the service, a one-time snippet only to the step that is edited. */
export const saveAndCloseSnippetEditor =
  (snippet: Snippet, parameterOverrides?: Overrides): Thunk<Promise<void>> =>
  async dispatch => {
    if (isReusable(snippet)) await dispatch(saveAndLoadSnippet(snippet, parameterOverrides));
    else dispatch(loadSnippet(snippet, parameterOverrides));
    dispatch(discardAndCloseSnippetEditor());
  };

/** Runs the code in the page that is tested; the result goes to the snippet editor. */
export const testCurrentCode = request(
  'B_TEST_CURRENT_CODE',
  (code: string, parameters: StepParameter[] = []) => ({ code, parameters }),
);

/** Without an index the step is new, and runs at once. */
export const saveJavascriptStep = request(
  'B_SAVE_JAVASCRIPT_STEP',
  (snippet: Snippet, parameterOverrides?: Overrides, index?: StepIndex) => ({
    snippet,
    parameterOverrides,
    index,
  }),
);

const closeJavascriptForm =
  (type: string, event: string): Thunk =>
  dispatch => {
    dispatch(leaveForm(tracked(type, event)));
    dispatch(resetSnippetRun());
    dispatch(loadSnippet());
    dispatch(cancelConditionalStep());
  };
export const cancelJavascriptStep = () =>
  closeJavascriptForm('CANCEL_JAVASCRIPT_STEP', 'Razarevo Javascript Step Closed');
export const cancelJavascriptVariableStep = () =>
  closeJavascriptForm('CANCEL_JAVASCRIPT_VARIABLE_STEP', 'Razarevo Javascript Variable Step Closed');

/** The snippet that a step runs goes into the editor, a reusable one in its latest version. */
export const prepareStateForEditStep =
  (step: unknown): Thunk =>
  (dispatch, getState) => {
    if (!isSnippetStep(step)) throw new Error('Unable to load javascript for step');
    const { descriptor, snippet: own } = step.snippetUse();
    const id = reusableSnippetId(descriptor);
    const latest = id === undefined ? undefined : getLatestSnippet(getState().snippets, id);
    const snippet = (latest as Snippet | undefined) ?? own;
    if (!snippet) throw new Error('Unable to load javascript for step');
    dispatch(loadSnippet(snippet, getStepSnippetParameterOverridesForStep(step)));
  };
