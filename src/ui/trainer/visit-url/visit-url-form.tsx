import { useForm, useWatch } from 'react-hook-form';
import type { VisitUrlStep } from '../../../model/steps/index.ts';
import * as script from '../../../model/steps/script/index.ts';
import {
  cancelVisitUrlStep,
  type Destination,
  saveVisitUrlStep,
} from '../../../trainer/store/actions/visit-urls.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { invalid } from '../../kit/form.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { formScreen } from '../forms/form-screen.tsx';
import {
  PATTERN_INPUT,
  PatternOrVariableInput,
  VARIABLE_INPUT,
} from '../forms/pattern-or-variable-input.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';
import { GAP } from '../steps/sentence-parts.ts';

interface VisitUrlValues {
  inputType: string;
  url: string;
  variable?: VariableRecord | undefined;
}

/** The address as the test will visit it; nothing for one that it may not visit. */
function completeAddress(url: string): string | undefined {
  try {
    const address = script.VisitUrlStep.normalizeUrl(url);
    // Browsers write a blank in the name of a site as %20, and find no such site.
    return address.includes('{{') || /^[^%]*$/.test(new URL(address).hostname) ? address : undefined;
  } catch {
    return undefined;
  }
}

function validateVisitUrl({ inputType, url, variable }: VisitUrlValues) {
  if (inputType === VARIABLE_INPUT) return variable ? {} : { variable: invalid('required') };
  if (!url.trim()) return { url: invalid('required') };
  return completeAddress(url) ? {} : { url: invalid('trainer:visit.url.invalid') };
}

const toDestination = ({ inputType, url, variable }: VisitUrlValues): Destination => {
  if (inputType !== VARIABLE_INPUT) return { url: url.trim() };
  const { name = GAP, humanizedName = GAP, value } = variable ?? {};
  return { variable: { name, humanizedName, value } };
};

function VisitUrlForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const step = useAppSelector(state => getStep(state, stepIndex)) as VisitUrlStep | undefined;
  const variables = useVariablesOfStep();
  const variable = step?.variable?.name ? (step.variable as VariableRecord) : undefined;
  const form = useForm<VisitUrlValues>({
    defaultValues: {
      inputType: variable ? VARIABLE_INPUT : PATTERN_INPUT,
      url: variable ? '' : (step?.url ?? ''),
      variable,
    } as never,
    resolver: resolverOf(validateVisitUrl),
    mode: 'onTouched',
  });
  const values = useWatch({ control: form.control }) as VisitUrlValues;
  return (
    <StepForm
      form={form}
      title={text('trainer.add.visit')}
      toItem={given => ({ listener: 'visit-url', ...toDestination({ ...given, url: given.url || GAP }) })}
      handleCancel={() => dispatch(cancelVisitUrlStep())}
      onSubmit={given => dispatch(saveVisitUrlStep(toDestination(given), stepIndex))}
    >
      <PatternOrVariableInput
        label={text('visit.url.address')}
        patternFieldName="url"
        placeholder="https://shop.example/cart"
        autoFocus
        formValues={{ ...values, url: completeAddress(values.url) ?? values.url }}
        change={(field, value) =>
          form.setValue(field as never, value as never, {
            shouldDirty: field !== 'preview',
            shouldValidate: field === 'variable',
          })
        }
        {...variables}
      />
    </StepForm>
  );
}

export default formScreen(VisitUrlForm, cancelVisitUrlStep, 'visit.url.escape');
