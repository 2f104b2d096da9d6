/*
 * Keeps the mails that the trainer can show, those of permanent mailboxes and those of the
 * session's own, together with the state of the form that picks something in a mail. Each kind of
 * fetch has a request action that marks it as under way and a receive action that ends it. A
 * receive action without a list means failure: it sets a flag and leaves the older data in place.
 * The form's state is written afresh by each of the three actions that open it. The start and the
 * reset of a session clear all of this.
 */
import type { ExecutionInput, Mailbox } from '../../../api/models/index.ts';
import {
  type ActionOf,
  type ActionWith,
  INITIALIZE_TRAINING_SESSION,
  RESET_TRAINING_STATE,
  type StoreAction,
} from '../action.ts';
import { request } from '../background-requests.ts';
import type { Slice } from '../slice.ts';
import type { SelectionTarget } from './selections.ts';

interface EmailSelectorFormState {
  formType?: 'editing' | 'creating-assertion' | 'creating-open-email';
  findDescriptor?: unknown;
  assertionTarget?: SelectionTarget;
  emailUrl?: string;
  /** When the mail came that was chosen for a new step. */
  receivedTime?: number;
}

/**
 * An absent `entity` means never fetched, an empty one means fetched and without mails.
 */
export interface MailboxEmails {
  /** Absent until they have been fetched. */
  entity?: ExecutionInput[];
  fetching: boolean;
  /** The last attempt gave nothing: what is there is older. */
  hasFailed?: boolean;
}

/**
 * The permanent mailboxes and the mails in them are kept apart, joined by the mailbox id, so a new
 * list of mailboxes does not discard mails that were already fetched.
 */
export interface EmailsState {
  permanentMailboxes: { entity: Record<string, Mailbox>; fetching: boolean; hasFailed?: boolean };
  receivedEmailsByPermanentMailboxId: Record<string, MailboxEmails>;
  pollingForVariableMailbox: boolean;
  /** The mails of all mailboxes that the session has made; absent until they have been fetched. */
  receivedEmailsForVariableMailbox?: ExecutionInput[];
  hasVariableMailboxFailed: boolean;
  /** By how much this computer's clock is ahead of the one that mails are dated by. */
  clockAheadMs: number;
  emailSelectorFormState: EmailSelectorFormState;
}

export enum EmailActionTypeNames {
  ADD_OPEN_EMAIL_STEP = 'ADD_OPEN_EMAIL_STEP',
  RECORD_ASSERT_EMAIL = 'RECORD_ASSERT_EMAIL',
  RECORD_OPEN_EMAIL = 'RECORD_OPEN_EMAIL',
  /**
   * The member's name and its value differ: the action's type is the text without EDIT, which is
   * what shows in logs or must be matched outside this enum.
   */
  OPEN_EDIT_EMAIL_SELECTOR_FORM = 'OPEN_EMAIL_SELECTOR_FORM',
  SAVE_EDIT_EMAIL_SELECTOR = 'SAVE_EDIT_EMAIL_SELECTOR',
  CANCEL_EDIT_EMAIL_SELECTOR = 'CANCEL_EDIT_EMAIL_SELECTOR',
  REQUEST_GENERATE_EMAIL = 'REQUEST_GENERATE_EMAIL',
  RECEIVE_GENERATE_EMAIL = 'RECEIVE_GENERATE_EMAIL',
  REQUEST_SESSION_EMAILS = 'REQUEST_SESSION_EMAILS',
  RECEIVE_SESSION_EMAILS = 'RECEIVE_SESSION_EMAILS',
  OPEN_EMAIL_IN_TAB = 'OPEN_EMAIL_IN_TAB',
  REQUEST_PERMANENT_MAILBOXES = 'REQUEST_PERMANENT_MAILBOXES',
  RECEIVE_PERMANENT_MAILBOXES = 'RECEIVE_PERMANENT_MAILBOXES',
  REQUEST_EMAILS_FOR_MAILBOX = 'REQUEST_EMAILS_FOR_MAILBOX',
  RECEIVE_EMAILS_FOR_MAILBOX = 'RECEIVE_EMAILS_FOR_MAILBOX',
}
const Type = EmailActionTypeNames;

export const backgroundRequestSessionEmails = request('B_REQUEST_SESSION_EMAILS');
export const backgroundRequestPermanentMailboxes = request('B_REQUEST_PERMANENT_MAILBOXES');
export const backgroundRequestEmailsForMailbox = request(
  'B_REQUEST_EMAILS_FOR_MAILBOX',
  (mailbox: Mailbox) => ({ mailbox }),
);

export const requestGenerateEmail = (): StoreAction => ({ type: Type.REQUEST_GENERATE_EMAIL });
export const requestSessionEmails = (): StoreAction => ({ type: Type.REQUEST_SESSION_EMAILS });
/** Nothing when the mails could not be fetched; the same goes for the next two. */
export const receiveSessionEmails = (emails: ExecutionInput[] | undefined) => ({
  type: Type.RECEIVE_SESSION_EMAILS,
  emails,
});
export const requestPermanentMailboxes = (): StoreAction => ({ type: Type.REQUEST_PERMANENT_MAILBOXES });
export const receivePermanentMailboxes = (mailboxes: Mailbox[] | undefined) => ({
  type: Type.RECEIVE_PERMANENT_MAILBOXES,
  mailboxes,
});
export const requestEmailsForMailbox = (mailboxId: string) => ({
  type: Type.REQUEST_EMAILS_FOR_MAILBOX,
  mailboxId,
});
/** Without a list the fetch has failed, and what was there stays. */
export const receiveEmailsForMailbox = (mailboxId: string, emails?: ExecutionInput[], clockAheadMs = 0) => ({
  type: Type.RECEIVE_EMAILS_FOR_MAILBOX,
  mailboxId,
  emails,
  clockAheadMs,
});

