/*
 * Declares the endpoints for test results, dashboards, artifacts, activity, metrics and usage
 * figures. Reads with a few plain filters are GETs, while many dashboard queries are POSTs because
 * their filter options travel as a body. Most entries name a result model; a few end without
 * answers or response and so declare none. Some entries also call ordered, which gives the
 * parameter names a second sequence beside the declared one. membersOf is the only model import
 * that remains at run time.
 */
import {
  type AccessibilityDashboardFilterOptions,
  type AccessibilityRuleViolationResult,
  type AccountAnnualConcurrentUsersSummary,
  type AccountMonthlyConcurrentUsersSummary,
  type ActivityFeed,
  type AggregateMetricDailyTrendResult,
  type AggregateMetricResult,
  type ArtifactUrls,
  type DailyExecutionUsage,
  type FailureCategorySummaryQueryResult,
  type ImageUrls,
  type MetricsSummary,
  membersOf,
  type QualityMetricOverTimeResult,
  type RedirectResponse,
  type ReportSetting,
  type ReportSettingQueryResult,
  type RunStatusSummaryQueryResult,
  type StepMetricTrendResult,
  type TestRunArtifactExport,
  type TestRunResultBulkSummary,
  type TestRunResults,
  type TestSuiteFilterOptions,
  type TestSuiteStatusOverTimeResult,
  type TestSuiteStatusResult,
  type TimeSeriesMetricMeasurement,
  type WorkspaceAnnualConcurrentUsersSummary,
  type WorkspaceExecutionUsage,
  type WorkspaceMonthlyConcurrentUsersSummary,
} from '../../models/index.ts';
import { body, del, get, maybeBody, need, page, patch, post, put } from '../operation.ts';
import { resource } from '../resource.ts';

/**
 * The metric names for queryQualityMetric, whose metric_types parameter is plural and can take
 * more than one of them.
 */
export const QueryQualityMetricMetricTypesEnum = membersOf(
  'page_speed_index',
  'step_execution_time',
  'response_time',
);
/**
 * Points at the same object as the constant above, so both queries accept identical metrics and a
 * name added once counts for both. The over-time query takes a single metric_type, which is why it
 * has a constant of its own name.
 */
export const QueryQualityMetricOverTimeMetricTypeEnum = QueryQualityMetricMetricTypesEnum;

/**
 * Where ordered is used, its list repeats every declared parameter except path values and the
 * body, with limit and cursor standing for the page spread. In getStepMetricTrend, metric_type is
 * declared fourth but ordered sixth, after the two optional test fields; a new parameter belongs
 * in both lists. getReportSettings takes only a cursor, not a limit. queryTestSuiteStatus puts
 * paging before its optional body, while its over-time sibling puts the body first. getArtifact
 * and getArtifactUrl take the same inputs, but only the second declares an answer, a redirect.
 */
