import type { ComponentType } from 'react';
import { useController } from 'react-hook-form';
import { TextField, type TextFieldProps } from '../kit/text-field.tsx';
import { VariableAutocomplete } from './variable-autocomplete.tsx';

export interface VariableAutocompleteFieldProps
  extends Omit<TextFieldProps, 'value' | 'onChange' | 'onBlur' | 'ref'> {
  name: string;
  /** The form puts the cursor into it when it is wrong. */
  asField?: boolean;
  component?: ComponentType<TextFieldProps>;
  /** The form hears of every letter, not only when the field is left. */
  handleChangeEnabled?: boolean;
  initialValue?: unknown;
  onBlur?: ((value: string) => void) | undefined;
  onChange?: ((value: string) => void) | undefined;
}

/** A field of the enclosing form whose text may refer to variables. */
export function VariableAutocompleteField({
  name,
  asField = true,
  component: Input = TextField,
  handleChangeEnabled = false,
  initialValue,
  disabled,
  onBlur,
  onChange,
  onKeyDown,
  ...input
}: VariableAutocompleteFieldProps) {
  const { field, formState } = useController({ name });
  return (
    <VariableAutocomplete
      {...input}
      name={name}
      ref={asField ? field.ref : undefined}
      renderInput={props => <Input {...props} />}
      initialValue={String(initialValue ?? field.value ?? '')}
      disabled={disabled ?? formState.isSubmitting}
      onChange={value => {
        if (onChange) onChange(value);
        else if (handleChangeEnabled) field.onChange(value);
      }}
      onBlur={value => {
        field.onChange(value);
        field.onBlur();
        onBlur?.(value);
      }}
      onKeyDown={event => {
        // Enter submits the form from inside the field, before it is left.
        const submits = event.key === 'Enter' && !event.nativeEvent.isComposing;
        if (submits && event.currentTarget instanceof HTMLInputElement)
          field.onChange(event.currentTarget.value);
        onKeyDown?.(event);
      }}
    />
  );
}
