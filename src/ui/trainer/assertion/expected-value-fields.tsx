import { FormField } from '../../kit/form-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { PatternField } from '../forms/pattern-field.tsx';
import { VariableField } from '../forms/variable-field.tsx';
import { handleVariableSelected, updateAssertionTarget } from './assertion-changes.ts';
import { comparatorOf } from './assertion-values.ts';
import type { AssertionFieldsetProps } from './comparison-fields.tsx';

const ofNumbers = ['greater_than', 'greater_than_or_equals', 'less_than', 'less_than_or_equals'];

/** What the target is compared with: a text, or what a variable holds then. */
export function ExpectedValueFields({ values, inputs, change }: AssertionFieldsetProps) {
  const text = useText('trainer');
  const isOnVariable = inputs.selectionType === 'variable';
  const radio = (target: 'element' | 'variable', label: string) => (
    <FormField
      _component="radio"
      name="assertionTarget"
      value={target}
      _handleChange={() => change(updateAssertionTarget(values, target))}
    >
      {text(label)}
    </FormField>
  );
  return (
    <fieldset className={fields.group}>
      <legend className={fields.label}>{text('assertion.expected')}</legend>
      {!isOnVariable && (
        <div className={fields.choices}>
          {radio('element', 'trainer.find.enter.string')}
          {radio('variable', 'trainer.find.enter.variable')}
        </div>
      )}
      {!isOnVariable && values.assertionTarget === 'variable' ? (
        <VariableField
          name="variable"
          ariaLabel={text('trainer.find.enter.variable')}
          onChange={variable => change(handleVariableSelected(variable))}
        />
      ) : (
        <PatternField name="expectedValue" ariaLabel={text('assertion.expected')} autoFocus />
      )}
      {!ofNumbers.includes(comparatorOf(values)) && (
        <FormField _component="checkbox" name="caseInsensitive">
          {text('assertion.case')}
        </FormField>
      )}
    </fieldset>
  );
}
