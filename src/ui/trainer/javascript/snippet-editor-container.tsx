import { useMemo } from 'react';
import { messageOf, type SnippetParameterOverride } from '../../../model/page/index.ts';
import type { Snippet } from '../../../model/steps/index.ts';
import { GENERATIVE_AI, isFeaturePresentInAccount } from '../../../trainer/store/account-features.ts';
import type { Thunk } from '../../../trainer/store/action.ts';
import {
  discardAndCloseSnippetEditor,
  loadSnippet,
  saveAndCloseSnippetEditor,
  testCurrentCode,
} from '../../../trainer/store/actions/snippets.ts';
import { getTrainingSessionState, isEditingInApp } from '../../../trainer/store/selectors.ts';
import { getJavascriptSnippets, isParameterized } from '../../../trainer/store/snippet-functions.ts';
import { useNotice } from '../../kit/notices.tsx';
import { stringify } from '../../kit/values.ts';
import { useAppDispatch, useAppSelector, useTrainingSessionTestType } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { SnippetEditorForm } from '../../snippets/snippet-editor-form.tsx';
import { formScreen } from '../forms/form-screen.tsx';
import { VariablesOfStep } from '../forms/variables-of-step.tsx';
import { trackSnippetEvent } from './track-snippet-event.ts';

const cancel = (): Thunk => (dispatch, getState) => {
  const { currentSnippet, currentParameterOverrides } = getState().snippets;
  const overrides = currentParameterOverrides?.length;
  dispatch(discardAndCloseSnippetEditor());
  dispatch(
    trackSnippetEvent('Desktop App Snippet Editor Cancelled', currentSnippet as Snippet, {}, overrides),
  );
};

const trackSaved = (snippet: Snippet, { length }: readonly SnippetParameterOverride[]) =>
  trackSnippetEvent(
    'Desktop App Snippet Editor Saved',
    snippet,
    {
      isUpdatedSnippetNew: Boolean(snippet.reusable && !snippet.id),
      isUpdatedSnippetParameterized: isParameterized(snippet),
      isUpdatedSnippetReusable: snippet.reusable,
      updatedSnippetParameterCount: snippet.parameters?.length ?? 0,
      updatedParameterOverrideCount: length,
    },
    length,
  );

/** The code of a snippet, in a window of its own. */
function SnippetEditorContainer() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const notify = useNotice();
  const testType = useTrainingSessionTestType();
  const { organizationId } = useAppSelector(getTrainingSessionState);
  const isInApp = useAppSelector(isEditingInApp);
  const hasAi = useAppSelector(({ billing }) => isFeaturePresentInAccount(billing, GENERATIVE_AI.id));
  const { currentSnippet, currentParameterOverrides, latestByInvariantId, codeRunning, testOutput } =
    useAppSelector(state => state.snippets);
  const existing = useMemo(
    () => getJavascriptSnippets(Object.values(latestByInvariantId) as Snippet[]),
    [latestByInvariantId],
  );
  const track = (event: string) =>
    dispatch(trackSnippetEvent(event, currentSnippet as Snippet, {}, currentParameterOverrides?.length));

  return (
    <VariablesOfStep>
      <SnippetEditorForm
        snippet={currentSnippet}
        snippetParameterOverrides={currentParameterOverrides}
        existingSnippets={existing}
        testType={testType}
        workspaceId={organizationId}
        isRunning={codeRunning}
        result={testOutput && stringify(testOutput.value)}
        displayResults={!isInApp}
        isCodeGenerationEnabled={hasAi}
        onSnippetSelected={snippet => dispatch(loadSnippet(snippet as Snippet, []))}
        onCancel={() => dispatch(cancel())}
        onRun={(code, parameters) => {
          if (codeRunning) return;
          void dispatch(testCurrentCode(code, parameters));
          track('Desktop App Snippet Editor Ran Code');
        }}
        onSave={async ({ snippet, parameterOverrides }) => {
          try {
            await dispatch(saveAndCloseSnippetEditor(snippet as Snippet, parameterOverrides));
            dispatch(trackSaved(snippet as Snippet, parameterOverrides));
          } catch (error) {
            notify(text('form.not.saved', { reason: messageOf(error) }), { kind: 'error' });
          }
        }}
      />
    </VariablesOfStep>
  );
}

export default formScreen(SnippetEditorContainer, cancel, 'snippets:snippet.editor.escape');
