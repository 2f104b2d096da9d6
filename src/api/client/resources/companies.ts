import type {
  Company,
  CompanyDomain,
  CompanyDomainQueryResult,
  CompanyQueryResult,
  CompanySessionTimeoutUpdateRequest,
  CompanyUpdateRequest,
  SamlConnection,
} from '../../models/index.ts';
import { body, del, get, ifMatch, page, patch, post } from '../operation.ts';
import { resource } from '../resource.ts';
import { getUserCompanyRoles, updateUserCompanyRoles } from './role-operations.ts';

export const { CompanyApi, CompanyApiFactory, CompanyApiFetchParamCreator, CompanyApiFp } = resource(
  'CompanyApi',
  {
    createCompany: post('/companies', body<CompanyUpdateRequest>('companyUpdateRequest')).answers<Company>(),
    getCompany: get('/companies/{id}').answers<Company>(),
    getUserCompanyRoles,
    queryCompanies: get('/companies', ...page).answers<CompanyQueryResult>(),
    recoverCompany: post('/recover/companies/{company_id}').answers<Company>(),
    removeCompany: del('/companies/{id}').answers<Company>(),
    updateCompany: patch(
      '/companies/{id}',
      body<CompanyUpdateRequest>('companyUpdateRequest'),
    ).answers<Company>(),
    updateCompanySessionTimeout: patch(
      '/companies/{id}/sessionTimeout',
      body<CompanySessionTimeoutUpdateRequest>('companySessionTimeoutUpdateRequest'),
    ).answers<Company>(),
    updateUserCompanyRoles,
  },
);

export const {
  CompanyDomainApi,
  CompanyDomainApiFactory,
  CompanyDomainApiFetchParamCreator,
  CompanyDomainApiFp,
} = resource('CompanyDomainApi', {
  createCompanyDomain: post('/companyDomains', body<CompanyDomain>('companyDomain')).answers<CompanyDomain>(),
  getCompanyDomain: get('/companyDomains/{id}').answers<CompanyDomain>(),
  queryCompanyDomains: get(
    '/companyDomains',
    'company_id',
    'domain_name',
    ...page,
  ).answers<CompanyDomainQueryResult>(),
  removeCompanyDomain: del('/companyDomains/{id}').answers<CompanyDomain>(),
  updateCompanyDomain: patch(
    '/companyDomains/{id}',
    body<CompanyDomain>('companyDomain'),
  ).answers<CompanyDomain>(),
});

export const { SamlApi, SamlApiFactory, SamlApiFetchParamCreator, SamlApiFp } = resource('SamlApi', {
  createSamlConnection: post(
    '/saml/connections',
    body<SamlConnection>('samlConnection'),
  ).answers<SamlConnection>(),
  getSamlConnection: get('/saml/connections/{id}').answers<SamlConnection>(),
  removeSamlConnection: del('/saml/connections/{id}').response(),
  updateSamlConnection: patch(
    '/saml/connections/{id}',
    body<SamlConnection>('samlConnection'),
    ifMatch,
  ).answers<SamlConnection>(),
});
