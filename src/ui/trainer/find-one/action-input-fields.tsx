import { useFormContext, useWatch } from 'react-hook-form';
import { StepType } from '../../../model/steps/index.ts';
import { FormField } from '../../kit/form-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { Help } from '../forms/form-section.tsx';
import { PatternOrVariableInput } from '../forms/pattern-or-variable-input.tsx';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';

interface ActionInputFieldsProps {
  stepType: string;
  /** The element hides what is typed into it. */
  isSecret?: boolean;
  /** The element takes more than one line. */
  hasLines?: boolean;
}

/** What the action needs besides its element; most need nothing. */
export function ActionInputFields({ stepType, isSecret = false, hasLines = true }: ActionInputFieldsProps) {
  const text = useText('trainer');
  const { control, setValue } = useFormContext();
  const values = useWatch({ control });
  const variables = useVariablesOfStep();
  const isRelease = stepType === StepType.RELEASE;
  if (stepType === StepType.ENTER_TEXT) {
    return (
      <PatternOrVariableInput
        autoFocus
        hasLines={hasLines}
        label={text('find.one.text')}
        formValues={values}
        change={(field, value) =>
          setValue(field, value, { shouldDirty: field !== 'preview', shouldValidate: field === 'variable' })
        }
        {...variables}
        isSecret={isSecret}
      />
    );
  }
  if (!isRelease && stepType !== StepType.CLICK_HOLD) return null;
  return (
    <>
      <FormField _component="checkbox" name="isHtml5">
        {text('find.one.html5')} <Help>{text('find.one.html5.help')}</Help>
      </FormField>
      {isRelease && !values.isHtml5 && (
        <FormField name="releaseSteps" type="number" min={1} label={text('find.one.release.steps')} />
      )}
    </>
  );
}
