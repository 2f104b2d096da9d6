/*
 * Shows the kit's buttons side by side: by purpose, disabled, by size, as links, as icons alone
 * and with a menu of further choices. Nothing here keeps state, and most buttons have no handler,
 * since the samples are for looking at and for the page tests. The gallery finds the section by
 * its path and draws the default export.
 */
import {
  BaseButton,
  DangerButton,
  IconButton,
  PrimaryButton,
  SecondaryButton,
  TextButton,
} from '../../buttons.tsx';
import { SplitButton } from '../../split-button.tsx';
import { Sample } from '../gallery.tsx';

/**
 * Drawn twice, enabled and disabled, so both rows stay alike. The label is also the React key and
 * must be unique in the list. `Button` is capitalised because JSX would take a lowercase name for
 * an HTML element.
 */
const named = [
  { label: 'Save', Button: PrimaryButton },
  { label: 'Close', Button: SecondaryButton },
  { label: 'Learn more', Button: TextButton },
  { label: 'Delete step', Button: DangerButton },
];

export default function Buttons() {
  return (
    <>
      <Sample title="Named">
        {named.map(({ label, Button }) => (
          <Button key={label} label={label} />
        ))}
      </Sample>
      <Sample title="Disabled">
        {named.map(({ label, Button }) => (
          <Button key={label} label={label} disabled />
        ))}
      </Sample>
      <Sample title="Sizes">
        <PrimaryButton size="small" label="Small" />
        <PrimaryButton label="Medium" />
        <PrimaryButton size="large" label="Large" />
        <SecondaryButton size="small" label="Small" startIcon="add" />
        <SecondaryButton label="Medium" startIcon="add" />
        <SecondaryButton size="large" label="Large" endIcon="launch" />
      </Sample>
      <Sample title="Links">
        <TextButton label="Help site" linkTo="https://help.example" externalLink endIcon="launch" />
        <BaseButton label="Route" linkTo="/trainer" />
      </Sample>
      <Sample title="Icons alone">
        {(['xs', 'sm', 'md', 'lg'] as const).map(size => (
          <IconButton key={size} iconName="settings" size={size} tooltip="Settings" />
        ))}
        <IconButton iconName="search" pressed tooltip="Hide search" />
        <IconButton iconName="redo" disabled tooltip="Redo" />
      </Sample>
      <Sample title="Split">
        <SplitButton
          label="Save"
          defaultOnClick={() => {}}
          options={[
            { key: 'close', label: 'Save and close' },
            { key: 'new', label: 'Save as new', disabled: true },
          ]}
        />
        <SplitButton
          label="Run"
          variant="outlined"
          color="neutral"
          options={[{ key: 'cloud', label: 'In the cloud' }]}
        />
        <SplitButton label="Save" disabled options={[]} />
      </Sample>
    </>
  );
}
