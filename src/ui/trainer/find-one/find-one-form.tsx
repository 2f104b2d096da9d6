import { useRef } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { isInputField, isPasswordField } from '../../../model/steps/index.ts';
import { getEffectiveAccountFeatures } from '../../../trainer/store/account-features.ts';
import { cancelFindOneStep, saveFindOneStep } from '../../../trainer/store/actions/finds.ts';
import { getFindActionTypes } from '../../../trainer/store/find-configuration/action-types.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import { completeSelection } from '../../../trainer/store/slices/selections.ts';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import type { EditedStep } from '../forms/edited-step.ts';
import { ElementField } from '../forms/element-field.tsx';
import { ElementStepForm } from '../forms/element-step-form.tsx';
import { formScreen } from '../forms/form-screen.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { usePickedTargetIn } from '../forms/use-picked-target.ts';
import { ActionInputFields } from './action-input-fields.tsx';
import {
  editedStep,
  type FindOneValues,
  startingActionInputs,
  toActionOptions,
  validateActionInputs,
} from './find-one-values.ts';

/** Another action on the same element, or the same one on another. */
function FindOneForm() {
  const stepIndex = useFlowStepIndex()!;
  const step = useAppSelector(state => getStep(state, stepIndex)) as EditedStep | undefined;
  // The step as it was when the form was opened: what is recorded meanwhile does not change the form.
  const edited = useRef(step).current;
  return edited ? <FormOfStep step={edited} /> : null;
}

function FormOfStep({ step }: { step: EditedStep }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex()!;
  const billing = useAppSelector(state => state.billing);
  const actions = toActionOptions(
    getFindActionTypes(step.stepType, getEffectiveAccountFeatures(billing)),
    text,
  );
  const form = useForm<FindOneValues>({
    defaultValues: {
      actionType: actions.find(({ value }) => value === step.stepType) ?? actions[0],
      ...startingActionInputs(step),
    } as never,
    resolver: resolverOf<FindOneValues>(values => validateActionInputs(values.actionType.value, values)),
    mode: 'onTouched',
  });
  usePickedTargetIn(form, 'target');
  const [actionType, target] = useWatch({ control: form.control, name: ['actionType', 'target'] });

  const findDescriptor = target?.findDescriptor ?? step.findDescriptor;
  const save = (values: FindOneValues) => {
    if (values.target) dispatch(completeSelection());
    return dispatch(saveFindOneStep(editedStep(step, values), stepIndex, step as object, 'Find One Form'));
  };
  return (
    <ElementStepForm
      form={form}
      title={actionType.label}
      toItem={values => editedStep(step, values)}
      handleCancel={() => dispatch(cancelFindOneStep())}
      onSubmit={save}
    >
      <ElementField findDescriptor={findDescriptor} />
      {actions.length > 1 && (
        <FormField _component="select" name="actionType" label={text('find.one.action')} data={actions} />
      )}
      <ActionInputFields
        stepType={actionType.value}
        isSecret={isPasswordField({ findDescriptor })}
        hasLines={!isInputField({ findDescriptor })}
      />
    </ElementStepForm>
  );
}

export default formScreen(FindOneForm, cancelFindOneStep, 'find.one.escape');