export const { ReportApi, ReportApiFactory, ReportApiFetchParamCreator, ReportApiFp } = resource(
  'ReportApi',
  {
    createArtifactUploadAndRetrievalUrls: post(
      '/workspaces/{workspace_id}/artifacts/urls',
      'kms_unsupported',
    ).answers<ArtifactUrls>(),
    createReportSetting: post(
      '/report/settings',
      need('workspace_id'),
      body<ReportSetting>('reportSetting'),
    ).answers<ReportSetting>(),
    createTestDataUploadAndRetrievalUrls: post(
      '/workspaces/{workspace_id}/testData/urls',
      need('test_run_id'),
      need('test_invariant_id'),
    ).answers<ArtifactUrls>(),
    deleteReportSetting: del('/report/settings/{id}').response(),
    getArtifact: get('/artifact', need('path'), 'kms_unsupported'),
    getArtifactUrl: get('/artifact/url', need('path'), 'kms_unsupported').answers<RedirectResponse>(),
    getImageUrls: get('/artifact/image/url', need('artifact_uri'), 'kms_unsupported').answers<ImageUrls>(),
    getReportSettings: get(
      '/report/settings',
      need('workspace_id'),
      'cursor',
    ).answers<ReportSettingQueryResult>(),
    getStepMetricTrend: post(
      '/report/step/metricTrend',
      need('workspace_id'),
      need('step_id_in_flow'),
      need('flow_invariant_id'),
      need('metric_type'),
      body<TestSuiteFilterOptions>('testSuiteFilterOptions'),
      'step_id_in_test',
      'test_invariant_id',
      ...page,
    )
      .ordered(
        'workspace_id',
        'step_id_in_flow',
        'flow_invariant_id',
        'step_id_in_test',
        'test_invariant_id',
        'metric_type',
        'limit',
        'cursor',
      )
      .answers<StepMetricTrendResult>(),
    getStepRunScreenshotUrls: get(
      '/workspaces/{workspace_id}/reports/stepRuns/{step_run_id}/screenshot',
      'kms_unsupported',
    ).answers<ImageUrls>(),
    putMetrics: put('/report/metrics', body('metrics')),
    queryAggregateDaily: get(
      '/workspaces/{workspace_id}/reports/qualityMetrics/metricDailyTrend',
      need('start_time'),
      need('metric_type'),
      need('aggregation_invariant_id'),
      'end_time',
      'timezone',
      ...page,
    )
      .ordered(
        'start_time',
        'end_time',
        'timezone',
        'metric_type',
        'aggregation_invariant_id',
        'limit',
        'cursor',
      )
      .answers<AggregateMetricDailyTrendResult>(),
    queryQualityMetric: get(
      '/workspaces/{workspace_id}/reports/qualityMetricsSummary',
      need('aggregation_run_id'),
      need('group_id'),
      need('metric_types'),
    ).answers<AggregateMetricResult>(),
    queryQualityMetricOverTime: post(
      '/workspaces/{workspace_id}/reports/qualityMetricOverTime',
      need('entity_invariant_id'),
      need('metric_type'),
      body<TestSuiteFilterOptions>('testSuiteFilterOptions'),
      'journey_invariant_id',
      ...page,
    )
      .ordered('journey_invariant_id', 'entity_invariant_id', 'metric_type', 'limit', 'cursor')
      .answers<QualityMetricOverTimeResult>(),
    queryRuleViolationCountOverTime: post(
      '/workspaces/{workspace_id}/reports/accessibilityRuleViolationCountOverTime',
      body<AccessibilityDashboardFilterOptions>('accessibilityDashboardFilterOptions'),
      'timezone',
    ),
    queryRuleViolations: post(
      '/workspaces/{workspace_id}/reports/accessibilityRuleViolations',
      body<AccessibilityDashboardFilterOptions>('accessibilityDashboardFilterOptions'),
      ...page,
    ).answers<AccessibilityRuleViolationResult>(),
    queryTestRunFailureCategoryHistory: get(
      '/workspaces/{workspace_id}/reports/failureCategoryHistory',
      'history_days',
      'environment_id',
      'application_id',
    ).answers<FailureCategorySummaryQueryResult>(),
    queryTestRunStatusHistory: get(
      '/workspaces/{workspace_id}/reports/runStatusHistory',
      'history_days',
      'environment_id',
      'application_id',
    ).answers<RunStatusSummaryQueryResult>(),
    queryTestSuitePerformanceOverTime: post(
      '/workspaces/{workspace_id}/reports/testSuitePerformanceOverTime',
      body<TestSuiteFilterOptions>('testSuiteFilterOptions'),
      'timezone',
      ...page,
    ),
    queryTestSuiteStatus: post(
      '/workspaces/{workspace_id}/reports/testSuiteStatus',
      ...page,
      maybeBody('testSuiteStatusQuery'),
    ).answers<TestSuiteStatusResult>(),
    queryTestSuiteStatusOverTime: post(
      '/workspaces/{workspace_id}/reports/testSuiteStatusOverTime',
      body<TestSuiteFilterOptions>('testSuiteFilterOptions'),
      'timezone',
      ...page,
    ).answers<TestSuiteStatusOverTimeResult>(),
    queryWorkspaceActivity: get(
      '/workspaces/{workspace_id}/reports/activityLog',
      'action_type',
      'entity_type',
      'entity_name',
      'actor_id',
      'actor_is_vorn_employee',
      'start_time',
      'end_time',
      'is_automator_event',
      ...page,
    ).answers<ActivityFeed>(),
    retrieveMetrics: get(
      '/report/metrics',
      need('organization_id'),
      need('metric_type'),
      need('metric_id'),
      need('start'),
      'end',
    ).answers<MetricsSummary>(),
    updateReportSetting: patch(
      '/report/settings/{id}',
      body<ReportSetting>('reportSetting'),
    ).answers<ReportSetting>(),
  },
);

/**
 * Account and workspace summaries come in annual and monthly forms, and the pair of date inputs is
 * flipped between them: year then month for annual, month then year for monthly. Copying one entry
 * to make another therefore needs care. queryActivityFeed has the same filters as
 * queryWorkspaceActivity in ReportApi but a different path, so a new filter has to be added to
 * each. Artifact exports are created under a test run id but read back by export_id, so the caller
 * must keep the id from the first answer.
 */
