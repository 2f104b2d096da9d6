/*
 * Draws a fieldset of radio inputs bound to one react-hook-form field. The chosen value, the
 * change and blur handlers and the touched state come from `useController`, while `useErrorText`
 * supplies the message for the same name. Whether that message is shown is decided here, and it
 * then takes the place of the helper text in a single note below the choices.
 */
import { type InputHTMLAttributes, type ReactNode, useId } from 'react';
import { useController, useFormContext } from 'react-hook-form';
import { classNames } from './attributes.ts';
import styles from './form.module.css';
import { FieldNote, useErrorText } from './form.tsx';

/**
 * The remaining input attributes are spread before the group's own, so an option can bring
 * `disabled`, but not its own `name`, `checked` or `onChange`. `value` is also the React key and
 * has to be unique within the group.
 */
interface RadioOption extends Omit<InputHTMLAttributes<HTMLInputElement>, 'value'> {
  value: string;
  label: ReactNode;
}

interface RadioGroupFieldProps {
  name: string;
  label: ReactNode;
  options: readonly RadioOption[];
  required?: boolean;
  /** Under the choices, unless there is an error. */
  helperText?: ReactNode;
  /** The error also counts where nobody has been at the field yet, once the form was submitted. */
  showErrorAfterSubmit?: boolean;
  variant?: 'plain' | 'outlined';
}

/** One of a few choices, all of them in sight. */
export function RadioGroupField({
  name,
  label,
  options,
  required = false,
  helperText,
  showErrorAfterSubmit = false,
  variant = 'plain',
}: RadioGroupFieldProps) {
  // No `control` is passed, so a form provider has to stand above this component.
  const { field, fieldState } = useController({ name });
  const { isSubmitted } = useFormContext().formState;
  const message = useErrorText(name);
  // With `showErrorAfterSubmit` off, an untouched group keeps its helper text even after a failed
  // submit; with it on, the message replaces that text.
  const error = fieldState.isTouched || (showErrorAfterSubmit && isSubmitted) ? message : undefined;
  const id = useId();
  return (
    <fieldset
      className={classNames(
        styles.radios,
        variant === 'outlined' && styles.outlined,
        error && styles.invalid,
      )}
      aria-describedby={error || helperText ? id : undefined}
    >
      <legend>
        {label}
        {required && variant === 'outlined' && ' *'}
      </legend>
      {options.map(({ value, label, ...radio }, at) => (
        <label key={value} className={styles.choice}>
          <input
            {...radio}
            type="radio"
            name={name}
            className={styles.radio}
            value={value}
            required={required}
            checked={field.value === value}
            ref={at === 0 ? field.ref : undefined}
            onChange={() => field.onChange(value)}
            onBlur={field.onBlur}
          />
          <span>{label}</span>
        </label>
      ))}
      {(error || helperText) && (
        <FieldNote kind={error ? 'error' : 'help'} id={id}>
          {error ?? helperText}
        </FieldNote>
      )}
    </fieldset>
  );
}
