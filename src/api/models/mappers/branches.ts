import * as branches from '../branches.ts';
import { mappers } from '../define.ts';

// biome-ignore format: one definition a line
export const {
  BranchedEntityFromJSON, BranchedEntityFromJSONTyped, BranchedEntityToJSON, instanceOfBranchedEntity,
  MergedEntityFromJSON, MergedEntityFromJSONTyped, MergedEntityToJSON, instanceOfMergedEntity,
  BranchMergeInfoFromJSON, BranchMergeInfoFromJSONTyped, BranchMergeInfoToJSON, instanceOfBranchMergeInfo,
  BranchFromJSON, BranchFromJSONTyped, BranchToJSON, instanceOfBranch,
  BranchMergeRequestFromJSON, BranchMergeRequestFromJSONTyped, BranchMergeRequestToJSON, instanceOfBranchMergeRequest,
  BranchQueryResultFromJSON, BranchQueryResultFromJSONTyped, BranchQueryResultToJSON, instanceOfBranchQueryResult,
  BranchedEntitiesUpdateFromJSON, BranchedEntitiesUpdateFromJSONTyped, BranchedEntitiesUpdateToJSON, instanceOfBranchedEntitiesUpdate,
  MergedVariantFromJSON, MergedVariantFromJSONTyped, MergedVariantToJSON, instanceOfMergedVariant,
  ConversationFromJSON, ConversationFromJSONTyped, ConversationToJSON, instanceOfConversation,
  ConversationCreateRequestFromJSON, ConversationCreateRequestFromJSONTyped, ConversationCreateRequestToJSON, instanceOfConversationCreateRequest,
  ConversationMessageFromJSON, ConversationMessageFromJSONTyped, ConversationMessageToJSON, instanceOfConversationMessage,
  ConversationCreateResponseFromJSON, ConversationCreateResponseFromJSONTyped, ConversationCreateResponseToJSON, instanceOfConversationCreateResponse,
  ConversationMessageQueryResultFromJSON, ConversationMessageQueryResultFromJSONTyped, ConversationMessageQueryResultToJSON, instanceOfConversationMessageQueryResult,
  ConversationMessageUpdateRequestFromJSON, ConversationMessageUpdateRequestFromJSONTyped, ConversationMessageUpdateRequestToJSON, instanceOfConversationMessageUpdateRequest,
  ConversationQueryResultFromJSON, ConversationQueryResultFromJSONTyped, ConversationQueryResultToJSON, instanceOfConversationQueryResult,
} = mappers(branches);
