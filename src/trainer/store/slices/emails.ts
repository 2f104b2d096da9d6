import type { ExecutionInput } from '../../../api/models/index.ts';
import type { Slice } from '../slice.ts';

export interface EmailSelectorFormState {
  formType?: 'editing' | 'creating-assertion' | 'creating-open-email';
  findDescriptor?: any;
  assertionTarget?: any;
  emailUrl?: string;
}

export interface EmailsState {
  receivedEmailsByPermanentMailboxId: Record<string, { entity?: ExecutionInput[]; fetching: boolean }>;
  pollingForVariableMailbox: boolean;
  receivedEmailsForVariableMailbox: ExecutionInput[];
  emailSelectorFormState: EmailSelectorFormState;
}

export const emails: Slice<EmailsState> = {
  initial: () => ({
    receivedEmailsByPermanentMailboxId: {},
    pollingForVariableMailbox: false,
    receivedEmailsForVariableMailbox: [],
    emailSelectorFormState: {},
  }),
  cases: {},
};
