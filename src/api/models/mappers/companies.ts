import * as companies from '../companies.ts';
import { mappers } from '../define.ts';

// biome-ignore format: one definition a line
export const {
  CompanySSOConnectionFromJSON, CompanySSOConnectionFromJSONTyped, CompanySSOConnectionToJSON, instanceOfCompanySSOConnection,
  CompanyFromJSON, CompanyFromJSONTyped, CompanyToJSON, instanceOfCompany,
  CompanyDomainFromJSON, CompanyDomainFromJSONTyped, CompanyDomainToJSON, instanceOfCompanyDomain,
  CompanyDomainQueryResultFromJSON, CompanyDomainQueryResultFromJSONTyped, CompanyDomainQueryResultToJSON, instanceOfCompanyDomainQueryResult,
  CompanyQueryResultFromJSON, CompanyQueryResultFromJSONTyped, CompanyQueryResultToJSON, instanceOfCompanyQueryResult,
  CompanySessionTimeoutUpdateRequestFromJSON, CompanySessionTimeoutUpdateRequestFromJSONTyped, CompanySessionTimeoutUpdateRequestToJSON, instanceOfCompanySessionTimeoutUpdateRequest,
  CompanyUpdateRequestFromJSON, CompanyUpdateRequestFromJSONTyped, CompanyUpdateRequestToJSON, instanceOfCompanyUpdateRequest,
  ServiceProviderSpecFromJSON, ServiceProviderSpecFromJSONTyped, ServiceProviderSpecToJSON, instanceOfServiceProviderSpec,
  IdentityProviderSpecFromJSON, IdentityProviderSpecFromJSONTyped, IdentityProviderSpecToJSON, instanceOfIdentityProviderSpec,
  SamlConnectionFromJSON, SamlConnectionFromJSONTyped, SamlConnectionToJSON, instanceOfSamlConnection,
} = mappers(companies);
