/*
 * Describes branches of tests and flows, the record of their merges and the conversations held
 * about them. A branch lists the entities it holds and one entry per merge, and each merge entry
 * lists the entities it merged with their version numbers. Conversations refer to a branch or
 * entity by id rather than nesting it, and messages refer to their conversation the same way.
 * Creating a conversation sends its first message along, and the response returns both records.
 */
import {
  answer,
  flag,
  freeForm,
  listOf,
  model,
  moment,
  number,
  one,
  oneOf,
  required,
  text,
  type ValueOf,
  value,
} from './define.ts';
import { mergedVariant, stamps } from './fields.ts';

/**
 * versions must be present, yet both it and branched_from are declared as plain value, so this
 * model says nothing of their shape and readers have to check it before use.
 */
export type BranchedEntity = ValueOf<typeof BranchedEntity>;
export const BranchedEntity = model({
  id: required(text),
  type: required(oneOf('test', 'flow')),
  versions: required(value),
  branched_from: value,
});

/**
 * target_version is the one version that is not required, so code comparing source with target
 * must handle its absence.
 */
export type MergedEntity = ValueOf<typeof MergedEntity>;
export const MergedEntity = model({
  id: required(text),
  type: required(oneOf('test', 'flow')),
  source_version: required(number),
  target_version: number,
  version: required(number),
});

export type BranchMergeInfo = ValueOf<typeof BranchMergeInfo>;
export const BranchMergeInfo = model({
  merged_time: moment,
  merged_by_id: text,
  merged_to: text,
  entities: listOf(MergedEntity),
});

export type Branch = ValueOf<typeof Branch>;
export const Branch = freeForm({
  id: text,
  name: text,
  workspace_id: text,
  organization_id: text,
  status: text,
  ...stamps,
  entities: listOf(BranchedEntity),
  merges: listOf(BranchMergeInfo),
});

/**
 * Both ends of the merge are optional text, so the type alone does not guarantee that a request
 * names a source and a target.
 */
export type BranchMergeRequest = ValueOf<typeof BranchMergeRequest>;
export const BranchMergeRequest = model({
  diff_match: value,
  to: text,
  from: text,
});

export type BranchQueryResult = ValueOf<typeof BranchQueryResult>;
export const BranchQueryResult = answer({
  branches: listOf(Branch),
  cursor: text,
});

/**
 * One operation applies to the whole list, so adding some entities and removing others takes two
 * updates. Removal uses the same entity model, which means versions is required there too.
 */
export type BranchedEntitiesUpdate = ValueOf<typeof BranchedEntitiesUpdate>;
export const BranchedEntitiesUpdate = model({
  operation: required(oneOf('add', 'remove')),
  entities: required(listOf(BranchedEntity)),
});

/**
 * The lower-case mergedVariant is the shared set of fields and this is the model made from it, so
 * a change in fields.ts changes this model as well.
 */
export type MergedVariant = ValueOf<typeof MergedVariant>;
export const MergedVariant = model(mergedVariant);

/**
 * entity_type allows 'branch' besides the 'test' and 'flow' that a BranchedEntity can be, so it
 * cannot be passed on as a BranchedEntity type without a check.
 */
export type Conversation = ValueOf<typeof Conversation>;
export const Conversation = model({
  id: text,
  branch_name: text,
  branch_id: text,
  workspace_id: text,
  entity_type: oneOf('branch', 'test', 'flow'),
  entity_id: text,
  resolved: flag,
  resolved_time: moment,
  ...stamps,
});

export type ConversationCreateRequest = ValueOf<typeof ConversationCreateRequest>;
export const ConversationCreateRequest = model({
  conversation: one(Conversation),
  message_content: text,
});

/**
 * Carries its own copy of the branch and entity references, so a message can be placed without
 * loading its conversation.
 */
export type ConversationMessage = ValueOf<typeof ConversationMessage>;
export const ConversationMessage = model({
  id: text,
  conversation_id: text,
  branch_name: text,
  branch_id: text,
  workspace_id: text,
  entity_type: oneOf('branch', 'test', 'flow'),
  entity_id: text,
  content: text,
  ...stamps,
});

export type ConversationCreateResponse = ValueOf<typeof ConversationCreateResponse>;
export const ConversationCreateResponse = model({
  conversation: one(Conversation),
  conversation_message: one(ConversationMessage),
});

export type ConversationMessageQueryResult = ValueOf<typeof ConversationMessageQueryResult>;
export const ConversationMessageQueryResult = answer({
  conversation_messages: listOf(ConversationMessage),
  cursor: text,
});

/**
 * Holds the new text but no message id, so the message has to be identified outside this body. The
 * text is called message_content here and content on the message itself.
 */
export type ConversationMessageUpdateRequest = ValueOf<typeof ConversationMessageUpdateRequest>;
export const ConversationMessageUpdateRequest = model({
  message_content: text,
});

export type ConversationQueryResult = ValueOf<typeof ConversationQueryResult>;
export const ConversationQueryResult = answer({
  conversations: listOf(Conversation),
  cursor: text,
});
