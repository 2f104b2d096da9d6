/*
 * Describes installer and health calls as tables of operations for resource(), whose result is
 * destructured into four exports, each named after the string passed in.
 */
import type { HealthCheckResponse, RazarevoInstallerInfo } from '../../models/index.ts';
import { get, need } from '../operation.ts';
import { resource } from '../resource.ts';

export const { HealthApi, HealthApiFactory, HealthApiFetchParamCreator, HealthApiFp } = resource(
  'HealthApi',
  {
    getHealth: get('/health').answers<HealthCheckResponse>(),
  },
);

/**
 * An empty table still goes through resource(), so the four names can be imported like those of a
 * resource with operations.
 */
export const { DiagnosticApi, DiagnosticApiFactory, DiagnosticApiFetchParamCreator, DiagnosticApiFp } =
  resource('DiagnosticApi', {});

export const {
  MiscellaneousPublicApi,
  MiscellaneousPublicApiFactory,
  MiscellaneousPublicApiFetchParamCreator,
  MiscellaneousPublicApiFp,
} = resource('MiscellaneousPublicApi', {});

export const {
  RazarevoDistributionApi,
  RazarevoDistributionApiFactory,
  RazarevoDistributionApiFetchParamCreator,
  RazarevoDistributionApiFp,
} = resource('RazarevoDistributionApi', {
  getLatestInstaller: get('/razarevo/latest', need('platform'), 'packaging').answers<RazarevoInstallerInfo>(),
});
