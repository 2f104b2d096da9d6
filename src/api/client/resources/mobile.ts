/*
 * Declares the endpoints for listing mobile device configurations and for running mobile training
 * sessions. A session is created from a prototype, read or listed, extended while in use, and
 * finally terminated or removed. Each of those changes that carries data has its own body model,
 * so the session model itself is only ever an answer. The helpers turn both tables into client
 * exports without sending anything at load time.
 */
import type {
  MobileDeviceConfigurationQueryResult,
  MobileTrainingSession,
  MobileTrainingSessionExtensionResult,
  MobileTrainingSessionPrototype,
  MobileTrainingSessionQueryResult,
  MobileTrainingSessionTermination,
  MobileTrainingSessionUpdate,
} from '../../models/index.ts';
import { body, del, get, ifMatch, need, page, patch, post } from '../operation.ts';
import { resource } from '../resource.ts';

/**
 * Configurations are listed per workspace in one call, with no paging inputs and no entry for
 * reading a single one.
 */
export const {
  MobileDeviceConfigurationApi,
  MobileDeviceConfigurationApiFactory,
  MobileDeviceConfigurationApiFetchParamCreator,
  MobileDeviceConfigurationApiFp,
} = resource('MobileDeviceConfigurationApi', {
  queryMobileDeviceConfigurations: get(
    '/mobile/device/configuration',
    need('workspace_id'),
  ).answers<MobileDeviceConfigurationQueryResult>(),
});

/**
 * Creating and listing use the plural path, but everything for one session uses the singular: a
 * session s1 is read at /mobile/training/session/s1, not under /sessions. Extending takes no body
 * and answers its own result model instead of the session. Terminating sends a termination body
 * and answers the session, while removal names no result. Only the general patch takes ifMatch.
 */
export const {
  MobileTrainingSessionApi,
  MobileTrainingSessionApiFactory,
  MobileTrainingSessionApiFetchParamCreator,
  MobileTrainingSessionApiFp,
} = resource('MobileTrainingSessionApi', {
  cleanupMobileTrainingSessions: get('/cron/mobile/training/sessions/cleanup').response(),
  createMobileTrainingSession: post(
    '/mobile/training/sessions',
    body<MobileTrainingSessionPrototype>('mobileTrainingSessionPrototype'),
  ).answers<MobileTrainingSession>(),
  extendMobileTrainingSession: post(
    '/mobile/training/session/{id}/extend',
  ).answers<MobileTrainingSessionExtensionResult>(),
  getMobileTrainingSession: get('/mobile/training/session/{id}').answers<MobileTrainingSession>(),
  getMobileTrainingSessionBackend: get('/mobile/training/session/{id}/backend').response(),
  queryMobileTrainingSessions: get(
    '/mobile/training/sessions',
    need('workspace_id'),
    'status',
    ...page,
  ).answers<MobileTrainingSessionQueryResult>(),
  removeMobileTrainingSession: del('/mobile/training/session/{id}').response(),
  terminateMobileTrainingSession: post(
    '/mobile/training/session/{id}/terminate',
    body<MobileTrainingSessionTermination>('mobileTrainingSessionTermination'),
  ).answers<MobileTrainingSession>(),
  updateMobileTrainingSession: patch(
    '/mobile/training/session/{id}',
    body<MobileTrainingSessionUpdate>('mobileTrainingSessionUpdate'),
    ifMatch,
  ).answers<MobileTrainingSession>(),
});
