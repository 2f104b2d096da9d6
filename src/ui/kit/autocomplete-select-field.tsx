/*
 * Binds the autocomplete select to a field of react-hook-form. The form keeps what
 * `getOptionValue` makes of an option, so on the way in the option with that value is looked up,
 * and on the way out the chosen option is turned into its value again.
 */
import type { HTMLAttributes } from 'react';
import { type ControllerRenderProps, get, type UseFormReturn } from 'react-hook-form';
import { AutocompleteSelect, type AutocompleteSelectProps } from './autocomplete-select.tsx';
import { useErrorText } from './form.tsx';

interface AutocompleteSelectFieldProps<Option>
  extends Omit<AutocompleteSelectProps<Option>, 'onChange' | 'multiple' | 'initialValue'> {
  /** What `useController` gives. */
  field: Pick<ControllerRenderProps, 'name' | 'value'> & Partial<Pick<ControllerRenderProps, 'ref'>>;
  form: UseFormReturn;
  /** What the form keeps of an option. */
  getOptionValue?: (option: Option) => unknown;
  /** Settings of the element around the select. */
  formControl?: HTMLAttributes<HTMLDivElement>;
  onChange?: (option: Option | null) => void;
}

/**
 * An option with nothing in `value` stands for itself: `{ value: 0 }` gives 0, and 'a' gives 'a'.
 */
const ownValue = (option: unknown): unknown => (option as { value?: unknown } | null)?.value ?? option;

/** A choice from a list by typing, bound to a form. */
export function AutocompleteSelectField<Option>({
  field,
  form,
  getOptionValue = ownValue,
  formControl,
  onChange,
  options,
  disabled,
  helperText,
  ...select
}: AutocompleteSelectFieldProps<Option>) {
  const { name, value, ref } = field;
  const { touchedFields, isSubmitting } = form.formState;
  const message = useErrorText(name, form);
  // An untouched field shows the plain helper text. A choice sets `shouldTouch`, so from then on
  // an error is shown.
  const error = get(touchedFields, name) ? message : undefined;
  return (
    <div {...formControl}>
      <AutocompleteSelect
        getOptionSelected={option => getOptionValue(option) === value}
        {...select}
        {...(ref && { ref })}
        options={options}
        initialValue={options.find(option => getOptionValue(option) === value) ?? null}
        disabled={disabled ?? isSubmitting}
        error={error !== undefined}
        helperText={error ?? helperText}
        onChange={chosen => {
          // `multiple` is left out of the props, so this is one option or null, not a list.
          const option = chosen as Option | null;
          onChange?.(option);
          form.setValue(name, option === null ? null : getOptionValue(option), {
            shouldValidate: true,
            shouldTouch: true,
            shouldDirty: true,
          });
        }}
      />
    </div>
  );
}
