/*
 * Models the machines that run tests, from clusters through hosts down to runners, and the
 * messages exchanged between an orchestrator and a runner. Clusters, hosts and runners are
 * free-form when read, so keys not named here survive. The create and patch requests are models,
 * so only the fields they name reach the JSON. A host points to its cluster by cluster_id and a
 * runner to its host by host_id; the records themselves are not nested in each other. State and
 * status definitions are shared between these records and their patches, so a change to one
 * affects both.
 */
import {
  enumeration,
  freeForm,
  listOf,
  model,
  moment,
  number,
  one,
  oneIn,
  oneOf,
  readOnly,
  required,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';

export type ExecutionHostOperatingSystem = ValueOf<typeof ExecutionHostOperatingSystem>;
/**
 * The enumeration doubles as a definition, so it serves both as a table of members, such as Osx
 * for 'osx', and as the argument of one.
 */
export const ExecutionHostOperatingSystem = enumeration('windows', 'linux', 'osx');

export type ExecutionHostProvider = ValueOf<typeof ExecutionHostProvider>;
export const ExecutionHostProvider = enumeration('google_cloud', 'amazon_web_services', 'customer');

export type ExecutionClusterType = ValueOf<typeof ExecutionClusterType>;
export const ExecutionClusterType = enumeration('cloud_function', 'managed_host', 'vms', 'kubernetes');

export type ExecutionNodeState = ValueOf<typeof ExecutionNodeState>;
/**
 * lastUpdatedTime is camel case because keys are not renamed: it has to match the JSON key
 * exactly, unlike last_updated_time on the host.
 */
export const ExecutionNodeState = model({
  versions: value,
  lastUpdatedTime: moment,
});

export type ExecutionClusterState = ValueOf<typeof ExecutionClusterState>;
/**
 * The same shape describes what a cluster has and what it should have. All its fields are
 * optional, so { size: 3 } alone is a valid target and is written just so.
 */
export const ExecutionClusterState = model({
  instance_type: text,
  size: number,
  node_state: one(ExecutionNodeState),
});

export type ExecutionClusterUpdateConfig = ValueOf<typeof ExecutionClusterUpdateConfig>;
export const ExecutionClusterUpdateConfig = model({
  max_unavailable: number,
});

export type ExecutionCluster = ValueOf<typeof ExecutionCluster>;
/**
 * current_state and target_state are separate fields, and nothing here compares them or brings
 * them together.
 */
export const ExecutionCluster = freeForm({
  id: text,
  workspace_id: text,
  name: text,
  labels: texts,
  os: one(ExecutionHostOperatingSystem),
  provider: one(ExecutionHostProvider),
  region: text,
  zones: texts,
  cluster_type: one(ExecutionClusterType),
  current_state: one(ExecutionClusterState),
  target_state: one(ExecutionClusterState),
  update_config: one(ExecutionClusterUpdateConfig),
});

export type ExecutionClusterQueryResult = ValueOf<typeof ExecutionClusterQueryResult>;
/**
 * A model rather than an answer, so writing drops only the read-only items: { count: 2, items: [a,
 * b] } becomes { count: 2 }.
 */
export const ExecutionClusterQueryResult = model({
  count: required(number),
  limit: number,
  cursor: text,
  items: readOnly(listOf(ExecutionCluster)),
});

export type CreateExecutionClusterRequest = ValueOf<typeof CreateExecutionClusterRequest>;
/**
 * The instance check looks for the keys name, provider and workspace_id and not at their values,
 * so a key holding undefined passes. An extra key, such as current_state, is left out of the JSON.
 */
export const CreateExecutionClusterRequest = model({
  labels: texts,
  name: required(text),
  os: one(ExecutionHostOperatingSystem),
  provider: required(one(ExecutionHostProvider)),
  region: text,
  cluster_type: one(ExecutionClusterType),
  target_state: one(ExecutionClusterState),
  update_config: one(ExecutionClusterUpdateConfig),
  workspace_id: required(text),
  zones: texts,
});

export type ExecutionHostStatus = ValueOf<typeof ExecutionHostStatus>;
/**
 * Underscores split the words of a member's name, so 'shutting_down' is ShuttingDown.
 */
export const ExecutionHostStatus = enumeration(
  'initializing',
  'ready',
  'updating',
  'shutting_down',
  'stopped',
);

export type ExecutionHostCommand = ValueOf<typeof ExecutionHostCommand>;
/**
 * "No command" is the string 'none', found as CommandTypeEnum.None, which is not the same as a
 * null or absent command on the host.
 */
export const ExecutionHostCommand = model({
  command_type: oneOf('update', 'shutdown', 'restart_runners', 'none'),
  target_state: one(ExecutionNodeState),
  context: value,
});

export type ExecutionHost = ValueOf<typeof ExecutionHost>;
/**
 * Status, state and command pass through without their definitions being run, so a status outside
 * the enumeration arrives unchanged; a switch over it needs a default.
 */
export const ExecutionHost = freeForm({
  id: text,
  cluster_id: text,
  provider_instance_id: text,
  labels: texts,
  capabilities: texts,
  status: one(ExecutionHostStatus),
  current_state: one(ExecutionNodeState),
  command: one(ExecutionHostCommand),
  created_time: moment,
  last_updated_time: moment,
});

export type ExecutionHostQueryResult = ValueOf<typeof ExecutionHostQueryResult>;
/**
 * If items is given and is not a list, reading throws a TypeError; if it is null or absent, it
 * stays undefined, whatever count says.
 */
export const ExecutionHostQueryResult = model({
  count: required(number),
  limit: number,
  cursor: text,
  items: readOnly(listOf(ExecutionHost)),
});

export type ExecutionRunnerStatus = ValueOf<typeof ExecutionRunnerStatus>;
/**
 * 'ready' is also a host status, but the other values differ, so the two enumerations are not
 * interchangeable.
 */
export const ExecutionRunnerStatus = enumeration(
  'ready',
  'resetting',
  'running',
  'stopping',
  'starting',
  'terminated',
);

export type ExecutionRunner = ValueOf<typeof ExecutionRunner>;
export const ExecutionRunner = freeForm({
  id: text,
  host_id: text,
  ipv4_address: text,
  execution_runtime_version: text,
  mobile_training_session_id: text,
  test_run_id: text,
  status: one(ExecutionRunnerStatus),
  zone: text,
  created_time: moment,
  last_updated_time: moment,
});

export type ExecutionRunnerQueryResult = ValueOf<typeof ExecutionRunnerQueryResult>;
/**
 * count is taken from the JSON and not computed from items, so don't rely on it as the length of
 * the list.
 */
export const ExecutionRunnerQueryResult = model({
  count: required(number),
  limit: number,
  cursor: text,
  items: readOnly(listOf(ExecutionRunner)),
});

export type ExecutionRuntimeCapability = ValueOf<typeof ExecutionRuntimeCapability>;
export const ExecutionRuntimeCapability = enumeration('training', 'test_run');

export type ExecutionRuntimeOperatingSystem = ValueOf<typeof ExecutionRuntimeOperatingSystem>;
/**
 * Covers the host systems and adds 'android' and 'ios', so a value of this type can't be assigned
 * to ExecutionHostOperatingSystem without a check.
 */
export const ExecutionRuntimeOperatingSystem = enumeration('android', 'ios', 'windows', 'linux', 'osx');

export type ExecutionRuntimeType = ValueOf<typeof ExecutionRuntimeType>;
export const ExecutionRuntimeType = enumeration('container', 'virtual_machine');

export type PatchExecutionClusterRequest = ValueOf<typeof PatchExecutionClusterRequest>;
/**
 * Undefined means "not mentioned" and null is sent: { name: 'a', labels: undefined, zones: null }
 * is written as { name: 'a', zones: null }. There is no target_state here, so one put on the
 * object doesn't reach the JSON.
 */
export const PatchExecutionClusterRequest = model({
  current_state: one(ExecutionClusterState),
  labels: texts,
  name: text,
  zones: texts,
});

export type PatchExecutionHostRequest = ValueOf<typeof PatchExecutionHostRequest>;
/**
 * A command set here is filtered by its own model, so an unknown key beside command_type is
 * dropped, while the contents of context go out unchanged.
 */
export const PatchExecutionHostRequest = model({
  labels: texts,
  capabilities: texts,
  current_state: one(ExecutionNodeState),
  command: one(ExecutionHostCommand),
  status: one(ExecutionHostStatus),
});

export type PatchExecutionRunnerRequest = ValueOf<typeof PatchExecutionRunnerRequest>;
/**
 * id and host_id are not among the fields, so passing a whole ExecutionRunner sends neither of
 * them.
 */
export const PatchExecutionRunnerRequest = model({
  ipv4_address: text,
  execution_runtime_version: text,
  mobile_training_session_id: text,
  status: one(ExecutionRunnerStatus),
  test_run_id: text,
  zone: text,
});

export type VmImageTagPreviousImageHashesInner = ValueOf<typeof VmImageTagPreviousImageHashesInner>;
export const VmImageTagPreviousImageHashesInner = model({
  image_hash: text,
  tag_time: moment,
});

export type VmImageTag = ValueOf<typeof VmImageTag>;
/**
 * No field is read-only, so times and user ids are written back along with the rest. Each earlier
 * hash is paired with its own tag_time.
 */
export const VmImageTag = model({
  id: text,
  image_name: text,
  tag_name: text,
  image_hash: text,
  previous_image_hashes: listOf(VmImageTagPreviousImageHashesInner),
  created_time: moment,
  last_updated_time: moment,
  created_by_id: text,
  last_updated_by_id: text,
});

export type OrchestratorToRunnerMessage = ValueOf<typeof OrchestratorToRunnerMessage>;
/**
 * The explicit table keeps names such as STARTTEST for 'START_TEST'; oneOf would have derived
 * StartTest. start_time and start_time_millis are both plain numbers in memory, and neither is
 * computed from the other.
 */
export const OrchestratorToRunnerMessage = model({
  message_type: required(
    oneIn({
      HEARTBEAT: 'HEARTBEAT',
      PING: 'PING',
      SHUTDOWN: 'SHUTDOWN',
      STARTTEST: 'START_TEST',
      ASSIGNID: 'ASSIGN_ID',
      METADATAREADY: 'METADATA_READY',
      METADATAREQUEST: 'METADATA_REQUEST',
    }),
  ),
  orchestrator_id: required(text),
  runner_id: required(text),
  job_id: text,
  start_time: moment,
  end_time: moment,
  start_time_millis: number,
  end_time_millis: number,
  requests_to_save: value,
});

export type RunnerToOrchestratorMessage = ValueOf<typeof RunnerToOrchestratorMessage>;
/**
 * HEARTBEAT and METADATAREADY occur in both directions, and both messages require the same keys.
 * Neither those types nor an instance check tells the directions apart, so the receiver has to
 * know which definition to use.
 */
export const RunnerToOrchestratorMessage = model({
  job_id: text,
  message_type: required(
    oneIn({
      HEARTBEAT: 'HEARTBEAT',
      PONG: 'PONG',
      SHUTDOWNCOMPLETED: 'SHUTDOWN_COMPLETED',
      TESTCOMPLETED: 'TEST_COMPLETED',
      WAITINGFORSTART: 'WAITING_FOR_START',
      REJECTID: 'REJECT_ID',
      METADATAREADY: 'METADATA_READY',
      WAITINGFORMETADATA: 'WAITING_FOR_METADATA',
    }),
  ),
  orchestrator_id: required(text),
  runner_id: required(text),
  sample_summary_path: text,
  timestamp: moment,
});
