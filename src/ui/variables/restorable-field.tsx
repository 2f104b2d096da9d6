/*
 * Puts a button for restoring under a variable field and shows it while there is something to go
 * back from. What is typed comes here first, which decides about the button, and then goes on to
 * the caller. The restoring itself is left to the caller's onRestore.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { TextButton } from '../kit/buttons.tsx';
import { useText } from '../shell/texts/use-text.ts';
import {
  VariableAutocompleteField,
  type VariableAutocompleteFieldProps,
} from './variable-autocomplete-field.tsx';

interface RestorableFieldProps extends Omit<VariableAutocompleteFieldProps, 'label'> {
  isSubmitting?: boolean;
  /** Text of the button. */
  label?: ReactNode;
  onRestore: () => void;
}

/** The value of a variable, and a way back to its default. */
export function RestorableField({
  initialValue,
  disabled = false,
  isSubmitting = false,
  label,
  onChange,
  onRestore,
  ...field
}: RestorableFieldProps) {
  const text = useText('variables');
  const [canRestore, setCanRestore] = useState(false);
  // Runs after the first render as well, so a field that starts with a value gets its button. A
  // later change of either one overrules what typing had decided.
  useEffect(() => setCanRestore(!!initialValue && !disabled), [initialValue, disabled]);
  return (
    <div style={{ display: 'flex', flexDirection: 'column' }}>
      <VariableAutocompleteField
        {...field}
        initialValue={initialValue}
        disabled={disabled}
        onChange={value => {
          // Typing "a" shows the button, emptying the field hides it.
          setCanRestore(value !== '');
          onChange?.(value);
        }}
      />
      {canRestore && (
        <TextButton
          size="small"
          label={label ?? text('restore.default.button')}
          disabled={isSubmitting}
          onClick={() => {
            setCanRestore(false);
            onRestore();
          }}
        />
      )}
    </div>
  );
}
