import { useState } from 'react';
import type { ExecutionInput, Mailbox } from '../../../api/models/index.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { IconButton, SecondaryButton } from '../../kit/buttons.tsx';
import { EmptyStatePanel } from '../../kit/empty-states.tsx';
import { FieldNote } from '../../kit/form.tsx';
import { Loading } from '../../kit/loading.tsx';
import { useEscapeKey } from '../../kit/use-escape-key.ts';
import { formatMoment } from '../../shell/texts/dates.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './inbox.module.css';
import { MailboxChooser } from './mailbox-chooser.tsx';
import type { ChosenMailbox } from './mailbox-options.ts';

interface InboxViewProps {
  permanentMailboxes: readonly Mailbox[] | undefined;
  variableMailboxes: readonly VariableRecord[];
  chosen: ChosenMailbox | undefined;
  /** Nothing before they have been fetched for the first time. */
  mails: readonly ExecutionInput[] | undefined;
  isLoading: boolean;
  /** The mails could not be fetched the last time, and will be asked for again. */
  hasFailed: boolean;
  onMailbox: (mailbox: ChosenMailbox) => void;
  onRefresh: () => void;
  onAssert: (mail: ExecutionInput) => void;
  onOpen: (mail: ExecutionInput) => void;
  onClose: () => void;
}

/** Chooses a mailbox at the top, a mail at the left, and at the right what becomes of it. */
export function InboxView({
  permanentMailboxes,
  variableMailboxes,
  chosen,
  mails,
  isLoading,
  hasFailed,
  onMailbox,
  onRefresh,
  onAssert,
  onOpen,
  onClose,
}: InboxViewProps) {
  const text = useText('mailbox');
  const [selectedId, setSelectedId] = useState<string | null>();
  useEscapeKey(onClose);
  const newestFirst = [...(mails ?? [])].sort((a, b) => timeOf(b) - timeOf(a));
  const selected = newestFirst.find(({ id }) => id === selectedId) ?? newestFirst[0];
  // What somebody reads stays when a newer mail comes.
  if (selected && selected.id !== selectedId) setSelectedId(selected.id);
  const nothing = !chosen ? 'inbox.choose' : mails ? 'inbox.empty' : 'inbox.failed';
  return (
    <div className={styles.window}>
      <div className={styles.bar}>
        <MailboxChooser
          includeVariableMailboxes
          {...{ permanentMailboxes, variableMailboxes }}
          onChange={onMailbox}
        />
        <IconButton
          iconName={isLoading ? 'sync' : 'sync_no_spin'}
          tooltip={text('inbox.refresh')}
          disabled={!chosen}
          onClick={onRefresh}
        />
      </div>
      {mails && hasFailed && (
        <div role="status" className={styles.stale}>
          <FieldNote kind="warning">
            {text('inbox.stale')} {text('inbox.failed.description')}
          </FieldNote>
        </div>
      )}
      {selected ? (
        <div className={styles.mails}>
          <MailList mails={newestFirst} selected={selected} onSelect={({ id }) => setSelectedId(id)} />
          <SelectedMail mail={selected} onAssert={onAssert} onOpen={onOpen} />
        </div>
      ) : (
        <div className={styles.nothing}>
          {chosen && !mails && !hasFailed ? (
            <Loading message={text('inbox.loading')} />
          ) : (
            <EmptyStatePanel title={text(nothing)} description={text(`${nothing}.description`)} />
          )}
        </div>
      )}
      <footer>
        <SecondaryButton
          label={text('trainer:trainer.mailbox.inbox.viewer.container.cancel')}
          onClick={onClose}
        />
      </footer>
    </div>
  );
}

interface MailListProps {
  mails: readonly ExecutionInput[];
  selected: ExecutionInput;
  onSelect: (mail: ExecutionInput) => void;
}

function MailList({ mails, selected, onSelect }: MailListProps) {
  const text = useText('mailbox');
  return (
    <ul aria-label={text('inbox.mails')}>
      {mails.map(mail => (
        <li key={mail.id}>
          <button type="button" aria-pressed={mail === selected} onClick={() => onSelect(mail)}>
            <b>{attribute(mail, 'subject') || text('inbox.subject.none')}</b>
            <span>{attribute(mail, 'from')}</span>
            <time>{shownTime(mail)}</time>
          </button>
        </li>
      ))}
    </ul>
  );
}

interface SelectedMailProps extends Pick<InboxViewProps, 'onAssert' | 'onOpen'> {
  mail: ExecutionInput;
}

function SelectedMail({ mail, onAssert, onOpen }: SelectedMailProps) {
  const text = useText('mailbox');
  return (
    <article aria-labelledby="mail-subject">
      <h2 id="mail-subject">{attribute(mail, 'subject') || text('inbox.subject.none')}</h2>
      <p className={styles.facts}>
        {text('inbox.from.to', { from: attribute(mail, 'from'), to: attribute(mail, 'to_received') })}
      </p>
      <div className={styles.actions}>
        <SecondaryButton startIcon="assertion" label={text('inbox.assert')} onClick={() => onAssert(mail)} />
        <SecondaryButton startIcon="open_in_new" label={text('inbox.open')} onClick={() => onOpen(mail)} />
      </div>
      <div className={styles.body}>{attribute(mail, 'body_text')}</div>
    </article>
  );
}

const attribute = ({ input_properties }: ExecutionInput, name: string): string =>
  ((input_properties ?? {}) as Record<string, string>)[name] ?? '';

export const timeOf = ({ received_time }: Pick<ExecutionInput, 'received_time'>): number =>
  new Date(received_time ?? 0).getTime();

const shownTime = (mail: ExecutionInput): string => {
  const time = timeOf(mail);
  return time ? formatMoment(time) : '';
};
