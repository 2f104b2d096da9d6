import { type ComponentType, useEffect, useMemo, useRef } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { VariableType } from '../../../model/page/index.ts';
import type { CreateVariableStep, FlowItem, Snippet } from '../../../model/steps/index.ts';
import { getEffectiveAccountFeatures } from '../../../trainer/store/account-features.ts';
import {
  cancelCreateVariableStep,
  saveCreateVariableStep,
} from '../../../trainer/store/actions/variables.ts';
import { getStep, getVariables, isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import {
  generateVariableTypeOptions,
  removeVariableOptionsNotInMobile,
} from '../../../trainer/store/variables/variable-kinds.ts';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector, useNextStepIndex } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { ElementStepForm } from '../forms/element-step-form.tsx';
import { formScreen } from '../forms/form-screen.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { missingElement } from '../forms/step-sentence.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { usePickedTarget } from '../forms/use-picked-target.ts';
import { VariableNameField } from '../forms/variable-name-field.tsx';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';
import {
  JavascriptSnippetSection,
  useParameterOverrides,
} from '../javascript/javascript-snippet-section.tsx';
import { GAP } from '../steps/sentence-parts.ts';
import { CookieSection } from './cookie-section.tsx';
import { ElementPropertySection } from './element-property-section.tsx';
import { GeneratedSection } from './generated-section.tsx';
import { MailboxSection } from './mailbox-section.tsx';
import {
  buildVariable,
  startingVariableValues,
  type VariableValues,
  validateVariable,
} from './variable-values.ts';

/** What people fill in, by the kind of variable. */
const sections: Partial<Record<string, ComponentType<{ picked: SelectionTarget | undefined }>>> = {
  [VariableType.GENERATED]: GeneratedSection,
  [VariableType.ELEMENT_PROPERTY]: ElementPropertySection,
  [VariableType.VORN_MAILBOX]: MailboxSection,
  [VariableType.COOKIE]: CookieSection,
};

function useVariableTypeOptions() {
  const text = useText('trainer');
  const billing = useAppSelector(state => state.billing);
  const isMobile = useAppSelector(isMobileTrainingSession);
  return useMemo(() => {
    const all = generateVariableTypeOptions(getEffectiveAccountFeatures(billing));
    const offered = isMobile ? removeVariableOptionsNotInMobile(all) : all;
    return offered.map(({ value, label }) => ({ value, label: text(label) }));
  }, [billing, isMobile, text]);
}

const cookieFind = (name: string) => ({ type: 'cookie', cookieSelector: { name } });

/** What saving would record, with gaps for what is missing. */
function toItem(values: VariableValues): FlowItem {
  if (!values.variableType) return { listener: 'set-variable' };
  const isCookie = values.variableType.value === VariableType.COOKIE;
  const variable = buildVariable({ ...values, variableName: values.variableName || GAP }, []);
  return {
    listener: 'set-variable',
    variable: {
      ...variable,
      ...('pattern' in variable && { pattern: variable.pattern || GAP }),
      ...('target' in variable && { target: variable.target ?? { findDescriptor: missingElement } }),
      ...('property' in variable && { property: variable.property ?? GAP }),
    },
    ...(isCookie && { findDescriptor: cookieFind(values.cookie?.name ?? GAP) }),
    ...(values.snippet && { snippet: values.snippet, parameterOverrides: values.parameterOverrides ?? [] }),
  };
}

/** Makes a variable for the steps that follow. */
function CreateVariableForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const cursor = useNextStepIndex();
  const step = useAppSelector(state => getStep(state, stepIndex)) as CreateVariableStep | undefined;
  const { usableVariablesAsMap } = useVariablesOfStep();
  const variables = useAppSelector(getVariables);
  const made = step?.variable && variables[step.variable.name];
  const options = useVariableTypeOptions();
  const form = useForm<VariableValues>({
    defaultValues: useRef(startingVariableValues(step, options, usableVariablesAsMap, made)).current as never,
    resolver: resolverOf(validateVariable),
    mode: 'onChange',
  });
  const kind = useWatch({ control: form.control, name: 'variableType' })?.value;
  const isJavascript = kind === VariableType.JAVASCRIPT;
  const { currentSnippet, testOutput, snippetEditorOpen } = useAppSelector(state => state.snippets);
  const overrides = useParameterOverrides();
  const { setValue } = form;
  // The snippet comes from the store, and from another window.
  useEffect(() => {
    setValue('snippet', currentSnippet as Snippet | undefined, { shouldDirty: isJavascript });
    setValue('parameterOverrides', overrides[0], { shouldDirty: isJavascript });
  }, [setValue, currentSnippet, overrides[0], isJavascript]);

  const save = (values: VariableValues) => {
    const isCookie = values.variableType?.value === VariableType.COOKIE;
    const find = isCookie ? cookieFind(values.cookie!.name) : undefined;
    const variable = buildVariable(values, stepIndex ?? cursor, testOutput?.value);
    const { snippet, parameterOverrides } = values;
    return dispatch(saveCreateVariableStep(variable, stepIndex, snippet, parameterOverrides, find));
  };

  // The fields give way to the question which of several elements is meant.
  const picked = usePickedTarget();
  const Section = sections[kind ?? ''];
  return (
    <ElementStepForm
      form={form}
      title={text('trainer.add.variable.create')}
      toItem={toItem}
      disabled={isJavascript && snippetEditorOpen}
      handleCancel={() => dispatch(cancelCreateVariableStep())}
      onSubmit={save}
    >
      <FormField _component="select" name="variableType" label={text('variable.kind')} data={options} />
      {isJavascript ? (
        <JavascriptSnippetSection
          name="snippet"
          overrides={overrides}
          isSubmitting={form.formState.isSubmitting}
        />
      ) : (
        Section && <Section picked={picked} />
      )}
      <VariableNameField name="variableName" />
    </ElementStepForm>
  );
}

export default formScreen(CreateVariableForm, cancelCreateVariableStep, 'variable.escape');
