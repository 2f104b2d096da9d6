import { useEffect } from 'react';
import { useFormContext, useWatch } from 'react-hook-form';
import { generateVisiblePreview, mentionsConcealed } from '../../../model/page/template/index.ts';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { Help } from '../forms/form-section.tsx';
import { HelpDocsLink } from '../forms/help-docs-link.tsx';
import { PatternField } from '../forms/pattern-field.tsx';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';
import { CurrentValuePreview } from './current-value-preview.tsx';
import { type VariableValues, valueOfPattern } from './variable-values.ts';

const EXAMPLE = 'user+{{alphaLower:6}}@example.com';

/** A text that is another one in every run, or that is made of other variables. */
export function GeneratedSection() {
  const text = useText('trainer');
  const { control, setValue } = useFormContext<VariableValues>();
  const pattern = useWatch({ control, name: 'pattern' });
  const { usableVariablesAsMap: variables } = useVariablesOfStep();
  // biome-ignore lint/correctness/useExhaustiveDependencies: random parts stay as they are until the pattern changes
  useEffect(() => setValue('value', valueOfPattern(pattern, variables)), [pattern]);

  const isSecret = mentionsConcealed(pattern, variables);
  return (
    <div className={fields.group}>
      <p className={fields.help}>
        {text('trainer.variable.set.string.description')} <HelpDocsLink slug="valid-expressions" />
      </p>
      <PatternField
        hasLines
        name="pattern"
        minRows={2}
        label={
          <>
            {text('trainer.variable.set.property.label')}{' '}
            <Help>{text('variable.pattern.help', { example: '{{alphaLower:6}}' })}</Help>
          </>
        }
        placeholder={EXAMPLE}
      />
      <CurrentValuePreview shown={isSecret ? generateVisiblePreview(pattern, variables) : undefined} />
    </div>
  );
}
