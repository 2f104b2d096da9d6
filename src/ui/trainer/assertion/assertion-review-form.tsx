import { useEffect, useMemo, useRef } from 'react';
import { type UseFormReturn, useForm, useWatch } from 'react-hook-form';
import { type FlowItem, isPresence } from '../../../model/steps/index.ts';
import { ExtractType } from '../../../model/steps/script/index.ts';
import {
  cancelAssertionStep,
  saveAssertionStep,
  toAssertionItem,
} from '../../../trainer/store/actions/assertions.ts';
import { editEmailSelector } from '../../../trainer/store/actions/emails.ts';
import { getStep, isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { SelectionPhase, type SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { TextButton } from '../../kit/buttons.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useConditionalWrap } from '../forms/conditional-wrap.ts';
import { ElementField } from '../forms/element-field.tsx';
import { ElementStepForm } from '../forms/element-step-form.tsx';
import { Advanced } from '../forms/form-section.tsx';
import { usePropertyNames } from '../forms/property-options.ts';
import { resolverOf } from '../forms/resolver.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { VariableField } from '../forms/variable-field.tsx';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';
import { GAP } from '../steps/sentence-parts.ts';
import { AiPromptFields } from './ai-prompt-fields.tsx';
import { handleVariableSelected } from './assertion-changes.ts';
import { isFresh, readAssertionInputs } from './assertion-inputs.ts';
import { AssertionOptionsFields } from './assertion-options-fields.tsx';
import {
  type AssertedThing,
  type AssertionInputs,
  type AssertionValues,
  comparatorOf,
  startingValues,
  validateAssertion,
} from './assertion-values.ts';
import { ComparisonFields } from './comparison-fields.tsx';
import { ExpectedValueFields } from './expected-value-fields.tsx';

interface AssertionReviewFormProps {
  target: SelectionTarget;
}

/** Lets the user say what has to hold of the target. */
export function AssertionReviewForm({ target }: AssertionReviewFormProps) {
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const step = useAppSelector(state => getStep(state, stepIndex));
  const isMobile = useAppSelector(isMobileTrainingSession);
  const phase = useAppSelector(state => state.selections.phase);
  const { title, wrap } = useConditionalWrap();
  const nameOf = usePropertyNames();
  const { usableVariablesAsList: variables } = useVariablesOfStep();
  const inputs = useMemo(
    () => readAssertionInputs(step, target, isMobile, nameOf, variables),
    [step, target, isMobile, nameOf, variables],
  );
  const waits = inputs.waitSeconds !== undefined;
  const form = useForm<AssertionValues>({
    defaultValues: useRef(startingValues(inputs)).current,
    resolver: resolverOf(values => validateAssertion(values, inputs)),
    mode: 'onTouched',
  });
  useStartingValues(form, inputs, target);

  const thing = inputs.selectionType;
  const toRecord = (values: AssertionValues) => ({
    ...values,
    ...wrap,
    assertionType: comparatorOf(values),
    listener: target.listener,
  });
  const toTarget = ({ onlyFindByXPath, waitSeconds }: AssertionValues): SelectionTarget => {
    const { findOptions } = target;
    if (!onlyFindByXPath && !findOptions && !waits) return target;
    const waitUntil = { ...findOptions?.waitUntil, timeoutSeconds: Number(waitSeconds) };
    return {
      ...target,
      findOptions: {
        ...findOptions,
        onlyFindByXPath: onlyFindByXPath || undefined,
        ...(waits && { waitUntil }),
      },
    };
  };
  const save = (values: AssertionValues) =>
    dispatch(saveAssertionStep(toRecord(values), toTarget(values), stepIndex));
  useSaveWithoutForm(phase, () => form.handleSubmit(save)());

  return (
    <ElementStepForm
      form={form}
      title={title}
      toItem={values => toAssertionItem(toTarget(values), withGaps(toRecord(values), thing))}
      handleCancel={() => dispatch(cancelAssertionStep())}
      onSubmit={save}
    >
      <AssertionFields
        form={form}
        inputs={inputs}
        target={target}
        isFresh={isFresh(step, target)}
        isCondition={Boolean(wrap.wrapInConditional)}
      />
    </ElementStepForm>
  );
}

/** Another element has been picked: what the user has chosen so far stays, everything else is proposed anew. */
function useStartingValues(
  form: UseFormReturn<AssertionValues>,
  inputs: AssertionInputs,
  target: SelectionTarget,
): void {
  const known = useRef(target);
  useEffect(() => {
    if (known.current === target) return;
    known.current = target;
    const { dirtyFields } = form.formState;
    const chosen = form.getValues();
    form.reset(startingValues(inputs));
    for (const name of Object.keys(dirtyFields) as (keyof AssertionValues)[]) {
      if (name !== 'elementAttrProp') form.setValue(name, chosen[name], { shouldDirty: true });
    }
    const options = [...inputs.availableAttributesProperties, ...inputs.availableCssProperties];
    const property = options.find(({ value }) => value === chosen.elementAttrProp?.value);
    if (dirtyFields.elementAttrProp && property) {
      form.setValue('elementAttrProp', property, { shouldDirty: true });
    }
  }, [inputs, target, form]);
}

/** Picked in a hurry: what the form proposes is saved at once, unless something about it is wrong. */
function useSaveWithoutForm(phase: SelectionPhase, save: () => Promise<void>): void {
  const isWanted = useRef(phase === SelectionPhase.SKIP_FORM);
  const latest = useRef(save);
  latest.current = save;
  useEffect(() => {
    if (!isWanted.current) return;
    isWanted.current = false;
    void latest.current();
  }, []);
}

/** Nobody has said yet what is expected. */
function withGaps(record: FlowItem, thing: AssertedThing) {
  const needsVariable = record.assertionTarget === 'variable' || thing === 'variable';
  const missing = { name: GAP, humanizedName: GAP };
  return {
    ...record,
    expectedValue: record.expectedValue || GAP,
    variable: needsVariable ? (record.variable ?? missing) : record.variable,
    userPrompt: record.userPrompt || GAP,
  };
}

/** Which mail is meant is asked in a form of its own, to which nobody should lose what they have typed here. */
function ChangeMail() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const step = useAppSelector(state => getStep(state, stepIndex));
  if (!stepIndex || !step) return null;
  return (
    <TextButton
      size="small"
      startIcon="mail"
      label={text('trainer.step.mail')}
      onClick={() => dispatch(editEmailSelector(stepIndex, step))}
    />
  );
}

interface AssertionFieldsProps {
  form: UseFormReturn<AssertionValues>;
  inputs: AssertionInputs;
  target: SelectionTarget;
  isFresh: boolean;
  /** The step is a condition: it opens a branch and fails never. */
  isCondition: boolean;
}

function AssertionFields({ form, inputs, target, isFresh: isPageKnown, isCondition }: AssertionFieldsProps) {
  const text = useText('trainer');
  const values = useWatch({ control: form.control }) as AssertionValues;
  const thing = inputs.selectionType;
  const isElement = thing === 'element' || thing === 'elements';
  const isPrompt = values.extractionType === ExtractType.EXTRACT_PROMPT || thing === 'viewport';
  const change = (changes: Partial<AssertionValues>) => {
    for (const [name, value] of Object.entries(changes)) form.setValue(name as keyof AssertionValues, value);
  };
  const common = { values, inputs, change };
  return (
    <>
      {thing === 'variable' ? (
        <VariableField
          name="variable"
          label={text('assertion.against.variable')}
          autoFocus={!values.variable}
          onChange={variable => change(handleVariableSelected(variable))}
        />
      ) : (
        <ElementField
          findDescriptor={target.findDescriptor}
          label={text(`assertion.thing.${thing}`)}
          phrase={thing === 'viewport' ? text('assertion.page') : undefined}
          isFixed={!isElement}
        />
      )}
      {thing === 'email' && !form.formState.isDirty && <ChangeMail />}
      <ComparisonFields {...common} isPageKnown={isPageKnown} />
      {isPrompt ? (
        <AiPromptFields values={values} target={target} />
      ) : (
        !isPresence(comparatorOf(values)) && <ExpectedValueFields {...common} />
      )}
      {inputs.waitSeconds !== undefined && (
        <FormField name="waitSeconds" type="number" min={1} label={text('assertion.wait')} />
      )}
      {!isCondition && <AssertionOptionsFields showOnFailure />}
      {isElement && (
        <Advanced isUsed={values.elementScreenshot || values.onlyFindByXPath}>
          <AssertionOptionsFields showCropElement showFindByXPath />
        </Advanced>
      )}
    </>
  );
}
