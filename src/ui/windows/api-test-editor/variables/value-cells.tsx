import { useState } from 'react';
import { classNames } from '../../../kit/attributes.ts';
import { PopoutTextArea } from '../../../kit/popout-text-area.tsx';
import styles from './variables.module.css';

interface LateCellProps {
  value: string;
  onWrite: (value: string) => void;
  ariaLabel: string;
  placeholder?: string | undefined;
}

/** A name: what hangs on it hears of it when it is complete. */
export function NameCell({ value, onWrite, ariaLabel, placeholder }: LateCellProps) {
  const [typed, setTyped] = useTyped(value);
  const write = () => typed !== value && onWrite(typed.trim());
  return (
    <input
      className={styles.cell}
      value={typed}
      aria-label={ariaLabel}
      placeholder={placeholder}
      spellCheck={false}
      onChange={event => setTyped(event.target.value)}
      onBlur={write}
      onKeyDown={event => event.key === 'Enter' && !event.nativeEvent.isComposing && write()}
    />
  );
}

interface ValueCellProps extends LateCellProps {
  /** Stands there while there is no value. */
  fallback?: string;
  /** The row has no name yet. */
  disabled?: boolean;
  isSecret?: boolean;
}

/** A value, which may be long: it is edited in a larger field over the cell. */
export function ValueCell({
  value,
  fallback = '',
  onWrite,
  ariaLabel,
  placeholder,
  disabled = false,
  isSecret = false,
}: ValueCellProps) {
  const source = value || fallback;
  const [typed, setTyped] = useTyped(source);
  const [isFocused, setFocused] = useState(false);
  return (
    <PopoutTextArea
      open={isFocused}
      initialWidth={300}
      initialValue={typed}
      ariaLabel={`${ariaLabel}.editor`}
      onChange={event => setTyped(event.target.value)}
      onBlur={() => {
        setFocused(false);
        if (typed !== source) onWrite(typed);
      }}
    >
      <input
        readOnly
        type={isSecret ? 'password' : 'text'}
        className={classNames(styles.cell, !value && styles.fallback)}
        value={typed.replace(/\s*[\r\n]+\s*/g, ' ')}
        tabIndex={isFocused ? -1 : 0}
        aria-label={ariaLabel}
        {...{ disabled, placeholder }}
        onFocus={() => setFocused(true)}
      />
    </PopoutTextArea>
  );
}

/** What is being typed, until the value changes from outside. */
function useTyped(source: string) {
  const [typed, setTyped] = useState(source);
  const [given, setGiven] = useState(source);
  if (given !== source) {
    setGiven(source);
    setTyped(source);
  }
  return [typed, setTyped] as const;
}
