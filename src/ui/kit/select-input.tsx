/*
 * Wraps the MUI `Select` so that options can carry values of any type. The select itself only
 * handles places in `options`: the current value is turned into an index by `isSame`, and a chosen
 * index is turned back into the whole option for `onChange`. The text on display is drawn
 * separately by `renderValue`, which lets it show a label that is not in the list.
 */
import { InputLabel, MenuItem, Select } from '@mui/material';
import { type ReactNode, type Ref, useId } from 'react';
import { classNames } from './attributes.ts';
import { Icon } from './icon.tsx';
import styles from './select-input.module.css';
import type { SelectOption } from './types.ts';

interface SelectInputProps<Value> {
  options: readonly SelectOption<Value>[];
  /** The chosen option; one that is no longer offered still shows its label. */
  value: SelectOption<Value> | null | undefined;
  /**
   * Receives the whole option, not just its `value`.
   */
  onChange: (option: SelectOption<Value>) => void;
  onBlur?: () => void;
  label?: ReactNode;
  ariaLabel?: string | undefined;
  placeholder?: string | undefined;
  disabled?: boolean | undefined;
  autoFocus?: boolean | undefined;
  error?: boolean | undefined;
  /** As wide as what is chosen. */
  autosize?: boolean | undefined;
  name?: string | undefined;
  id?: string | undefined;
  className?: string | undefined;
  /**
   * Spread onto the `Select` after `onChange`, `value` and the other props above it, so an equal
   * key in here would replace them.
   */
  data?: Record<string, string>;
  /** The form puts the keyboard into it when it is wrong. */
  ref?: Ref<unknown>;
}

/**
 * Values are compared by their JSON text, so an equal object built anew still matches. The order
 * of keys counts: `{a: 1, b: 2}` and `{b: 2, a: 1}` are different. A missing choice matches no
 * option, not even one whose own value is null.
 */
const isSame = (a: SelectOption<unknown> | null | undefined, b: SelectOption<unknown>) =>
  !!a && (a === b || JSON.stringify(a.value) === JSON.stringify(b.value));

/** A choice among a few options. For long lists there is `AutocompleteSelect`. */
export function SelectInput<Value>({
  options,
  value,
  onChange,
  onBlur,
  label,
  ariaLabel,
  placeholder = '',
  disabled = false,
  autoFocus = false,
  error = false,
  autosize = false,
  name,
  id,
  className,
  data,
  ref,
}: SelectInputProps<Value>) {
  // Called even when `id` is given, because hooks have to run in the same order on each render.
  const ownId = useId();
  const controlId = id ?? ownId;
  // The first match wins when two options have equal values. A value that is not offered gives -1:
  // the select then gets an empty value, and as `options[-1]` is undefined, `renderValue` falls
  // back to the label of `value`, then to the placeholder.
  const index = options.findIndex(option => isSame(value, option));
  return (
    <div className={classNames(styles.select, autosize && styles.autosize, className)}>
      {label && (
        <InputLabel id={`${controlId}-label`} error={error} disabled={disabled}>
          {label}
        </InputLabel>
      )}
      <Select
        id={controlId}
        {...(ref && { inputRef: ref })}
        {...(label && { labelId: `${controlId}-label` })}
        {...(name && { name })}
        value={index < 0 ? '' : index}
        displayEmpty
        fullWidth={!autosize}
        disabled={disabled}
        autoFocus={autoFocus}
        error={error}
        onChange={event => onChange(options[Number(event.target.value)]!)}
        onBlur={() => onBlur?.()}
        renderValue={() =>
          (options[index] ?? value)?.label || (
            <span className={styles.placeholder}>{placeholder || '\u00a0'}</span>
          )
        }
        IconComponent={Arrow}
        {...data}
        MenuProps={{ slotProps: { list: { className: styles.list ?? '' } }, transitionDuration: 0 }}
        SelectDisplayProps={{
          className: styles.display ?? '',
          ...(ariaLabel && { 'aria-label': ariaLabel }),
        }}
      >
        {options.map((option, at) => (
          <MenuItem
            // biome-ignore lint/suspicious/noArrayIndexKey: labels can be equal, places can't
            key={at}
            value={at}
            disabled={option.disabled ?? false}
            className={styles.option ?? ''}
          >
            {option.label}
          </MenuItem>
        ))}
      </Select>
    </div>
  );
}

/**
 * Defined outside the component so that its identity stays the same between renders; a function
 * made inside would have the icon mounted anew each time. The class handed in by the `Select` is
 * kept beside the local one.
 */
const Arrow = ({ className }: { className?: string }) => (
  <Icon name="expandMore" size="sm" ariaLabel="" iconClassName={classNames(className, styles.arrow)} />
);
