import { useEffect, useMemo, useRef, useState } from 'react';
import { b64EncodeUnicode, type SnippetParameterOverride } from '../../../model/page/index.ts';
import { codeOfSnippet, type Snippet } from '../../../model/steps/index.ts';
import {
  discardAndCloseSnippetEditor,
  loadSnippet,
  openSnippetEditor,
  testCurrentCode,
} from '../../../trainer/store/actions/snippets.ts';
import { getPresentVariableState, isEditingInApp } from '../../../trainer/store/selectors.ts';
import { resetSnippetRun, setSnippetEditorOpen } from '../../../trainer/store/slices/snippets.ts';
import {
  calculateRunExecutionHash,
  convertStepParametersToParameterOverrides,
  getJavascriptSnippets,
  isReusable,
} from '../../../trainer/store/snippet-functions.ts';
import { FieldError, FieldNote } from '../../kit/form.tsx';
import { stringify } from '../../kit/values.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { mapSnippetParameterToStepParameter } from '../../snippets/parameters.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { useMissingList } from '../forms/use-missing-list.ts';
import { useClosedWindow } from '../panel/use-closed-window.ts';
import { SnippetChooser } from './snippet-chooser.tsx';

type Overrides = SnippetParameterOverride[] | undefined;
type OverridesPair = readonly [Overrides, (overrides: Overrides) => void];

/** The values that the form gives to the loaded snippet: a copy of its own, begun anew with each snippet. */
export function useParameterOverrides(): OverridesPair {
  const loaded = useAppSelector(state => state.snippets.currentParameterOverrides);
  const [given, setGiven] = useState(loaded);
  const [overrides, setOverrides] = useState(loaded);
  if (given !== loaded) {
    setGiven(loaded);
    setOverrides(loaded);
  }
  return [overrides, setOverrides];
}

interface JavascriptSnippetSectionProps {
  /** The form's field that has to have a snippet. */
  name: string;
  /** The form is being saved. */
  isSubmitting?: boolean;
  overrides: OverridesPair;
}

/** The JavaScript of a step or of a variable. The chosen snippet is `snippets.currentSnippet` in the store. */
export function JavascriptSnippetSection({
  name,
  isSubmitting = false,
  overrides: [overrides, setOverrides],
}: JavascriptSnippetSectionProps) {
  const text = useText('snippets');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const { currentSnippet, latestByInvariantId, codeRunning, testOutput, snippetEditorOpen } = useAppSelector(
    state => state.snippets,
  );
  const snippet = currentSnippet as Snippet | undefined;
  const { variables } = useAppSelector(getPresentVariableState);
  const isInApp = useAppSelector(isEditingInApp);
  const missing = useMissingList('snippets');
  const [oneTime, setOneTime] = useState<Snippet>();
  if (snippet && snippet !== oneTime && !isReusable(snippet)) setOneTime(snippet);

  const snippets = useMemo(() => {
    const kept = getJavascriptSnippets(Object.values(latestByInvariantId) as Snippet[]);
    return oneTime ? [oneTime, ...kept] : kept;
  }, [latestByInvariantId, oneTime]);
  const parameters = useMemo(
    () => (snippet?.parameters ?? []).map(entry => mapSnippetParameterToStepParameter(entry, overrides)),
    [snippet, overrides],
  );
  const code = codeOfSnippet(snippet);
  const hash = useMemo(
    () =>
      calculateRunExecutionHash(
        b64EncodeUnicode(code),
        parameters,
        convertStepParametersToParameterOverrides(parameters),
        variables,
      ),
    [code, parameters, variables],
  );

  useSnippetEditorWindow(snippetEditorOpen);
  const [before, setBefore] = useState<{ snippet: Snippet; overrides: Overrides }>();
  // A new snippet that was given up leaves the one that was there before.
  useEffect(() => {
    if (snippetEditorOpen || !before) return;
    if (!snippet) dispatch(loadSnippet(before.snippet, before.overrides));
    setBefore(undefined);
  }, [snippetEditorOpen, before, snippet, dispatch]);

  return (
    <>
      {missing && <FieldNote kind="help">{missing}</FieldNote>}
      <SnippetChooser
        snippets={snippets}
        stepSnippet={snippet}
        stepParameters={parameters}
        displayResults={!isInApp}
        running={codeRunning || isSubmitting}
        result={testOutput && stringify(testOutput.value)}
        staleResult={testOutput !== undefined && testOutput.executionHash !== hash}
        onSnippetSelected={next => {
          dispatch(resetSnippetRun());
          dispatch(loadSnippet(next, []));
        }}
        onNewSnippet={() => {
          dispatch(openSnippetEditor(stepIndex));
          if (snippet) setBefore({ snippet, overrides });
          dispatch(loadSnippet());
        }}
        onEditCode={edited => {
          dispatch(loadSnippet(edited, overrides));
          dispatch(openSnippetEditor(stepIndex));
        }}
        onParametersUpdated={edited => setOverrides(convertStepParametersToParameterOverrides(edited))}
        onRun={() => void dispatch(testCurrentCode(code, parameters))}
      />
      <FieldError name={name} />
      {snippetEditorOpen && <FieldNote kind="help">{text('snippet.editor.open')}</FieldNote>}
    </>
  );
}

/** The window of the code belongs to the form: it goes with it, and may be closed by its own frame. */
function useSnippetEditorWindow(isOpen: boolean): void {
  const dispatch = useAppDispatch();
  useClosedWindow('code-editor', () => dispatch(setSnippetEditorOpen(false)));
  const latest = useRef(isOpen);
  latest.current = isOpen;
  useEffect(
    () => () => {
      if (latest.current) dispatch(discardAndCloseSnippetEditor());
    },
    [dispatch],
  );
}
