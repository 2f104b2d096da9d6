/*
 * Declares the role operations once, as shared constants, so that the user, role and organization
 * resources list the same objects and a changed path or type reaches each resource that lists
 * them.
 */
import type {
  UserCompanyRoles,
  UserCompanyRoleUpdate,
  UserRoles,
  UserRoleUpdate,
} from '../../models/index.ts';
import { body, get, ifMatch, patch, post } from '../operation.ts';

// A user's roles are offered by several resources.

export const acknowledgeWorkspaceRole = post('/user-roles/acknowledge/{workspace_id}').response();
export const getUserRoles = get('/user-roles/{id}').answers<UserRoles>();
/**
 * ifMatch follows the body, as in updateUserCompanyRoles; the two reads take neither.
 */
export const updateUserRoles = patch(
  '/user-roles/{id}',
  body<UserRoleUpdate>('userRoleUpdate'),
  ifMatch,
).answers<UserRoles>();
export const getUserCompanyRoles = get('/user-company-roles/{id}').answers<UserCompanyRoles>();
export const updateUserCompanyRoles = patch(
  '/user-company-roles/{id}',
  body<UserCompanyRoleUpdate>('userCompanyRoleUpdate'),
  ifMatch,
).answers<UserCompanyRoles>();
