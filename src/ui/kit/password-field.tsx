import { type ComponentType, useState } from 'react';
import { useText } from '../shell/texts/use-text.ts';
import { IconButton } from './buttons.tsx';
import { TextField, type TextFieldProps } from './text-field.tsx';

interface PasswordFieldProps extends TextFieldProps {
  /** Draws the field itself. */
  component?: ComponentType<TextFieldProps>;
}

/** A text that nobody else in the room should read, unless its owner wants to see it. */
export function PasswordField({ component: Input = TextField, inputProps, ...field }: PasswordFieldProps) {
  const text = useText('common');
  const [isShown, setShown] = useState(false);
  // For assistive technology a hidden text is never a box with a list, whatever it offers.
  const { role: _, 'aria-expanded': __, ...hidden } = inputProps ?? {};
  return (
    <Input
      {...field}
      type={isShown ? 'text' : 'password'}
      inputProps={isShown ? inputProps : hidden}
      endAdornment={
        <IconButton
          size="sm"
          iconName={isShown ? 'visibility' : 'visibility_off'}
          ariaLabel={text('password.toggle')}
          pressed={isShown}
          // The keyboard stays in the field.
          onMouseDown={event => event.preventDefault()}
          onClick={() => setShown(!isShown)}
        />
      }
    />
  );
}
