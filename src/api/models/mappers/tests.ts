import { mappers } from '../define.ts';
import * as tests from '../tests.ts';

// biome-ignore format: one definition a line
export const {
  TestCaseFromJSON, TestCaseFromJSONTyped, TestCaseToJSON, instanceOfTestCase,
  TestFromJSON, TestFromJSONTyped, TestToJSON, instanceOfTest,
  ExecutionParameterFromJSON, ExecutionParameterFromJSONTyped, ExecutionParameterToJSON, instanceOfExecutionParameter,
  TestConfigurationFromJSON, TestConfigurationFromJSONTyped, TestConfigurationToJSON, instanceOfTestConfiguration,
  TestRunStatusSummaryFromJSON, TestRunStatusSummaryFromJSONTyped, TestRunStatusSummaryToJSON, instanceOfTestRunStatusSummary,
  TestHistoryFromJSON, TestHistoryFromJSONTyped, TestHistoryToJSON, instanceOfTestHistory,
  TestHistoryQueryResultFromJSON, TestHistoryQueryResultFromJSONTyped, TestHistoryQueryResultToJSON, instanceOfTestHistoryQueryResult,
  TestParametersFromJSON, TestParametersFromJSONTyped, TestParametersToJSON, instanceOfTestParameters,
  TestPlanHistoryFromJSON, TestPlanHistoryFromJSONTyped, TestPlanHistoryToJSON, instanceOfTestPlanHistory,
  TestQueryResultFromJSON, TestQueryResultFromJSONTyped, TestQueryResultToJSON, instanceOfTestQueryResult,
  TestVariantVersionQueryResultFromJSON, TestVariantVersionQueryResultFromJSONTyped, TestVariantVersionQueryResultToJSON, instanceOfTestVariantVersionQueryResult,
  TestSummaryFromJSON, TestSummaryFromJSONTyped, TestSummaryToJSON, instanceOfTestSummary,
} = mappers(tests);
