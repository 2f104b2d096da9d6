/*
 * Describes the data of a test run: how it went, why it failed, what it used, and the messages for
 * analysing, exporting, duplicating and rescheduling it. Each constant is a shape built with the
 * helpers of define.ts, and the type of the same name is derived from it through ValueOf, so a
 * field is changed in one place and both follow. Small shapes are nested into the large TestRun
 * record, which the query result then lists beside a cursor. The shapes are built while the module
 * loads, so a shape must stand above those that use it.
 */
import { ExecutionCreditWeights } from './accounts.ts';
import {
  answer,
  eachOneOf,
  enumeration,
  flag,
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
import { SourceControl } from './deployments.ts';
import { cloudRunnerType, stamps, testRunStatus } from './fields.ts';
import {
  ActionAttributeType,
  AdHocRunInfo,
  LocalizationOptions,
  Tag,
  TestSource,
  TestTypeEnum,
} from './shared.ts';
import { Test, TestCase, TestConfiguration, TestParameters } from './tests.ts';

export type AssertFailure = ValueOf<typeof AssertFailure>;
export const AssertFailure = model({
  reason: text,
  expected: value,
  found: value,
});

/**
 * The failed step can be pointed at by step_number, step_id and step_id_in_test. None of them is
 * marked required, so a reader should not count on one being there.
 */
export type TestRunFailureSummary = ValueOf<typeof TestRunFailureSummary>;
export const TestRunFailureSummary = model({
  flow_id: text,
  flow_name: text,
  step_number: number,
  step_id: text,
  step_id_in_test: text,
  error: text,
  image_uri: text,
  image_href: text,
  image_artifact_url: text,
  assert_failure: one(AssertFailure),
});

/**
 * Category and summary each have their own generated flag, so one may be generated while the other
 * is not. The two fields on the last update are marked read-only.
 */
export type FailureCategorization = ValueOf<typeof FailureCategorization>;
export const FailureCategorization = model({
  failure_category_id: text,
  failure_synopsis: text,
  failure_summary_text: text,
  is_failure_category_generated: flag,
  is_failure_summary_generated: flag,
  suggested_failure_category_id: text,
  last_updated_by_id: readOnly(text),
  last_updated_time: readOnly(moment),
});

export type TimingSummary = ValueOf<typeof TimingSummary>;
export const TimingSummary = model({
  find_time_ms: number,
  find_extra_wait_time_ms: number,
});

/**
 * Kept apart from status and termination_reason, which TestRun carries as fields of their own. A
 * new outcome has to be added here before the derived type admits it.
 */
export type TestRunResultOutcomeEnum = ValueOf<typeof TestRunResultOutcomeEnum>;
export const TestRunResultOutcomeEnum = enumeration('passed', 'failed', 'stopped');

/**
 * All three fields are required together, while live_video_output itself is not marked so in
 * TestRunOutput: either the whole access is there or none of it.
 */
export type LiveVideoOutput = ValueOf<typeof LiveVideoOutput>;
export const LiveVideoOutput = model({
  url: required(text),
  username: required(text),
  password: required(text),
});

export type TestRunOutput = ValueOf<typeof TestRunOutput>;
export const TestRunOutput = model({
  exported_variables: value,
  live_video_output: one(LiveVideoOutput),
});

/**
 * The same six figures come again in TestRun as flat fields, for example used_api_minutes as
 * billing_summary_used_api_minutes. A figure added here needs its flat twin there if both views
 * are to stay alike.
 */
export type TestRunBillingSummary = ValueOf<typeof TestRunBillingSummary>;
export const TestRunBillingSummary = model({
  billable_api_minutes: number,
  billable_api_vuh: number,
  used_api_minutes: number,
  billable_browser_minutes: number,
  billable_browser_vuh: number,
  used_browser_minutes: number,
});

/**
 * The journey fields take their shapes from tests.ts, which itself imports nothing from here; an
 * import in the other direction would make a cycle in which a shape could be used before it is
 * built. Keys written below the spread of stamps would replace a stamp of the same name, and keys
 * above it would be replaced.
 */
export type TestRun = ValueOf<typeof TestRun>;
export const TestRun = model({
  id: text,
  test_ref_id: text,
  workspace_id: text,
  started_time: moment,
  completed_time: moment,
  tags: listOf(Tag),
  journey_id: text,
  test_id: text,
  test_labels: texts,
  test_name: text,
  test_type: one(TestTypeEnum),
  failure_summary: one(TestRunFailureSummary),
  failure_categorization: one(FailureCategorization),
  test_cases: listOf(TestCase),
  timing_summary: one(TimingSummary),
  execution_source: one(TestSource),
  status: testRunStatus,
  status_cause: text,
  outcome: one(TestRunResultOutcomeEnum),
  customer_log_uri: text,
  ad_hoc_run_info: one(AdHocRunInfo),
  attempt_count: number,
  cloud_safe_id: text,
  execution_cluster_ipv4: text,
  execution_credit_weights: one(ExecutionCreditWeights),
  execution_vm_instance_name: text,
  execution_vm_instance_zone: text,
  execution_container_id: text,
  execution_runtime_id: text,
  execution_runtime_type: oneOf('container', 'virtual_machine'),
  execution_runtime_version: text,
  execution_runner_type: oneIn({
    JavaV1: 'cloud_java_v1',
    NodejsV2: 'cloud_nodejs_v2',
    Perftest: 'cloud_perftest',
  }),
  execution_runner_size: text,
  functionally_completed: flag,
  variant_id: text,
  invariant_id: text,
  source_control: one(SourceControl),
  termination_reason: oneOf(
    'execution_complete',
    'execution_overtime',
    'heartbeat_lost',
    'insufficient_allocation',
    'insufficient_quota',
    'insufficient_resources',
    'invalid_configuration',
    'no_gpus_available',
    'startup_overtime',
    'stop_requested',
    'unknown',
  ),
  terminated_by_id: text,
  browser: text,
  browser_version: text,
  journey_run_output: one(TestRunOutput),
  parent_execution: value,
  organization_id: text,
  scheduled_time: moment,
  last_scheduled_time: moment,
  ...stamps,
  output_log_uri: text,
  runtime_log_uri: text,
  driver_log_uri: text,
  vorndriver_log_uri: text,
  video_recording_uri: text,
  api_result_uri: text,
  variable_summary_uri: text,
  checked_links: number,
  broken_links: number,
  checked_pages: number,
  journey: one(Test),
  journey_configuration: one(TestConfiguration),
  journey_parameters: one(TestParameters),
  plan_id: text,
  link_server_id: text,
  link_server_ids: texts,
  run_multiplier_index: number,
  stage_index: number,
  journey_run_index: number,
  send_vorn_header: flag,
  localization_options: one(LocalizationOptions),
  billing_summary: one(TestRunBillingSummary),
  billing_summary_billable_api_minutes: number,
  billing_summary_billable_api_vuh: number,
  billing_summary_used_api_minutes: number,
  billing_summary_billable_browser_minutes: number,
  billing_summary_billable_browser_vuh: number,
  billing_summary_used_browser_minutes: number,
  runner_id: text,
  advanced_ai: flag,
  step_features: value,
});

export type TestRunAnalysisRequest = ValueOf<typeof TestRunAnalysisRequest>;
export const TestRunAnalysisRequest = model({
  test_run_id: required(text),
  save_summary: flag,
});

export type TestRunAnalysisResponse = ValueOf<typeof TestRunAnalysisResponse>;
export const TestRunAnalysisResponse = model({
  synopsis: text,
  summary: required(text),
  failure_category_id: text,
});

/**
 * artifact_types is the one field without the read-only mark, and it is required, so it is what a
 * caller has to supply for an export.
 */
export type TestRunArtifactExport = ValueOf<typeof TestRunArtifactExport>;
export const TestRunArtifactExport = model({
  id: readOnly(text),
  created_time: readOnly(moment),
  last_updated_time: readOnly(moment),
  workspace_id: readOnly(text),
  status: readOnly(oneOf('queued', 'running', 'completed', 'failed', 'terminated')),
  test_run_id: readOnly(text),
  artifact_types: required(eachOneOf('console_logs', 'doms', 'hars', 'screenshots', 'traces', 'xray_json')),
  export_signed_url: readOnly(text),
});

/**
 * No field is marked required, so an empty request fits the shape. The runner type comes from
 * fields.ts here, while TestRun lists its runner types itself; a new runner may have to be added
 * in both places.
 */
export type TestRunDuplicationRequest = ValueOf<typeof TestRunDuplicationRequest>;
export const TestRunDuplicationRequest = model({
  target_runtime_version: text,
  target_orchestration_version: text,
  excluded_action_attributes: listOf(ActionAttributeType),
  excluded_observers: texts,
  record_video_output: flag,
  execution_runner_type: cloudRunnerType,
  debug_level: value,
});

/**
 * The runs stand under test_script_executions, not under a key named after TestRun. The key is
 * part of the data, so it cannot be renamed here alone.
 */
export type TestRunQueryResult = ValueOf<typeof TestRunQueryResult>;
export const TestRunQueryResult = answer({
  test_script_executions: listOf(TestRun),
  cursor: text,
});

/**
 * Both fields are required, so a false flag or 0 remaining attempts is stated outright and need
 * not be told from a missing field.
 */
export type TestRunRescheduleResponse = ValueOf<typeof TestRunRescheduleResponse>;
export const TestRunRescheduleResponse = model({
  scheduling_message_sent: required(flag),
  run_attempts_remaining: required(number),
});
