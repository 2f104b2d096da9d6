import type {
  Deployment,
  DeploymentEventQueryResult,
  DeploymentEventResult,
  DeploymentEventUpdateRequest,
  DeploymentQueryResult,
  Event,
  EventQueryResult,
  ExecutionResult,
} from '../../models/index.ts';
import { body, del, get, ifMatch, need, page, patch, post } from '../operation.ts';
import { resource } from '../resource.ts';

export const { DeploymentApi, DeploymentApiFactory, DeploymentApiFetchParamCreator, DeploymentApiFp } =
  resource('DeploymentApi', {
    createDeployment: post('/deployments', body<Deployment>('deployment')).answers<Deployment>(),
    findOrCreateDeployment: post(
      '/deployments/findOrCreate',
      body<Deployment>('deployment'),
    ).answers<Deployment>(),
    getDeployment: get('/deployments/{id}').answers<Deployment>(),
    queryDeployments: get(
      '/deployments',
      need('workspace_id'),
      'application_id',
      'environment_id',
      ...page,
    ).answers<DeploymentQueryResult>(),
    removeDeployment: del('/deployments/{id}').answers<Deployment>(),
    updateDeployment: patch(
      '/deployments/{id}',
      body<Deployment>('deployment'),
      ifMatch,
    ).answers<Deployment>(),
  });

export const { EventApi, EventApiFactory, EventApiFetchParamCreator, EventApiFp } = resource('EventApi', {
  getDeploymentEvent: get('/events/deployment/{id}').answers<DeploymentEventResult>(),
  getEvent: get('/events/{id}').answers<Event>(),
  getExecutionResultForEvent: get('/execution/result/event/{event_id}').answers<ExecutionResult>(),
  getExecutionResultForEventAndPlan: get(
    '/execution/result/event/{event_id}/plan/{plan_id}',
  ).answers<ExecutionResult>(),
  onDeploy: post('/events/deployment', body('deploymentEvent'), 'preview').answers<DeploymentEventResult>(),
  queryDeploymentEvents: get(
    '/events/deployment',
    'workspace_id',
    'environment_id',
    'start_time',
    'end_time',
    ...page,
  ).answers<DeploymentEventQueryResult>(),
  queryEvents: get(
    '/events',
    'workspace_id',
    'environment_id',
    'application_id',
    ...page,
  ).answers<EventQueryResult>(),
  removeEvent: del('/events/{id}').answers<Event>(),
  updateDeploymentEvent: patch(
    '/events/deployment/{id}',
    body<DeploymentEventUpdateRequest>('deploymentEventUpdateRequest'),
    ifMatch,
  ).answers<DeploymentEventResult>(),
});
