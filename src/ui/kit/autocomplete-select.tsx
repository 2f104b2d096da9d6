/*
 * Wraps the Autocomplete of MUI and keeps the chosen value itself, starting again whenever the
 * content of `initialValue` changes. Options are copied or sorted, then filtered, and with
 * `createOption` one more may be offered for the typed text. A choice passes through `settle`,
 * which turns that offer into the real option before the state and the owner get it. Long lists
 * without groups are drawn by `LongListbox`, which is told through a handle which row the keyboard
 * has reached.
 */
import {
  Autocomplete,
  type AutocompleteProps,
  createFilterOptions,
  type FilterOptionsState,
  TextField,
} from '@mui/material';
import { type CSSProperties, type ReactNode, type Ref, useMemo, useRef, useState } from 'react';
import { useText } from '../shell/texts/use-text.ts';
import { classNames } from './attributes.ts';
import styles from './autocomplete-select.module.css';
import { Icon } from './icon.tsx';
import { type ListboxHandle, LongListbox } from './long-listbox.tsx';

type Chosen<Option> = Option | Option[] | null;
type Mui<Option> = AutocompleteProps<Option, boolean, boolean, false>;

export interface AutocompleteSelectProps<Option> {
  options: readonly Option[];
  getOptionLabel?: (option: Option) => string;
  getOptionSelected?: (option: Option, value: Option) => boolean;
  getOptionDisabled?: (option: Option) => boolean;
  groupBy?: (option: Option) => string;
  renderOption?: Mui<Option>['renderOption'];
  /** Draws the chosen values. */
  renderTags?: Mui<Option>['renderValue'];
  filterOptions?: (options: Option[], state: FilterOptionsState<Option>) => Option[];
  multiple?: boolean;
  /**
   * Also read after the first render: new content replaces what has been chosen, while an equal
   * copy changes nothing.
   */
  initialValue?: Chosen<Option> | undefined;
  onChange?: (value: Chosen<Option>) => void;
  onBlur?: () => void;
  /** Makes an option of what was typed, so that people can add one. */
  createOption?: (text: string, label: string) => Option;
  autoSort?: boolean;
  openOnFocus?: boolean;
  disableClearable?: boolean;
  disabled?: boolean;
  autoFocus?: boolean;
  label?: ReactNode;
  placeholder?: string;
  helperText?: ReactNode;
  error?: boolean;
  required?: boolean;
  margin?: 'none' | 'dense' | 'normal';
  size?: 'small' | 'medium';
  fullWidth?: boolean;
  style?: CSSProperties;
  className?: string;
  id?: string;
  ariaLabel?: string;
  openText?: string;
  variant?: 'default' | 'primary';
  /** The input element. */
  ref?: Ref<HTMLInputElement>;
}

const defaultFilter = createFilterOptions<unknown>();
/**
 * Objects count as equal when their JSON text is the same, so a fresh copy matches. The order of
 * keys matters: `{ a: 1, b: 2 }` differs from `{ b: 2, a: 1 }`.
 */
const isEqual = (a: unknown, b: unknown) =>
  a === b || (typeof a === 'object' && typeof b === 'object' && JSON.stringify(a) === JSON.stringify(b));
/** More options than these are drawn only where they are seen. */
const longestDrawnWhole = 100;
const labelOf = (option: unknown): string =>
  typeof option === 'string' ? option : ((option as { label?: string } | null)?.label ?? '');

