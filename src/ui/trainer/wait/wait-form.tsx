import { zodResolver } from '@hookform/resolvers/zod';
import { useForm } from 'react-hook-form';
import { z } from 'zod';
import { type WaitStep, waitSentence } from '../../../model/steps/index.ts';
import { cancelWaitStep, saveWaitStep } from '../../../trainer/store/actions/waits.ts';
import {
  MAX_WAIT_TIMEOUT_SECONDS as max,
  MIN_WAIT_TIMEOUT_SECONDS as min,
} from '../../../trainer/store/find-configuration/options.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import { invalid } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { StepForm } from '../forms/step-form.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { GAP } from '../steps/sentence-parts.ts';

const MILLISECONDS = 1000;

const schema = z.object({
  seconds: z
    .string()
    .min(1, invalid('required'))
    .refine(text => Number(text) >= min, invalid('min', { min }))
    .refine(text => Number(text) <= max, invalid('max', { max })),
});

function WaitStepForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const step = useAppSelector(state => getStep(state, stepIndex)) as WaitStep | undefined;
  const form = useForm({
    defaultValues: { seconds: step ? String(step.waitTimeMilliSeconds / MILLISECONDS) : '' },
    resolver: zodResolver(schema),
    mode: 'onChange',
  });
  const { isDirty } = form.formState;
  return (
    <StepForm
      form={form}
      title={text('trainer.add.wait')}
      sentence={waitSentence(form.watch('seconds') || GAP)}
      disabled={step !== undefined && !isDirty}
      handleCancel={() => dispatch(cancelWaitStep())}
      onSubmit={({ seconds }) =>
        dispatch(saveWaitStep(Math.round(Number(seconds) * MILLISECONDS), stepIndex))
      }
    >
      <p className={fields.help}>{text('trainer.wait.insert.message')}</p>
      <FormField
        name="seconds"
        type="number"
        step="any"
        min={min}
        max={max}
        label={text('wait.seconds')}
        placeholder="0"
        autoFocus
      />
    </StepForm>
  );
}

export default formScreen(WaitStepForm, cancelWaitStep, 'wait.escape');
