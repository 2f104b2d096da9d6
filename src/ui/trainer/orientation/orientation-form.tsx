import { useForm, useWatch } from 'react-hook-form';
import { Orientation } from '../../../mobile/shared/vocabulary.ts';
import { StepType } from '../../../model/steps/index.ts';
import { type SetOrientationDescriptor, SetOrientationStep } from '../../../model/steps/script/index.ts';
import { itemOfMobileStep } from '../../../trainer/store/actions/mobile.ts';
import { AutocompleteSelectField } from '../../kit/autocomplete-select-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { formScreen } from '../forms/form-screen.tsx';
import { FormSection } from '../forms/form-section.tsx';
import { StepForm } from '../forms/step-form.tsx';
import { cancelForm, useMobileStep } from '../mobile-steps/use-mobile-step.ts';

const type = StepType.SET_ORIENTATION;

function SetOrientationForm() {
  const text = useText('trainer');
  const { descriptor, cancel, save } = useMobileStep<SetOrientationDescriptor>(type);
  const form = useForm({ defaultValues: { orientation: descriptor?.orientation ?? Orientation.Portrait } });
  const orientation = useWatch({ control: form.control, name: 'orientation' });
  const toStep = (chosen: string) => new SetOrientationStep({ ...descriptor, orientation: chosen });
  return (
    <StepForm
      form={form}
      title={text('trainer.mobile.set.orientation.title')}
      toItem={values => itemOfMobileStep(toStep(values.orientation))}
      handleCancel={cancel}
      onSubmit={values => save(toStep(values.orientation))}
    >
      <FormSection callToAction={text('trainer.mobile.set.orientation.cta')} isFirst>
        <AutocompleteSelectField
          form={form as never}
          field={{ name: 'orientation', value: orientation }}
          label={text('common:orientation.label')}
          options={Object.values(Orientation)}
          getOptionLabel={option => text(`trainer.mobile.orientation.${option.toLowerCase()}`)}
          disableClearable
        />
      </FormSection>
    </StepForm>
  );
}

export default formScreen(SetOrientationForm, cancelForm(type), 'trainer.cancel.step.edit');
