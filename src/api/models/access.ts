/*
 * Describes the data that the service exchanges about API keys, permissions, resource groups and
 * role grants. Each description is a constant, and the type of the same name is derived from it
 * with `ValueOf`, so a change to the constant changes both. The constants are evaluated from top
 * to bottom as the module loads: one that is used in another has to stand above it, or loading
 * fails with a ReferenceError.
 */
import { VornPlanType, VornSubscriptionPeriod } from './accounts.ts';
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
  readOnly,
  required,
  text,
  type ValueOf,
  value,
} from './define.ts';
import { Tag } from './shared.ts';

/**
 * Type and constant can share a name because TypeScript keeps types and values apart; one import
 * brings both.
 */
export type ApiKeyType = ValueOf<typeof ApiKeyType>;
export const ApiKeyType = enumeration(
  'ci_cd_integration',
  'command_line_interface',
  'custom',
  'database_query_execution',
  'deployment_trigger',
  'editor',
  'execution',
  'integration',
  'issue_tracker',
  'link_agent',
  'login',
  'selenium_agent',
  'usage_analytics',
  'viewer',
  'workspace_admin',
  'workspace_setup',
);

export type Scope = ValueOf<typeof Scope>;
/**
 * Both parts are required: a permission without its target is no valid scope.
 */
export const Scope = model({
  permission: required(oneOf('read', 'write', 'list', 'read_secret')),
  target: required(text),
});

export type ApiKey = ValueOf<typeof ApiKey>;
/**
 * No field is marked required, `secret` and `expiration_time` included, so code that reads a key
 * has to allow for their absence.
 */
export const ApiKey = freeForm({
  id: text,
  name: text,
  secret: text,
  type: one(ApiKeyType),
  scopes: listOf(Scope),
  tags: listOf(Tag),
  workspace_id: text,
  expiration_time: moment,
  created_time: moment,
  created_by_id: text,
});

export type ApiKeyCreationRequest = ValueOf<typeof ApiKeyCreationRequest>;
/**
 * Asks for a lifetime as a number, whereas the resulting `ApiKey` has an `expiration_time`. The
 * types are listed again rather than taken from `ApiKeyType`, because `integration` and `login`
 * are missing here. A new key type that may be requested must therefore be added in both lists.
 */
export const ApiKeyCreationRequest = model({
  time_to_live: number,
  name: required(text),
  scopes: listOf(Scope),
  tags: listOf(Tag),
  type: required(
    oneOf(
      'ci_cd_integration',
      'command_line_interface',
      'custom',
      'database_query_execution',
      'deployment_trigger',
      'editor',
      'execution',
      'issue_tracker',
      'link_agent',
      'selenium_agent',
      'usage_analytics',
      'viewer',
      'workspace_admin',
      'workspace_setup',
    ),
  ),
  workspace_id: text,
});

export type ApiKeyDetailsAccountDetails = ValueOf<typeof ApiKeyDetailsAccountDetails>;
export const ApiKeyDetailsAccountDetails = model({
  workspace_id: text,
  workspace_name: text,
  account_id: text,
  company_id: text,
  is_trial_account: flag,
  is_core_account: flag,
  vorn_plan_type: one(VornPlanType),
  vorn_subscription_period: one(VornSubscriptionPeriod),
});

export type ApiKeyDetails = ValueOf<typeof ApiKeyDetails>;
/**
 * Pairs a key with the account it belongs to. Either half may be absent.
 */
export const ApiKeyDetails = model({
  key_details: one(ApiKey),
  account_details: one(ApiKeyDetailsAccountDetails),
});

export type ApiKeyQueryResult = ValueOf<typeof ApiKeyQueryResult>;
/**
 * The list is required, so an answer without keys still has to carry an empty one; `cursor` may be
 * missing.
 */
export const ApiKeyQueryResult = answer({
  api_keys: required(listOf(ApiKey)),
  cursor: text,
});

export type AuthorizationPreflightResult = ValueOf<typeof AuthorizationPreflightResult>;
/**
 * `granted` is not required, so a missing value is possible and differs from `false`. Code that
 * decides on it should let only `true` pass.
 */
export const AuthorizationPreflightResult = model({
  granted: flag,
});

export type AuthorizationResult = ValueOf<typeof AuthorizationResult>;
export const AuthorizationResult = model({
  granted: flag,
});

export type RequestedAccessControlResponse = ValueOf<typeof RequestedAccessControlResponse>;
/**
 * Unlike the two results above, the decision itself is required here; only the reason may be left
 * out.
 */
export const RequestedAccessControlResponse = model({
  is_granted: required(flag),
  denial_reason: text,
});

export type ResourceGroupParentNamespace = ValueOf<typeof ResourceGroupParentNamespace>;
export const ResourceGroupParentNamespace = enumeration('workspaces');

export type ResourceGroupBindingNamespace = ValueOf<typeof ResourceGroupBindingNamespace>;
/**
 * Narrower than `RoleGrantScope`: of the kinds of resources named there, only these two can be
 * bound to a group.
 */
export const ResourceGroupBindingNamespace = enumeration('credentials', 'datatables');

export type BoundResourceGroup = ValueOf<typeof BoundResourceGroup>;
/**
 * Names both sides of a binding in one object: the parent under which the group stands and the
 * resource bound to it.
 */
export const BoundResourceGroup = model({
  id: text,
  parent_id: text,
  parent_namespace: one(ResourceGroupParentNamespace),
  resource_id: text,
  resource_namespace: one(ResourceGroupBindingNamespace),
});

