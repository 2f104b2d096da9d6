/*
 * Describes how sets of tests fare over a stretch of time, as filters, counts and grouped
 * summaries. The results nest in layers: a count or status shape goes into a record for a period,
 * and a list of those records goes into a query result. Some results carry a cursor and others
 * only their list. As in the neighbouring models, each type is derived from the constant of the
 * same name, and inner shapes are declared before outer ones.
 */
import {
  answer,
  freeForm,
  listOf,
  mapOf,
  model,
  moment,
  number,
  one,
  readOnly,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';
import { MobilePlatformEnum, TestSource, TestTypeEnum } from './shared.ts';

export type TestSuiteFilterOptions = ValueOf<typeof TestSuiteFilterOptions>;
export const TestSuiteFilterOptions = model({
  application_ids: readOnly(texts),
  environment_ids: readOnly(texts),
  triggering_resource_ids: readOnly(texts),
  test_name: readOnly(text),
  test_type: one(TestTypeEnum),
  browser: readOnly(text),
  execution_source: one(TestSource),
  mobile_platform: one(MobilePlatformEnum),
  test_labels: readOnly(texts),
  plan_labels: readOnly(texts),
  start_time: readOnly(moment),
  end_time: readOnly(moment),
});

export type FailureCategoryCount = ValueOf<typeof FailureCategoryCount>;
export const FailureCategoryCount = answer({
  failure_category: text,
  count: number,
});

/**
 * Passed, failed, stopped and distinct tests are counted in separate fields, and nothing here
 * computes one from the others. Failures by category come as a list of pairs, such as one category
 * with a count of 3, and not as a map.
 */
export type TestSuiteStatus = ValueOf<typeof TestSuiteStatus>;
export const TestSuiteStatus = model({
  workspace_id: readOnly(text),
  start_time: readOnly(moment),
  end_time: readOnly(moment),
  deployment_event_id: readOnly(text),
  count_tests_pass: readOnly(number),
  count_tests_fail: readOnly(number),
  count_tests_stopped: readOnly(number),
  count_tests_distinct: number,
  categorized_failures: readOnly(listOf(FailureCategoryCount)),
});

export type TestSuiteStatusOverTimeResult = ValueOf<typeof TestSuiteStatusOverTimeResult>;
export const TestSuiteStatusOverTimeResult = answer({
  test_suite_status_over_time: listOf(TestSuiteStatus),
  status_by_deployment: value,
  end_time: moment,
  start_time: moment,
  cursor: text,
});

/**
 * Here status is plain text, unlike in TestRun, which uses testRunStatus. The type checker
 * therefore does not catch a misspelt status in a comparison.
 */
export type TestStatus = ValueOf<typeof TestStatus>;
export const TestStatus = freeForm({
  test_id: text,
  test_name: text,
  status: text,
  latest_run_id: text,
  latest_run_time: moment,
});

export type TestSuiteStatusResult = ValueOf<typeof TestSuiteStatusResult>;
export const TestSuiteStatusResult = answer({
  test_status: listOf(TestStatus),
  end_time: moment,
  start_time: moment,
  cursor: text,
});

export type FailureCategoryPeriodSummary = ValueOf<typeof FailureCategoryPeriodSummary>;
export const FailureCategoryPeriodSummary = model({
  time_interval_start: moment,
  time_interval_end: moment,
  failure_category_by_application: value,
  failure_category_totals: value,
});

/**
 * The key is in camel case, unlike the snake case of the fields inside the list. It has to stay as
 * the data has it; RunStatusSummaryQueryResult does the same.
 */
export type FailureCategorySummaryQueryResult = ValueOf<typeof FailureCategorySummaryQueryResult>;
export const FailureCategorySummaryQueryResult = answer({
  failureCategoryHistory: listOf(FailureCategoryPeriodSummary),
});

export type RunStatusSummary = ValueOf<typeof RunStatusSummary>;
export const RunStatusSummary = model({
  passed_journey_run_count: number,
  failed_journey_run_count: number,
  terminated_journey_run_count: number,
});

/**
 * The entries by application and the totals share one shape, so the same code can read both. The
 * totals are a field of their own and are not added up here.
 */
export type RunStatusPeriodSummary = ValueOf<typeof RunStatusPeriodSummary>;
export const RunStatusPeriodSummary = model({
  time_interval_start: moment,
  time_interval_end: moment,
  status_by_application: mapOf(RunStatusSummary),
  status_totals: one(RunStatusSummary),
});

export type RunStatusSummaryQueryResult = ValueOf<typeof RunStatusSummaryQueryResult>;
export const RunStatusSummaryQueryResult = answer({
  runStatusHistory: listOf(RunStatusPeriodSummary),
});
