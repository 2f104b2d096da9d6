/*
 * Describes a test, the parameters and configuration to run it with, and the lists in which tests
 * and their histories are returned. Test is the central record, put together from spread groups of
 * fields and from shapes of other models for devices, flows, mobile, performance and API tests.
 * The run summary is shared by the history of a test and the history of a plan. Each type follows
 * from its constant, so the shapes are the single place to edit.
 */
import { ApiConfiguration } from './api-tests.ts';
import { DeviceEmulation } from './applications.ts';
import { VariableRow } from './data-tables.ts';
import {
  answer,
  as,
  flag,
  listOf,
  mapOf,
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
import { Deployment } from './deployments.ts';
import { invariant, mergedVariant, variant } from './fields.ts';
import { FlowConfiguration, IterationConfiguration, UserDefinedVariables } from './flows.ts';
import { MobileDeviceConfiguration, MobileTrainingInfo } from './mobile.ts';
import { PerformanceConfiguration } from './performance.ts';
import { Label, MobilePlatformEnum, Tag, TestSource, TestTypeEnum, VariantVersion } from './shared.ts';

export type TestCase = ValueOf<typeof TestCase>;
export const TestCase = model({
  id: text,
});

/**
 * The order of the three spreads matters, since a later key replaces an earlier one of the same
 * name. Fields of mergedVariant win over all above them, and fields of variant win over those of
 * invariant and the ones written between the two. The type for source_control_tags is given by
 * hand as a map from text to number; such a type argument is gone at run time, so it checks
 * nothing there.
 */
export type Test = ValueOf<typeof Test>;
export const Test = model({
  ...invariant,
  enabled: flag,
  name: text,
  description: text,
  device_emulation: one(DeviceEmulation),
  device_emulations: listOf(DeviceEmulation),
  tags: listOf(Tag),
  default: flag,
  labels: listOf(Label),
  datatables: value,
  export_variables: value,
  source_control_tags: as<Record<string, number>>(),
  ref_id: text,
  test_type: one(TestTypeEnum),
  test_source: one(TestSource),
  test_cases: listOf(TestCase),
  send_vorn_header: flag,
  execution_runner_size: text,
  mobile_platform: one(MobilePlatformEnum),
  intent: text,
  ...variant,
  manual_steps: value,
  flows: texts,
  flow_configuration: mapOf(FlowConfiguration),
  iterations: mapOf(IterationConfiguration),
  performance_configuration: one(PerformanceConfiguration),
  api_url: text,
  api_configuration: one(ApiConfiguration),
  url: text,
  credentials_id: text,
  application_id: text,
  environment_id: text,
  datatable_row_id: text,
  variables: one(UserDefinedVariables),
  mobile_training_info: one(MobileTrainingInfo),
  ...mergedVariant,
});

/**
 * The type field tells how the value is to be read, so the two are required together. In the last
 * line the key value and the helper value merely share a name.
 */
export type ExecutionParameter = ValueOf<typeof ExecutionParameter>;
export const ExecutionParameter = model({
  type: required(oneOf('credentials', 'ignore_variables', 'value', 'variable_row', 'variables')),
  name: text,
  value: required(value),
});

export type TestConfiguration = ValueOf<typeof TestConfiguration>;
export const TestConfiguration = model({
  journey_id: required(text),
  parameters: listOf(ExecutionParameter),
});

/**
 * Used in both TestHistory and TestPlanHistory, so a field added here shows up in each. The status
 * is plain text and not a closed set.
 */
export type TestRunStatusSummary = ValueOf<typeof TestRunStatusSummary>;
export const TestRunStatusSummary = answer({
  journey_run_id: text,
  status: text,
  started_time: moment,
  completed_time: moment,
});

export type TestHistory = ValueOf<typeof TestHistory>;
export const TestHistory = answer({
  test_id: text,
  test_runs: listOf(TestRunStatusSummary),
});

export type TestHistoryQueryResult = ValueOf<typeof TestHistoryQueryResult>;
export const TestHistoryQueryResult = answer({
  cursor: text,
  tests: listOf(TestHistory),
});

/**
 * The speeds for page_load_wait are given as name and value pairs that happen to be equal, as in
 * SLOWER for SLOWER. When adding one, the value is what has to match the data.
 */
export type TestParameters = ValueOf<typeof TestParameters>;
export const TestParameters = model({
  browser_type: readOnly(text),
  device_emulation: one(DeviceEmulation),
  mobile_device: one(MobileDeviceConfiguration),
  imported_variables: readOnly(value),
  user_variables: one(VariableRow),
  deployment: one(Deployment),
  related_deployments: readOnly(listOf(Deployment)),
  source_control_tag: text,
  page_load_wait: oneIn({ FAST: 'FAST', NORMAL: 'NORMAL', SLOW: 'SLOW', SLOWER: 'SLOWER' }),
});

export type TestPlanHistory = ValueOf<typeof TestPlanHistory>;
export const TestPlanHistory = answer({
  plan_id: text,
  journey_runs: listOf(TestRunStatusSummary),
});

export type TestQueryResult = ValueOf<typeof TestQueryResult>;
export const TestQueryResult = answer({
  journeys: listOf(Test),
  cursor: text,
});

/**
 * Beside the tests themselves it carries the list of versions and the latest version number, so a
 * caller need not work out the highest number from the page at hand.
 */
export type TestVariantVersionQueryResult = ValueOf<typeof TestVariantVersionQueryResult>;
export const TestVariantVersionQueryResult = model({
  invariant_id: text,
  latest_version: number,
  versions: readOnly(listOf(VariantVersion)),
  journeys: readOnly(listOf(Test)),
  cursor: readOnly(text),
});

/**
 * A short form of a test for lists: the id and both links are required, while the name is not, so
 * a display needs something to fall back on.
 */
export type TestSummary = ValueOf<typeof TestSummary>;
export const TestSummary = answer({
  id: required(text),
  name: text,
  href: required(text),
  app_href: required(text),
  tags: listOf(Tag),
});
