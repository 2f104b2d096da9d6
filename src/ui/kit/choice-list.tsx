import { type ReactNode, useId } from 'react';
import styles from './choice-list.module.css';
import { Icon } from './icon.tsx';
import type { IconProps } from './types.ts';

interface ChoiceListProps<Item> {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  labelOf: (item: Item) => ReactNode;
  /** Beside the label, at the right end. */
  noteOf?: (item: Item) => ReactNode;
  iconOf?: (item: Item) => IconProps['name'];
  chosen: Item | undefined;
  onChoose: (item: Item) => void;
  ariaLabel: string;
}

/** One of many, in a list that is scrolled when it is long. */
export function ChoiceList<Item>({
  items,
  keyOf,
  labelOf,
  noteOf,
  iconOf,
  chosen,
  onChoose,
  ariaLabel,
}: ChoiceListProps<Item>) {
  // One name for all: the arrow keys move between them.
  const group = useId();
  return (
    <fieldset className={styles.list}>
      <legend className="visually-hidden">{ariaLabel}</legend>
      {items.map(item => (
        <label key={keyOf(item)}>
          <input type="radio" name={group} checked={item === chosen} onChange={() => onChoose(item)} />
          {iconOf && <Icon name={iconOf(item)} size="sm" ariaLabel="" />}
          <span>{labelOf(item)}</span>
          {noteOf && <small>{noteOf(item)}</small>}
        </label>
      ))}
    </fieldset>
  );
}
