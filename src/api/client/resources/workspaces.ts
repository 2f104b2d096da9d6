/*
 * Describes the calls for organizations, invitations, networking, workspace copies, custom filters
 * and notes, one table per resource() call. Three of the shared role operations are listed again
 * for organizations. The models import is not type-only as a whole, because membersOf is called
 * while the module loads; the names marked type vanish at runtime.
 */
import {
  type Account,
  type CopyWorkspaceRequest,
  type CreateOrganizationInvitationRequest,
  type CustomFilter,
  type CustomFilterQueryResult,
  type InvitationAcceptUriTemplate,
  type LabsFeatureUpdate,
  membersOf,
  type Note,
  type NoteQueryResult,
  type Organization,
  type OrganizationInvitation,
  type OrganizationInvitationQueryResult,
  type OrganizationQueryResult,
  type WorkspaceNetworkingConfig,
  type WorkspaceSupportAccess,
  type WorkspaceSupportAccessEnabledResponse,
} from '../../models/index.ts';
import { body, del, get, ifMatch, need, page, patch, post, put } from '../operation.ts';
import { resource } from '../resource.ts';
import { acknowledgeWorkspaceRole, getUserRoles, updateUserRoles } from './role-operations.ts';

/**
 * A runtime value made from two literals. queryOrganizationInvitations names its filter with the
 * plain string 'invitation_type' and does not refer to this constant, so a new kind of invitation
 * added here does not change that entry.
 */
export const QueryOrganizationInvitationsInvitationTypeEnum = membersOf('email', 'link');

/**
 * Takes three of the five shared role operations; the two for company roles stay with UserApi and
 * RoleApi. Support access is read and written on one path but with different types: the GET
 * answers with WorkspaceSupportAccessEnabledResponse, the PUT sends and returns
 * WorkspaceSupportAccess. Both patches declared here answer with an Organization, yet only
 * updateOrganization takes ifMatch.
 */
export const {
  OrganizationApi,
  OrganizationApiFactory,
  OrganizationApiFetchParamCreator,
  OrganizationApiFp,
} = resource('OrganizationApi', {
  acknowledgeWorkspaceRole,
  createOrganization: post('/organizations', body<Organization>('organization')).answers<Organization>(),
  getAccountByWorkspaceId: get('/organizations/{id}/account').answers<Account>(),
  getOrganization: get('/organizations/{id}').answers<Organization>(),
  getTombstonedOrganization: get('/organizations/tombstoned/{id}').answers<Organization>(),
  getUserRoles,
  isWorkspaceSupportAccessible: get(
    '/organizations/{id}/supportAccess',
  ).answers<WorkspaceSupportAccessEnabledResponse>(),
  queryOrganizations: get('/organizations', 'account_id', ...page).answers<OrganizationQueryResult>(),
  removeOrganization: del('/organizations/{id}').answers<Organization>(),
  updateOrganization: patch(
    '/organizations/{id}',
    body<Organization>('organization'),
    ifMatch,
  ).answers<Organization>(),
  updateUserRoles,
  updateWorkspaceLabsFeatures: patch(
    '/organizations/{id}/labsFeatures',
    body<LabsFeatureUpdate>('labsFeatureUpdate'),
  ).answers<Organization>(),
  updateWorkspaceSupportAccess: put(
    '/organizations/{id}/supportAccess',
    body<WorkspaceSupportAccess>('workspaceSupportAccess'),
  ).answers<WorkspaceSupportAccess>(),
});

/**
 * Accepting, creating and resending are posts, which RetryHelper sends once even after a passing
 * failure. A plain resend has no body; the variant that also sends a new URI template has its own
 * path, so the two can't be merged by making the body optional.
 */
