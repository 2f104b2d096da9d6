/*
 * Describes the links between a workspace and outside services, with the OAuth records used to
 * connect them. `WorkspaceIntegration` is the main record: it names the kind of integration and
 * has a separate optional field for the settings of each service. The smaller config schemas stand
 * above it because it reads them while the module loads. A claim request starts from the kind and
 * an installation id, and the OAuth code and token records cover the services that use tokens.
 */
import {
  answer,
  enumeration,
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
  texts,
  type ValueOf,
  value,
} from './define.ts';
import { stamps } from './fields.ts';
import { IssueSchema } from './issues.ts';
import { Tag } from './shared.ts';

/**
 * Has eleven values, of which `WorkspaceIntegrationClaimRequest` lists eight. A new value here
 * does not become claimable until it is added there too.
 */
export type IntegrationTypeEnum = ValueOf<typeof IntegrationTypeEnum>;
export const IntegrationTypeEnum = enumeration(
  'atlassian_connect',
  'export_feed_google_bigquery',
  'export_feed_google_cloud_storage',
  'export_feed_google_pubsub',
  'github_app',
  'jira',
  'jira_server_plugin',
  'microsoft_teams_webhook',
  'segment',
  'slack',
  'xray',
);

/**
 * No field is required, since a token id, a user name and an API key are different ways to
 * identify the caller. Test for the one that is needed.
 */
export type WorkspaceIntegrationAuthentication = ValueOf<typeof WorkspaceIntegrationAuthentication>;
export const WorkspaceIntegrationAuthentication = model({
  oauth_token_id: text,
  user_id: text,
  username: text,
  api_key: text,
});

export type WorkspaceIntegrationStatistics = ValueOf<typeof WorkspaceIntegrationStatistics>;
export const WorkspaceIntegrationStatistics = model({
  last_write_operation_time: moment,
  last_read_operation_time: moment,
  write_operation_count: number,
  read_operation_count: number,
});

/**
 * Four separate switches, so one integration can ask for failures alone. None is required, and a
 * missing switch is not the same as `false` in the data.
 */
export type WorkspaceIntegrationConfigPlanRunEvents = ValueOf<typeof WorkspaceIntegrationConfigPlanRunEvents>;
export const WorkspaceIntegrationConfigPlanRunEvents = model({
  plan_run_started: flag,
  plan_run_passed: flag,
  plan_run_failed: flag,
  plan_run_status_changed: flag,
});

/**
 * The payload must be present but is a plain `value`, so its contents have to be checked where
 * they are read.
 */
export type WorkspaceIntegrationConfigAtlassianConnect = ValueOf<
  typeof WorkspaceIntegrationConfigAtlassianConnect
>;
export const WorkspaceIntegrationConfigAtlassianConnect = model({
  product_type: oneOf('jira', 'confluence'),
  installation_payload: required(value),
});

export type WorkspaceIntegrationConfigExport = ValueOf<typeof WorkspaceIntegrationConfigExport>;
export const WorkspaceIntegrationConfigExport = model({
  gcp_project_name: text,
  gcp_bigquery_dataset_name: text,
  gcp_bigquery_table_prefix: text,
  enable_personal_information_redaction: flag,
});

/**
 * Ids of schemas and projects are kept as plain lists beside the full `schemas`. Nothing here
 * keeps `schema_ids` and `schemas` in step, so code that changes one should consider the other.
 */
export type WorkspaceIntegrationConfigIssueTracker = ValueOf<typeof WorkspaceIntegrationConfigIssueTracker>;
export const WorkspaceIntegrationConfigIssueTracker = model({
  base_url: text,
  schema_ids: texts,
  project_ids: texts,
  schemas: listOf(IssueSchema),
});

export type WorkspaceIntegrationConfigJira = ValueOf<typeof WorkspaceIntegrationConfigJira>;
export const WorkspaceIntegrationConfigJira = model({
  id: text,
  name: required(text),
  avatarUrl: text,
  scopes: texts,
});

export type WorkspaceIntegrationConfigMicrosoftTeamsWebhook = ValueOf<
  typeof WorkspaceIntegrationConfigMicrosoftTeamsWebhook
>;
export const WorkspaceIntegrationConfigMicrosoftTeamsWebhook = model({
  webhook_url: required(text),
  card_actions_enabled: flag,
});

export type WorkspaceIntegrationConfigSegment = ValueOf<typeof WorkspaceIntegrationConfigSegment>;
export const WorkspaceIntegrationConfigSegment = model({
  destination_name: required(text),
  source_name: required(text),
});

export type SlackUser = ValueOf<typeof SlackUser>;
export const SlackUser = model({
  user_id: text,
  user_name: text,
});

export type SlackGroup = ValueOf<typeof SlackGroup>;
export const SlackGroup = model({
  group_id: text,
  group_name: text,
});

/**
 * The channel name is required but its id is not. Code that addresses the channel by id has to
 * handle a record that has only the name.
 */
