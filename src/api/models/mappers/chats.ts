import * as chats from '../chats.ts';
import { mappers } from '../define.ts';

// biome-ignore format: one definition a line
export const {
  ChatActionFromJSON, ChatActionFromJSONTyped, ChatActionToJSON, instanceOfChatAction,
  ChatContextEntityListFromJSON, ChatContextEntityListFromJSONTyped, ChatContextEntityListToJSON, instanceOfChatContextEntityList,
  ChatActionAddLabelFromJSON, ChatActionAddLabelFromJSONTyped, ChatActionAddLabelToJSON, instanceOfChatActionAddLabel,
  ChatActionCreatePlanFromTestListFromJSON, ChatActionCreatePlanFromTestListFromJSONTyped, ChatActionCreatePlanFromTestListToJSON, instanceOfChatActionCreatePlanFromTestList,
  ChatActionDeepLinkFromJSON, ChatActionDeepLinkFromJSONTyped, ChatActionDeepLinkToJSON, instanceOfChatActionDeepLink,
  ChatActionExternalLinkFromJSON, ChatActionExternalLinkFromJSONTyped, ChatActionExternalLinkToJSON, instanceOfChatActionExternalLink,
  ChatActionFailureCategorizationFromJSON, ChatActionFailureCategorizationFromJSONTyped, ChatActionFailureCategorizationToJSON, instanceOfChatActionFailureCategorization,
  ChatMessageRoleEnumFromJSON, ChatMessageRoleEnumFromJSONTyped, ChatMessageRoleEnumToJSON,
  ChatHistoryItemFromJSON, ChatHistoryItemFromJSONTyped, ChatHistoryItemToJSON, instanceOfChatHistoryItem,
  ChatUserContextFromJSON, ChatUserContextFromJSONTyped, ChatUserContextToJSON, instanceOfChatUserContext,
  ChatRequestFromJSON, ChatRequestFromJSONTyped, ChatRequestToJSON, instanceOfChatRequest,
  ChatResponseFromJSON, ChatResponseFromJSONTyped, ChatResponseToJSON, instanceOfChatResponse,
} = mappers(chats);
