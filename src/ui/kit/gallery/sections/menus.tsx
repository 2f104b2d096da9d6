/*
 * Feeds two lists of entries to the same dropdown, one with actions behind an icon button and one
 * with checkable choices behind a labelled button.
 */
import { IconButton, SecondaryButton } from '../../buttons.tsx';
import { DropupAwareDropdown } from '../../dropdown.tsx';
import type { DropdownItem } from '../../types.ts';
import { Sample } from '../gallery.tsx';

/**
 * MenuEntries would keep this divider: it is at index 4 of 6, neither first nor last, and a plain
 * entry follows it.
 */
const items: DropdownItem[] = [
  { key: 'group', heading: 'Step 4' },
  { key: 'edit', label: 'Edit', icon: 'edit', shortcut: 'Enter' },
  { key: 'duplicate', label: 'Duplicate', icon: 'clone' },
  { key: 'disabled', label: 'Play from here', icon: 'play', disabled: true },
  { key: 'line', divider: true },
  { key: 'delete', label: 'Delete', icon: 'delete', danger: true, shortcut: 'Del' },
];
/**
 * An explicit false differs from leaving checked out: the entry is still announced as a checkbox,
 * only an unticked one.
 */
const choices: DropdownItem[] = [
  { key: 'hovers', label: 'Record hovers', checked: true, hint: 'Menus that open under the pointer' },
  { key: 'scroll', label: 'Scroll along', checked: false },
];

export default function Menus() {
  return (
    <>
      <Sample title="Menu of a row">
        <DropupAwareDropdown
          trainerHeight={2000}
          items={items}
          ariaLabel="Step 4"
          toggle={<IconButton iconName="moreVert" ariaLabel="More for step 4" />}
        />
      </Sample>
      <Sample title="Choices">
        <DropupAwareDropdown
          trainerHeight={2000}
          items={choices}
          toggle={<SecondaryButton label="Options" endIcon="expandMore" />}
        />
      </Sample>
    </>
  );
}
