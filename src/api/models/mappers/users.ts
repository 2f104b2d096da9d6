import { mappers } from '../define.ts';
import * as users from '../users.ts';

// biome-ignore format: one definition a line
export const {
  UserPreferencesFromJSON, UserPreferencesFromJSONTyped, UserPreferencesToJSON, instanceOfUserPreferences,
  UserOnboardingFromJSON, UserOnboardingFromJSONTyped, UserOnboardingToJSON, instanceOfUserOnboarding,
  UserFromJSON, UserFromJSONTyped, UserToJSON, instanceOfUser,
  UserRoleEnumFromJSON, UserRoleEnumFromJSONTyped, UserRoleEnumToJSON,
  UserCompanyRoleFromJSON, UserCompanyRoleFromJSONTyped, UserCompanyRoleToJSON, instanceOfUserCompanyRole,
  UserCompanyRoleUpdateFromJSON, UserCompanyRoleUpdateFromJSONTyped, UserCompanyRoleUpdateToJSON, instanceOfUserCompanyRoleUpdate,
  UserCompanyRolesFromJSON, UserCompanyRolesFromJSONTyped, UserCompanyRolesToJSON, instanceOfUserCompanyRoles,
  UserIdAndRolesResultFromJSON, UserIdAndRolesResultFromJSONTyped, UserIdAndRolesResultToJSON, instanceOfUserIdAndRolesResult,
  UserQueryResultFromJSON, UserQueryResultFromJSONTyped, UserQueryResultToJSON, instanceOfUserQueryResult,
  UserRoleFromJSON, UserRoleFromJSONTyped, UserRoleToJSON, instanceOfUserRole,
  UserRoleAuditEventFromJSON, UserRoleAuditEventFromJSONTyped, UserRoleAuditEventToJSON, instanceOfUserRoleAuditEvent,
  UserRoleUpdateFromJSON, UserRoleUpdateFromJSONTyped, UserRoleUpdateToJSON, instanceOfUserRoleUpdate,
  UserRolesFromJSON, UserRolesFromJSONTyped, UserRolesToJSON, instanceOfUserRoles,
  UserWithAllAttributesFromJSON, UserWithAllAttributesFromJSONTyped, UserWithAllAttributesToJSON, instanceOfUserWithAllAttributes,
  UserWithAllAttributesQueryResultFromJSON, UserWithAllAttributesQueryResultFromJSONTyped, UserWithAllAttributesQueryResultToJSON, instanceOfUserWithAllAttributesQueryResult,
  HistoricUsersBundleFromJSON, HistoricUsersBundleFromJSONTyped, HistoricUsersBundleToJSON, instanceOfHistoricUsersBundle,
  ReactivateUserRequestFromJSON, ReactivateUserRequestFromJSONTyped, ReactivateUserRequestToJSON, instanceOfReactivateUserRequest,
  RegisterUserRequestCredentialsFromJSON, RegisterUserRequestCredentialsFromJSONTyped, RegisterUserRequestCredentialsToJSON, instanceOfRegisterUserRequestCredentials,
  RegisterUserRequestFromJSON, RegisterUserRequestFromJSONTyped, RegisterUserRequestToJSON, instanceOfRegisterUserRequest,
  EmailLoginRequestFromJSON, EmailLoginRequestFromJSONTyped, EmailLoginRequestToJSON, instanceOfEmailLoginRequest,
  LoginProviderQueryFromJSON, LoginProviderQueryFromJSONTyped, LoginProviderQueryToJSON, instanceOfLoginProviderQuery,
  LoginProviderResultFromJSON, LoginProviderResultFromJSONTyped, LoginProviderResultToJSON, instanceOfLoginProviderResult,
} = mappers(users);
