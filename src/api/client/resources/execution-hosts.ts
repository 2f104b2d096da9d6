import {
  type CreateExecutionClusterRequest,
  type ExecutionCluster,
  type ExecutionClusterQueryResult,
  type ExecutionClusterState,
  type ExecutionHost,
  type ExecutionHostQueryResult,
  type ExecutionRunner,
  type ExecutionRunnerQueryResult,
  membersOf,
  type PatchExecutionClusterRequest,
  type PatchExecutionHostRequest,
  type PatchExecutionRunnerRequest,
  type VmImageTag,
} from '../../models/index.ts';
import { body, del, get, ifMatch, page, patch, post, put } from '../operation.ts';
import { resource } from '../resource.ts';

export const QueryExecutionHostsSortEnum = membersOf('created_time', 'last_updated_time');

export const {
  ExecutionClusterApi,
  ExecutionClusterApiFactory,
  ExecutionClusterApiFetchParamCreator,
  ExecutionClusterApiFp,
} = resource('ExecutionClusterApi', {
  createExecutionCluster: post(
    '/executionClusters',
    body<CreateExecutionClusterRequest>('createExecutionClusterRequest'),
  ).answers<ExecutionCluster>(),
  deployExecutionClusterConfig: post(
    '/executionClusters/{id}/deploy',
    body<ExecutionClusterState>('targetState'),
    ifMatch,
  ).answers<ExecutionCluster>(),
  getExecutionCluster: get('/executionClusters/{id}').answers<ExecutionCluster>(),
  queryExecutionClusters: get(
    '/executionClusters',
    'workspace_id',
    'cluster_type',
    'provider',
    ...page,
  ).answers<ExecutionClusterQueryResult>(),
  updateExecutionCluster: patch(
    '/executionClusters/{id}',
    body<PatchExecutionClusterRequest>('patchExecutionClusterRequest'),
    ifMatch,
  ).answers<ExecutionCluster>(),
});

export const {
  ExecutionHostApi,
  ExecutionHostApiFactory,
  ExecutionHostApiFetchParamCreator,
  ExecutionHostApiFp,
} = resource('ExecutionHostApi', {
  createExecutionHost: post('/executionHosts', body<ExecutionHost>('executionHost')).answers<ExecutionHost>(),
  getExecutionHost: get('/executionHosts/{id}').answers<ExecutionHost>(),
  getExecutionHostsByClusterId: get(
    '/executionClusters/{cluster_id}/hosts',
    'status',
    ...page,
  ).answers<ExecutionHostQueryResult>(),
  getExecutionHostsByProviderInstanceId: get(
    '/executionHosts/providerInstance/{provider_instance_id}',
    'status',
    ...page,
  ).answers<ExecutionHostQueryResult>(),
  queryExecutionHosts: get(
    '/executionHosts',
    'cluster_id',
    'status',
    'label',
    'sort',
    ...page,
  ).answers<ExecutionHostQueryResult>(),
  removeExecutionHost: del('/executionHosts/{id}').response(),
  updateExecutionHost: patch(
    '/executionHosts/{id}',
    body<PatchExecutionHostRequest>('patchExecutionHostRequest'),
    ifMatch,
  ).answers<ExecutionHost>(),
});

export const {
  ExecutionRunnerApi,
  ExecutionRunnerApiFactory,
  ExecutionRunnerApiFetchParamCreator,
  ExecutionRunnerApiFp,
} = resource('ExecutionRunnerApi', {
  createExecutionRunner: post(
    '/executionRunners',
    body<ExecutionRunner>('executionRunner'),
  ).answers<ExecutionRunner>(),
  getExecutionRunner: get('/executionRunners/{id}').answers<ExecutionRunner>(),
  queryExecutionRunners: get(
    '/executionRunners',
    'status',
    'zone',
    'execution_runtime_version',
    'test_run_id',
    'mobile_training_session_id',
    ...page,
  ).answers<ExecutionRunnerQueryResult>(),
  queryExecutionRunnersByHost: get(
    '/executionHosts/{host_id}/runners',
    'status',
    'zone',
    ...page,
  ).answers<ExecutionRunnerQueryResult>(),
  removeExecutionRunner: del('/executionRunners/{id}').response(),
  updateExecutionRunner: patch(
    '/executionRunners/{id}',
    body<PatchExecutionRunnerRequest>('patchExecutionRunnerRequest'),
    ifMatch,
  ).answers<ExecutionRunner>(),
});

export const { VmImageApi, VmImageApiFactory, VmImageApiFetchParamCreator, VmImageApiFp } = resource(
  'VmImageApi',
  {
    getVmImageTag: get('/vmImages/{image_name}/tags/{tag_name}').answers<VmImageTag>(),
    putVmImageTag: put(
      '/vmImages/{image_name}/tags/{tag_name}',
      body<VmImageTag>('vmImageTag'),
    ).answers<VmImageTag>(),
  },
);
