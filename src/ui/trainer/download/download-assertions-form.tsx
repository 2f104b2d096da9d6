/*
 * Edits what a download step expects of its file. The fields aren't fixed: each assertion of the
 * step gives one, named after the property it checks. All values are texts in the form;
 * `validateDownloadAssertions` checks them, and `toForm` turns them back into typed expectations
 * for both the preview and saving.
 */
import { useRef } from 'react';
import { useForm } from 'react-hook-form';
import { plainDigits } from '../../../model/page/index.ts';
import {
  type DownloadBaseStep,
  FILE_SIZE_BYTES_MAX_PROPERTY,
  FILE_SIZE_BYTES_MIN_PROPERTY,
} from '../../../model/steps/index.ts';
import { cancelDownloadStep, saveDownloadStep } from '../../../trainer/store/actions/downloads.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import { invalid } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { formScreen } from '../forms/form-screen.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { leadingNumber } from '../forms/typed-numbers.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';

/** What is expected, by the file's property; an empty text expects nothing. */
type Expectations = Record<string, string>;

/**
 * The default makes a missing text count as not whole. Signs and fractions fail: "100" passes,
 * "-1" and "1.5" don't.
 */
const isWhole = (text = ''): boolean => /^\d+$/.test(plainDigits(text));

/**
 * Gives the errors by field name; an empty object means that the form can be saved.
 */
function validateDownloadAssertions(
  values: Expectations,
  assertions: DownloadBaseStep['assertions'],
): Expectations {
  // Empty fields are skipped, since they expect nothing.
  const wrong = assertions
    .filter(({ name, type }) => type === 'number' && values[name] && !isWhole(values[name]))
    .map(({ name }) => [name, invalid('trainer:download.size.invalid')]);
  const [least, most] = [values[FILE_SIZE_BYTES_MIN_PROPERTY], values[FILE_SIZE_BYTES_MAX_PROPERTY]];
  // Compared only when both limits are given, and equal limits are fine. With "500" as least and
  // "100" as most, the error lands on the upper limit and names 500.
  const isReversed = least && most && leadingNumber(least) > leadingNumber(most);
  // The number errors are spread last, so an upper limit that isn't a whole number says that
  // rather than "too small".
  return {
    ...(isReversed && { [FILE_SIZE_BYTES_MAX_PROPERTY]: invalid('min', { min: least }) }),
    ...Object.fromEntries(wrong),
  };
}

function DownloadAssertionsFormContainer() {
  const stepIndex = useFlowStepIndex()!;
  const step = useAppSelector(state => getStep(state, stepIndex)) as DownloadBaseStep | undefined;
  // Keeps the step from the first render. Later changes in the store then can't swap the
  // assertions, and with them the fields, under a form that is being filled in.
  const edited = useRef(step).current;
  return edited ? <DownloadAssertionsForm flowStep={edited} /> : null;
}

function DownloadAssertionsForm({ flowStep: step }: { flowStep: DownloadBaseStep }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex()!;
  const form = useForm<Expectations>({
    defaultValues: Object.fromEntries(
      step.assertions.map(({ name, expected }) => [name, String(expected ?? '')]),
    ),
    resolver: resolverOf<Expectations>(values => validateDownloadAssertions(values, step.assertions)),
    mode: 'onTouched',
  });
  const toForm = (values: Expectations) => {
    const expected = Object.fromEntries(
      step.assertions.map(({ name, type }) => {
        // An emptied field becomes undefined, and that also replaces the detected value below.
        const given = values[name] || undefined;
        // A number field that isn't whole stays a text. The preview can meet this while someone
        // types; validation keeps it from being saved.
        const isNumber = type === 'number' && isWhole(given);
        return [name, isNumber ? leadingNumber(given) : given];
      }),
    );
    // The expectations go to two places, over the detected properties and into each assertion, and
    // the two have to agree.
    return {
      detectedProps: { ...step.detectedProps, ...expected },
      assertions: step.assertions.map(assertion => ({ ...assertion, expected: expected[assertion.name] })),
      awaitParameters: step.awaitParams,
    };
  };
  return (
    <StepForm
      form={form}
      title={text('download.title')}
      toItem={values => ({ listener: step.stepType, downloadForm: toForm(values) })}
      handleCancel={() => dispatch(cancelDownloadStep())}
      onSubmit={values => dispatch(saveDownloadStep(toForm(values), stepIndex, step.stepType))}
    >
      {step.assertions.map(({ name, desc, type, expected }, at) => (
        <FormField
          key={name}
          name={name}
          label={text(`download.${name}`, { defaultValue: desc })}
          placeholder={String(expected ?? step.detectedProps[name] ?? '')}
          inputMode={type === 'number' ? 'numeric' : undefined}
          autoFocus={at === 0}
        />
      ))}
    </StepForm>
  );
}

export default formScreen(DownloadAssertionsFormContainer, cancelDownloadStep, 'download.escape');