export const { ReportingApi, ReportingApiFactory, ReportingApiFetchParamCreator, ReportingApiFp } = resource(
  'ReportingApi',
  {
    createTestRunArtifactExport: post(
      '/report/runArtifacts/testRun/{test_run_id}',
      body<TestRunArtifactExport>('testRunArtifactExport'),
    ).answers<TestRunArtifactExport>(),
    getBatchTestRunResults: get(
      '/results/workspace/{workspace_id}/testRuns',
      'application_id',
      'environment_id',
      'test_id',
      'test_label',
      'plan_id',
      'plan_label',
      'outcomes',
      'earliest_run_start_time',
      'latest_run_start_time',
      'advanced_metrics',
      ...page,
    ).answers<TestRunResults>(),
    getPlanRunResult: get('/results/planRun/{plan_run_id}', 'advanced_metrics'),
    getTestRunArtifactExport: get('/report/runArtifacts/export/{export_id}').answers<TestRunArtifactExport>(),
    getTestRunResult: get(
      '/results/testRun/{test_run_id}',
      'advanced_metrics',
      'advanced_metrics_by_flow',
    ).answers<TestRunResultBulkSummary>(),
    queryAccountAnnualConcurrentUsersSummary: get(
      '/accounts/{account_id}/reports/concurrentUsers/annualSummary',
      'year',
      'month',
    ).answers<AccountAnnualConcurrentUsersSummary>(),
    queryAccountMonthlyConcurrentUsersSummary: get(
      '/accounts/{account_id}/reports/concurrentUsers/monthlySummary',
      'month',
      'year',
    ).answers<AccountMonthlyConcurrentUsersSummary>(),
    queryActivityFeed: get(
      '/workspaces/{workspace_id}/reports/activityFeed',
      'action_type',
      'entity_type',
      'entity_name',
      'actor_id',
      'actor_is_vorn_employee',
      'start_time',
      'end_time',
      'is_automator_event',
      ...page,
    ).answers<ActivityFeed>(),
    queryWorkspaceAnnualConcurrentUsersSummary: get(
      '/workspaces/{workspace_id}/reports/concurrentUsers/annualSummary',
      'year',
      'month',
    ).answers<WorkspaceAnnualConcurrentUsersSummary>(),
    queryWorkspaceMonthlyConcurrentUsersSummary: get(
      '/workspaces/{workspace_id}/reports/concurrentUsers/monthlySummary',
      'month',
      'year',
    ).answers<WorkspaceMonthlyConcurrentUsersSummary>(),
  },
);

/**
 * Sends one measurement per call and names no result model, so the caller learns only the outcome
 * of the request.
 */
export const { MetricApi, MetricApiFactory, MetricApiFetchParamCreator, MetricApiFp } = resource(
  'MetricApi',
  {
    recordTimeSeriesMeasurement: post(
      '/metrics/timeSeries',
      body<TimeSeriesMetricMeasurement>('timeSeriesMetricMeasurement'),
    ).response(),
  },
);

/**
 * Usage is read either for an organization, passed as a needed parameter, or for an account, whose
 * id is in the path. The period is split into separate numbers: 5 March 2024 is day 5, month 3,
 * year 2024. Annual reads need a month as well as a year. Only the daily read answers
 * DailyExecutionUsage, the model putDailyExecutionUsage sends; the four others share
 * WorkspaceExecutionUsage, even the account ones.
 */
export const { UsageApi, UsageApiFactory, UsageApiFetchParamCreator, UsageApiFp } = resource('UsageApi', {
  putDailyExecutionUsage: put(
    '/usage/daily/executions/{id}',
    body<DailyExecutionUsage>('dailyExecutionUsage'),
  ).response(),
  retrieveAnnualAccountExecutionUsage: get(
    '/account/{id}/usage/annual/executions',
    need('month'),
    need('year'),
  ).answers<WorkspaceExecutionUsage>(),
  retrieveAnnualExecutionUsage: get(
    '/usage/annual/executions',
    need('organization_id'),
    need('month'),
    need('year'),
  ).answers<WorkspaceExecutionUsage>(),
  retrieveDailyExecutionUsage: get(
    '/usage/daily/executions',
    need('organization_id'),
    need('day'),
    need('month'),
    need('year'),
  ).answers<DailyExecutionUsage>(),
  retrieveExecutionUsage: get(
    '/usage/executions',
    need('organization_id'),
    need('month'),
    need('year'),
  ).answers<WorkspaceExecutionUsage>(),
  retrieveMonthlyAccountExecutionUsage: get(
    '/account/{id}/usage/monthly/executions',
    need('month'),
    need('year'),
  ).answers<WorkspaceExecutionUsage>(),
});
