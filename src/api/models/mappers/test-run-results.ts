import { mappers } from '../define.ts';
import * as testRunResults from '../test-run-results.ts';

// biome-ignore format: one definition a line
export const {
  TestRunResultFromJSON, TestRunResultFromJSONTyped, TestRunResultToJSON, instanceOfTestRunResult,
  RuleViolationsFromJSON, RuleViolationsFromJSONTyped, RuleViolationsToJSON, instanceOfRuleViolations,
  AdvancedMetricsFromJSON, AdvancedMetricsFromJSONTyped, AdvancedMetricsToJSON, instanceOfAdvancedMetrics,
  TestRunResultBulkSummaryFromJSON, TestRunResultBulkSummaryFromJSONTyped, TestRunResultBulkSummaryToJSON, instanceOfTestRunResultBulkSummary,
  TestRunResultsFromJSON, TestRunResultsFromJSONTyped, TestRunResultsToJSON, instanceOfTestRunResults,
  TestRunSummaryFromJSON, TestRunSummaryFromJSONTyped, TestRunSummaryToJSON, instanceOfTestRunSummary,
  TestRunSummaryQueryResultFromJSON, TestRunSummaryQueryResultFromJSONTyped, TestRunSummaryQueryResultToJSON, instanceOfTestRunSummaryQueryResult,
  AdvancedFlowMetricsFromJSON, AdvancedFlowMetricsFromJSONTyped, AdvancedFlowMetricsToJSON, instanceOfAdvancedFlowMetrics,
  AdvancedMetricsByFlowFromJSON, AdvancedMetricsByFlowFromJSONTyped, AdvancedMetricsByFlowToJSON, instanceOfAdvancedMetricsByFlow,
} = mappers(testRunResults);
