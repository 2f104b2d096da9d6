/*
 * Describes a chat exchange: the user's text with its context and history going in, and a reply
 * with suggested actions coming out. The same entity list model is used for the user's context,
 * for the reply and for actions that work on entities. Suggested actions share a base model, and
 * action_type decides which subtype supplies the remaining fields.
 */
import {
  enumeration,
  flag,
  listOf,
  model,
  one,
  oneOf,
  required,
  type Subtypes,
  subtype,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';
import { EntityTypeEnum } from './shared.ts';

export type ChatAction = ValueOf<typeof ChatAction>;
export const ChatAction = model(
  {
    action_type: required(
      oneOf(
        'deep_link',
        'external_link',
        'failure_categorization',
        'create_plan_from_test_list',
        'add_label',
      ),
    ),
    display_text: required(text),
  },
  {
    by: 'action_type',
    // A function, because the subtypes are built from ChatAction further down and do not exist yet
    // when this object is created. The declared return type also keeps TypeScript from inferring
    // ChatAction from consts that depend on it. A new action needs its value in oneOf, an entry
    // here and a subtype below.
    subtypes: (): Subtypes => ({
      add_label: ChatActionAddLabel,
      create_plan_from_test_list: ChatActionCreatePlanFromTestList,
      deep_link: ChatActionDeepLink,
      external_link: ChatActionExternalLink,
      failure_categorization: ChatActionFailureCategorization,
    }),
  },
);

/**
 * One entry holds ids of a single entity_type, so two kinds of entity take two entries. names is
 * optional and nothing ties its length to ids, so do not count on a name for each id.
 */
export type ChatContextEntityList = ValueOf<typeof ChatContextEntityList>;
export const ChatContextEntityList = model({
  entity_type: required(one(EntityTypeEnum)),
  is_focus: required(flag),
  ids: required(texts),
  names: texts,
});

/**
 * The entities are required but the label is not, so a suggestion can arrive without the label to
 * add.
 */
export type ChatActionAddLabel = ValueOf<typeof ChatActionAddLabel>;
export const ChatActionAddLabel = subtype(ChatAction, {
  label: text,
  entities: required(listOf(ChatContextEntityList)),
});

export type ChatActionCreatePlanFromTestList = ValueOf<typeof ChatActionCreatePlanFromTestList>;
export const ChatActionCreatePlanFromTestList = subtype(ChatAction, {
  name: text,
  description: text,
  entities: required(listOf(ChatContextEntityList)),
});

/**
 * Carries a path, whereas the external link carries a URL in a field of another name, so check
 * action_type before reading the destination.
 */
export type ChatActionDeepLink = ValueOf<typeof ChatActionDeepLink>;
export const ChatActionDeepLink = subtype(ChatAction, {
  to_path: required(text),
});

export type ChatActionExternalLink = ValueOf<typeof ChatActionExternalLink>;
export const ChatActionExternalLink = subtype(ChatAction, {
  to_url: required(text),
});

export type ChatActionFailureCategorization = ValueOf<typeof ChatActionFailureCategorization>;
export const ChatActionFailureCategorization = subtype(ChatAction, {
  failure_category_id: required(text),
  test_run_id: text,
});

export type ChatMessageRoleEnum = ValueOf<typeof ChatMessageRoleEnum>;
export const ChatMessageRoleEnum = enumeration('user', 'model');

export type ChatHistoryItem = ValueOf<typeof ChatHistoryItem>;
export const ChatHistoryItem = model({
  role: required(one(ChatMessageRoleEnum)),
  message: required(text),
});

export type ChatUserContext = ValueOf<typeof ChatUserContext>;
export const ChatUserContext = model({
  location_description: required(text),
  additional_context_description: text,
  entities: listOf(ChatContextEntityList),
});

/**
 * The new text is separate from history, whose items each need a role of 'user' or 'model'. The
 * user context is required even on a first request, and within it at least location_description.
 */
export type ChatRequest = ValueOf<typeof ChatRequest>;
export const ChatRequest = model({
  user_text: required(text),
  session_id: text,
  user_context: required(one(ChatUserContext)),
  history: listOf(ChatHistoryItem),
  module_override: value,
});

/**
 * Returns neither the session id nor the history, so a caller that wants to continue the chat
 * cannot take them from here.
 */
export type ChatResponse = ValueOf<typeof ChatResponse>;
export const ChatResponse = model({
  workspace_id: required(text),
  response_text: required(text),
  action_suggestions: listOf(ChatAction),
  entities: listOf(ChatContextEntityList),
});
