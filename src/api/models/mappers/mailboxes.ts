import { mappers } from '../define.ts';
import * as mailboxes from '../mailboxes.ts';

// biome-ignore format: one definition a line
export const {
  MailboxLifespanTypeFromJSON, MailboxLifespanTypeFromJSONTyped, MailboxLifespanTypeToJSON,
  MailboxFromJSON, MailboxFromJSONTyped, MailboxToJSON, instanceOfMailbox,
  MailboxesInWorkspaceResponseFromJSON, MailboxesInWorkspaceResponseFromJSONTyped, MailboxesInWorkspaceResponseToJSON, instanceOfMailboxesInWorkspaceResponse,
  CreateMailboxRequestFromJSON, CreateMailboxRequestFromJSONTyped, CreateMailboxRequestToJSON, instanceOfCreateMailboxRequest,
  CreatePermanentMailboxRequestFromJSON, CreatePermanentMailboxRequestFromJSONTyped, CreatePermanentMailboxRequestToJSON, instanceOfCreatePermanentMailboxRequest,
  UpdateMailboxStatusRequestFromJSON, UpdateMailboxStatusRequestFromJSONTyped, UpdateMailboxStatusRequestToJSON, instanceOfUpdateMailboxStatusRequest,
} = mappers(mailboxes);
