import { useForm } from 'react-hook-form';
import type { ViewportStep } from '../../../model/steps/index.ts';
import type { ViewportSize } from '../../../model/steps/script/index.ts';
import { cancelViewportStep, saveViewportStep } from '../../../trainer/store/actions/viewports.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import { invalid } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { GAP } from '../steps/sentence-parts.ts';

/** In pixels. A side that is left empty stays as it is. */
interface ViewportValues {
  width: string;
  height: string;
}

const isWrong = (side: string) => side !== '' && !(Number.isInteger(Number(side)) && Number(side) > 0);

const validateViewport = ({ width, height }: ViewportValues) => ({
  width: width || height ? (isWrong(width) ? invalid('trainer:viewport.invalid') : '') : invalid('required'),
  height: isWrong(height) ? invalid('trainer:viewport.invalid') : '',
});

const toSize = ({ width, height }: ViewportValues): ViewportSize => ({
  ...(width && { width: Number(width) }),
  ...(height && { height: Number(height) }),
});

function SetViewportForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const step = useAppSelector(state => getStep(state, stepIndex)) as ViewportStep | undefined;
  const { width, height } = step?.size ?? {};
  const form = useForm<ViewportValues>({
    defaultValues: { width: String(width || ''), height: String(height || '') },
    resolver: resolverOf(validateViewport),
    mode: 'onTouched',
  });
  return (
    <StepForm
      form={form}
      title={text('trainer.add.viewport')}
      toItem={values => ({
        listener: 'viewport',
        size: values.width || values.height ? toSize(values) : { width: GAP },
      })}
      handleCancel={() => dispatch(cancelViewportStep())}
      onSubmit={values => dispatch(saveViewportStep(toSize(values), stepIndex))}
    >
      <div className={fields.pair}>
        <FormField
          name="width"
          type="number"
          min={1}
          label={text('viewport.width')}
          placeholder="1280"
          autoFocus
        />
        <FormField name="height" type="number" min={1} label={text('viewport.height')} placeholder="720" />
      </div>
      <p className={fields.note}>{text('viewport.help')}</p>
    </StepForm>
  );
}

export default formScreen(SetViewportForm, cancelViewportStep, 'viewport.escape');
