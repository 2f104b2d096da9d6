import { useEffect } from 'react';
import { useForm } from 'react-hook-form';
import { type SnippetParameterOverride, say } from '../../../model/page/index.ts';
import { claimPhrase, type FlowItem, type Snippet } from '../../../model/steps/index.ts';
import { type Thunk, trackSegmentEvent } from '../../../trainer/store/action.ts';
import { cancelJavascriptStep, saveJavascriptStep } from '../../../trainer/store/actions/snippets.ts';
import { isReusable } from '../../../trainer/store/snippet-functions.ts';
import { invalid } from '../../kit/form.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useConditionalWrap } from '../forms/conditional-wrap.ts';
import { formScreen } from '../forms/form-screen.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { GAP } from '../steps/sentence-parts.ts';
import { JavascriptSnippetSection, useParameterOverrides } from './javascript-snippet-section.tsx';

interface JavascriptStepValues {
  /** A reusable snippet stays the same, whatever its code has become. */
  runs: Snippet | string | undefined;
  parameterOverrides: SnippetParameterOverride[] | undefined;
}

const runs = (snippet: Snippet | undefined) => (isReusable(snippet) ? snippet?.invariant_id : snippet);

const cancel = (): Thunk => dispatch => {
  dispatch(cancelJavascriptStep());
  dispatch(trackSegmentEvent('Desktop App Javascript Step Cancelled'));
};

/** Runs a snippet in the page under test, or opens a branch when it returns true. */
function JavascriptStepForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const { wrap, title } = useConditionalWrap();
  const { currentSnippet, snippetEditorOpen } = useAppSelector(state => state.snippets);
  const snippet = currentSnippet as Snippet | undefined;
  const pair = useParameterOverrides();
  const [parameterOverrides] = pair;
  const form = useForm<JavascriptStepValues>({
    defaultValues: { runs: runs(snippet), parameterOverrides },
    resolver: resolverOf(({ runs }) => ({ runs: runs ? '' : invalid('trainer:javascript.missing') })),
  });
  const { setValue, formState } = form;
  // The snippet comes from another window, too.
  useEffect(() => {
    setValue('runs', runs(snippet), { shouldDirty: true });
    setValue('parameterOverrides', parameterOverrides, { shouldDirty: true });
  }, [setValue, snippet, parameterOverrides]);

  const toItem = ({ parameterOverrides }: JavascriptStepValues): FlowItem => ({
    action: 'evaluate-js',
    listener: 'evaluate-js-snippet',
    ...wrap,
    snippet: snippet!,
    parameterOverrides: parameterOverrides ?? [],
  });

  return (
    <StepForm
      form={form}
      title={wrap.wrapInConditional ? title : text('trainer.add.javascript')}
      {...(snippet ? { toItem } : { sentence: claimPhrase(wrap, GAP, say`<b>Evaluate</b> ${GAP}`) })}
      disabled={snippetEditorOpen || formState.isSubmitting}
      handleCancel={() => dispatch(cancel())}
      onSubmit={async () => {
        await dispatch(saveJavascriptStep(snippet!, parameterOverrides, stepIndex));
        dispatch(trackSegmentEvent('Desktop App Javascript Step Saved'));
      }}
    >
      <JavascriptSnippetSection name="runs" isSubmitting={formState.isSubmitting} overrides={pair} />
    </StepForm>
  );
}

export default formScreen(
  JavascriptStepForm,
  cancel,
  'trainer.cancel.step.create',
  'trainer.cancel.step.edit',
);