export const {
  OrganizationInvitationApi,
  OrganizationInvitationApiFactory,
  OrganizationInvitationApiFetchParamCreator,
  OrganizationInvitationApiFp,
} = resource('OrganizationInvitationApi', {
  acceptOrganizationInvitation: post(
    '/organizationInvitations/{id}/accept',
  ).answers<OrganizationInvitation>(),
  createOrganizationInvitation: post(
    '/organizationInvitations',
    body<CreateOrganizationInvitationRequest>('createOrganizationInvitationRequest'),
  ).answers<OrganizationInvitation>(),
  getOrganizationInvitation: get('/organizationInvitations/{id}').answers<OrganizationInvitation>(),
  queryOrganizationInvitations: get(
    '/organizationInvitations',
    need('organization_id'),
    'invitation_type',
    'invitee_email',
    ...page,
  ).answers<OrganizationInvitationQueryResult>(),
  removeOrganizationInvitation: del('/organizationInvitations/{id}').answers<OrganizationInvitation>(),
  resendOrganizationInvitation: post(
    '/organizationInvitations/{id}/resend',
  ).answers<OrganizationInvitation>(),
  updateAcceptUriAndResendOrganizationInvitation: post(
    '/organizationInvitations/{id}/acceptUri',
    body<InvitationAcceptUriTemplate>('invitationAcceptUriTemplate'),
  ).answers<OrganizationInvitation>(),
});

/**
 * The placeholder is workspace_id, whereas the paths in OrganizationApi use id; the name belongs
 * to the template, so take care when moving an entry between the two.
 */
export const {
  WorkspaceInfrastructureApi,
  WorkspaceInfrastructureApiFactory,
  WorkspaceInfrastructureApiFetchParamCreator,
  WorkspaceInfrastructureApiFp,
} = resource('WorkspaceInfrastructureApi', {
  getWorkspaceNetworkingConfig: get(
    '/workspaces/{workspace_id}/networking',
  ).answers<WorkspaceNetworkingConfig>(),
});

/**
 * Ends in response(), so unlike createOrganization it declares no type for what was made.
 */
export const { CopyApi, CopyApiFactory, CopyApiFetchParamCreator, CopyApiFp } = resource('CopyApi', {
  copyWorkspace: post('/copy/workspace', body<CopyWorkspaceRequest>('copyWorkspaceRequest')).response(),
});

/**
 * Creating and updating send the same CustomFilter type, but only the update takes ifMatch: a
 * filter that doesn't exist yet has no earlier version to compare with.
 */
export const {
  CustomFilterApi,
  CustomFilterApiFactory,
  CustomFilterApiFetchParamCreator,
  CustomFilterApiFp,
} = resource('CustomFilterApi', {
  createCustomFilter: post('/customFilters', body<CustomFilter>('customFilter')).answers<CustomFilter>(),
  getCustomFilter: get('/customFilters/{id}').answers<CustomFilter>(),
  queryCustomFilters: get(
    '/customFilters',
    need('workspace_id'),
    'filter_target',
    ...page,
  ).answers<CustomFilterQueryResult>(),
  removeCustomFilter: del('/customFilters/{id}').response(),
  updateCustomFilter: patch(
    '/customFilters/{id}',
    body<CustomFilter>('customFilter'),
    ifMatch,
  ).answers<CustomFilter>(),
});

/**
 * A listing needs the workspace together with the type and id of one resource, whereas
 * queryCustomFilters needs the workspace alone.
 */
export const { NoteApi, NoteApiFactory, NoteApiFetchParamCreator, NoteApiFp } = resource('NoteApi', {
  createNote: post('/notes', body<Note>('note')).answers<Note>(),
  getNote: get('/notes/{id}').answers<Note>(),
  queryNotes: get(
    '/notes',
    need('workspace_id'),
    need('resource_type'),
    need('resource_id'),
    ...page,
  ).answers<NoteQueryResult>(),
  removeNote: del('/notes/{id}').response(),
  updateNote: patch('/notes/{id}', body<Note>('note'), ifMatch).answers<Note>(),
});
