/*
 * Two on/off inputs that give their callers a boolean in place of a change event. The checkbox
 * keeps no state and shows what it is passed. The switch remembers its own position, and takes
 * over a `checked` from its owner when that value changes.
 */
import { type InputHTMLAttributes, type Ref, useId, useState } from 'react';
import { classNames } from './attributes.ts';
import styles from './toggles.module.css';
import type { ToggleSwitchProps } from './types.ts';

interface CheckboxInputProps
  extends Omit<InputHTMLAttributes<HTMLInputElement>, 'onChange' | 'size' | 'type'> {
  ariaLabel?: string;
  onChange?: (checked: boolean) => void;
  size?: 'small' | 'medium';
  /** Some of what it stands for is chosen. */
  indeterminate?: boolean;
  ref?: Ref<HTMLInputElement>;
}

export function CheckboxInput({
  ariaLabel,
  onChange,
  size = 'small',
  indeterminate = false,
  className,
  ref,
  ...input
}: CheckboxInputProps) {
  return (
    <input
      {...input}
      type="checkbox"
      aria-label={ariaLabel ?? input['aria-label']}
      className={classNames(styles.checkbox, size === 'medium' && styles.medium, className)}
      onChange={event => onChange?.(event.target.checked)}
      ref={element => {
        // HTML has no attribute for this state, so it is set on the element. The ref function is
        // new on each render, so React runs it again and the box follows the prop.
        if (element) element.indeterminate = indeterminate;
        if (typeof ref === 'function') ref(element);
        else if (ref) ref.current = element;
      }}
    />
  );
}

export function ToggleSwitch({
  label,
  checked,
  initialToggleState = false,
  onChange,
  color = 'primary',
  type = 'checkbox',
  ariaLabel,
  className,
  ...input
}: ToggleSwitchProps) {
  const [on, setOn] = useState(checked ?? initialToggleState);
  // The `checked` seen last, to tell a new word from the owner from a mere render. If it goes from
  // true to false, both states are set during render, and React renders again at once with the two
  // equal.
  const [given, setGiven] = useState(checked);
  if (checked !== given) {
    // What the owner says wins over what was toggled before.
    setGiven(checked);
    // An owner that stops giving a value leaves the switch where it is.
    if (checked !== undefined) setOn(checked);
  }
  const ownId = useId();
  const control = (
    <input
      {...input}
      type={type}
      role="switch"
      id={ownId}
      checked={on}
      aria-checked={on}
      aria-label={ariaLabel}
      className={classNames(styles.switch, styles[color])}
      onChange={event => {
        setOn(event.target.checked);
        onChange?.(event.target.checked);
      }}
    />
  );
  if (!label) return control;
  return (
    <label htmlFor={ownId} className={classNames(styles.labelled, className)}>
      {control}
      <span>{label}</span>
    </label>
  );
}
