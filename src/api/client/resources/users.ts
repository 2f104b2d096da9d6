/*
 * Describes the calls for users, roles, role grants, resource groups and login as five tables,
 * which resource() turns into the exports when the module loads. The five role operations come
 * ready made from role-operations.ts and stand in both UserApi and RoleApi, so callers of either
 * use the same definitions.
 */
import type {
  CompanyQueryResult,
  EmailLoginRequest,
  LoginProviderQuery,
  LoginProviderResult,
  OrganizationQueryResult,
  ReactivateUserRequest,
  RegisterUserRequest,
  ResourceGroup,
  ResourceGroupBinding,
  ResourceGroupQueryResult,
  RoleGrant,
  RoleGrantQueryResult,
  User,
  UserIdAndRolesResult,
  UserQueryResult,
  UserWithAllAttributes,
  UserWithAllAttributesQueryResult,
} from '../../models/index.ts';
import { body, del, get, ifMatch, need, page, patch, post, put } from '../operation.ts';
import { resource } from '../resource.ts';
import {
  acknowledgeWorkspaceRole,
  getUserCompanyRoles,
  getUserRoles,
  updateUserCompanyRoles,
  updateUserRoles,
} from './role-operations.ts';

/**
 * The shorthand entries are the imported role operations, so renaming an import also renames the
 * method offered here. In queryUsers the page entries are spread before include_historic, whereas
 * the other lists in this table end with them; keep that in mind when adding a name. removeUser
 * declares a User as its result, but removeOktaUser, which goes by email, ends in response().
 */
export const { UserApi, UserApiFactory, UserApiFetchParamCreator, UserApiFp } = resource('UserApi', {
  acknowledgeWorkspaceRole,
  getSelf: get('/self').answers<User>(),
  getUser: get('/users/{id}').answers<User>(),
  getUserCompanies: get('/users/{id}/companies').answers<CompanyQueryResult>(),
  getUserCompanyRoles,
  getUserOrganizations: get('/users/{id}/organizations').answers<OrganizationQueryResult>(),
  getUserRoleGrants: get(
    '/users/{id}/roleGrants',
    need('parent_namespace'),
    need('parent_id'),
  ).answers<RoleGrantQueryResult>(),
  getUserRoles,
  getUserWithAllAttributes: get('/users/withAllAttributes/{id}').answers<UserWithAllAttributes>(),
  getWorkspaceUser: get('/workspaces/{workspace_id}/users/{id}').answers<User>(),
  queryUsers: get('/users', 'email', 'workspace_id', ...page, 'include_historic').answers<UserQueryResult>(),
  queryUsersWithAllAttributes: get(
    '/users/withAllAttributes',
    'email',
    'organization_id',
    ...page,
  ).answers<UserWithAllAttributesQueryResult>(),
  queryWorkspaceUserAssociations: get(
    '/users/workspaceAssociations',
    ...page,
  ).answers<UserIdAndRolesResult>(),
  reactivateUser: post('/users/reactivate', body<ReactivateUserRequest>('reactivateUserRequest')).response(),
  registerUser: post('/users', body<RegisterUserRequest>('registerUserRequest')).response(),
  removeOktaUser: del('/users/okta-user/{email}').response(),
  removeUser: del('/users/{id}').answers<User>(),
  sendUserVerificationEmail: post('/user-verification/email').response(),
  updateSelf: patch('/self').answers<User>(),
  updateUser: patch('/users/{id}', body<User>('user'), ifMatch).answers<User>(),
  updateUserCompanyRoles,
  updateUserRoles,
});

/**
 * Holds nothing of its own: all five entries are constants that UserApi lists too. An operation
 * added only here would not appear there.
 */
export const { RoleApi, RoleApiFactory, RoleApiFetchParamCreator, RoleApiFp } = resource('RoleApi', {
  acknowledgeWorkspaceRole,
  getUserCompanyRoles,
  getUserRoles,
  updateUserCompanyRoles,
  updateUserRoles,
});

/**
 * Grants are listed by parent, with the same pair of needed names that getUserRoleGrants takes
 * below a user's path. The table can create, read, list and remove a grant, but has no entry that
 * updates one.
 */
export const { RoleGrantApi, RoleGrantApiFactory, RoleGrantApiFetchParamCreator, RoleGrantApiFp } = resource(
  'RoleGrantApi',
  {
    createRoleGrant: post('/roleGrants', body<RoleGrant>('roleGrant')).answers<RoleGrant>(),
    getRoleGrant: get('/roleGrants/{id}').answers<RoleGrant>(),
    queryRoleGrants: get(
      '/roleGrants',
      need('parent_namespace'),
      need('parent_id'),
    ).answers<RoleGrantQueryResult>(),
    removeRoleGrant: del('/roleGrants/{id}').response(),
  },
);

/**
 * Adding and removing a binding share one path and differ only in the verb. Group, namespace and
 * resource id are all in the path, for example /resourceGroups/g1/bindings/n1/r1, so neither entry
 * declares a body. Recovery puts its prefix before the collection, as recoverTest does.
 */
export const {
  ResourceGroupApi,
  ResourceGroupApiFactory,
  ResourceGroupApiFetchParamCreator,
  ResourceGroupApiFp,
} = resource('ResourceGroupApi', {
  addResourceGroupBinding: put(
    '/resourceGroups/{resource_group_id}/bindings/{resource_namespace}/{resource_id}',
  ).answers<ResourceGroupBinding>(),
  createResourceGroup: post('/resourceGroups', body<ResourceGroup>('resourceGroup')).answers<ResourceGroup>(),
  getResourceGroup: get('/resourceGroups/{id}').answers<ResourceGroup>(),
  patchResourceGroup: patch(
    '/resourceGroups/{id}',
    body<ResourceGroup>('resourceGroup'),
  ).answers<ResourceGroup>(),
  queryResourceGroups: get(
    '/resourceGroups',
    need('parent_namespace'),
    need('parent_id'),
    'resource_namespace',
    'resource_id',
    'short_name',
  ).answers<ResourceGroupQueryResult>(),
  recoverResourceGroup: post('/recover/resourceGroups/{id}').answers<ResourceGroup>(),
  removeResourceGroup: del('/resourceGroups/{id}').answers<ResourceGroup>(),
  removeResourceGroupBinding: del(
    '/resourceGroups/{resource_group_id}/bindings/{resource_namespace}/{resource_id}',
  ).answers<ResourceGroupBinding>(),
});

/**
 * Both calls are posts with a body, even the lookup of a provider. POST is not among the methods
 * that RetryHelper repeats, so a passing failure there is not retried by that helper.
 */
export const { LoginApi, LoginApiFactory, LoginApiFetchParamCreator, LoginApiFp } = resource('LoginApi', {
  getLoginProvider: post(
    '/login/provider',
    body<LoginProviderQuery>('loginProviderQuery'),
  ).answers<LoginProviderResult>(),
  requestEmailLogin: post('/login/email', body<EmailLoginRequest>('emailLoginRequest')).response(),
});
