/*
 * Declares the endpoints for workspace integrations, OAuth tokens, issues and external
 * repositories. The tables are linked by ids: an integration id leads to its issue tracker
 * schemas, to issue suggestions and to uncommitted issues, and an OAuth token id can filter a
 * workspace's integrations. Edits take ifMatch in several places, and the commit operation uses
 * needMatch instead. Each table goes through resource, which yields the four exports named after
 * its first argument.
 */
import type {
  GithubRepository,
  Issue,
  IssueIdQueryResult,
  IssueQueryResult,
  IssueSchema,
  IssueSuggestions,
  OauthCode,
  OauthToken,
  OauthTokenQueryResult,
  WorkspaceIntegration,
  WorkspaceIntegrationClaimRequest,
  WorkspaceIntegrationQueryResult,
} from '../../models/index.ts';
import { body, del, get, ifMatch, maybeBody, need, needMatch, page, patch, post, put } from '../operation.ts';
import { resource } from '../resource.ts';

/**
 * Integrations are listed in two ways: by workspace, with optional filters and paging, or across
 * workspaces by integration_type, which is needed there, without paging. The workspace form takes
 * both integration_type and integration_types, the latter declared after the paging inputs.
 * Updating is a PUT, so the body stands for the whole integration rather than a partial change.
 * setIssueTrackerSchemaIds sends a bare array such as ["a","b"], while upsertIssueTrackerSchemas
 * sends one IssueSchema per call.
 */
export const {
  WorkspaceIntegrationApi,
  WorkspaceIntegrationApiFactory,
  WorkspaceIntegrationApiFetchParamCreator,
  WorkspaceIntegrationApiFp,
} = resource('WorkspaceIntegrationApi', {
  claimIntegration: post(
    '/workspaces/{workspace_id}/integrations/claim',
    body<WorkspaceIntegrationClaimRequest>('workspaceIntegrationClaimRequest'),
  ).answers<WorkspaceIntegration>(),
  createWorkspaceIntegration: post(
    '/integrations',
    body<WorkspaceIntegration>('workspaceIntegration'),
  ).answers<WorkspaceIntegration>(),
  getIssueTrackerSchema: get(
    '/integrations/{integration_id}/issueTracker/schemas/{schema_id}',
  ).answers<IssueSchema>(),
  getIssueTrackerSchemaKeyFields: get('/integrations/{id}/issueTracker/schemaKeyFields'),
  getWorkspaceIntegration: get('/integrations/{id}').answers<WorkspaceIntegration>(),
  queryByWorkspaceId: get(
    '/workspaces/{workspace_id}/integrations',
    'integration_type',
    'oauth_token_id',
    'user_id',
    'enabled',
    ...page,
    'integration_types',
  ).answers<WorkspaceIntegrationQueryResult>(),
  queryWorkspaceIntegrations: get(
    '/integrations',
    need('integration_type'),
    'installation_id',
    'github_installation_id',
  ).answers<WorkspaceIntegrationQueryResult>(),
  removeWorkspaceIntegration: del('/integrations/{id}').response(),
  setIssueTrackerSchemaIds: put(
    '/integrations/{id}/issueTracker/schemaIds',
    body<string[]>('requestBody'),
  ).response(),
  updateWorkspaceIntegration: put(
    '/integrations/{id}',
    body<WorkspaceIntegration>('workspaceIntegration'),
    ifMatch,
  ).answers<WorkspaceIntegration>(),
  upsertIssueTrackerSchemas: put(
    '/integrations/{id}/issueTracker/schemas',
    body<IssueSchema>('issueSchema'),
  ).response(),
});

/**
 * There are two ways to gain a token: store an OauthToken directly, or post an OauthCode to
 * exchange and receive the token made from it. Removal answers the token, unlike the integration
 * and issue removals, which name no result model.
 */
export const { OauthTokenApi, OauthTokenApiFactory, OauthTokenApiFetchParamCreator, OauthTokenApiFp } =
  resource('OauthTokenApi', {
    createOauthToken: post('/oauthTokens', body<OauthToken>('oauthToken')).answers<OauthToken>(),
    exchangeOauthCode: post('/oauthTokens/exchange', body<OauthCode>('oauthCode')).answers<OauthToken>(),
    getOauthToken: get('/oauthTokens/{id}').answers<OauthToken>(),
    queryOauthTokens: get(
      '/oauthTokens',
      need('organization_id'),
      'token_type',
      ...page,
    ).answers<OauthTokenQueryResult>(),
    removeOauthToken: del('/oauthTokens/{id}').answers<OauthToken>(),
    updateOauthToken: patch(
      '/oauthTokens/{id}',
      body<OauthToken>('oauthToken'),
      ifMatch,
    ).answers<OauthToken>(),
  });

/**
 * commit is the one entry that uses needMatch, and it sends no body, so the match value and the
 * issue id are all it carries. The two patches declare ifMatch before the body, the reverse of
 * most tables, and their body is optional. updateCommitted has its own path, separate from the
 * general update. queryUncommittedByIntegrationId answers an id result rather than full issues, so
 * details take a getIssue call for each id.
 */
export const { IssueApi, IssueApiFactory, IssueApiFetchParamCreator, IssueApiFp } = resource('IssueApi', {
  commit: post('/issues/{issue_id}/commit', needMatch).response(),
  createIssue: post('/issues', body<Issue>('issue'), 'issue_tracker_id').answers<Issue>(),
  getIssue: get('/issues/{issue_id}').answers<Issue>(),
  getIssueSuggestions: get(
    '/integrations/{integration_id}/issues/suggestions',
    need('project_id'),
    'query',
  ).answers<IssueSuggestions>(),
  queryIssuesByWorkspaceId: get(
    '/workspaces/{workspace_id}/issues',
    'open',
    'linkedTo',
    ...page,
  ).answers<IssueQueryResult>(),
  queryUncommittedByIntegrationId: get(
    '/integrations/{integration_id}/issues/uncommitted',
    ...page,
  ).answers<IssueIdQueryResult>(),
  removeIssue: del('/issues/{issue_id}').response(),
  updateCommitted: patch(
    '/issues/{issue_id}/committed',
    ifMatch,
    maybeBody<Issue>('issuePatch'),
  ).answers<Issue>(),
  updateIssue: patch('/issues/{issue_id}', ifMatch, maybeBody<Issue>('issuePatch')).answers<Issue>(),
});

/**
 * The result type is a plain array, not a query result wrapper, and no paging inputs are declared,
 * so there is no cursor to follow.
 */
export const {
  ExternalToolsApi,
  ExternalToolsApiFactory,
  ExternalToolsApiFetchParamCreator,
  ExternalToolsApiFp,
} = resource('ExternalToolsApi', {
  queryGithubRepositories: get('/externalTools/github/repositories', need('integration_id')).answers<
    GithubRepository[]
  >(),
});
