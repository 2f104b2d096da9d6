import { useEffect, useMemo, useRef } from 'react';
import { useWatch } from 'react-hook-form';
import { generateVisiblePreview } from '../../../model/page/template/index.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import { FieldError, useErrorText } from '../../kit/form.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import fields from './fields.module.css';
import { PatternField } from './pattern-field.tsx';
import { Readout } from './readout.tsx';
import { TextOrVariable } from './text-or-variable.tsx';

/** What the type field of the section holds. */
export const PATTERN_INPUT = 'string-pattern';
export const VARIABLE_INPUT = 'variable';

const PREVIEW = 'preview';

interface PatternOrVariableInputProps {
  /** Writes one field of the enclosing form. */
  change: (field: string, value: unknown) => void;
  formValues: object;
  label: string;
  /** What could stand in the text. */
  placeholder?: string;
  typeFieldName?: string;
  patternFieldName?: string;
  variableFieldName?: string;
  autoFocus?: boolean;
  /** Of the text; without them Enter saves. */
  hasLines?: boolean;
  usableVariablesAsList: readonly VariableRecord[];
  usableVariablesAsMap: Record<string, VariableRecord>;
  /** The text goes into a field that hides it, too. */
  isSecret?: boolean;
}

/** The user writes a text, which may refer to variables, or picks a variable; and sees what it is now. */
export function PatternOrVariableInput({
  change,
  formValues,
  label,
  placeholder = '',
  typeFieldName = 'inputType',
  patternFieldName = 'inputValue',
  variableFieldName = 'variable',
  autoFocus = false,
  hasLines = false,
  usableVariablesAsList,
  usableVariablesAsMap,
  isSecret = false,
}: PatternOrVariableInputProps) {
  const text = useText('trainer');
  const given = formValues as Record<string, unknown>;
  const isVariable = given[typeFieldName] === VARIABLE_INPUT;
  const variable = given[variableFieldName] as VariableRecord | undefined;
  const isInvalid = useErrorText(variableFieldName) !== undefined;
  const source = isVariable
    ? variable && `{{@${variable.name}}}`
    : (given[patternFieldName] as string | undefined);
  // Random parts stay as they are until the text changes.
  const preview = useMemo(
    () => generateVisiblePreview(source ?? '', usableVariablesAsMap),
    [source, usableVariablesAsMap],
  );

  const written = useRef<string>(undefined);
  useEffect(() => {
    if (preview === written.current) return;
    written.current = preview;
    change(PREVIEW, preview);
  });

  const typed = useWatch({ name: patternFieldName });

  return (
    <fieldset className={fields.group}>
      <legend className={fields.label}>{label}</legend>
      <div>
        {isVariable ? (
          <>
            <AutocompleteSelect
              disableClearable
              ariaLabel={text('assertion.against.variable')}
              options={usableVariablesAsList}
              getOptionLabel={({ humanizedName }) => humanizedName ?? ''}
              getOptionSelected={(option, chosen) => option.name === chosen.name}
              initialValue={variable ?? null}
              error={isInvalid}
              onChange={chosen => change(variableFieldName, chosen)}
            />
            <FieldError name={variableFieldName} />
          </>
        ) : (
          <PatternField
            {...{ isSecret, hasLines, autoFocus, placeholder }}
            name={patternFieldName}
            ariaLabel={label}
          />
        )}
        <TextOrVariable
          isVariable={isVariable}
          onChange={isWanted => change(typeFieldName, isWanted ? VARIABLE_INPUT : PATTERN_INPUT)}
        />
      </div>
      {/* What is typed says the rest itself. */}
      {!isSecret && preview && (isVariable || preview !== typed) && (
        <Readout label={text('trainer.find.enter.preview')} value={preview} />
      )}
    </fieldset>
  );
}
