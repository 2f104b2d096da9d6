import { type ChangeEvent, type ComponentType, type FocusEvent, type KeyboardEvent, useState } from 'react';
import { useController } from 'react-hook-form';
import { PopoutTextArea } from './popout-text-area.tsx';
import { TextField, type TextFieldProps } from './text-field.tsx';

type Field = HTMLInputElement | HTMLTextAreaElement;

interface EditableTextFieldProps extends Omit<TextFieldProps, 'value' | 'ref'> {
  name: string;
  /** The form's value without it. */
  initialValue?: unknown;
  /** The form puts the cursor into it when it is wrong. */
  asField?: boolean;
  component?: ComponentType<TextFieldProps>;
  allowLineBreaks?: boolean;
  /** Opens a larger editor over the field. */
  editInPopper?: boolean;
  /** The form hears of every letter, not only when the field is left. */
  handleChangeEnabled?: boolean;
}

const toText = (value: unknown): string =>
  value === null || value === undefined
    ? ''
    : typeof value === 'object'
      ? JSON.stringify(value)
      : String(value);

/** A field of a form that keeps what is typed to itself until it is left or the form is submitted. */
export function EditableTextField({
  name,
  initialValue,
  asField = true,
  component: Input = TextField,
  allowLineBreaks = true,
  editInPopper = false,
  handleChangeEnabled = false,
  onChange,
  onBlur,
  onKeyDown,
  ariaLabel,
  fullWidth = false,
  ...input
}: EditableTextFieldProps) {
  const { field } = useController({ name });
  const source = toText(initialValue ?? field.value);
  const [text, setText] = useState(source);
  const [given, setGiven] = useState(source);
  const [isFocused, setFocused] = useState(false);
  if (source !== given) {
    setGiven(source);
    setText(source);
  }

  const handleChange = (event: ChangeEvent<Field>) => {
    const { inputType } = event.nativeEvent as InputEvent;
    if (!allowLineBreaks && /^insert(LineBreak|Paragraph)$/.test(inputType ?? '')) return;
    const typed = event.target.value;
    const next = allowLineBreaks ? typed : typed.replace(/[\r\n]+/g, ' ');
    setText(next);
    if (onChange) onChange(event);
    else if (handleChangeEnabled) field.onChange(next);
  };
  const handleBlur = (event: FocusEvent<Field>) => {
    setFocused(false);
    field.onChange(text);
    if (onBlur) onBlur(event);
    else field.onBlur();
  };
  const handleKey = (event: KeyboardEvent<Field>) => {
    // Enter submits the form from inside the field, before it is left.
    const submits = event.key === 'Enter' && !event.nativeEvent.isComposing;
    if (submits && event.currentTarget instanceof HTMLInputElement) field.onChange(text);
    onKeyDown?.(event);
  };

  const shown = (
    <Input
      {...input}
      {...{ name, ariaLabel, fullWidth }}
      ref={asField ? field.ref : undefined}
      value={editInPopper ? text.replace(/\s*[\r\n]+\s*/g, ' ') : text}
      onFocus={() => setFocused(true)}
      {...(editInPopper
        ? { inputProps: { ...input.inputProps, readOnly: true, tabIndex: isFocused ? -1 : 0 } }
        : { onChange: handleChange, onBlur: handleBlur, onKeyDown: handleKey })}
    />
  );
  if (!editInPopper) return shown;
  return (
    <PopoutTextArea
      open={isFocused}
      initialValue={text}
      initialWidth={fullWidth ? 400 : 200}
      ariaLabel={ariaLabel && `${ariaLabel}.editor`}
      onChange={handleChange}
      onBlur={handleBlur}
    >
      {shown}
    </PopoutTextArea>
  );
}
