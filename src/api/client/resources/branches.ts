import {
  type Branch,
  type BranchedEntitiesUpdate,
  type BranchMergeRequest,
  type BranchQueryResult,
  type ChatRequest,
  type ChatResponse,
  type Conversation,
  type ConversationCreateRequest,
  type ConversationCreateResponse,
  type ConversationMessage,
  type ConversationMessageQueryResult,
  type ConversationMessageUpdateRequest,
  type ConversationQueryResult,
  membersOf,
} from '../../models/index.ts';
import { body, del, get, ifMatch, maybeBody, need, page, patch, post, put } from '../operation.ts';
import { resource } from '../resource.ts';

export const QueryConversationMessagesEntityTypeEnum = membersOf('branch', 'test', 'flow');

export const { BranchApi, BranchApiFactory, BranchApiFetchParamCreator, BranchApiFp } = resource(
  'BranchApi',
  {
    createBranch: post('/branch', body<Branch>('branch')).answers<Branch>(),
    getBranch: get('/branch/{id}').answers<Branch>(),
    getBranchByName: get('/branch/{workspace_id}/{name}').answers<Branch>(),
    mergeBranches: post(
      '/branch/{workspace_id}/merge',
      'from',
      'to',
      maybeBody<BranchMergeRequest>('branchMergeRequest'),
    ).answers<Branch>(),
    queryBranches: get('/branch', need('workspace_id'), 'status', ...page).answers<BranchQueryResult>(),
    recoverBranch: post('/recover/branch/{id}').answers<Branch>(),
    refreshSnapshot: post('/branch/{workspace_id}/snapshot/{snapshot_branch_name}').answers<Branch>(),
    removeBranch: del('/branch/{id}').answers<Branch>(),
    updateBranch: put('/branch/{id}', body<Branch>('branch'), ifMatch).answers<Branch>(),
    updateEntities: put(
      '/branch/{workspace_id}/{name}/entities',
      body<BranchedEntitiesUpdate>('branchedEntitiesUpdate'),
    ).answers<Branch>(),
  },
);

export const { ChatApi, ChatApiFactory, ChatApiFetchParamCreator, ChatApiFp } = resource('ChatApi', {
  requestChat: post('/chat/{workspace_id}/request', body<ChatRequest>('chatRequest')).answers<ChatResponse>(),
});

export const {
  ConversationApi,
  ConversationApiFactory,
  ConversationApiFetchParamCreator,
  ConversationApiFp,
} = resource('ConversationApi', {
  createConversation: post(
    '/conversations',
    body<ConversationCreateRequest>('conversationCreateRequest'),
  ).answers<ConversationCreateResponse>(),
  createConversationMessage: post(
    '/conversations/{conversation_id}/messages',
    body<ConversationMessageUpdateRequest>('conversationMessageUpdateRequest'),
  ).answers<ConversationMessage>(),
  queryConversationMessages: get(
    '/conversations/messages',
    need('workspace_id'),
    need('branch_name'),
    need('entity_type'),
    need('entity_id'),
    ...page,
  ).answers<ConversationMessageQueryResult>(),
  queryConversations: get(
    '/conversations',
    need('workspace_id'),
    need('branch_name'),
    ...page,
  ).answers<ConversationQueryResult>(),
  removeConversation: del('/conversations/{conversation_id}').response(),
  removeConversationMessage: del('/conversations/messages/{conversation_message_id}').response(),
  resolveConversation: post('/conversations/{conversation_id}/resolve').answers<Conversation>(),
  unresolveConversation: post('/conversations/{conversation_id}/unresolve').answers<Conversation>(),
  updateConversationMessage: patch(
    '/conversations/messages/{conversation_message_id}',
    body<ConversationMessageUpdateRequest>('conversationMessageUpdateRequest'),
  ).answers<ConversationMessage>(),
});
