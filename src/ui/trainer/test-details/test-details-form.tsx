import { useForm } from 'react-hook-form';
import { getRootPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import { getPresentRecordingState } from '../../../trainer/store/selectors.ts';
import { saveTestDetails } from '../../../trainer/store/slices/recording-state/actions.ts';
import { invalid } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { formScreen } from '../forms/form-screen.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';

interface TestDetails {
  name: string;
  description: string;
}

const backToSteps = () => trainerNavigation(getRootPath());

/** What people call the test. The next save of the test keeps it. */
function TestDetailsForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const { sessionName, sessionDescription } = useAppSelector(getPresentRecordingState);
  const form = useForm<TestDetails>({
    defaultValues: { name: sessionName, description: sessionDescription },
    resolver: resolverOf(({ name }) => ({ name: name.trim() ? '' : invalid('required') })),
    mode: 'onTouched',
  });
  return (
    <StepForm
      form={form}
      title={text('trainer.settings.details')}
      handleCancel={() => dispatch(backToSteps())}
      onSubmit={({ name, description }) => dispatch(saveTestDetails(name.trim(), description))}
    >
      <FormField name="name" label={text('details.name')} autoFocus />
      <FormField name="description" _component="textarea" rows={6} label={text('details.description')} />
    </StepForm>
  );
}

export default formScreen(TestDetailsForm, backToSteps, 'details.escape');
