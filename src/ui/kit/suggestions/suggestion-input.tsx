/*
 * Keeps the text of an input together with the list of completions offered for it. Typing or
 * clicking runs `suggest`, which passes the text before the caret to the matcher and stores the
 * resulting rows in `offer`; the list is open exactly while there are rows. Keys and clicks on
 * rows end in `choose`, which inserts the missing part through the browser, so the change comes
 * back through the same `onChange` path as typing. The caller draws the input and has to pass on
 * the `ref` it gets, since caret and value are read from the element.
 */
import { Popper } from '@mui/material';
import { type KeyboardEvent, type ReactNode, useId, useRef, useState } from 'react';
import type { TextFieldProps } from '../text-field.tsx';
import { createCaretAnchor } from './caret-anchor.ts';
import { buildAutosuggestRows, computeSuggestionListSize, rowHeight, type SuggestionState } from './rows.ts';
import styles from './suggestion-input.module.css';
import type { TriggerMatcher } from './trigger-matcher.ts';

type Field = HTMLInputElement | HTMLTextAreaElement;

export interface SuggestionInputProps
  extends Omit<TextFieldProps, 'onChange' | 'onBlur' | 'value' | 'defaultValue' | 'ref'> {
  /**
   * Only a callback, as it is called next to the component's own ref.
   */
  ref?: ((field: Field | null) => void) | undefined;
  matcher: TriggerMatcher;
  /** Draws the input itself. */
  renderInput: (props: TextFieldProps) => ReactNode;
  /**
   * A later change of this value replaces what has been typed.
   */
  initialValue?: string | undefined;
  onChange?: ((value: string) => void) | undefined;
  onBlur?: ((value: string) => void) | undefined;
  /** What there is to say about the text while nothing is offered. */
  renderNote?: (text: string) => ReactNode;
}

