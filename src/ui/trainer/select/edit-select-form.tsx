/*
 * Shows the form that edits which option a select step chooses: an exact one, compared by an
 * attribute with a pattern or variable, or any. EditSelectForm finds the step in the store, and
 * FormOfChoice, which needs one, holds the form. The starting values are kept for as long as the
 * form is open, because editedSelectStep is given them next to the current ones, both for the item
 * shown and for saving.
 */
import { useRef } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import type { SelectStep } from '../../../model/steps/index.ts';
import { cancelFindOneStep, saveFindOneStep } from '../../../trainer/store/actions/finds.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { ElementField } from '../forms/element-field.tsx';
import { ElementStepForm } from '../forms/element-step-form.tsx';
import { formScreen } from '../forms/form-screen.tsx';
import { PatternOrVariableInput } from '../forms/pattern-or-variable-input.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { usePickedTargetIn } from '../forms/use-picked-target.ts';
import { ValueSelect } from '../forms/value-select.tsx';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';
import { GAP } from '../steps/sentence-parts.ts';
import {
  comparedAttributes,
  editedSelectStep,
  patternAfter,
  type SelectValues,
  startingSelectValues,
  validateSelect,
} from './select-values.ts';

function EditSelectForm() {
  // The form is for a step that exists already, so it counts on there being an index.
  const stepIndex = useFlowStepIndex()!;
  const step = useAppSelector(state => getStep(state, stepIndex)) as SelectStep | undefined;
  // The step as it was on the first render stays the one being edited, even if the store's copy
  // changes meanwhile. If there was none then, nothing is shown.
  const edited = useRef(step).current;
  return edited ? <FormOfChoice step={edited} /> : null;
}

function FormOfChoice({ step }: { step: SelectStep }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex()!;
  const variables = useVariablesOfStep();
  // Taken once, so that the form's defaults and the values to compare with are the same object.
  // Later renders work the values out again, but the ref keeps the first.
  const before = useRef(startingSelectValues(step, variables.usableVariablesAsMap)).current;
  const form = useForm<SelectValues>({
    defaultValues: before as never,
    resolver: resolverOf(validateSelect),
    mode: 'onTouched',
  });
  // The element field below reads the same target and shows the step's own element until there is
  // another.
  usePickedTargetIn(form, 'target');
  // Watches the whole form, since the element, the fields for an exact choice and the pattern
  // input all follow the current values.
  const values = useWatch({ control: form.control }) as SelectValues;
  return (
    <ElementStepForm
      form={form}
      title={text('select.title')}
      toItem={given =>
        editedSelectStep(step, { ...given, intendedPattern: given.intendedPattern || GAP }, before)
      }
      handleCancel={() => dispatch(cancelFindOneStep())}
      onSubmit={given => {
        // Here the pattern goes in as it was typed. The GAP that toItem puts in place of an empty
        // pattern is for showing the step and must not be saved.
        const edited = editedSelectStep(step, given, before);
        return dispatch(saveFindOneStep(edited, stepIndex, step, 'Edit Select Form'));
      }}
    >
      <ElementField findDescriptor={values.target?.findDescriptor ?? step.findDescriptor} />
      <ValueSelect
        name="selectOptionType"
        label={text('select.choose')}
        options={['exact', 'any'].map(value => ({ value, label: text(`select.choose.${value}`) }))}
      />
      {values.selectOptionType === 'exact' && (
        <>
          <ValueSelect
            name="attribute"
            label={text('select.attribute')}
            options={comparedAttributes.map(value => ({ value, label: text(`select.attribute.${value}`) }))}
            onChange={({ value }) => {
              // The values are those of the last render, so the newly chosen attribute is passed
              // separately. The pattern is replaced along with it, because one meant for the
              // former attribute need not fit the new one, and it is checked at once.
              const pattern = patternAfter(step, values, value as SelectValues['attribute']);
              form.setValue('intendedPattern', pattern, { shouldValidate: true });
            }}
          />
          <PatternOrVariableInput
            label={text('select.equals')}
            patternFieldName="intendedPattern"
            variableFieldName="inputVariable"
            formValues={values}
            change={(field, value) =>
              form.setValue(field as never, value as never, {
                shouldDirty: field !== 'preview',
                shouldValidate: field !== 'preview',
              })
            }
            {...variables}
          />
        </>
      )}
    </ElementStepForm>
  );
}

export default formScreen(EditSelectForm, cancelFindOneStep, 'find.one.escape');
