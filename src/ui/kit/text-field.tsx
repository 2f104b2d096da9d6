/*
 * Puts a smaller set of props in front of MUI's text field. The props that MUI wants in
 * `slotProps` or under another name are picked out one by one; the rest pass through `given`,
 * which drops whatever is undefined, and go on under their own names. The component keeps no
 * state, so the value lives with the caller or, with `defaultValue`, in the input.
 */
import { TextField as MuiTextField } from '@mui/material';
import type { ChangeEvent, CSSProperties, FocusEvent, KeyboardEvent, ReactNode, Ref } from 'react';

/**
 * With `multiline` MUI renders a textarea instead of an input, so handlers and refs have to accept
 * both.
 */
type Field = HTMLInputElement | HTMLTextAreaElement;

export interface TextFieldProps {
  value?: string | number | undefined;
  defaultValue?: string | undefined;
  name?: string | undefined;
  id?: string | undefined;
  type?: string | undefined;
  label?: ReactNode;
  ariaLabel?: string | undefined;
  placeholder?: string | undefined;
  helperText?: ReactNode;
  error?: boolean | undefined;
  disabled?: boolean | undefined;
  required?: boolean | undefined;
  autoFocus?: boolean | undefined;
  fullWidth?: boolean | undefined;
  /** Grows with its text, from `minRows` to `maxRows`. */
  multiline?: boolean | undefined;
  rows?: number | undefined;
  minRows?: number | undefined;
  maxRows?: number | undefined;
  startAdornment?: ReactNode;
  endAdornment?: ReactNode;
  /** Attributes of the input element itself. */
  inputProps?: Record<string, unknown> | undefined;
  className?: string | undefined;
  style?: CSSProperties | undefined;
  onChange?: ((event: ChangeEvent<Field>) => void) | undefined;
  onFocus?: ((event: FocusEvent<Field>) => void) | undefined;
  onBlur?: ((event: FocusEvent<Field>) => void) | undefined;
  onKeyDown?: ((event: KeyboardEvent<Field>) => void) | undefined;
  /** The input element. */
  ref?: Ref<Field> | Ref<HTMLInputElement> | Ref<HTMLTextAreaElement> | undefined;
}

export function TextField({
  ariaLabel,
  startAdornment,
  endAdornment,
  inputProps,
  fullWidth = true,
  ref,
  onKeyDown,
  ...field
}: TextFieldProps) {
  // Order matters in `htmlInput`: `inputProps` is spread last, so an `autoComplete` or `onKeyDown`
  // given there replaces the one set before it.
  return (
    <MuiTextField
      {...given(field)}
      fullWidth={fullWidth}
      inputRef={ref}
      slotProps={{
        input: { startAdornment, endAdornment },
        // The browser would offer what was typed into fields of other tests.
        htmlInput: { autoComplete: 'off', ...given({ 'aria-label': ariaLabel, onKeyDown }), ...inputProps },
      }}
    />
  );
}

/** MUI takes an undefined value for a value. */
const given = <Props extends object>(props: Props) =>
  Object.fromEntries(Object.entries(props).filter(([, value]) => value !== undefined)) as {
    /**
     * `Object.fromEntries` forgets which names it was given; this type brings them back and takes
     * undefined out of their values.
     */
    [Name in keyof Props]: Exclude<Props[Name], undefined>;
  };
