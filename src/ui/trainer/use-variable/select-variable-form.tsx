import { useForm, useWatch } from 'react-hook-form';
import type { Thunk } from '../../../trainer/store/action.ts';
import {
  cancelUseVariableStep,
  recordInsertVariableFlow,
  recordVisitUrlInVariableFlow,
  type UsedVariable,
} from '../../../trainer/store/actions/use-variables.ts';
import { getVariables } from '../../../trainer/store/selectors.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { getValuePasswordSafe } from '../../../trainer/store/variables/variable-kinds.ts';
import { invalid } from '../../kit/form.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { ElementField } from '../forms/element-field.tsx';
import fields from '../forms/fields.module.css';
import { Readout } from '../forms/readout.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { VariableField } from '../forms/variable-field.tsx';
import { GAP } from '../steps/sentence-parts.ts';

interface SelectVariableValues {
  variable: VariableRecord | null;
}

interface SelectVariableFormProps {
  /** The field that the value goes into; without one the value is an address to visit. */
  target?: SelectionTarget;
}

export function SelectVariableForm({ target }: SelectVariableFormProps) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const variables = useAppSelector(getVariables);
  const form = useForm<SelectVariableValues>({
    defaultValues: { variable: null },
    resolver: resolverOf<SelectVariableValues>(({ variable }) =>
      variable ? {} : { variable: invalid('required') },
    ),
  });
  const chosen = useWatch({ control: form.control, name: 'variable' });

  const save = ({ variable }: SelectVariableValues) => {
    const { name, humanizedName } = variable!;
    const record: UsedVariable = { name, humanizedName, value: variables[name]?.value, action: 'insert' };
    return dispatch(
      target
        ? recordInsertVariableFlow(record, target)
        : (recordVisitUrlInVariableFlow(record, stepIndex) as Thunk<unknown>),
    );
  };
  return (
    <StepForm
      form={form}
      title={text('trainer.add.variable.use')}
      toItem={({ variable }) => ({
        listener: target ? 'input' : 'url',
        variable: variable ?? { name: GAP, humanizedName: GAP },
        ...(target && { findDescriptor: target.findDescriptor }),
      })}
      handleCancel={() => dispatch(cancelUseVariableStep())}
      onSubmit={save}
    >
      {target && <ElementField findDescriptor={target.findDescriptor} isFixed />}
      <div className={fields.group}>
        <VariableField autoFocus name="variable" label={text('assertion.against.variable')} />
        {chosen && (
          <Readout label={text('trainer.find.enter.preview')} value={getValuePasswordSafe(chosen)} />
        )}
      </div>
    </StepForm>
  );
}