/** A choice from a list by typing; with `createOption` also of something that the list does not have yet. */
export function AutocompleteSelect<Option>({
  options,
  getOptionLabel = labelOf,
  getOptionSelected = isEqual,
  renderTags,
  filterOptions = defaultFilter as never,
  multiple = false,
  initialValue,
  onChange,
  createOption,
  autoSort = false,
  openOnFocus = true,
  disableClearable = false,
  autoFocus = false,
  label,
  placeholder,
  helperText,
  error = false,
  required = false,
  margin = 'none',
  className,
  ariaLabel,
  openText,
  variant = 'default',
  ref,
  ...select
}: AutocompleteSelectProps<Option>) {
  const text = useText('common');
  const start = initialValue ?? (multiple ? [] : null);
  const [value, setValue] = useState<Chosen<Option>>(start);
  // The `initialValue` that was last taken over. It is kept apart from `value`, so that a choice
  // isn't undone by the next render with the same `initialValue`.
  const [given, setGiven] = useState(start);
  // Setting state while rendering makes React render again at once. `given` has to be set too, or
  // this would never end. The comparison goes by content because `start` can be a new empty array
  // each time.
  if (!isEqual(start, given)) {
    setGiven(start);
    setValue(start);
  }
  // `sort` works in place, so it gets a copy and the owner's list keeps its order. A
  // `getOptionLabel` that is a new function in each render makes this run again each time.
  const sorted = useMemo(
    () =>
      autoSort
        ? [...options].sort((a, b) => getOptionLabel(a).localeCompare(getOptionLabel(b)))
        : [...options],
    [options, autoSort, getOptionLabel],
  );
  /** The option that stands for what is being typed, and its text. */
  const [offered] = useState(() => new Map<Option, string>());

  const filter = (all: Option[], state: FilterOptionsState<Option>): Option[] => {
    if (!createOption) return filterOptions(all, state);
    // One shape for all cases: null gives `[]`, a single option `[a]`, and a list `[a, b]` stays
    // as it is.
    const chosen = [value ?? []].flat() as Option[];
    // Chosen options that the list lacks, such as one added earlier, can be found by typing as
    // well.
    const own = chosen.filter(option => !all.some(other => isEqual(other, option)));
    const found = filterOptions([...all, ...own], state);
    const typed = state.inputValue;
    // Nothing is offered for an empty input or an exact label. Case counts: with 'Red' in the
    // list, 'Red' offers nothing, but 'red' offers an addition.
    if (!typed || [...all, ...own].some(option => getOptionLabel(option) === typed)) return found;
    const addition = createOption(typed, text('select.add', { text: typed }));
    // Each run makes a new offer, so the one for the previous text is dropped.
    offered.clear();
    offered.set(addition, typed);
    return [...found, addition];
  };
  const listbox = useRef<ListboxHandle>(null);
  const found = useRef<Option[]>([]);
  // 100 options are still drawn whole, 101 are not; a list with groups is drawn whole at any
  // length.
  const isLong = sorted.length > longestDrawnWhole && !select.groupBy;
  // The offered option carries the label that invites to add it, so it is made anew with the typed
  // text as its label. Other options pass unchanged. The map is filled only when `createOption` is
  // there, which is why `!` holds.
  const settle = (option: Option): Option => {
    const typed = offered.get(option);
    return typed === undefined ? option : createOption!(typed, typed);
  };

  return (
    <Autocomplete<Option, boolean, boolean, false>
      {...select}
      options={sorted}
      value={value as never}
      multiple={multiple}
      getOptionLabel={getOptionLabel}
      isOptionEqualToValue={getOptionSelected}
      filterOptions={(all, state) => {
        // Kept for `onHighlightChange`, which gets an option but needs its position among the
        // filtered ones.
        found.current = filter(all, state);
        return found.current;
      }}
      onHighlightChange={(_, option, reason) => {
        if (option && reason === 'keyboard') listbox.current?.show(found.current.indexOf(option));
      }}
      autoComplete
      autoHighlight
      clearOnEscape={!disableClearable}
      // A list that is open already would be closed by a click on the field.
      openOnFocus={openOnFocus && !autoFocus}
      disableClearable={disableClearable}
      className={classNames(className, variant === 'primary' && styles.primary)}
      popupIcon={<Icon name="expandMore" size="sm" ariaLabel="" />}
      clearIcon={<Icon name="close" size="sm" ariaLabel="" />}
      slotProps={{
        chip: { deleteIcon: <Icon name="close" size="xs" ariaLabel="" /> },
        ...(isLong && { listbox: { component: LongListbox, handle: listbox } as object }),
      }}
      openText={openText ?? text('select.open')}
      closeText={text('select.close')}
      clearText={text('select.clear')}
      noOptionsText={text('select.empty')}
      {...(renderTags && { renderValue: renderTags })}
      onChange={(_, next) => {
        // With `multiple` all the values come in again, and only the one just offered is changed.
        // A cleared single choice stays null.
        const settled = Array.isArray(next) ? next.map(settle) : next && settle(next as Option);
        setValue(settled as Chosen<Option>);
        onChange?.(settled as Chosen<Option>);
      }}
      renderInput={params => (
        <TextField
          {...params}
          {...{ autoFocus, label, placeholder, helperText, error, required, margin }}
          {...(ref && { inputRef: ref })}
          slotProps={{
            ...params.slotProps,
            htmlInput: { ...params.slotProps.htmlInput, ...(ariaLabel && { 'aria-label': ariaLabel }) },
          }}
        />
      )}
    />
  );
}
