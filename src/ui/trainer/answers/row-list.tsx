import { type ReactNode, useCallback, useId, useRef } from 'react';
import { useFieldArray, useWatch } from 'react-hook-form';
import { classNames } from '../../kit/attributes.ts';
import { IconButton, TextButton } from '../../kit/buttons.tsx';
import { useScrollToNewElement } from '../../kit/use-scroll-to-new-element.ts';
import styles from './answers.module.css';

interface RowListProps {
  /** The list in the form. */
  name: string;
  label: string;
  addLabel: string;
  /** What is added. */
  newRow: () => object;
  /** "Remove header" */
  removeLabel: string;
  row: (index: number) => ReactNode;
  /** Rows of one line each need no dividers. */
  isDense?: boolean;
  /** In place of no rows. */
  empty?: ReactNode;
}

const controls = 'input, textarea, [role=combobox]';

const show = (row: Element): void => {
  row.scrollIntoView({ block: 'nearest' });
  const first = row.querySelector<HTMLElement>(controls);
  first?.focus();
  // What is typed takes the place of a name that was only proposed.
  if (first instanceof HTMLInputElement) first.select();
};

/** Rows of one kind, which people add and remove. The keyboard goes to a new one, and to the next thing after a removed one. */
export function RowList({
  name,
  label,
  addLabel,
  newRow,
  removeLabel,
  row,
  isDense = false,
  empty,
}: RowListProps) {
  const id = useId();
  const { fields, append, remove } = useFieldArray({ name, keyName: 'rowKey' });
  const rows = useWatch({ name }) as readonly unknown[];
  const add = useRef<HTMLButtonElement>(null);
  useScrollToNewElement(`[id="${id}"] > li`, rows, useCallback(show, []));
  return (
    <div>
      {!fields.length && empty}
      <ul
        id={id}
        aria-label={label}
        className={classNames(styles.list, isDense ? styles.dense : styles.ruled)}
      >
        {fields.map(({ rowKey }, index) => (
          <li key={rowKey} className={styles.row}>
            {row(index)}
            <IconButton
              iconName="clear"
              size="sm"
              tooltip={removeLabel}
              tooltipPlacement="top"
              className={styles.remove ?? ''}
              onClick={() => {
                remove(index);
                add.current?.focus();
              }}
            />
          </li>
        ))}
      </ul>
      <TextButton
        ref={add}
        size="small"
        startIcon="add"
        className={classNames('add-action-btn', styles.add)}
        label={addLabel}
        onClick={() => append(newRow(), { shouldFocus: false })}
      />
    </div>
  );
}
