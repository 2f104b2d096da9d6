import { FormField } from '../../kit/form-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { PatternField } from '../forms/pattern-field.tsx';
import { TextOrVariable } from '../forms/text-or-variable.tsx';
import { VariableField } from '../forms/variable-field.tsx';
import { handleVariableSelected, updateAssertionTarget } from './assertion-changes.ts';
import { comparatorOf } from './assertion-values.ts';
import type { AssertionFieldsetProps } from './comparison-fields.tsx';

const ofNumbers = ['greater_than', 'greater_than_or_equals', 'less_than', 'less_than_or_equals'];

/** What the target is compared with: a text, or what a variable holds then. */
export function ExpectedValueFields({ values, inputs, change }: AssertionFieldsetProps) {
  const text = useText('trainer');
  const isOnVariable = inputs.selectionType === 'variable';
  const isVariable = !isOnVariable && values.assertionTarget === 'variable';
  return (
    <fieldset className={fields.group}>
      <legend className={fields.label}>{text('assertion.expected')}</legend>
      <div>
        {isVariable ? (
          <VariableField
            name="variable"
            ariaLabel={text('assertion.against.variable')}
            onChange={variable => change(handleVariableSelected(variable))}
          />
        ) : (
          <PatternField name="expectedValue" ariaLabel={text('assertion.expected')} autoFocus />
        )}
        {!isOnVariable && (
          <TextOrVariable
            isVariable={isVariable}
            onChange={isWanted => {
              const assertionTarget = isWanted ? 'variable' : 'element';
              change({ assertionTarget, ...updateAssertionTarget(values, assertionTarget) });
            }}
          />
        )}
      </div>
      {!ofNumbers.includes(comparatorOf(values)) && (
        <FormField _component="checkbox" name="caseInsensitive">
          {text('assertion.case')}
        </FormField>
      )}
    </fieldset>
  );
}