/** A text input that offers to complete what is typed, in a list at the caret. */
export function SuggestionInput({
  matcher,
  renderInput,
  renderNote,
  initialValue = '',
  onChange,
  onBlur,
  onKeyDown,
  inputProps,
  ref,
  ...input
}: SuggestionInputProps) {
  const field = useRef<Field>(null);
  const listId = useId();
  const [text, setText] = useState(initialValue);
  // The `initialValue` last taken over. If it was "a" and the text is now "ab", a render with "a"
  // again leaves "ab" alone, while one with "c" replaces it. Setting state during render makes
  // React start over before the old text is shown; `onChange` is not called for it.
  const [given, setGiven] = useState(initialValue);
  if (initialValue !== given) {
    setGiven(initialValue);
    setText(initialValue);
  }
  const [offer, setOffer] = useState<SuggestionState>({});
  const { rowData: rows = [], selectedIndex = 0 } = offer;
  const isOpen = rows.length > 0;
  const close = () => setOffer({});

  // Reads the element and not `text`, because right after `setText` the state still holds the old
  // value. A selected range, or an input type that reports no selection, closes the list.
  const suggest = () => {
    const { selectionStart, selectionEnd, value } = field.current!;
    if (selectionStart === null || selectionStart !== selectionEnd) return close();
    // The previous offer is passed along so that the selected row can be found again among the new
    // ones.
    setOffer(previous => buildAutosuggestRows(value.slice(0, selectionStart), matcher, previous));
  };

  const choose = (index: number) => {
    const { selectionStart, value } = field.current!;
    const { suggestion, optionSuffix } = rows[index]!;
    const isClosed = value.startsWith(optionSuffix, selectionStart ?? 0);
    // `insertText` goes to whatever has the focus, so the field needs it first.
    field.current!.focus();
    // Typed as a person would type it, so that it can be undone like any other input.
    document.execCommand('insertText', false, suggestion + (isClosed ? '' : optionSuffix));
    close();
  };

  const keys: Record<string, () => void> = {
    // The remainder makes the selection go round: with three rows, down from 2 gives 3 % 3 = 0,
    // and up from 0 gives (0 + 3 - 1) % 3 = 2.
    ArrowDown: () => setOffer({ ...offer, selectedIndex: (selectedIndex + 1) % rows.length }),
    ArrowUp: () => setOffer({ ...offer, selectedIndex: (selectedIndex + rows.length - 1) % rows.length }),
    Enter: () => choose(selectedIndex),
    Tab: () => choose(selectedIndex),
    Escape: close,
  };
  const handleKey = (event: KeyboardEvent<Field>) => {
    // Keys belong to the list only while it is open. During composition Enter confirms the
    // characters being composed, and with Shift the keys keep their usual meaning, such as
    // Shift+Tab going back. Whatever is not handled here goes to the caller's `onKeyDown`.
    const act = isOpen && !event.nativeEvent.isComposing && !event.shiftKey && keys[event.key];
    if (!act) return onKeyDown?.(event);
    event.preventDefault();
    // Keeps an Escape that closes the list from also reaching a key handler further out, such as
    // that of a surrounding pane.
    event.stopPropagation();
    act();
  };

  return (
    <>
      {renderInput({
        ...input,
        ref: (element: Field | null) => {
          field.current = element;
          ref?.(element);
        },
        value: text,
        onChange: event => {
          // The element already holds the new value here, so `suggest` can run before the state
          // has caught up.
          setText(event.target.value);
          suggest();
          onChange?.(event.target.value);
        },
        onKeyDown: handleKey,
        onBlur: () => {
          close();
          onBlur?.(text);
        },
        inputProps: {
          ...inputProps,
          onClick: suggest,
          autoComplete: 'off',
          'aria-autocomplete': 'list',
          // A text of several lines is no box with a list, whatever it offers.
          ...(!input.multiline && { role: 'combobox', 'aria-expanded': isOpen }),
          'aria-controls': isOpen ? listId : undefined,
          'aria-activedescendant': isOpen ? `${listId}-${selectedIndex}` : undefined,
        },
      })}
      {!isOpen && renderNote?.(text)}
      {isOpen && (
        <SuggestionList
          id={listId}
          field={field.current!}
          rows={rows}
          selected={selectedIndex}
          choose={choose}
        />
      )}
    </>
  );
}

interface SuggestionListProps {
  id: string;
  field: Field;
  rows: NonNullable<SuggestionState['rowData']>;
  selected: number;
  choose: (index: number) => void;
}

/**
 * Mounted only while there are rows. Each render measures the caret anew, so the list moves along
 * with the typing.
 */
function SuggestionList({ id, field, rows, selected, choose }: SuggestionListProps) {
  const { listHeight, listWidth } = computeSuggestionListSize(rows);
  const caret = field.selectionStart ?? field.value.length;
  return (
    <Popper
      open
      placement="bottom-start"
      anchorEl={createCaretAnchor(field, caret)}
      className={styles.layer ?? ''}
    >
      <div
        id={id}
        role="listbox"
        className={styles.list}
        style={{ maxHeight: listHeight + 2, width: listWidth }}
      >
        {rows.map(({ key, option, matchPrefix }, index) => (
          // biome-ignore lint/a11y/useKeyWithClickEvents: the input has the keys
          // biome-ignore lint/a11y/useFocusableInteractive: the keyboard stays in the input
          <div
            key={key}
            id={`${id}-${index}`}
            role="option"
            aria-selected={index === selected}
            className={styles.row}
            style={{ height: rowHeight }}
            ref={element => {
              // This callback is new on each render and therefore runs again after an arrow key,
              // which brings the selected row into view. `nearest` does not scroll if the row can
              // be seen already.
              if (index === selected) element?.scrollIntoView({ block: 'nearest' });
            }}
            onPointerDown={event => event.preventDefault()}
            onClick={() => choose(index)}
          >
            <span>
              <b>{matchPrefix}</b>
              {option.slice(matchPrefix.length)}
            </span>
          </div>
        ))}
      </div>
    </Popper>
  );
}