export type WorkspaceIntegrationConfigSlack = ValueOf<typeof WorkspaceIntegrationConfigSlack>;
export const WorkspaceIntegrationConfigSlack = model({
  bot_user_id: text,
  channel_id: text,
  channel_name: required(text),
  team_id: text,
  team_name: text,
  user_id: text,
  mention_users: listOf(SlackUser),
  mention_groups: listOf(SlackGroup),
});

export type WorkspaceIntegrationConfigXray = ValueOf<typeof WorkspaceIntegrationConfigXray>;
export const WorkspaceIntegrationConfigXray = model({
  project_key: required(text),
  test_type: required(text),
});

/**
 * Nothing ties `integration_type` to the settings field that is filled: a record of type `slack`
 * with only `jira` set still fits. Read the type first, then check that its field exists. `export`
 * is a reserved word, allowed as a property name but not as a variable, so destructuring it needs
 * a new name.
 */
export type WorkspaceIntegration = ValueOf<typeof WorkspaceIntegration>;
export const WorkspaceIntegration = freeForm({
  id: text,
  workspace_id: text,
  name: text,
  integration_type: one(IntegrationTypeEnum),
  enabled: flag,
  authentication: one(WorkspaceIntegrationAuthentication),
  statistics: one(WorkspaceIntegrationStatistics),
  plan_run_events: one(WorkspaceIntegrationConfigPlanRunEvents),
  atlassian_connect: one(WorkspaceIntegrationConfigAtlassianConnect),
  export: one(WorkspaceIntegrationConfigExport),
  issue_tracker: one(WorkspaceIntegrationConfigIssueTracker),
  jira: one(WorkspaceIntegrationConfigJira),
  microsoft_teams_webhook: one(WorkspaceIntegrationConfigMicrosoftTeamsWebhook),
  segment: one(WorkspaceIntegrationConfigSegment),
  slack: one(WorkspaceIntegrationConfigSlack),
  xray: one(WorkspaceIntegrationConfigXray),
  ...stamps,
});

/**
 * Leaves out `jira_server_plugin`, `microsoft_teams_webhook` and `xray` from the full enumeration.
 * The two installation ids are separate optional fields, and the type does not demand either of
 * them for any kind.
 */
export type WorkspaceIntegrationClaimRequest = ValueOf<typeof WorkspaceIntegrationClaimRequest>;
export const WorkspaceIntegrationClaimRequest = model({
  integration_type: required(
    oneOf(
      'slack',
      'github_app',
      'jira',
      'atlassian_connect',
      'export_feed_google_bigquery',
      'export_feed_google_cloud_storage',
      'export_feed_google_pubsub',
      'segment',
    ),
  ),
  installation_id: text,
  github_installation_id: text,
});

/**
 * The list is required here, so no integrations means an empty list. In `OauthTokenQueryResult`
 * the list itself may be missing.
 */
export type WorkspaceIntegrationQueryResult = ValueOf<typeof WorkspaceIntegrationQueryResult>;
export const WorkspaceIntegrationQueryResult = answer({
  integrations: required(listOf(WorkspaceIntegration)),
  cursor: text,
});

/**
 * The error fields are optional whatever `success` says, so a failure may arrive without a code or
 * a message.
 */
export type WorkspaceIntegrationValidationResult = ValueOf<typeof WorkspaceIntegrationValidationResult>;
export const WorkspaceIntegrationValidationResult = model({
  success: flag,
  error_code: text,
  error_message: text,
});

/**
 * Accepts the same three token types as `OauthToken`, written out separately in another order.
 * Adding a service means changing both.
 */
export type OauthCode = ValueOf<typeof OauthCode>;
export const OauthCode = model({
  token_type: oneOf('slack', 'jira', 'segment'),
  code: text,
  redirect_uri: text,
  organization_id: text,
});

/**
 * In OAuth 2.0 `expires_in` is a lifetime in seconds and not a clock time: 3600 means one hour
 * after the token was issued. The record has no field for the moment of expiry, so it has to be
 * worked out from the time of issue.
 */
export type OauthToken = ValueOf<typeof OauthToken>;
export const OauthToken = model({
  id: text,
  ...stamps,
  organization_id: text,
  token_type: oneOf('segment', 'slack', 'jira'),
  name: text,
  access_token: text,
  scope: text,
  refresh_token: text,
  expires_in: number,
  raw_response: value,
  tags: listOf(Tag),
});

export type OauthTokenQueryResult = ValueOf<typeof OauthTokenQueryResult>;
export const OauthTokenQueryResult = answer({
  oauth_tokens: listOf(OauthToken),
  cursor: text,
});

/**
 * `id` is a plain `value`, so neither a number nor a string is promised; bring both sides to one
 * form before comparing. On GitHub `full_name` includes the owner, as in `owner/repo`, so it tells
 * apart repositories that share a `name`.
 */
export type GithubRepository = ValueOf<typeof GithubRepository>;
export const GithubRepository = model({
  id: required(value),
  name: required(text),
  html_url: text,
  description: text,
  full_name: required(text),
  is_public: required(flag),
});