const initial = (): EmailsState => ({
  permanentMailboxes: { entity: {}, fetching: false },
  receivedEmailsByPermanentMailboxId: {},
  pollingForVariableMailbox: false,
  hasVariableMailboxFailed: false,
  clockAheadMs: 0,
  emailSelectorFormState: {},
});

/**
 * Merges the change into the mailbox's entry and creates the entry if there is none, since
 * spreading undefined adds nothing. A key that is present in `change` with the value undefined
 * would still overwrite the old one, so callers leave out what they do not want to touch.
 */
const withMailbox = (state: EmailsState, mailboxId: string, change: MailboxEmails): EmailsState => ({
  ...state,
  receivedEmailsByPermanentMailboxId: {
    ...state.receivedEmailsByPermanentMailboxId,
    [mailboxId]: { ...state.receivedEmailsByPermanentMailboxId[mailboxId], ...change },
  },
});

/**
 * Makes the reduction for one way of opening the form. `given` is only the default: a `formType`
 * in the action wins. The form's state is replaced and not merged, so nothing of an earlier form
 * leaks into the new one. The address and the time are compared with undefined, because an empty
 * address or a time of 0 must be kept, while a plain truth test would drop them.
 */
const openForm =
  (given?: EmailSelectorFormState['formType']) =>
  (
    state: EmailsState,
    {
      formType = given,
      findDescriptor,
      assertionTarget,
      emailUrl,
      receivedTime,
    }: ActionWith<EmailSelectorFormState>,
  ) => ({
    ...state,
    emailSelectorFormState: {
      ...(formType && { formType }),
      findDescriptor,
      ...(assertionTarget && { assertionTarget }),
      ...(emailUrl !== undefined && { emailUrl }),
      ...(receivedTime !== undefined && { receivedTime }),
    },
  });

export const emails: Slice<EmailsState> = {
  initial,
  cases: {
    [INITIALIZE_TRAINING_SESSION]: initial,
    [RESET_TRAINING_STATE]: initial,
    [Type.REQUEST_SESSION_EMAILS]: state => ({ ...state, pollingForVariableMailbox: true }),
    // An empty list is a success and replaces the old mails. Only a missing one counts as failed,
    // and then the mails of the last good fetch stay.
    [Type.RECEIVE_SESSION_EMAILS]: (state, { emails }: ActionOf<typeof receiveSessionEmails>) => ({
      ...state,
      pollingForVariableMailbox: false,
      hasVariableMailboxFailed: !emails,
      ...(emails && { receivedEmailsForVariableMailbox: emails }),
    }),
    [Type.REQUEST_PERMANENT_MAILBOXES]: state => ({
      ...state,
      permanentMailboxes: { ...state.permanentMailboxes, fetching: true },
    }),
    // After a failure the known mailboxes stay with `hasFailed` set; the next list replaces them
    // all and clears the flag.
    [Type.RECEIVE_PERMANENT_MAILBOXES]: (
      state,
      { mailboxes }: ActionOf<typeof receivePermanentMailboxes>,
    ) => ({
      ...state,
      permanentMailboxes: {
        entity: mailboxes
          ? Object.fromEntries(mailboxes.map(mailbox => [mailbox.id, mailbox]))
          : state.permanentMailboxes.entity,
        fetching: false,
        hasFailed: !mailboxes,
      },
    }),
    // Mails and `hasFailed` of the last attempt stay while the new one runs, so there is still
    // something to show.
    [Type.REQUEST_EMAILS_FOR_MAILBOX]: (state, { mailboxId }: ActionOf<typeof requestEmailsForMailbox>) =>
      withMailbox(state, mailboxId, { fetching: true }),
    // `entity` is left out when the fetch failed, since an undefined one would erase the old
    // mails. Example: an entry { entity: [a], fetching: true } that gets no list becomes { entity:
    // [a], fetching: false, hasFailed: true }. The clock difference is one value for all mailboxes
    // and is taken from each answer, 0 if the creator was given none.
    [Type.RECEIVE_EMAILS_FOR_MAILBOX]: (
      state,
      { mailboxId, emails: entity, clockAheadMs }: ActionOf<typeof receiveEmailsForMailbox>,
    ) => ({
      ...withMailbox(state, mailboxId, { fetching: false, hasFailed: !entity, ...(entity && { entity }) }),
      clockAheadMs,
    }),
    [Type.RECORD_ASSERT_EMAIL]: openForm('creating-assertion'),
    [Type.RECORD_OPEN_EMAIL]: openForm('creating-open-email'),
    [Type.OPEN_EDIT_EMAIL_SELECTOR_FORM]: openForm('editing'),
  },
};
