import type { Mailbox } from '../../../api/models/index.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { classNames } from '../../kit/attributes.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './inbox.module.css';
import { type ChosenMailbox, isSameMailbox, type MailboxOption, mailboxOptions } from './mailbox-options.ts';

interface MailboxChooserProps {
  /** Nothing when they could not be fetched. */
  permanentMailboxes: readonly Mailbox[] | undefined;
  includeVariableMailboxes?: boolean | 'separate';
  variableMailboxes?: readonly VariableRecord[];
  onChange: (mailbox: ChosenMailbox) => void;
}

const NO_VARIABLES: readonly VariableRecord[] = [];

/** A mailbox of the workspace, or one that the test has made. */
export function MailboxChooser({
  permanentMailboxes,
  includeVariableMailboxes = false,
  variableMailboxes = NO_VARIABLES,
  onChange,
}: MailboxChooserProps) {
  const text = useText('mailbox');
  const nameOf = (option: MailboxOption) => {
    if (option.kind === 'variable') return option.variable.humanizedName;
    if (option.kind === 'permanent') return option.mailbox.name ?? option.mailbox.email_address ?? '';
    return text(option.label);
  };
  return (
    <AutocompleteSelect<MailboxOption>
      disableClearable
      label={text('inbox.select.label')}
      placeholder={text('inbox.select.placeholder')}
      options={mailboxOptions({ permanentMailboxes, variableMailboxes, includeVariableMailboxes })}
      getOptionLabel={nameOf}
      getOptionSelected={isSameMailbox}
      getOptionDisabled={({ kind }) => kind === 'heading'}
      renderOption={({ key, ...row }, option) => (
        <li
          {...row}
          key={key}
          className={classNames(row.className, option.kind === 'heading' && styles.heading)}
        >
          {nameOf(option)}
        </li>
      )}
      onChange={chosen => {
        const option = chosen as MailboxOption | null;
        if (option && option.kind !== 'heading') onChange(option);
      }}
    />
  );
}
