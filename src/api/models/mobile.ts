/*
 * Describes the JSON records for mobile app files, device configurations and training sessions as
 * field specifications that exist at run time. Each type is derived with ValueOf from the constant
 * of the same name, so a field is added or changed in the constant alone. Larger records nest
 * smaller ones through one and listOf: a session holds its device configuration, status,
 * termination reason and instance. Those arguments are evaluated while the module loads, so a
 * constant has to stand above the ones that use it, or loading fails with a ReferenceError.
 */
import {
  answer,
  enumeration,
  flag,
  freeForm,
  listOf,
  model,
  moment,
  number,
  one,
  oneOf,
  readOnly,
  required,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';
import { ComparatorEnum, DeviceScreenDimensions, MobilePlatformEnum, SortDirectionEnum } from './shared.ts';

export type MobileAppFile = ValueOf<typeof MobileAppFile>;
export const MobileAppFile = model({
  branch: text,
  content_type: text,
  crc32c_hex: text,
  created_by_id: text,
  created_time: moment,
  download_url: text,
  extension: text,
  id: text,
  labels: texts,
  last_updated_by_id: text,
  last_updated_time: moment,
  name: text,
  platform: one(MobilePlatformEnum),
  size: number,
  uri: text,
  version: text,
  workspace_id: text,
});

/**
 * Filterable and sortable columns are two separate lists that differ: created_by_id can only be
 * filtered on, size can only be sorted by. Both value fields are optional and nothing here ties
 * them to the column or to each other, so a condition on name with string_value 'demo' and one
 * with neither value fit the type equally.
 */
export type MobileAppFileFilterCondition = ValueOf<typeof MobileAppFileFilterCondition>;
export const MobileAppFileFilterCondition = model({
  column_name: required(oneOf('created_by_id', 'created_time', 'name', 'platform', 'version')),
  comparator: required(one(ComparatorEnum)),
  numeric_value: number,
  string_value: text,
});

/**
 * Both parts are required, so a sort column states its direction explicitly and no default is
 * given here.
 */
export type MobileAppFileSortColumn = ValueOf<typeof MobileAppFileSortColumn>;
export const MobileAppFileSortColumn = model({
  column_name: required(oneOf('created_time', 'name', 'platform', 'size', 'version')),
  sort_direction: required(one(SortDirectionEnum)),
});

export type MobileAppFileQueryOptions = ValueOf<typeof MobileAppFileQueryOptions>;
export const MobileAppFileQueryOptions = model({
  filter_conditions: listOf(MobileAppFileFilterCondition),
  sort_columns: listOf(MobileAppFileSortColumn),
});

export type MobileAppFileQueryResult = ValueOf<typeof MobileAppFileQueryResult>;
export const MobileAppFileQueryResult = answer({
  mobile_app_files: listOf(MobileAppFile),
  cursor: text,
});

export type MobileDeviceType = ValueOf<typeof MobileDeviceType>;
export const MobileDeviceType = enumeration('virtual', 'physical');

/**
 * api_level goes through value and not number, as does device_api_level in MobileTrainingInfo;
 * change the two together if the level is ever to be narrowed.
 */
export type AndroidDeviceConfiguration = ValueOf<typeof AndroidDeviceConfiguration>;
export const AndroidDeviceConfiguration = model({
  api_level: value,
  abi: text,
});

/**
 * Built with freeForm where its neighbours use model, because a configuration may carry more than
 * the fields named here. Sessions and session prototypes embed this same record, so a change to it
 * reaches them as well.
 */
export type MobileDeviceConfiguration = ValueOf<typeof MobileDeviceConfiguration>;
export const MobileDeviceConfiguration = freeForm({
  id: text,
  workspace_id: text,
  device_name: text,
  device_type: one(MobileDeviceType),
  platform: one(MobilePlatformEnum),
  os_version: text,
  screen_dimensions: one(DeviceScreenDimensions),
  android_configuration: one(AndroidDeviceConfiguration),
});

export type MobileDeviceConfigurationQueryResult = ValueOf<typeof MobileDeviceConfigurationQueryResult>;
export const MobileDeviceConfigurationQueryResult = answer({
  configurations: listOf(MobileDeviceConfiguration),
  default_android_os_version: text,
  default_ios_os_version: text,
  cursor: text,
});

export type MobileTrainingInfo = ValueOf<typeof MobileTrainingInfo>;
export const MobileTrainingInfo = model({
  device_name: text,
  device_api_level: value,
  device_os_version: text,
  screen_dimensions: one(DeviceScreenDimensions),
  is_cloud_training: flag,
  is_real_device: flag,
  app_file_name: text,
  app_file_id: text,
});

/**
 * These strings are the values in the JSON itself. The same set serves MobileTrainingSession and
 * both update records, so a new status becomes valid in all three at once.
 */
export type MobileTrainingSessionStatus = ValueOf<typeof MobileTrainingSessionStatus>;
export const MobileTrainingSessionStatus = enumeration(
  'queued',
  'scheduling',
  'provisioning',
  'initializing',
  'ready',
  'terminated',
);

/**
 * Kept apart from the status: on a session both fields are optional and independent, so the type
 * does not force a reason to be there when the status is 'terminated'.
 */
export type MobileTrainingSessionTerminationReason = ValueOf<typeof MobileTrainingSessionTerminationReason>;
export const MobileTrainingSessionTerminationReason = enumeration(
  'insufficient_quota',
  'scheduling_timeout',
  'session_closed',
  'session_expired',
  'startup_failed',
  'startup_timeout',
  'no_gpus_available',
);

/**
 * The field names are the JSON keys, which is why ipAddress and mobileTrainingServerPort stay in
 * camel case among the snake case ones. Renaming them for consistency would stop them matching the
 * data.
 */
export type MobileTrainingSessionInstance = ValueOf<typeof MobileTrainingSessionInstance>;
export const MobileTrainingSessionInstance = model({
  display_name: required(text),
  id: required(text),
  ipAddress: text,
  mobileTrainingServerPort: number,
  provenance: oneOf('hot_pool', 'on_demand'),
  zone: text,
});

export type MobileTrainingSession = ValueOf<typeof MobileTrainingSession>;
export const MobileTrainingSession = freeForm({
  id: text,
  workspace_id: text,
  mobile_app_file_id: text,
  mobile_device_configuration: one(MobileDeviceConfiguration),
  status: one(MobileTrainingSessionStatus),
  status_cause: text,
  termination_reason: one(MobileTrainingSessionTerminationReason),
  instance: one(MobileTrainingSessionInstance),
  expiration_time: moment,
  created_time: moment,
  created_by_id: text,
});

/**
 * The three fields about the outcome are marked readOnly, while session is not. The type does not
 * link them, so code that finds extended false must still allow for a rejection_reason that is
 * absent.
 */
export type MobileTrainingSessionExtensionResult = ValueOf<typeof MobileTrainingSessionExtensionResult>;
export const MobileTrainingSessionExtensionResult = model({
  can_extend_again: readOnly(flag),
  extended: readOnly(flag),
  rejection_reason: readOnly(oneOf('expired', 'max_session_length_exceeded', 'too_early')),
  session: one(MobileTrainingSession),
});

/**
 * The device can be given as a whole configuration or by its id. Both fields are optional and the
 * type neither demands one nor forbids both.
 */
export type MobileTrainingSessionPrototype = ValueOf<typeof MobileTrainingSessionPrototype>;
export const MobileTrainingSessionPrototype = model({
  mobile_app_file_id: required(text),
  mobile_device_configuration: one(MobileDeviceConfiguration),
  mobile_device_configuration_id: text,
  target_runtime_version: text,
  workspace_id: required(text),
  requires_gpu: flag,
  requires_swangle: flag,
});

/**
 * The same seven fields as MobileTrainingSessionPrototype, with mobile_app_file_id and
 * workspace_id no longer required. The two lists are written out separately, so a field added to
 * one has to be added to the other by hand.
 */
export type MobileTrainingSessionPrototypeProperties = ValueOf<
  typeof MobileTrainingSessionPrototypeProperties
>;
export const MobileTrainingSessionPrototypeProperties = model({
  mobile_app_file_id: text,
  mobile_device_configuration: one(MobileDeviceConfiguration),
  mobile_device_configuration_id: text,
  target_runtime_version: text,
  workspace_id: text,
  requires_gpu: flag,
  requires_swangle: flag,
});

export type MobileTrainingSessionQueryResult = ValueOf<typeof MobileTrainingSessionQueryResult>;
export const MobileTrainingSessionQueryResult = answer({
  mobile_training_sessions: listOf(MobileTrainingSession),
  cursor: text,
});

export type MobileTrainingSessionStartupRequest = ValueOf<typeof MobileTrainingSessionStartupRequest>;
export const MobileTrainingSessionStartupRequest = answer({
  session_id: required(text),
  target_runtime_version: text,
});

export type MobileTrainingSessionTermination = ValueOf<typeof MobileTrainingSessionTermination>;
export const MobileTrainingSessionTermination = model({
  status_cause: text,
  termination_reason: required(one(MobileTrainingSessionTerminationReason)),
});

/**
 * The counterpart of MobileTrainingSessionTermination in which the reason may be left out.
 */
export type MobileTrainingSessionTerminationProperties = ValueOf<
  typeof MobileTrainingSessionTerminationProperties
>;
export const MobileTrainingSessionTerminationProperties = model({
  status_cause: text,
  termination_reason: one(MobileTrainingSessionTerminationReason),
});

/**
 * Carries the whole session record, not just its id, and the session is required.
 */
export type MobileTrainingSessionTerminationRequest = ValueOf<typeof MobileTrainingSessionTerminationRequest>;
export const MobileTrainingSessionTerminationRequest = model({
  session: required(one(MobileTrainingSession)),
});

export type MobileTrainingSessionUpdate = ValueOf<typeof MobileTrainingSessionUpdate>;
export const MobileTrainingSessionUpdate = model({
  execution_runner_id: text,
  instance: one(MobileTrainingSessionInstance),
  status: required(one(MobileTrainingSessionStatus)),
});

/**
 * Differs from MobileTrainingSessionUpdate only in that status is optional, so a value may name a
 * new instance without stating a status.
 */
export type MobileTrainingSessionUpdateProperties = ValueOf<typeof MobileTrainingSessionUpdateProperties>;
export const MobileTrainingSessionUpdateProperties = model({
  execution_runner_id: text,
  instance: one(MobileTrainingSessionInstance),
  status: one(MobileTrainingSessionStatus),
});
