/*
 * Creates or edits a step that writes a message. The step at the flow index fills the form if
 * there is one; without one the form starts empty and makes a new step. What is typed feeds the
 * preview and, once valid, `saveEchoStep`.
 */
import { zodResolver } from '@hookform/resolvers/zod';
import { useForm } from 'react-hook-form';
import { z } from 'zod';
import type { EchoStep } from '../../../model/steps/index.ts';
import { cancelEchoStep, saveEchoStep } from '../../../trainer/store/actions/echo.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import { invalid } from '../../kit/form.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { PatternField } from '../forms/pattern-field.tsx';
import { StepForm } from '../forms/step-form.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { GAP } from '../steps/sentence-parts.ts';

/**
 * One character is enough, and blanks count as characters.
 */
const schema = z.object({ message: z.string().min(1, invalid('required')) });

function EchoStepForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const step = useAppSelector(state => getStep(state, stepIndex)) as EchoStep | undefined;
  const form = useForm({
    defaultValues: { message: step?.message ?? '' },
    resolver: zodResolver(schema),
    mode: 'onChange',
  });
  // Read during render on purpose: react-hook-form tracks `isDirty` only for components that have
  // read it.
  const { isDirty } = form.formState;
  // An existing step can't be saved until something has changed, whereas a new one isn't held back
  // by this. The gap for an empty message belongs to the preview only.
  return (
    <StepForm
      form={form}
      title={text('trainer.add.echo')}
      toItem={({ message }) => ({ listener: 'echo', message: message || GAP })}
      disabled={step !== undefined && !isDirty}
      handleCancel={() => dispatch(cancelEchoStep())}
      onSubmit={values => dispatch(saveEchoStep(values, stepIndex))}
    >
      <div>
        <PatternField
          name="message"
          label={text('echo.message')}
          placeholder={text('echo.message.example')}
          autoFocus
        />
        <p className={fields.note}>{text('echo.help', { open: '{{@' })}</p>
      </div>
    </StepForm>
  );
}

export default formScreen(EchoStepForm, cancelEchoStep, 'echo.escape');
