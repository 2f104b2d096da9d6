import type { ReactNode } from 'react';
import { useController } from 'react-hook-form';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import { FieldError, useErrorText } from '../../kit/form.tsx';
import { useVariablesOfStep } from './variables-of-step.tsx';

interface VariableFieldProps {
  name: string;
  label?: ReactNode;
  ariaLabel?: string;
  autoFocus?: boolean;
  onChange?: (variable: VariableRecord) => void;
}

/** One of the variables that the step can use; the form keeps its whole record. */
export function VariableField({ name, onChange, ...select }: VariableFieldProps) {
  const { usableVariablesAsList } = useVariablesOfStep();
  const { field } = useController({ name });
  const isInvalid = useErrorText(name) !== undefined;
  return (
    <div>
      <AutocompleteSelect<VariableRecord>
        {...select}
        disableClearable
        options={usableVariablesAsList}
        getOptionLabel={variable => variable.humanizedName ?? variable.name}
        getOptionSelected={(option, chosen) => option.name === chosen.name}
        initialValue={field.value ?? null}
        error={isInvalid}
        ref={field.ref}
        onBlur={field.onBlur}
        onChange={chosen => {
          // As an event: the form would take the "target" of a bare record for the field's own.
          field.onChange({ target: { value: chosen } });
          onChange?.(chosen as VariableRecord);
        }}
      />
      <FieldError name={name} />
    </div>
  );
}
