/*
 * Describes users, their roles, and the messages for registering, reactivating and logging in.
 * User is the base record; the query results list it directly, or wrapped together with its source
 * and admin flags. Roles exist in two parallel families, one tied to an organization and one to a
 * company, each with a single role, a full list and an update made of additions and removals. Both
 * draw on the same set of role names.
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

export type UserPreferences = ValueOf<typeof UserPreferences>;
export const UserPreferences = model({
  default_workspace_id: text,
  web_ui_theme: oneOf('standard', 'dark'),
  page_settings: value,
  trainer_type: oneOf('chrome_extension', 'desktop_app'),
});

/**
 * The three progress fields repeat the same five states, each in its own list. A new state has to
 * be added to all three, or the derived types will differ from field to field.
 */
export type UserOnboarding = ValueOf<typeof UserOnboarding>;
export const UserOnboarding = model({
  lang_prompt_shown: flag,
  existing_email_domain: text,
  should_create_trial_with_existing_email_domain: flag,
  guided_test_creation: oneOf('complete', 'skipped', 'not_started', 'not_available', 'incomplete'),
  guided_run_test_results: oneOf('complete', 'skipped', 'not_started', 'not_available', 'incomplete'),
  mobile_testing_guide_status: oneOf('complete', 'skipped', 'not_started', 'not_available', 'incomplete'),
});

/**
 * Preferences and onboarding are nested records and neither is marked required, so a reader has to
 * allow for a user without them.
 */
export type User = ValueOf<typeof User>;
export const User = freeForm({
  id: text,
  name: text,
  email: text,
  email_verified: flag,
  given_name: text,
  family_name: text,
  preferences: one(UserPreferences),
  onboarding: one(UserOnboarding),
  created_time: moment,
  last_updated_time: moment,
});

/**
 * Shared by the company role, the organization role and the audit event. Adding a role here widens
 * all three, so code that branches on the role has to handle it everywhere.
 */
export type UserRoleEnum = ValueOf<typeof UserRoleEnum>;
export const UserRoleEnum = enumeration('owner', 'editor', 'viewer');

export type UserCompanyRole = ValueOf<typeof UserCompanyRole>;
export const UserCompanyRole = model({
  role: required(one(UserRoleEnum)),
  company_id: required(text),
});

/**
 * Carries changes as two lists, in contrast to UserCompanyRoles, which carries one required list.
 * Neither list is marked required, so an update may contain additions alone.
 */
export type UserCompanyRoleUpdate = ValueOf<typeof UserCompanyRoleUpdate>;
export const UserCompanyRoleUpdate = model({
  add: listOf(UserCompanyRole),
  remove: listOf(UserCompanyRole),
});

export type UserCompanyRoles = ValueOf<typeof UserCompanyRoles>;
export const UserCompanyRoles = model({
  roles: required(listOf(UserCompanyRole)),
});

export type UserIdAndRolesResult = ValueOf<typeof UserIdAndRolesResult>;
export const UserIdAndRolesResult = model({
  users: listOf(User),
  cursor: text,
});

export type UserQueryResult = ValueOf<typeof UserQueryResult>;
export const UserQueryResult = answer({
  users: listOf(User),
  historic_users: listOf(User),
  cursor: text,
});

/**
 * Like UserCompanyRole but tied to an organization, and with an optional acknowledgement. This is
 * also the shape that invitations in workspaces.ts use for the invited person's role.
 */
export type UserRole = ValueOf<typeof UserRole>;
export const UserRole = model({
  role: required(one(UserRoleEnum)),
  organization_id: required(text),
  acknowledged_status: oneOf('requires_acknowledgement', 'acknowledged'),
});

/**
 * Records who made the role entry and who changed it last, so both of those ids are required,
 * while the two times are not. The place is called workspace_id here, not organization_id as in
 * UserRole, so the two shapes cannot be swapped.
 */
export type UserRoleAuditEvent = ValueOf<typeof UserRoleAuditEvent>;
export const UserRoleAuditEvent = model({
  id: required(text),
  workspace_id: required(text),
  user_id: required(text),
  role: required(one(UserRoleEnum)),
  created_time: moment,
  created_by_id: required(text),
  last_updated_time: moment,
  last_updated_by_id: required(text),
});

export type UserRoleUpdate = ValueOf<typeof UserRoleUpdate>;
export const UserRoleUpdate = model({
  add: listOf(UserRole),
  remove: listOf(UserRole),
});

export type UserRoles = ValueOf<typeof UserRoles>;
export const UserRoles = model({
  roles: required(listOf(UserRole)),
});

/**
 * The user is nested and not spread into the record, so a name is read as user.name and not
 * directly. The two admin flags stand outside the User shape, and code that is given a plain User
 * does not see them.
 */
export type UserWithAllAttributes = ValueOf<typeof UserWithAllAttributes>;
export const UserWithAllAttributes = model({
  user: one(User),
  source: oneOf('auth0', 'okta'),
  source_id: text,
  is_support_admin: flag,
  is_global_admin: flag,
});

export type UserWithAllAttributesQueryResult = ValueOf<typeof UserWithAllAttributesQueryResult>;
export const UserWithAllAttributesQueryResult = answer({
  users: listOf(UserWithAllAttributes),
  cursor: text,
});

/**
 * The ids are required as a field, but the shape sets no least length, so an empty list also fits.
 */
export type HistoricUsersBundle = ValueOf<typeof HistoricUsersBundle>;
export const HistoricUsersBundle = model({
  user_ids: required(texts),
  limit: number,
  cursor: text,
});

export type ReactivateUserRequest = ValueOf<typeof ReactivateUserRequest>;
export const ReactivateUserRequest = model({
  email: required(text),
});

/**
 * Takes a bcrypt hash, so the hashing has to be done before this record is built. The credentials
 * may be left out of a registration as a whole, but once given they need the hash.
 */
export type RegisterUserRequestCredentials = ValueOf<typeof RegisterUserRequestCredentials>;
export const RegisterUserRequestCredentials = model({
  bcrypt_hash: required(text),
});

/**
 * Email and both names are required; the invitation, company, country, credentials and language
 * may be missing, so the receiving code needs a default for each.
 */
export type RegisterUserRequest = ValueOf<typeof RegisterUserRequest>;
export const RegisterUserRequest = model({
  email: required(text),
  given_name: required(text),
  family_name: required(text),
  invitation_id: text,
  company: text,
  country_code: text,
  credentials: one(RegisterUserRequestCredentials),
  language: oneOf('en', 'ja'),
});

export type EmailLoginRequest = ValueOf<typeof EmailLoginRequest>;
export const EmailLoginRequest = model({
  email: required(text),
  login_url_template: required(text),
});

export type LoginProviderQuery = ValueOf<typeof LoginProviderQuery>;
export const LoginProviderQuery = model({
  email: required(text),
});

/**
 * The provider names match those of source in UserWithAllAttributes but are listed separately, so
 * a new provider has to be entered in both.
 */
export type LoginProviderResult = ValueOf<typeof LoginProviderResult>;
export const LoginProviderResult = answer({
  provider: required(oneOf('auth0', 'okta')),
});
