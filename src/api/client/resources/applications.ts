import type {
  Application,
  ApplicationQueryResult,
  Credentials,
  CredentialsQueryResult,
  Environment,
  EnvironmentQueryResult,
  ValidateUrl,
} from '../../models/index.ts';
import { body, del, get, ifMatch, need, page, patch, post } from '../operation.ts';
import { resource } from '../resource.ts';

export const { ApplicationApi, ApplicationApiFactory, ApplicationApiFetchParamCreator, ApplicationApiFp } =
  resource('ApplicationApi', {
    createApplication: post('/applications', body<Application>('application')).answers<Application>(),
    getApplication: get('/applications/{id}').answers<Application>(),
    queryApplications: get('/applications', need('workspace_id'), ...page).answers<ApplicationQueryResult>(),
    removeApplication: del('/applications/{id}').answers<Application>(),
    updateApplication: patch(
      '/applications/{id}',
      body<Application>('application'),
      ifMatch,
      'field_mask',
    ).answers<Application>(),
  });

export const { EnvironmentApi, EnvironmentApiFactory, EnvironmentApiFetchParamCreator, EnvironmentApiFp } =
  resource('EnvironmentApi', {
    createEnvironment: post('/environments', body<Environment>('environment')).answers<Environment>(),
    getEnvironment: get('/environments/{id}', 'workspace_id').answers<Environment>(),
    queryEnvironments: get('/environments', need('workspace_id'), ...page).answers<EnvironmentQueryResult>(),
    removeEnvironment: del('/environments/{id}').answers<Environment>(),
    updateEnvironment: patch(
      '/environments/{id}',
      body<Environment>('environment'),
      ifMatch,
    ).answers<Environment>(),
  });

export const { CredentialsApi, CredentialsApiFactory, CredentialsApiFetchParamCreator, CredentialsApiFp } =
  resource('CredentialsApi', {
    createCredentials: post('/credentials', body<Credentials>('credentials')).answers<Credentials>(),
    getCredentials: get(
      '/credentials/{id}',
      'workspace_id',
      'include_resource_groups',
    ).answers<Credentials>(),
    queryCredentials: get(
      '/credentials',
      need('workspace_id'),
      'resource_group_id',
      ...page,
    ).answers<CredentialsQueryResult>(),
    removeCredentials: del('/credentials/{id}').answers<Credentials>(),
    updateCredentials: patch(
      '/credentials/{id}',
      body<Credentials>('credentials'),
      ifMatch,
    ).answers<Credentials>(),
  });

export const { ValidateUrlApi, ValidateUrlApiFactory, ValidateUrlApiFetchParamCreator, ValidateUrlApiFp } =
  resource('ValidateUrlApi', {
    createUrlValidation: post('/validateUrls', body<ValidateUrl>('validateUrl')).answers<ValidateUrl>(),
    getUrlValidation: get('/validateUrls/{id}').answers<ValidateUrl>(),
  });
