/*
 * Defines the payload shapes for mailboxes: the entity, the workspace listing, and the requests to
 * create one or change its status. Mailbox and the general create request share the lifespan
 * enumeration, which therefore has to be declared first.
 */
import {
  answer,
  enumeration,
  listOf,
  model,
  moment,
  number,
  one,
  oneOf,
  required,
  text,
  type ValueOf,
} from './define.ts';
import { stamps } from './fields.ts';

export type MailboxLifespanType = ValueOf<typeof MailboxLifespanType>;
export const MailboxLifespanType = enumeration('permanent', 'variable');

/**
 * The stamps spread adds shared keys from fields.ts; a key written after it would replace a stamp
 * of the same name.
 */
export type Mailbox = ValueOf<typeof Mailbox>;
export const Mailbox = model({
  id: text,
  email_address: text,
  context_id: text,
  ...stamps,
  workspace_id: text,
  name: text,
  description: text,
  lifespan: one(MailboxLifespanType),
  disabled_time: moment,
});

export type MailboxesInWorkspaceResponse = ValueOf<typeof MailboxesInWorkspaceResponse>;
export const MailboxesInWorkspaceResponse = answer({
  mailboxes: listOf(Mailbox),
  remaining_allowed_mailboxes: number,
});

export type CreateMailboxRequest = ValueOf<typeof CreateMailboxRequest>;
export const CreateMailboxRequest = model({
  workspace_id: required(text),
  context_id: text,
  address_prefix: text,
  name: text,
  description: text,
  lifespan: one(MailboxLifespanType),
});

/**
 * Takes neither lifespan nor context_id, unlike CreateMailboxRequest.
 */
export type CreatePermanentMailboxRequest = ValueOf<typeof CreatePermanentMailboxRequest>;
export const CreatePermanentMailboxRequest = model({
  workspace_id: required(text),
  address_prefix: text,
  name: text,
  description: text,
});

/**
 * The change is sent as a word, 'enabled' or 'disabled', while Mailbox declares a disabled_time
 * moment.
 */
export type UpdateMailboxStatusRequest = ValueOf<typeof UpdateMailboxStatusRequest>;
export const UpdateMailboxStatusRequest = model({
  status: required(oneOf('enabled', 'disabled')),
});
