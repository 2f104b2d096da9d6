/*
 * Asks in one text area what steps are wanted and has the store write them. The schema checks the
 * text on submitting, and the cancel action is used twice: by the form's own button and by the
 * screen that wraps the form.
 */
import { zodResolver } from '@hookform/resolvers/zod';
import { useForm } from 'react-hook-form';
import { z } from 'zod';
import { cancelGeneratedSteps, writeStepsFor } from '../../../trainer/store/actions/generated-steps.ts';
import { invalid } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { StepForm } from '../forms/step-form.tsx';

/**
 * Trimming comes before the length check: "   " becomes "" and is refused as required.
 */
const schema = z.object({ intent: z.string().trim().min(1, invalid('required')) });

function GeneratedStepsForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  // Starts as a string because undefined would fail at the schema's type check, without the
  // message given there.
  const form = useForm({ defaultValues: { intent: '' }, resolver: zodResolver(schema) });
  return (
    <StepForm
      form={form}
      title={text('trainer.add.prompt')}
      saveComponent={text('prompt.write')}
      handleCancel={() => dispatch(cancelGeneratedSteps())}
      onSubmit={({ intent }) => dispatch(writeStepsFor(intent))}
    >
      <p className={fields.help}>{text('prompt.help')}</p>
      <FormField
        _component="textarea"
        name="intent"
        label={text('prompt.intent')}
        placeholder={text('prompt.example')}
        rows={4}
        autoFocus
      />
    </StepForm>
  );
}

export default formScreen(GeneratedStepsForm, cancelGeneratedSteps, 'prompt.escape');
