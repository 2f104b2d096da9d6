/*
 * Describes how a performance test is set up: its runtime, its workloads and the criteria by which
 * each workload fails. The records build up from the smallest, with measurements inside optional
 * parameters, those inside a failure criterion, criteria inside a workload and workloads inside
 * the configuration. The constants must keep that order, since each is used while the module
 * loads.
 */
import { listOf, model, number, one, oneIn, oneOf, text, texts, type ValueOf, value } from './define.ts';

export type PerformanceConfigurationRuntime = ValueOf<typeof PerformanceConfigurationRuntime>;
export const PerformanceConfigurationRuntime = model({
  duration_mins: number,
  ramp_up_seconds: number,
});

export type PerformanceFailureCriteriaCWVMeasurement = ValueOf<
  typeof PerformanceFailureCriteriaCWVMeasurement
>;
export const PerformanceFailureCriteriaCWVMeasurement = model({
  measurement_type: oneOf(
    'first_contentful_paint',
    'largest_contentful_paint',
    'cumulative_layout_shift',
    'time_to_first_byte',
    'dom_content_loaded',
  ),
  threshold: number,
});

/**
 * Nothing here ties these to the metric_type they suit, nor metric_percentile to the 'percentile'
 * aggregation, so code that reads them has to check. The error codes use oneIn to set the member
 * names by hand: _4xx stands for 'codes_4xx'.
 */
export type PerformanceFailureCriteriaOptionalParameters = ValueOf<
  typeof PerformanceFailureCriteriaOptionalParameters
>;
export const PerformanceFailureCriteriaOptionalParameters = model({
  metric_aggregation: oneOf('average', 'percentile'),
  metric_percentile: number,
  metric_error_codes: oneIn({ _3xx: 'codes_3xx', _4xx: 'codes_4xx', _5xx: 'codes_5xx' }),
  metric_step_ids: texts,
  metric_cwv_measurements: listOf(PerformanceFailureCriteriaCWVMeasurement),
});

export type PerformanceFailureCriteria = ValueOf<typeof PerformanceFailureCriteria>;
export const PerformanceFailureCriteria = model({
  metric_comparator: oneOf('greater_than', 'less_than'),
  metric_threshold: number,
  metric_type: oneOf(
    'response_time',
    'http_error_rate',
    'functional_test_failure_rate',
    'core_web_vitals',
    'step_duration',
  ),
  metric_optional_parameters: one(PerformanceFailureCriteriaOptionalParameters),
});

/**
 * Criteria belong to the workload, not the whole configuration, so two workloads can fail on
 * different thresholds. failure_criteria_evaluate says whether any or all of them count.
 */
export type WorkloadConfiguration = ValueOf<typeof WorkloadConfiguration>;
export const WorkloadConfiguration = model({
  test_invariant_id: text,
  test_variant_id: text,
  concurrency: number,
  failure_criteria: listOf(PerformanceFailureCriteria),
  failure_criteria_evaluate: oneOf('any', 'all'),
  datatables: value,
  credentials_id: text,
  http_auth_credentials_id: text,
});

export type PerformanceConfiguration = ValueOf<typeof PerformanceConfiguration>;
export const PerformanceConfiguration = model({
  runtime: one(PerformanceConfigurationRuntime),
  workloads: listOf(WorkloadConfiguration),
});
