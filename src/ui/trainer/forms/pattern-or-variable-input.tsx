import { useEffect, useRef } from 'react';
import { generateVisiblePreview } from '../../../model/page/template/index.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { Icon } from '../../kit/icon.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './pattern-or-variable-input.module.css';

/** What the type field of the section holds. */
export const PATTERN_INPUT = 'string-pattern';
export const VARIABLE_INPUT = 'variable';

const PREVIEW = 'preview';

interface PatternOrVariableInputProps {
  /** Writes one field of the enclosing form. */
  change: (field: string, value: unknown) => void;
  formValues: Record<string, any>;
  typeFieldLabel?: string;
  patternFieldLabel?: string;
  variableFieldLabel?: string;
  typeFieldName?: string;
  patternFieldName?: string;
  variableFieldName?: string;
  usableVariablesAsList: readonly VariableRecord[];
  usableVariablesAsMap: Record<string, VariableRecord>;
}

/** The user writes a text, which may refer to variables, or picks a variable; and sees what it is now. */
export function PatternOrVariableInput({
  change,
  formValues,
  typeFieldLabel,
  patternFieldLabel,
  variableFieldLabel,
  typeFieldName = 'inputType',
  patternFieldName = 'inputValue',
  variableFieldName = 'variable',
  usableVariablesAsList,
  usableVariablesAsMap,
}: PatternOrVariableInputProps) {
  const text = useText('trainer');
  const help = text('trainer.find.enter.string.tooltip', { example: '{{@user.name}}' });
  const isVariable = formValues[typeFieldName] === VARIABLE_INPUT;
  const variable: VariableRecord | undefined = formValues[variableFieldName];
  const source = isVariable ? variable && `{{@${variable.name}}}` : formValues[patternFieldName];
  const preview = generateVisiblePreview(source ?? '', usableVariablesAsMap);

  const written = useRef<string>(undefined);
  useEffect(() => {
    if (preview === written.current) return;
    written.current = preview;
    change(PREVIEW, preview);
  });

  return (
    <div className={styles.section}>
      {typeFieldLabel && <h3>{typeFieldLabel}</h3>}
      <FormField _component="radio" name={typeFieldName} value={PATTERN_INPUT}>
        {patternFieldLabel ?? (
          <>
            {text('trainer.find.enter.string')}{' '}
            <Icon name="help_outline" size="xs" ariaLabel={help} tooltip={help} />
          </>
        )}
      </FormField>
      <FormField _component="radio" name={typeFieldName} value={VARIABLE_INPUT}>
        {variableFieldLabel ?? text('trainer.find.enter.variable')}
      </FormField>
      {isVariable ? (
        <AutocompleteSelect
          disableClearable
          ariaLabel={text('trainer.find.enter.variable')}
          options={usableVariablesAsList}
          getOptionLabel={({ humanizedName }) => humanizedName ?? ''}
          getOptionSelected={(option, chosen) => option.name === chosen.name}
          initialValue={variable ?? null}
          onChange={chosen => change(variableFieldName, chosen)}
        />
      ) : (
        <FormField
          _component="textarea"
          name={patternFieldName}
          ariaLabel={patternFieldLabel ?? text('trainer.find.enter.string')}
        />
      )}
      <FormField _component="textarea" disabled name={PREVIEW} label={text('trainer.find.enter.preview')} />
    </div>
  );
}
