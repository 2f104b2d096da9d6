import { useForm } from 'react-hook-form';
import { StepType } from '../../../model/steps/index.ts';
import { type TapDescriptor, TapStep, TapType } from '../../../model/steps/script/index.ts';
import { GENERATIVE_AI, isFeaturePresentInAccount } from '../../../trainer/store/account-features.ts';
import { itemOfMobileStep } from '../../../trainer/store/actions/mobile.ts';
import { FormField } from '../../kit/form-field.tsx';
import { RadioGroupField } from '../../kit/radio-group-field.tsx';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { Advanced, FindOnlyByXPathSection } from '../forms/form-section.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { cancelForm, useMobileStep } from '../mobile-steps/use-mobile-step.ts';
import { GAP } from '../steps/sentence-parts.ts';
import { TapTargetChooser } from './tap-target-chooser.tsx';
import { type TapValues, TargetKind, toTapDescriptor, toTapValues, validateTap } from './tap-values.ts';

const type = StepType.TAP;

function TapStepForm() {
  const text = useText('trainer');
  const { descriptor, cancel, save } = useMobileStep<TapDescriptor>(type);
  const hasVisualFind = useAppSelector(({ billing }) => isFeaturePresentInAccount(billing, GENERATIVE_AI.id));
  const form = useForm<TapValues>({
    defaultValues: toTapValues(descriptor, hasVisualFind),
    resolver: resolverOf(validateTap),
    mode: 'onTouched',
  });
  const toStep = (values: TapValues) => new TapStep(toTapDescriptor(values, descriptor));
  const withGap = (values: TapValues): TapValues =>
    values.targetKind === TargetKind.visual ? { ...values, findPrompt: values.findPrompt || GAP } : values;
  return (
    <StepForm
      form={form}
      title={text('trainer.add.tap')}
      toItem={values => itemOfMobileStep(toStep(withGap(values)))}
      handleCancel={cancel}
      onSubmit={values => save(toStep(values))}
    >
      <RadioGroupField
        name="type"
        label={text('trainer.mobile.tap.type')}
        options={Object.values(TapType).map(value => ({
          value,
          label: text(`trainer.mobile.tap.type.${value}`),
        }))}
      />
      <TapTargetChooser hasVisualFind={hasVisualFind} />
      <Advanced isUsed={form.getValues('onlyFindByXPath')}>
        <p className={fields.help}>{text('trainer.mobile.tap.point')}</p>
        <div className={fields.pair}>
          <FormField name="xCoordinate" type="number" step="any" label={text('trainer.mobile.tap.x')} />
          <FormField name="yCoordinate" type="number" step="any" label={text('trainer.mobile.tap.y')} />
        </div>
        <FindOnlyByXPathSection />
      </Advanced>
    </StepForm>
  );
}

export default formScreen(
  TapStepForm,
  cancelForm(type),
  'trainer.cancel.step.create',
  'trainer.cancel.step.edit',
);
