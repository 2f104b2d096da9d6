/*
 * Turns a list of entries into a menu of dividers, headings and clickable items. Dividers and
 * headings are drawn as plain elements, so only the remaining entries can be chosen. The owner
 * hears of a choice through one callback and of the Tab key through another; Tab is not held back,
 * so the focus still moves on as usual.
 */
import { MenuItem, MenuList } from '@mui/material';
import { dataAttributes } from './attributes.ts';
import { Icon } from './icon.tsx';
import styles from './menu.module.css';
import { Tip } from './tip.tsx';
import type { DropdownItem } from './types.ts';

/** The entries of an open menu. Arrow keys, Home, End and first letters move between them. */
export function MenuEntries({ items, id, label, onChosen, onLeave }: MenuEntriesProps) {
  // Tests for the property, not its value: a single entry with checked set to false is enough to
  // reserve the sign column in all entries, which keeps their labels aligned.
  const hasChecks = items.some(item => 'checked' in item);
  return (
    <MenuList
      component="div"
      autoFocusItem
      // Without an entry to go to, the keyboard still has to close it.
      autoFocus={!items.some(item => 'label' in item && !item.disabled)}
      variant="menu"
      className={styles.menu ?? ''}
      {...(id && { id })}
      {...(label && { 'aria-label': label })}
      onKeyDown={event => event.key === 'Tab' && onLeave?.()}
    >
      {items.filter(divides).map(item => {
        // Dividers and headings have to return first, as the code below reads fields that only a
        // choosable entry has.
        if ('divider' in item) return <hr key={item.key} className={styles.divider} />;
        if ('heading' in item) {
          return (
            <div key={item.key} className={styles.heading}>
              {item.heading}
            </div>
          );
        }
        // Undefined leaves an ordinary menu item, while true and false both make a checkbox item;
        // only true draws the tick.
        const { onClick, checked, danger } = item;
        return (
          <MenuItem
            key={item.key}
            component="div"
            disabled={item.disabled ?? false}
            className={(danger ? styles.danger : styles.entry) ?? ''}
            {...(checked !== undefined && { role: 'menuitemcheckbox', 'aria-checked': checked })}
            {...dataAttributes(item.data)}
            onClick={() => {
              // The entry acts before the owner is told, so an onClick that throws keeps onChosen
              // from running.
              onClick?.();
              onChosen?.();
            }}
          >
            {hasChecks && (
              <span className={styles.sign}>{checked && <Icon name="check" size="sm" ariaLabel="" />}</span>
            )}
            {item.icon && <Icon name={item.icon} size="sm" ariaLabel="" iconClassName={styles.sign ?? ''} />}
            <Tip text={item.tooltip} placement="left" className={styles.text}>
              <span className={styles.text}>
                {item.label}
                {item.hint && <span className={styles.hint}>{item.hint}</span>}
              </span>
            </Tip>
            {item.shortcut && <kbd className={styles.shortcut}>{item.shortcut}</kbd>}
          </MenuItem>
        );
      })}
    </MenuList>
  );
}

/** A line has something on both sides. */
const divides = (item: DropdownItem, at: number, items: readonly DropdownItem[]): boolean =>
  !('divider' in item) || (at > 0 && at < items.length - 1 && !('divider' in items[at + 1]!));

interface MenuEntriesProps {
  items: DropdownItem[];
  id?: string | undefined;
  label?: string | undefined;
  onChosen?: () => void;
  /** The keyboard goes on to what follows the menu. */
  onLeave?: () => void;
}