export type DerivedResourceGroup = ValueOf<typeof DerivedResourceGroup>;
/**
 * The group's id is called `resource_group_id` here and `id` in `ResourceGroup`, so the two shapes
 * cannot stand in for each other.
 */
export const DerivedResourceGroup = model({
  resource_group_id: text,
  short_name: text,
  parent_id: text,
  parent_namespace: one(ResourceGroupParentNamespace),
});

export type ResourceGroup = ValueOf<typeof ResourceGroup>;
/**
 * `parent_id` and `parent_namespace` together identify the parent; `parent` itself has no fields
 * described here. The two times are read-only, but the ids of who created and last updated the
 * group are not marked so.
 */
export const ResourceGroup = model({
  id: text,
  short_name: text,
  namespaced_name: text,
  parent_id: text,
  parent_namespace: one(ResourceGroupParentNamespace),
  parent: value,
  description: text,
  created_time: readOnly(moment),
  created_by_id: text,
  last_updated_time: readOnly(moment),
  last_updated_by_id: text,
});

export type ResourceGroupBinding = ValueOf<typeof ResourceGroupBinding>;
/**
 * Links one resource to one group by id; the group's own fields are not repeated.
 */
export const ResourceGroupBinding = model({
  namespaced_resource_id: text,
  resource_id: text,
  resource_namespace: one(ResourceGroupBindingNamespace),
  resource_group_id: text,
  created_time: readOnly(moment),
  created_by_id: text,
});

export type ResourceGroupBindingToResourceAuditEvent = ValueOf<
  typeof ResourceGroupBindingToResourceAuditEvent
>;
/**
 * Carries the whole group and resource beside their ids, so the event can be read without looking
 * them up. `resource_namespace` is plain text here, not the enumeration that
 * `ResourceGroupBinding` uses, so the type does not limit it to the two known values.
 */
export const ResourceGroupBindingToResourceAuditEvent = model({
  resource_group_id: required(text),
  parent_namespace: required(one(ResourceGroupParentNamespace)),
  parent_id: required(text),
  resource_group: required(one(ResourceGroup)),
  resource: required(value),
  resource_namespace: required(text),
  created_time: moment,
  created_by_id: text,
});

export type ResourceGroupQueryResult = ValueOf<typeof ResourceGroupQueryResult>;
/**
 * The list is not marked required, and there is no cursor, unlike in `ApiKeyQueryResult`.
 */
export const ResourceGroupQueryResult = answer({
  resource_groups: listOf(ResourceGroup),
});

export type ResourceGroupsByResource = ValueOf<typeof ResourceGroupsByResource>;
/**
 * The resource is read-only and only the list of its groups is not.
 */
export const ResourceGroupsByResource = model({
  resource_id: readOnly(text),
  resource_namespace: readOnly(text),
  resource_groups: listOf(DerivedResourceGroup),
});

export type RoleGrantParentNamespace = ValueOf<typeof RoleGrantParentNamespace>;
export const RoleGrantParentNamespace = enumeration('workspaces');

export type RoleGrantPrincipalNamespace = ValueOf<typeof RoleGrantPrincipalNamespace>;
export const RoleGrantPrincipalNamespace = enumeration('users');

export type RoleGrantScope = ValueOf<typeof RoleGrantScope>;
/**
 * Says on what level a grant applies. Two of the values, `credentials` and `datatables`, are also
 * the namespaces that a resource group can bind.
 */
export const RoleGrantScope = enumeration(
  'global',
  'companies',
  'workspaces',
  'resource_groups',
  'credentials',
  'datatables',
);

export type RoleGrant = ValueOf<typeof RoleGrant>;
/**
 * Ties a principal to a role. The role can be given as `role_id` or `managed_role`; nothing in
 * this description demands one of them or rules out both. Here the creator's id is read-only as
 * well as the time, which is not so in `ResourceGroup`.
 */
export const RoleGrant = model({
  id: text,
  parent_namespace: one(RoleGrantParentNamespace),
  parent_id: text,
  role_id: text,
  managed_role: text,
  principal_id: text,
  principal_namespace: one(RoleGrantPrincipalNamespace),
  scope: one(RoleGrantScope),
  target: text,
  created_time: readOnly(moment),
  created_by_id: readOnly(text),
  acknowledged_status: readOnly(oneOf('requires_acknowledgement', 'acknowledged')),
});

export type RoleGrantBindingToPrincipalAuditEvent = ValueOf<typeof RoleGrantBindingToPrincipalAuditEvent>;
/**
 * Built like the event for resource groups, with the principal added. `principal` and `resource`
 * are required but their contents are not described, so code must check what it reads from them.
 */
export const RoleGrantBindingToPrincipalAuditEvent = model({
  role_grant_id: required(text),
  parent_namespace: required(one(RoleGrantParentNamespace)),
  parent_id: required(text),
  role_grant: required(one(RoleGrant)),
  resource: required(value),
  resource_namespace: required(text),
  principal: required(value),
  principal_namespace: required(text),
  created_time: moment,
  created_by_id: text,
});

export type RoleGrantQueryResult = ValueOf<typeof RoleGrantQueryResult>;
/**
 * The list may be missing, which a reader has to treat apart from an empty one.
 */
export const RoleGrantQueryResult = model({
  role_grants: listOf(RoleGrant),
});

export type ZendeskJwtResponse = ValueOf<typeof ZendeskJwtResponse>;
export const ZendeskJwtResponse = model({
  token: text,
});
