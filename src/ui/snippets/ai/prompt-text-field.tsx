import { type KeyboardEvent, useState } from 'react';
import { TextField, type TextFieldProps } from '../../kit/text-field.tsx';

export interface PromptTextFieldProps extends Omit<TextFieldProps, 'onChange' | 'value'> {
  value?: string | undefined;
  onChange?: ((value: string) => void) | undefined;
}

/** Grows with what is written. Enter is for its owner; with Alt it begins a new line. */
export function PromptTextField({
  value = '',
  onChange,
  onKeyDown,
  inputProps,
  ...field
}: PromptTextFieldProps) {
  const [text, setText] = useState(value);
  const [given, setGiven] = useState(value);
  if (value !== given) {
    setGiven(value);
    setText(value);
  }
  return (
    <TextField
      {...field}
      multiline
      maxRows={8}
      value={text}
      inputProps={{ ...inputProps, style: { resize: 'none', ...(inputProps?.style as object) } }}
      onChange={event => {
        setText(event.target.value);
        onChange?.(event.target.value);
      }}
      onKeyDown={(event: KeyboardEvent<HTMLInputElement | HTMLTextAreaElement>) => {
        // This Enter chooses what a Japanese word is written with.
        if (event.nativeEvent.isComposing) return;
        if (event.key !== 'Enter' || !event.altKey) return onKeyDown?.(event);
        event.preventDefault();
        setText(`${text}\n`);
      }}
    />
  );
}
