/*
 * Describes the data behind reports: settings, metric values and trends, summaries over time, and
 * accessibility violations. Most families pair an item shape with a result shape that lists it,
 * often with a cursor, and the item comes first because the result reads it at load time. The
 * violation counts share one plain field object that is spread into several shapes. Types are
 * derived from the constants, so the two cannot drift apart.
 */
import {
  answer,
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

/**
 * The meaning of threshold depends on type, and the shape records no unit, so a number should not
 * be compared across settings of different types.
 */
export type ReportSetting = ValueOf<typeof ReportSetting>;
export const ReportSetting = model({
  id: text,
  workspace_id: text,
  created_by_id: text,
  created_time: moment,
  last_updated_by_id: text,
  last_updated_time: moment,
  type: oneOf('release_coverage_tests_run', 'accessibility_rule_violations'),
  threshold: number,
});

/**
 * Built with model and a read-only cursor, while the other paged results in this module use answer
 * and a plain cursor.
 */
export type ReportSettingQueryResult = ValueOf<typeof ReportSettingQueryResult>;
export const ReportSettingQueryResult = model({
  settings: listOf(ReportSetting),
  cursor: readOnly(text),
});

export type QualityMetricOverTime = ValueOf<typeof QualityMetricOverTime>;
export const QualityMetricOverTime = model({
  entry_time: moment,
  journey_run_id: text,
  quality_metric: number,
});

export type QualityMetricOverTimeResult = ValueOf<typeof QualityMetricOverTimeResult>;
export const QualityMetricOverTimeResult = answer({
  quality_metric_over_time: listOf(QualityMetricOverTime),
  cursor: text,
});

export type AggregateMetric = ValueOf<typeof AggregateMetric>;
export const AggregateMetric = freeForm({
  metric_type: text,
  value: number,
  test_run_id: text,
  group_id: text,
});

/**
 * The day is held as text, not as a moment like entry_time elsewhere, so it needs parsing before
 * it can be compared with those times.
 */
export type AggregateMetricDailyTrend = ValueOf<typeof AggregateMetricDailyTrend>;
export const AggregateMetricDailyTrend = freeForm({
  date: text,
  metric_type: text,
  value: number,
});

export type AggregateMetricDailyTrendResult = ValueOf<typeof AggregateMetricDailyTrendResult>;
export const AggregateMetricDailyTrendResult = answer({
  quality_metric_values: listOf(AggregateMetricDailyTrend),
  cursor: text,
});

/**
 * Shares the key quality_metric_values with AggregateMetricDailyTrendResult, but the items differ:
 * these carry test_run_id and group_id, those carry a date. Code handling both must know which
 * result it holds.
 */
export type AggregateMetricResult = ValueOf<typeof AggregateMetricResult>;
export const AggregateMetricResult = answer({
  quality_metric_values: listOf(AggregateMetric),
});

export type AggregateMetricSumsByFlow = ValueOf<typeof AggregateMetricSumsByFlow>;
export const AggregateMetricSumsByFlow = model({
  workspace_id: text,
  test_run_id: text,
  flow_id: text,
  flow_run_id: text,
  entry_time: moment,
  metric_sum: number,
});

/**
 * Percentiles are fixed fields: 50, 75, then each whole step from 90 to 99. With percentile_95 at
 * 120, about 95 percent of the values are at or below 120. There is no field for 80, so that
 * cannot be read from a summary.
 */
export type MetricSummary = ValueOf<typeof MetricSummary>;
export const MetricSummary = model({
  minimum: number,
  maximum: number,
  average: number,
  percentile_50: number,
  percentile_75: number,
  percentile_90: number,
  percentile_91: number,
  percentile_92: number,
  percentile_93: number,
  percentile_94: number,
  percentile_95: number,
  percentile_96: number,
  percentile_97: number,
  percentile_98: number,
  percentile_99: number,
});

export type MetricsSummaryPoints = ValueOf<typeof MetricsSummaryPoints>;
export const MetricsSummaryPoints = freeForm({
  time: moment,
  summary: one(MetricSummary),
});

export type MetricsSummary = ValueOf<typeof MetricsSummary>;
export const MetricsSummary = model({
  metric_id: text,
  metric_type: text,
  organization_id: text,
  /** The service spells it so. */
  appliction_id: text,
  environment_id: text,
  points: listOf(MetricsSummaryPoints),
});

export type StepMetricDataPoint = ValueOf<typeof StepMetricDataPoint>;
export const StepMetricDataPoint = model({
  metric_value: number,
  metric_time: moment,
  test_run_id: text,
  step_run_id: text,
});

export type StepMetricTrendResult = ValueOf<typeof StepMetricTrendResult>;
export const StepMetricTrendResult = answer({
  step_metric_data_points: listOf(StepMetricDataPoint),
  cursor: text,
});

/**
 * Both variants are declared as number and neither is required, so a reader must test which one is
 * present, and test for undefined, since 0 is a valid value. JavaScript numbers are exact for
 * integers up to 9007199254740991; beyond that neighbours merge, and 9007199254740993 becomes
 * 9007199254740992.
 */
export type TypedMetricValue = ValueOf<typeof TypedMetricValue>;
export const TypedMetricValue = model({
  double_value: number,
  int64_value: number,
});

/**
 * The value object is required, yet its own two fields are not, so a measurement can still arrive
 * with an empty value.
 */
export type TimeSeriesMetricMeasurement = ValueOf<typeof TimeSeriesMetricMeasurement>;
export const TimeSeriesMetricMeasurement = model({
  kind: text,
  labels: value,
  event_time: moment,
  type: required(text),
  value: required(one(TypedMetricValue)),
});

/**
 * Rules, labels, applications and environments are lists, but severity_level is a single choice,
 * so one filter cannot ask for both 'critical' and 'serious'.
 */
export type AccessibilityDashboardFilterOptions = ValueOf<typeof AccessibilityDashboardFilterOptions>;
export const AccessibilityDashboardFilterOptions = answer({
  severity_level: oneOf('critical', 'serious', 'moderate', 'minor'),
  rule_ids: texts,
  test_labels: texts,
  application_ids: texts,
  environment_ids: texts,
  start_time: moment,
  end_time: moment,
});

export type AccessibilityRuleViolation = ValueOf<typeof AccessibilityRuleViolation>;
export const AccessibilityRuleViolation = model({
  impact: text,
  rule_id: text,
  path_pattern: text,
  test_run_ids: texts,
  test_names: texts,
});

/**
 * One set of counters for the three count shapes below. Adding a severity here changes all of them
 * at once. It must be declared before them because the spread copies its keys while the module
 * loads.
 */
const violationCounts = {
  critical_violation_count: number,
  serious_violation_count: number,
  moderate_violation_count: number,
  minor_violation_count: number,
};

export type AccessibilityRuleViolationCount = ValueOf<typeof AccessibilityRuleViolationCount>;
export const AccessibilityRuleViolationCount = model({
  date: text,
  ...violationCounts,
});

/**
 * The counters share no key with the ids around them, so the place of the spread does not affect
 * the fields.
 */
export type AccessibilityRuleViolationCountByFlow = ValueOf<typeof AccessibilityRuleViolationCountByFlow>;
export const AccessibilityRuleViolationCountByFlow = model({
  test_run_id: text,
  ...violationCounts,
  flow_invariant_id: text,
});

export type AccessibilityRuleViolationCountByTestRun = ValueOf<
  typeof AccessibilityRuleViolationCountByTestRun
>;
export const AccessibilityRuleViolationCountByTestRun = model({
  test_run_id: text,
  ...violationCounts,
});

export type AccessibilityRuleViolationResult = ValueOf<typeof AccessibilityRuleViolationResult>;
export const AccessibilityRuleViolationResult = answer({
  accessibility_rule_violations: listOf(AccessibilityRuleViolation),
  cursor: text,
});
