/*
 * Describes plan runs, and the notification, webhook and retry data around them, as shapes built
 * with the helpers from define.ts. Each exported name is both a constant and a type: the constant
 * lists the fields and ValueOf derives the type from it, so a field is added or changed in the
 * constant alone. Nested shapes are passed to one and listOf as values while the module loads, so
 * a shape must be declared above those that use it. PlanRun is the centre, gathering stages,
 * scripts, deployments and the plan itself.
 */
import { DeviceEmulation } from './applications.ts';
import {
  answer,
  dateTime,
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
import { Deployment, SourceControl } from './deployments.ts';
import { cloudRunnerType, planRunStatus } from './fields.ts';
import { Plan, PlanBrowserRunnerTypes } from './plans.ts';
import { AdHocRunInfo, Tag, TestSource } from './shared.ts';
import { TestParameters } from './tests.ts';

/**
 * The id and href are both required and read-only, while status_cause and retry_of_id may be
 * absent, so code reading them has to cope with undefined.
 */
export type PlanExecutionResult = ValueOf<typeof PlanExecutionResult>;
export const PlanExecutionResult = model({
  id: readOnly(required(text)),
  status: readOnly(planRunStatus),
  status_cause: readOnly(text),
  href: readOnly(required(text)),
  is_retry: readOnly(flag),
  retry_of_id: text,
});

/**
 * Nothing here ties total to the other counts: running 1, completed 3 and total 4 fit the shape,
 * and so does total 5.
 */
export type PlanRunExecutionStageExecutionStats = ValueOf<typeof PlanRunExecutionStageExecutionStats>;
export const PlanRunExecutionStageExecutionStats = model({
  running: number,
  completed: number,
  terminated: number,
  failed: number,
  total: number,
});

/**
 * Run-side counterpart of ExecutionStage in plans.ts. It repeats the concurrency and always_run
 * settings but carries statistics and an index in place of the journeys.
 */
export type PlanRunExecutionStage = ValueOf<typeof PlanRunExecutionStage>;
export const PlanRunExecutionStage = model({
  concurrency: oneOf('sequential', 'parallel'),
  always_run_stage: flag,
  always_run_journeys: flag,
  concurrency_limit: number,
  execution_stats: one(PlanRunExecutionStageExecutionStats),
  stage_index: number,
});

/**
 * Here status is plain text, whereas PlanRun uses planRunStatus, so the type checker will not
 * catch a misspelt status in a comparison on a script.
 */
export type PlanRunScripts = ValueOf<typeof PlanRunScripts>;
export const PlanRunScripts = model({
  id: text,
  journey_id: text,
  deployment: one(Deployment),
  status: text,
  started_time: moment,
  completed_time: moment,
  terminated_by_id: text,
  browser_type: text,
  browser_version: text,
  device_emulation: one(DeviceEmulation),
  stage_index: readOnly(number),
  journey_run_index: readOnly(number),
  source_control_tag: text,
});

/**
 * The statuses are single outcomes and differ from PlanRun's retry_type: 'failed_and_skipped' is
 * valid there but has no equal in test_run_status, so one cannot be assigned to the other.
 */
export type RetryTestRunParameters = ValueOf<typeof RetryTestRunParameters>;
export const RetryTestRunParameters = model({
  execution_stage_index: number,
  journey_id: text,
  test_run_status: oneOf('skipped', 'failed'),
  journey_parameters: one(TestParameters),
});

/**
 * Singular and plural deployment fields stand side by side with no rule linking them, so a change
 * to one does not update the other. The run_policy field holds a Plan, which makes run policy and
 * plan one shape here.
 */
export type PlanRun = ValueOf<typeof PlanRun>;
/**
 * Its trigger_type shares just 'schedule' and 'insight' with Trigger in plans.ts, so a plan's
 * trigger value needs mapping before it is stored on a run.
 */
export const PlanRun = model({
  id: text,
  cloud_safe_id: text,
  execution_stages: listOf(PlanRunExecutionStage),
  run_policy_id: text,
  organization_id: text,
  application_id: text,
  environment_id: text,
  deployment_id: text,
  deployment_ids: texts,
  status: planRunStatus,
  status_cause: text,
  target_runtime_version: text,
  target_orchestration_version: text,
  execution_source: one(TestSource),
  ref_id: text,
  plan_ref_id: text,
  execution_runner_type: cloudRunnerType,
  browser_runner_types: one(PlanBrowserRunnerTypes),
  terminated_by_id: text,
  scheduler_id: text,
  trigger_type: oneOf('manual', 'retry', 'schedule', 'customer_event', 'insight', 'external'),
  triggering_resource_id: text,
  triggering_resource_type: text,
  triggering_resource_is_support: flag,
  source_control: one(SourceControl),
  source_control_tag_override: text,
  created_time: moment,
  created_by_id: text,
  schedule_time: moment,
  completed_time: moment,
  last_updated_time: moment,
  last_updated_by_id: text,
  scripts: readOnly(listOf(PlanRunScripts)),
  tags: listOf(Tag),
  ad_hoc_run_info: one(AdHocRunInfo),
  run_policy: one(Plan),
  deployment: one(Deployment),
  deployments: listOf(Deployment),
  execution_graph: value,
  retry_count: readOnly(number),
  retry_of_id: readOnly(text),
  retry_type: oneOf('all', 'failed', 'failed_and_skipped'),
  retry_journey_run_parameters: listOf(RetryTestRunParameters),
  will_retry: readOnly(flag),
});

/**
 * The resource type is required and limited to the listed literals, which mix naming styles;
 * 'runPolicyExecution' must keep its capitals to match.
 */
export type PlanRunDuplicationRequest = ValueOf<typeof PlanRunDuplicationRequest>;
export const PlanRunDuplicationRequest = model({
  id: required(text),
  target_runtime_version: text,
  triggering_resource_type: required(
    oneOf(
      'event',
      'insight',
      'runPolicyExecution',
      'vorn_scheduler',
      'microsoft_teams_webhook_integration',
      'slack_integration',
      'user',
    ),
  ),
  triggered_by_id: text,
});

/**
 * The fields spelled out in Plan are not marked required, so an override can carry just what
 * changes, for example a run_multiplier of 2.
 */
export type PlanRunOptions = ValueOf<typeof PlanRunOptions>;
export const PlanRunOptions = model({
  ad_hoc_run_info: one(AdHocRunInfo),
  plan_id: text,
  run_policy_overrides: one(Plan),
  plan_overrides: one(Plan),
  source_control_tag_override: text,
  record_video_output: flag,
});

export type PlanRunQueryResult = ValueOf<typeof PlanRunQueryResult>;
export const PlanRunQueryResult = answer({
  run_policy_executions: listOf(PlanRun),
  cursor: text,
});

/**
 * Here notification_type does not select a subtype, so webhook_url and emails are both available,
 * and both may be absent, whichever type is set.
 */
export type ExecutionNotification = ValueOf<typeof ExecutionNotification>;
export const ExecutionNotification = freeForm({
  id: text,
  workspace_id: text,
  name: text,
  notification_type: oneOf('webhook', 'email'),
  enabled: flag,
  plan_ids: texts,
  webhook_url: text,
  emails: texts,
  created_time: moment,
  created_by_id: text,
});

/**
 * This notification_type names an event, not a delivery channel as in ExecutionNotification. The
 * values ending in 2 are separate literals, so a test for 'plan_run_create' does not match
 * 'plan_run_create2'.
 */
export type PlanRunTestNotificationBundle = ValueOf<typeof PlanRunTestNotificationBundle>;
export const PlanRunTestNotificationBundle = model({
  plan_run_id: text,
  user_id: text,
  branch: text,
  execution_notifications: listOf(ExecutionNotification),
  notification_type: oneOf(
    'plan_run_create',
    'plan_run_create2',
    'pre_webhook_complete',
    'pre_webhook_complete2',
    'test_run_complete',
    'test_run_updated',
    'plan_run_terminated',
  ),
  last_completed_test_id: text,
  use_cache: flag,
});

export type PlanRunTestNotificationEnvelopeMessage = ValueOf<typeof PlanRunTestNotificationEnvelopeMessage>;
export const PlanRunTestNotificationEnvelopeMessage = model({
  data: value,
  message_id: text,
  publish_time: dateTime,
  attributes: value,
});

export type PlanRunTestNotificationEnvelope = ValueOf<typeof PlanRunTestNotificationEnvelope>;
export const PlanRunTestNotificationEnvelope = model({
  message: one(PlanRunTestNotificationEnvelopeMessage),
  subscription: text,
});

/**
 * A failure may come without an explanation: webhook_id and success set to false are enough, since
 * cause is not required.
 */
export type PlanRunWebhookStatus = ValueOf<typeof PlanRunWebhookStatus>;
export const PlanRunWebhookStatus = model({
  webhook_id: required(text),
  success: required(flag),
  cause: text,
});

export type PlanRunWebhookCompletionEvent = ValueOf<typeof PlanRunWebhookCompletionEvent>;
export const PlanRunWebhookCompletionEvent = model({
  webhook_statuses: listOf(PlanRunWebhookStatus),
  plan_run_status: text,
});

/**
 * Only the workspace is required. A reference with neither plan_id nor plan_ref_id still fits the
 * shape, so code that looks up a plan must handle that case.
 */
export type ExternalPlanRunReference = ValueOf<typeof ExternalPlanRunReference>;
export const ExternalPlanRunReference = model({
  workspace_id: required(text),
  plan_id: text,
  plan_ref_id: text,
  execution_ref_id: text,
  environment_id: text,
  application_id: text,
  execution_source: one(TestSource),
});

export type ExecutionNotificationQueryResult = ValueOf<typeof ExecutionNotificationQueryResult>;
export const ExecutionNotificationQueryResult = answer({
  execution_notifications: listOf(ExecutionNotification),
  cursor: text,
});
