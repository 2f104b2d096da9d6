/*
 * Describes organizations, the invitations into them, and the settings, filters, notes and
 * activity that belong to a workspace. An invitation has one shape for the request that creates it
 * and another for the stored record, and both use UserRole from users.ts. Query results put a list
 * of records beside a cursor for reading on. The spread stamps add the shared bookkeeping fields
 * where a record does not list its own.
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
  readOnly,
  required,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';
import { stamps } from './fields.ts';
import { Tag } from './shared.ts';
import { UserRole } from './users.ts';

export type Organization = ValueOf<typeof Organization>;
export const Organization = freeForm({
  id: text,
  name: text,
  account_id: text,
  labs_features: value,
  ...stamps,
});

/**
 * The fields kept by the service are marked read-only, whereas the email, type, role and expiry
 * are not. Times and ids are written out here instead of spreading stamps, as each needs that mark
 * and last_replayed_time comes on top.
 */
export type OrganizationInvitation = ValueOf<typeof OrganizationInvitation>;
export const OrganizationInvitation = model({
  id: readOnly(text),
  created_time: readOnly(moment),
  created_by_id: readOnly(text),
  last_replayed_time: readOnly(moment),
  last_updated_time: readOnly(moment),
  last_updated_by_id: readOnly(text),
  invitee_email: text,
  invite_type: oneOf('email', 'link'),
  allow_list_emails: texts,
  expiration_time: moment,
  invitee_role: one(UserRole),
  accept_uri: text,
  tags: listOf(Tag),
});

export type OrganizationInvitationQueryResult = ValueOf<typeof OrganizationInvitationQueryResult>;
export const OrganizationInvitationQueryResult = answer({
  organization_invitations: listOf(OrganizationInvitation),
  cursor: text,
});

export type OrganizationQueryResult = ValueOf<typeof OrganizationQueryResult>;
export const OrganizationQueryResult = answer({
  organizations: listOf(Organization),
  cursor: text,
});

/**
 * The template and the name of its variable are required together, since the name tells which part
 * of the template the invitation id belongs in. The stored invitation carries the result as
 * accept_uri.
 */
export type InvitationAcceptUriTemplate = ValueOf<typeof InvitationAcceptUriTemplate>;
export const InvitationAcceptUriTemplate = model({
  template: required(text),
  invitation_id_variable: required(text),
});

/**
 * The lifetime is given as a length, validity_seconds, while the stored invitation has a point in
 * time, expiration_time; 86400 here stands for one day. Neither invitee_email nor
 * allow_list_emails is marked required, as an invitation may be of type email or link.
 */
export type CreateOrganizationInvitationRequest = ValueOf<typeof CreateOrganizationInvitationRequest>;
export const CreateOrganizationInvitationRequest = model({
  invitee_email: text,
  allow_list_emails: texts,
  validity_seconds: number,
  invitee_role: required(one(UserRole)),
  accept_uri_template: required(one(InvitationAcceptUriTemplate)),
  invite_type: oneOf('email', 'link'),
});

/**
 * Source and destination are both texts, so the type checker does not notice when they are
 * swapped. The tests to copy can be named by a list of those to include and a list of those to
 * leave out, neither of them required.
 */
export type CopyWorkspaceRequest = ValueOf<typeof CopyWorkspaceRequest>;
export const CopyWorkspaceRequest = model({
  source_workspace_id: required(text),
  destination_workspace_id: required(text),
  include_defaults: flag,
  included_tests: texts,
  excluded_tests: texts,
});

export type LabsFeatureUpdate = ValueOf<typeof LabsFeatureUpdate>;
export const LabsFeatureUpdate = model({
  features: value,
});

/**
 * The flag stands after the spread, so it would win over a stamp of the same name. The response
 * below carries the flag without the stamps.
 */
export type WorkspaceSupportAccess = ValueOf<typeof WorkspaceSupportAccess>;
export const WorkspaceSupportAccess = model({
  ...stamps,
  enable_support_access: required(flag),
});

export type WorkspaceSupportAccessEnabledResponse = ValueOf<typeof WorkspaceSupportAccessEnabledResponse>;
export const WorkspaceSupportAccessEnabledResponse = model({
  enable_support_access: required(flag),
});

export type NetworkConnection = ValueOf<typeof NetworkConnection>;
export const NetworkConnection = model({
  ipv4_cidr: required(text),
  connection_type: required(oneOf('ingress', 'egress')),
});

/**
 * The list is required, but it may be empty; having no connections is stated by an empty list and
 * not by leaving the field out.
 */
export type WorkspaceNetworkingConfig = ValueOf<typeof WorkspaceNetworkingConfig>;
export const WorkspaceNetworkingConfig = model({
  network_connections: required(listOf(NetworkConnection)),
});

export type NetworkEgressType = ValueOf<typeof NetworkEgressType>;
export const NetworkEgressType = enumeration('link_server', 'nat_gateway');

/**
 * The filter itself has no further shape here, so code that reads it must check what it finds.
 * What it applies to is told by filter_target, which is plain text.
 */
export type CustomFilter = ValueOf<typeof CustomFilter>;
export const CustomFilter = model({
  id: text,
  workspace_id: text,
  name: text,
  filter_target: text,
  filter: value,
  active: flag,
  ...stamps,
});

export type CustomFilterQueryResult = ValueOf<typeof CustomFilterQueryResult>;
export const CustomFilterQueryResult = answer({
  custom_filters: listOf(CustomFilter),
  cursor: text,
});

/**
 * The key text and the helper text share a name without disturbing each other, because a key in an
 * object literal declares no variable. A note refers to its subject by resource_type and
 * resource_id; testrun is the one type allowed, and another kind of subject has to be added to
 * that list first.
 */
export type Note = ValueOf<typeof Note>;
export const Note = model({
  id: readOnly(text),
  created_time: readOnly(moment),
  created_by_id: text,
  last_updated_time: readOnly(moment),
  last_updated_by_id: readOnly(text),
  workspace_id: text,
  text: text,
  resource_type: oneOf('testrun'),
  resource_id: text,
});

export type NoteQueryResult = ValueOf<typeof NoteQueryResult>;
export const NoteQueryResult = answer({
  notes: listOf(Note),
  cursor: text,
});

/**
 * Action and entity types are plain text, so code that shows the feed should have an answer for a
 * type it does not know.
 */
export type ActivityFeedEntry = ValueOf<typeof ActivityFeedEntry>;
export const ActivityFeedEntry = freeForm({
  id: text,
  action_type: text,
  entity_type: text,
  entity_id: text,
  entity_name: text,
  actor_id: text,
  actor_is_vorn_employee: flag,
  is_automator_event: flag,
  time: moment,
});

export type ActivityFeed = ValueOf<typeof ActivityFeed>;
export const ActivityFeed = answer({
  entries: listOf(ActivityFeedEntry),
  cursor: text,
});
