import { useState } from 'react';
import { classNames } from '../../../kit/attributes.ts';
import { PopoutTextArea } from '../../../kit/popout-text-area.tsx';
import styles from './variables.module.css';

interface LateCellProps {
  disabled?: boolean;
  value: string;
  onWrite: (value: string) => void;
  ariaLabel: string;
  placeholder?: string | undefined;
}

/** A name: what hangs on it hears of it when it is complete. */
export const NameCell = ({ onWrite, ...cell }: LateCellProps) => (
  <LineCell {...cell} type="text" onWrite={name => onWrite(name.trim())} />
);

function LineCell({ value, onWrite, ariaLabel, ...input }: LateCellProps & { type: 'text' | 'password' }) {
  const [typed, setTyped] = useTyped(value);
  const write = () => typed !== value && onWrite(typed);
  return (
    <input
      {...input}
      className={styles.cell}
      value={typed}
      aria-label={ariaLabel}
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
  isSecret?: boolean;
}

/** What nobody in the room should read stays in its cell. */
export const ValueCell = ({ isSecret = false, fallback = '', value, ...cell }: ValueCellProps) =>
  isSecret ? (
    <LineCell {...cell} type="password" value={value || fallback} />
  ) : (
    <LongCell {...cell} {...{ value, fallback }} />
  );

/** A value, which may be long: it is edited in a larger field over the cell. */
function LongCell({
  value,
  fallback = '',
  onWrite,
  ariaLabel,
  placeholder,
  disabled = false,
}: Omit<ValueCellProps, 'isSecret'>) {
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
