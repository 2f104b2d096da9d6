import { type ComponentProps, type Ref, useId, useLayoutEffect, useRef } from 'react';
import { classNames } from '../kit/attributes.ts';
import type { SuggestionInputProps } from '../kit/suggestions/suggestion-input.tsx';
import type { TextFieldProps } from '../kit/text-field.tsx';
import styles from './reference-input.module.css';
import { splitAtReferences } from './split-at-references.ts';
import { VariableAutocomplete, VariableContext } from './variable-autocomplete.tsx';

interface ReferenceInputProps {
  value: string;
  /** With every letter. */
  onChange: (value: string) => void;
  onFocus?: () => void;
  onBlur?: (value: string) => void;
  /** Of the keys that choose no variable. */
  onKeyDown?: SuggestionInputProps['onKeyDown'];
  label?: string;
  ariaLabel?: string | undefined;
  placeholder?: string | undefined;
  disabled?: boolean;
  autoFocus?: boolean;
  /** For a cell of a table: no border until it is used. */
  quiet?: boolean;
  /** False: the names of variables are not offered. */
  offersVariables?: boolean;
  id?: string;
  className?: string | undefined;
}

/** One line of text in which references to variables stand out and are completed. */
export function ReferenceInput({
  value,
  quiet = false,
  offersVariables = true,
  label,
  id,
  className,
  ...input
}: ReferenceInputProps) {
  const ownId = useId();
  const Input = offersVariables ? VariableAutocomplete : PlainInput;
  const field = (
    <Input
      {...input}
      id={id ?? ownId}
      initialValue={value}
      renderInput={props => <MarkedInput {...props} className={quiet ? styles.quiet : undefined} />}
    />
  );
  if (!label) return field;
  return (
    <div className={className}>
      <label htmlFor={id ?? ownId} className={styles.label}>
        {label}
      </label>
      {field}
    </div>
  );
}

const noNames: readonly string[] = [];
const PlainInput = (props: ComponentProps<typeof VariableAutocomplete>) => (
  <VariableContext value={noNames}>
    <VariableAutocomplete {...props} />
  </VariableContext>
);

function MarkedInput({ value, ariaLabel, inputProps, className, ref, ...field }: TextFieldProps) {
  const input = useRef<HTMLInputElement>(null);
  const marks = useRef<HTMLSpanElement>(null);
  const follow = () => {
    if (marks.current && input.current) marks.current.scrollLeft = input.current.scrollLeft;
  };
  const { placeholder, disabled, autoFocus, id, name, onChange, onFocus, onBlur, onKeyDown } = field;
  const pieces = splitAtReferences(String(value ?? ''));
  const hasMarks = pieces.some(piece => piece.name);
  useLayoutEffect(() => {
    if (hasMarks) follow();
  });
  return (
    <span className={classNames(styles.around, className)}>
      <span ref={marks} aria-hidden className={styles.marks}>
        {hasMarks &&
          // biome-ignore lint/suspicious/noArrayIndexKey: a piece is known by its place
          pieces.map((piece, index) => (piece.name ? <mark key={index}>{piece.text}</mark> : piece.text))}
      </span>
      <input
        {...{ id, name, placeholder, disabled, onChange, onFocus, onBlur, onKeyDown }}
        {...inputProps}
        // biome-ignore lint/a11y/noAutofocus: where a form is opened to type in just this field
        autoFocus={autoFocus}
        ref={element => {
          input.current = element;
          passOn(ref, element);
        }}
        value={value}
        aria-label={ariaLabel}
        spellCheck={false}
        className={styles.input}
        onScroll={follow}
      />
    </span>
  );
}

function passOn(ref: Ref<unknown> | undefined, element: HTMLInputElement | null): void {
  if (typeof ref === 'function') ref(element);
  else if (ref) ref.current = element;
}
