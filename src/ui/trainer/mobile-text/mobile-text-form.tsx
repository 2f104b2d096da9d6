import { useMemo } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { OverlayHighlightType } from '../../../mobile/shared/vocabulary.ts';
import { generateVisiblePreview } from '../../../model/page/template/index.ts';
import { type AnyFind, StepType } from '../../../model/steps/index.ts';
import {
  type EnterTextDescriptor,
  EnterTextStep,
  isPasswordField,
} from '../../../model/steps/script/index.ts';
import { itemOfMobileStep } from '../../../trainer/store/actions/mobile.ts';
import { invalid } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { Advanced, FindOnlyByXPathSection } from '../forms/form-section.tsx';
import { PatternField } from '../forms/pattern-field.tsx';
import { Readout } from '../forms/readout.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { missingFind } from '../forms/step-sentence.ts';
import { ValueSelect } from '../forms/value-select.tsx';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';
import { ElementReselectSection } from '../mobile-steps/element-reselect-section.tsx';
import { isOnlyByXPath, withOnlyByXPath } from '../mobile-steps/mobile-finds.ts';
import { cancelForm, useMobileStep } from '../mobile-steps/use-mobile-step.ts';
import { EnterTextMode, hasRetry, modeOf, withMode } from './entry-modes.ts';

interface Values {
  /** The type of a find has more paths than the form's could follow. */
  findDescriptor?: AnyFind;
  text: string;
  onlyFindByXPath: boolean;
  enterTextMode: EnterTextMode;
  disableRetryOnFailure: boolean;
}

const type = StepType.ENTER_TEXT;

function MobileEnterTextForm() {
  const text = useText('trainer');
  const { descriptor, cancel, save } = useMobileStep<EnterTextDescriptor>(type);
  const form = useForm<Values>({
    defaultValues: {
      findDescriptor: descriptor?.find,
      text: String(descriptor?.text ?? ''),
      onlyFindByXPath: isOnlyByXPath(descriptor?.find),
      enterTextMode: modeOf(descriptor ?? {}),
      disableRetryOnFailure: descriptor?.doNotRetry ?? false,
    },
    resolver: resolverOf<Values>(({ findDescriptor }) =>
      findDescriptor ? {} : { findDescriptor: invalid('required') },
    ),
    mode: 'onTouched',
  });
  const mode = useWatch({ control: form.control, name: 'enterTextMode' });
  const find = useWatch({ control: form.control, name: 'findDescriptor' });
  const typed = useWatch({ control: form.control, name: 'text' });
  const isSecret = isPasswordField(find);
  const { usableVariablesAsMap: variables } = useVariablesOfStep();
  // Random parts stay as they are until the text changes.
  const preview = useMemo(() => generateVisiblePreview(typed, variables), [typed, variables]);
  const toStep = (values: Values) => {
    const { findDescriptor = missingFind, onlyFindByXPath, enterTextMode, disableRetryOnFailure } = values;
    const target = withOnlyByXPath(findDescriptor, onlyFindByXPath);
    const changed = { ...descriptor, text: values.text, find: target };
    return new EnterTextStep(withMode(changed, enterTextMode, disableRetryOnFailure));
  };
  return (
    <StepForm
      form={form}
      title={text('trainer.mobile.text.title')}
      toItem={values => itemOfMobileStep(toStep(values))}
      handleCancel={cancel}
      onSubmit={values => save(toStep(values))}
    >
      <div className={fields.group}>
        <PatternField name="text" label={text('trainer.mobile.text.label')} isSecret={isSecret} autoFocus />
        {typed.includes('{{') && !isSecret && (
          <Readout label={text('trainer.find.enter.preview')} value={preview} />
        )}
      </div>
      <ElementReselectSection
        name="findDescriptor"
        label={text('trainer.mobile.text.field')}
        highlightType={OverlayHighlightType.TextFields}
      />
      <Advanced isUsed={mode !== EnterTextMode.atOnce || isOnlyByXPath(descriptor?.find)}>
        <ValueSelect
          name="enterTextMode"
          label={text('trainer.mobile.text.mode')}
          options={Object.entries(EnterTextMode).map(([name, value]) => ({
            value,
            label: text(`trainer.mobile.text.mode.${name}`),
          }))}
        />
        {hasRetry(mode) && (
          <FormField _component="checkbox" name="disableRetryOnFailure">
            {text('trainer.mobile.text.no.retry')}
          </FormField>
        )}
        <FindOnlyByXPathSection />
      </Advanced>
    </StepForm>
  );
}

export default formScreen(MobileEnterTextForm, cancelForm(type), 'trainer.mobile.text.escape');
