/*
 * Describes companies, the domains they own and how their users sign in. Domains and SAML
 * connections are separate records that point back to the company by company_id, while the company
 * itself lists its connections only by id. Queries return a list with a cursor, and updates have
 * request models of their own.
 */
import {
  answer,
  flag,
  listOf,
  model,
  moment,
  one,
  oneOf,
  readOnly,
  required,
  text,
  texts,
  type ValueOf,
} from './define.ts';

export type CompanySSOConnection = ValueOf<typeof CompanySSOConnection>;
export const CompanySSOConnection = model({
  connection_id: text,
});

/**
 * The hours in session_timeout are padded to two digits, so 'hours_04' sorts before 'hours_10'.
 * 'default' has no number in it, so code that parses the hours must treat it first.
 */
export type Company = ValueOf<typeof Company>;
export const Company = model({
  id: text,
  name: text,
  created_time: readOnly(moment),
  created_by_id: text,
  last_updated_time: readOnly(moment),
  last_updated_by_id: text,
  sso_connections: listOf(CompanySSOConnection),
  session_timeout: oneOf('default', 'hours_04', 'hours_08', 'hours_10', 'hours_12', 'hours_24', 'hours_72'),
});

export type CompanyDomain = ValueOf<typeof CompanyDomain>;
export const CompanyDomain = model({
  id: text,
  company_id: text,
  created_time: readOnly(moment),
  created_by_id: text,
  last_updated_time: readOnly(moment),
  last_updated_by_id: text,
  domain_name: text,
  sso_locking_enabled: flag,
});

export type CompanyDomainQueryResult = ValueOf<typeof CompanyDomainQueryResult>;
export const CompanyDomainQueryResult = answer({
  domains: listOf(CompanyDomain),
  cursor: text,
});

export type CompanyQueryResult = ValueOf<typeof CompanyQueryResult>;
export const CompanyQueryResult = answer({
  companies: listOf(Company),
  cursor: text,
});

/**
 * Repeats the timeout values of Company, and the two lists must stay the same for a value accepted
 * here to be valid on the company.
 */
export type CompanySessionTimeoutUpdateRequest = ValueOf<typeof CompanySessionTimeoutUpdateRequest>;
export const CompanySessionTimeoutUpdateRequest = model({
  session_timeout: oneOf('default', 'hours_04', 'hours_08', 'hours_10', 'hours_12', 'hours_24', 'hours_72'),
});

/**
 * Accounts and administrators are given as ids beside the company, because Company has no fields
 * for them.
 */
export type CompanyUpdateRequest = ValueOf<typeof CompanyUpdateRequest>;
export const CompanyUpdateRequest = model({
  company: one(Company),
  account_ids: texts,
  admin_ids: texts,
});

/**
 * The service provider's half of a SAML setup: who the assertion is meant for and where the reply
 * goes. IdentityProviderSpec is the other half.
 */
export type ServiceProviderSpec = ValueOf<typeof ServiceProviderSpec>;
export const ServiceProviderSpec = model({
  audience_uri: text,
  reply_url: text,
});

/**
 * The metadata document can stand beside the separate issuer, login and certificate fields, and
 * the model sets no precedence if they disagree.
 */
export type IdentityProviderSpec = ValueOf<typeof IdentityProviderSpec>;
export const IdentityProviderSpec = model({
  issuer_uri: text,
  login_url: text,
  x509cert: text,
  xml_metadata: text,
});

/**
 * Only active is required, so either provider half may still be missing on a connection. The
 * domains are plain texts and not CompanyDomain records, so their sso_locking_enabled flag is not
 * available from here.
 */
export type SamlConnection = ValueOf<typeof SamlConnection>;
export const SamlConnection = model({
  id: text,
  company_id: text,
  domains: texts,
  active: required(flag),
  service_provider: one(ServiceProviderSpec),
  identity_provider: one(IdentityProviderSpec),
});
