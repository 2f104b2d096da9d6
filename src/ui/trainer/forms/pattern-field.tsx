import { type KeyboardEvent, type ReactNode, useEffect } from 'react';
import { FieldError, useErrorText } from '../../kit/form.tsx';
import { submitByEnter } from '../../kit/keyboard.ts';
import { PasswordField } from '../../kit/password-field.tsx';
import { VariableAutocompleteField } from '../../variables/variable-autocomplete-field.tsx';
import fields from './fields.module.css';

interface PatternFieldProps {
  name: string;
  label?: ReactNode;
  ariaLabel?: string;
  placeholder?: string;
  autoFocus?: boolean;
  /** Lines of their own have a meaning; otherwise Enter saves, and a long text only takes more room. */
  hasLines?: boolean;
  minRows?: number;
  /** Each letter as wide as the others. */
  isCode?: boolean;
  /** Nobody else in the room should read it. */
  isSecret?: boolean;
  testId?: string;
  endAdornment?: ReactNode;
  /** In place of writing the text into the form. */
  onChange?: (value: string) => void;
}

const MAX_ROWS = 8;

/** A text that may refer to variables: after "{{@" it offers them. */
export function PatternField({
  name,
  hasLines = false,
  minRows = 1,
  isCode = false,
  isSecret = false,
  testId,
  ...field
}: PatternFieldProps) {
  const isInvalid = useErrorText(name) !== undefined;
  const { autoFocus } = field;
  // What is typed follows the text that is there.
  useEffect(() => {
    const focused = document.activeElement;
    if (autoFocus && focused instanceof HTMLTextAreaElement) {
      focused.setSelectionRange(focused.value.length, focused.value.length);
    }
  }, [autoFocus]);
  const save = (event: KeyboardEvent<HTMLInputElement | HTMLTextAreaElement>) => {
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
    event.preventDefault();
    submitByEnter(event.currentTarget.form);
  };
  return (
    <div>
      <VariableAutocompleteField
        {...field}
        name={name}
        {...(isSecret ? { component: PasswordField } : { multiline: true, minRows, maxRows: MAX_ROWS })}
        handleChangeEnabled
        error={isInvalid}
        {...(isCode && { className: fields.code })}
        inputProps={{
          'data-testid': testId,
          ...(isInvalid && { 'aria-describedby': `${name}-error` }),
        }}
        {...(!hasLines && { onKeyDown: save })}
      />
      <FieldError name={name} id={`${name}-error`} />
    </div>
  );
}
