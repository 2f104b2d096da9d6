/*
 * Describes the JSON records around performance runs: the message that starts one, the metrics and
 * failure criteria results it yields, and the queries over its individual requests. Types are
 * derived from the constants of the same name. Plan runs, test runs and performance configurations
 * come from neighbouring modules and are nested whole. Because they are used while this module
 * loads, an import back from one of those modules could leave a constant uninitialized at the
 * moment it is needed.
 */
import {
  answer,
  as,
  dateTime,
  flag,
  freeForm,
  listOf,
  model,
  moment,
  number,
  one,
  oneOf,
  required,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';
import { loadRun } from './fields.ts';
import { PerformanceConfiguration, PerformanceFailureCriteria } from './performance.ts';
import { PlanRun } from './plan-runs.ts';
import { SortDirectionEnum } from './shared.ts';
import { TestRun } from './test-runs.ts';

/**
 * Names just three fields of the run, and freeForm is used in place of model so that the record is
 * not limited to them.
 */
export type PerformanceExecutionMessagePerformanceRun = ValueOf<
  typeof PerformanceExecutionMessagePerformanceRun
>;
export const PerformanceExecutionMessagePerformanceRun = freeForm({
  id: text,
  test_id: text,
  performance_configuration: one(PerformanceConfiguration),
});

export type PerformanceExecutionMessageRedis = ValueOf<typeof PerformanceExecutionMessageRedis>;
export const PerformanceExecutionMessageRedis = model({
  to_orchestrator_stream: required(text),
  to_runner_stream: required(text),
  url: required(text),
});

/**
 * Everything needed to identify and connect the job is required; only the two feature fields may
 * be missing, so readers of the message must cope without them.
 */
export type PerformanceExecutionMessage = ValueOf<typeof PerformanceExecutionMessage>;
export const PerformanceExecutionMessage = model({
  job_id: required(text),
  orchestrator_id: required(text),
  performance_run: required(one(PerformanceExecutionMessagePerformanceRun)),
  plan_run: required(one(PlanRun)),
  redis: required(one(PerformanceExecutionMessageRedis)),
  test_run: required(one(TestRun)),
  effective_features: value,
  labs_features: value,
});

export type PerformanceRunBrowserNetworkItem = ValueOf<typeof PerformanceRunBrowserNetworkItem>;
export const PerformanceRunBrowserNetworkItem = model({
  domain: text,
  http_method: text,
  resource_type: text,
});

export type PerformanceRunBrowserNetworkResult = ValueOf<typeof PerformanceRunBrowserNetworkResult>;
export const PerformanceRunBrowserNetworkResult = model({
  network_calls: listOf(PerformanceRunBrowserNetworkItem),
});

/**
 * Serves both as an entry in the list of endpoints and as a filter in RequestFilterOptions. Method
 * and path are both required, so a filter cannot name a path alone.
 */
export type PerformanceRunEndpoint = ValueOf<typeof PerformanceRunEndpoint>;
export const PerformanceRunEndpoint = model({
  method: required(text),
  pathExpression: required(text),
});

export type PerformanceRunEndpoints = ValueOf<typeof PerformanceRunEndpoints>;
export const PerformanceRunEndpoints = model({
  endpoints: listOf(PerformanceRunEndpoint),
});

/**
 * Keeps the configured criterion beside its outcome, so a result can be understood without looking
 * up the configuration. In the last field, the key and the imported specification merely share the
 * name value.
 */
export type PerformanceRunFailureCriteriaSummaryItem = ValueOf<
  typeof PerformanceRunFailureCriteriaSummaryItem
>;
export const PerformanceRunFailureCriteriaSummaryItem = model({
  configured_failure_criteria: one(PerformanceFailureCriteria),
  status: oneOf('pass', 'fail'),
  value: value,
});

export type PerformanceRunFailureCriteriaSummary = ValueOf<typeof PerformanceRunFailureCriteriaSummary>;
export const PerformanceRunFailureCriteriaSummary = model({
  test_id: text,
  concurrency: number,
  results: listOf(PerformanceRunFailureCriteriaSummaryItem),
});

/**
 * One point of a time series. Its bucket_counts belong to the point, while distribution_buckets
 * stands once on the PerformanceRunMetricResult around it. endTime is in camel case because the
 * names are the JSON keys.
 */
export type PerformanceRunMetricValue = ValueOf<typeof PerformanceRunMetricValue>;
export const PerformanceRunMetricValue = model({
  bucket_counts: value,
  bucket_mean: number,
  count: number,
  endTime: moment,
});

export type PerformanceRunMetricResult = ValueOf<typeof PerformanceRunMetricResult>;
export const PerformanceRunMetricResult = model({
  metric_type: text,
  time_series: listOf(PerformanceRunMetricValue),
  time_interval: value,
  distribution_buckets: value,
  cursor: text,
});

export type PerformanceRunMetricResultList = ValueOf<typeof PerformanceRunMetricResultList>;
export const PerformanceRunMetricResultList = model({
  metrics: listOf(PerformanceRunMetricResult),
});

/**
 * The totals are carried as received: nothing here checks that errors_total agrees with the
 * separate counts.
 */
export type PerformanceRunSummaryResponseDetailsSummary = ValueOf<
  typeof PerformanceRunSummaryResponseDetailsSummary
>;
export const PerformanceRunSummaryResponseDetailsSummary = model({
  error_rate: number,
  errors_total: number,
  errors_connection: number,
  errors_other: number,
  response_codes_5xx: number,
  response_codes_4xx: number,
  response_codes_3xx: number,
  response_codes_2xx: number,
  response_codes_1xx: number,
});

/**
 * The fields come from loadRun in fields.ts, so a change there changes this record too.
 */
export type PerformanceTestBulkMetrics = ValueOf<typeof PerformanceTestBulkMetrics>;
export const PerformanceTestBulkMetrics = model(loadRun);

export type PerformanceTestMetrics = ValueOf<typeof PerformanceTestMetrics>;
export const PerformanceTestMetrics = answer({
  api_virtual_user_hours_consumed: number,
  api_concurrent_user_count: number,
  api_average_response_time: number,
  api_requests_per_second: number,
  api_error_rate_percent: number,
});

export type CreatePerformanceRunSummaryArguments = ValueOf<typeof CreatePerformanceRunSummaryArguments>;
/**
 * The keys are test ids and not fixed field names, for example { t1: ['v1', 'v2'] }. The shape is
 * given as a type argument only, which is gone at run time, so this call cannot check the content.
 */
export const CreatePerformanceRunSummaryArguments = model({
  test_invariant_id_to_flow_variant_ids: as<Record<string, string[]>>(),
});

/**
 * http_code and failure_reason are both optional, so a request may be recorded with no code at
 * all. The two truncation flags are required. end_time may still be null in the data, and a null
 * stays null when read and written back.
 */
export type RequestMetadata = ValueOf<typeof RequestMetadata>;
export const RequestMetadata = model({
  step_id: required(text),
  step_name: text,
  functional_test_id: required(text),
  datatable_row_id: text,
  datatable_scenario_name: text,
  path: required(text),
  end_time: required(dateTime),
  http_code: number,
  failure_reason: text,
  response_header_bytes: number,
  response_body_bytes: number,
  latency: number,
  request_truncated: required(flag),
  response_truncated: required(flag),
});

export type RequestDetails = ValueOf<typeof RequestDetails>;
export const RequestDetails = freeForm({
  metadata: one(RequestMetadata),
  request: value,
  response: value,
});

export type RequestDetailsQueryResult = ValueOf<typeof RequestDetailsQueryResult>;
export const RequestDetailsQueryResult = model({
  request_details: listOf(RequestDetails),
  cursor: text,
});

/**
 * Filters by one endpoint and one http_code but by several failure_reasons, and each of the three
 * can be left out.
 */
export type RequestFilterOptions = ValueOf<typeof RequestFilterOptions>;
export const RequestFilterOptions = model({
  endpoint: one(PerformanceRunEndpoint),
  http_code: number,
  failure_reasons: texts,
});

/**
 * The column names are not the field names of RequestMetadata: 'request_end_time' stands for
 * end_time there, and 'functional_test_name' has no field there, only functional_test_id. Do not
 * use them to index a record.
 */
export type RequestSortColumn = ValueOf<typeof RequestSortColumn>;
export const RequestSortColumn = model({
  column_name: oneOf(
    'request_end_time',
    'functional_test_name',
    'step_name',
    'latency',
    'response_body_bytes',
    'datatable_scenario_name',
  ),
  sort_direction: one(SortDirectionEnum),
});

export type RequestQueryOptions = ValueOf<typeof RequestQueryOptions>;
export const RequestQueryOptions = model({
  filter_options: one(RequestFilterOptions),
  sort_columns: listOf(RequestSortColumn),
});

/**
 * The list is required here, unlike the optional lists elsewhere in this module, so a file with no
 * requests should hold an empty list and not leave it out.
 */
export type RequestSummaryFile = ValueOf<typeof RequestSummaryFile>;
export const RequestSummaryFile = model({
  result_metadata: required(listOf(RequestMetadata)),
  test_run_id: required(text),
  runner_id: required(text),
});
