/*
 * Describes plans, with their triggers, stages, summaries and reports, as constants from which
 * ValueOf derives the matching types. Plan is the largest shape and pulls in the smaller ones
 * declared above it, which must stay above because they are read while the module loads. The query
 * results then wrap lists of plans, labels or reports, and plan-runs.ts imports Plan and
 * PlanBrowserRunnerTypes for its own shapes.
 */
import { WebEmulationConfiguration } from './applications.ts';
import {
  answer,
  flag,
  freeForm,
  listOf,
  model,
  number,
  one,
  oneIn,
  oneOf,
  required,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';
import { browserType, cloudRunnerType, stamps } from './fields.ts';
import { ActionAttributeType, HttpHeader, Label, LocalizationOptions, Tag, TestSource } from './shared.ts';
import { ExecutionParameter, TestConfiguration } from './tests.ts';

/**
 * The properties are untyped and not linked to trigger_type, so code must check the type first and
 * then narrow the properties itself.
 */
export type Trigger = ValueOf<typeof Trigger>;
export const Trigger = model({
  trigger_type: oneOf('timer', 'event', 'schedule', 'insight', 'plan_execution'),
  properties: value,
});

/**
 * Gives each browser its own runner type, so chrome and safari may differ within one plan; Plan
 * also has a single execution_runner_type beside it.
 */
export type PlanBrowserRunnerTypes = ValueOf<typeof PlanBrowserRunnerTypes>;
export const PlanBrowserRunnerTypes = model({
  chrome: cloudRunnerType,
  firefox: cloudRunnerType,
  safari: cloudRunnerType,
});

/**
 * A stage's journeys use the same TestConfiguration shape as Plan's top-level journeys, so code
 * that visits the journeys of a plan has to look in both places.
 */
export type ExecutionStage = ValueOf<typeof ExecutionStage>;
export const ExecutionStage = freeForm({
  journeys: listOf(TestConfiguration),
  concurrency: oneOf('sequential', 'parallel'),
  ignore_datatables: flag,
  always_run_stage: flag,
  always_run_journeys: flag,
  concurrency_limit: number,
});

export type PlanVisualChangeBaselineOverwrite = ValueOf<typeof PlanVisualChangeBaselineOverwrite>;
export const PlanVisualChangeBaselineOverwrite = model({
  environment_id: text,
  plan_id: text,
});

/**
 * Several settings exist in singular and plural form, such as browser_type and browser_types. The
 * shape sets no precedence between them, so code that reads one should consider the other.
 */
export type Plan = ValueOf<typeof Plan>;
/**
 * The position of the stamps spread matters: a key written after it, such as name, would replace a
 * stamps key of the same name, while a key before it would be replaced.
 */
export const Plan = model({
  id: text,
  cloud_safe_id: text,
  organization_id: text,
  workspace_id: text,
  plan_type: oneOf('functional', 'performance'),
  plan_source: one(TestSource),
  ref_id: text,
  deployment_id: text,
  deployment_ids: texts,
  uri: text,
  web_url: text,
  api_url: text,
  link_agent_label: text,
  link_agent_labels: texts,
  link_bypass_vorn_proxy: flag,
  credentials_id: text,
  credentials_required: flag,
  http_auth_credentials_id: text,
  http_auth_credentials_required: flag,
  http_headers: listOf(HttpHeader),
  http_headers_required: flag,
  enabled: flag,
  generated: flag,
  default: flag,
  ephemeral: flag,
  ...stamps,
  name: text,
  description: text,
  journeys: listOf(TestConfiguration),
  page_load_wait: oneIn({
    FAST: 'FAST',
    NORMAL: 'NORMAL',
    SLOW: 'SLOW',
    SLOWER: 'SLOWER',
    INHERIT: 'INHERIT',
  }),
  flow_variants: value,
  journeys_ddt_migration_backup: listOf(TestConfiguration),
  parameters: listOf(ExecutionParameter),
  triggers: listOf(Trigger),
  browser_type: browserType,
  browser_types: texts,
  mobile_device_ids: texts,
  emulation_mode: oneOf('desktop', 'mobile_web'),
  web_emulation_types: listOf(WebEmulationConfiguration),
  execution_runner_type: cloudRunnerType,
  browser_runner_types: one(PlanBrowserRunnerTypes),
  nodejs_runtime_variant: oneOf('playwright', 'puppeteer'),
  tags: listOf(Tag),
  labels: listOf(Label),
  run_multiplier: number,
  debug_level: value,
  excluded_action_attributes: listOf(ActionAttributeType),
  excluded_observers: texts,
  execution_stages: listOf(ExecutionStage),
  retry_on_failure: flag,
  retry_failed_journeys_only: flag,
  visual_change_baseline_overwrite: one(PlanVisualChangeBaselineOverwrite),
  use_visual_models: flag,
  send_vorn_header: flag,
  execution_runner_size: text,
  localization_options: listOf(LocalizationOptions),
  mobile_app_file_ids: texts,
});

export type PlanLabelQueryResult = ValueOf<typeof PlanLabelQueryResult>;
export const PlanLabelQueryResult = answer({
  labels: listOf(Label),
  cursor: text,
});

/**
 * The plans are found under run_policies, not plans, and the same key is used by
 * RunPoliciesResult, which has no cursor.
 */
export type PlanQueryResult = ValueOf<typeof PlanQueryResult>;
export const PlanQueryResult = answer({
  run_policies: listOf(Plan),
  cursor: text,
});

/**
 * A reduced view of a plan in which id and both links are required, unlike the id in Plan, which
 * may be absent.
 */
export type PlanSummary = ValueOf<typeof PlanSummary>;
export const PlanSummary = answer({
  id: required(text),
  name: text,
  href: required(text),
  app_href: required(text),
  tags: listOf(Tag),
});

export type RunPoliciesResult = ValueOf<typeof RunPoliciesResult>;
export const RunPoliciesResult = answer({
  run_policies: listOf(Plan),
});

export type DefaultPlan = ValueOf<typeof DefaultPlan>;
export const DefaultPlan = model({
  environment_id: required(text),
  application_id: required(text),
  credentials_id: text,
  uri: text,
});

/**
 * Here stamps is spread last, so its fields would win over any of the same name listed above it.
 */
export type Report = ValueOf<typeof Report>;
export const Report = freeForm({
  id: text,
  organization_id: text,
  plan_id: text,
  journey_id: text,
  report_type: text,
  name: text,
  enabled: flag,
  recipients: texts,
  ...stamps,
});

export type ReportQueryResult = ValueOf<typeof ReportQueryResult>;
export const ReportQueryResult = answer({
  reports: listOf(Report),
  cursor: text,
});
