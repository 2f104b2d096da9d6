import type { Mailbox } from '../../../api/models/index.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';

/** What can be chosen of a list of mailboxes, and what only says something in it. */
export type MailboxOption =
  | { kind: 'heading'; label: string }
  /** All mailboxes that the session has made. */
  | { kind: 'session'; label: string; value: 'session' }
  | { kind: 'variable'; variable: VariableRecord }
  | { kind: 'permanent'; mailbox: Mailbox };

export type ChosenMailbox = Exclude<MailboxOption, { kind: 'heading' }>;

const heading = (label: string): MailboxOption => ({ kind: 'heading', label });
const sessionMailbox: MailboxOption = { kind: 'session', label: 'inbox.session', value: 'session' };

interface MailboxLists {
  permanentMailboxes: readonly Mailbox[] | undefined;
  variableMailboxes: readonly VariableRecord[];
  /** "separate": one by one, and not all of them as one. */
  includeVariableMailboxes: boolean | 'separate';
}

/** With a line in place of each kind that there is none of. */
export function mailboxOptions({
  permanentMailboxes,
  variableMailboxes,
  includeVariableMailboxes,
}: MailboxLists): MailboxOption[] {
  const variables = variableMailboxes.map((variable): MailboxOption => ({ kind: 'variable', variable }));
  const permanent = [...(permanentMailboxes ?? [])]
    .sort((a, b) => (a.name ?? '').localeCompare(b.name ?? ''))
    .map((mailbox): MailboxOption => ({ kind: 'permanent', mailbox }));
  return [
    ...(!includeVariableMailboxes
      ? []
      : !variables.length
        ? [heading('inbox.variables.none')]
        : [
            heading('inbox.variables'),
            ...(includeVariableMailboxes === 'separate' ? variables : [sessionMailbox]),
          ]),
    ...(permanent.length
      ? [heading('inbox.permanent'), ...permanent]
      : [heading(permanentMailboxes ? 'inbox.permanent.none' : 'inbox.permanent.failed')]),
  ];
}

export function isSameMailbox(a: MailboxOption, b: MailboxOption): boolean {
  if (a.kind === 'variable' && b.kind === 'variable') return a.variable.name === b.variable.name;
  if (a.kind === 'permanent' && b.kind === 'permanent') return a.mailbox.id === b.mailbox.id;
  if (a.kind === 'heading' && b.kind === 'heading') return a.label === b.label;
  return a.kind === 'session' && b.kind === 'session';
}
