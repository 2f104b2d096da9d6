import type { ReactNode } from 'react';
import { useController } from 'react-hook-form';
import { FieldError, useErrorText } from '../../kit/form.tsx';
import { SelectInput } from '../../kit/select-input.tsx';
import type { SelectOption } from '../../kit/types.ts';

interface ValueSelectProps {
  name: string;
  label?: ReactNode;
  options: readonly SelectOption[];
  disabled?: boolean;
  /** Hears what is chosen, after the form has it. */
  onChange?: ((option: SelectOption) => void) | undefined;
}

/** A choice of which the form keeps the value alone. */
export function ValueSelect({ name, options, onChange, ...select }: ValueSelectProps) {
  const { field } = useController({ name });
  return (
    <div>
      <SelectInput
        {...select}
        name={name}
        options={options}
        value={options.find(({ value }) => value === field.value)}
        error={useErrorText(name) !== undefined}
        ref={field.ref}
        onBlur={field.onBlur}
        onChange={option => {
          field.onChange(option.value);
          onChange?.(option);
        }}
      />
      <FieldError name={name} />
    </div>
  );
}
