import { mappers } from '../define.ts';
import * as testRuns from '../test-runs.ts';

// biome-ignore format: one definition a line
export const {
  AssertFailureFromJSON, AssertFailureFromJSONTyped, AssertFailureToJSON, instanceOfAssertFailure,
  TestRunFailureSummaryFromJSON, TestRunFailureSummaryFromJSONTyped, TestRunFailureSummaryToJSON, instanceOfTestRunFailureSummary,
  FailureCategorizationFromJSON, FailureCategorizationFromJSONTyped, FailureCategorizationToJSON, instanceOfFailureCategorization,
  TimingSummaryFromJSON, TimingSummaryFromJSONTyped, TimingSummaryToJSON, instanceOfTimingSummary,
  TestRunResultOutcomeEnumFromJSON, TestRunResultOutcomeEnumFromJSONTyped, TestRunResultOutcomeEnumToJSON,
  LiveVideoOutputFromJSON, LiveVideoOutputFromJSONTyped, LiveVideoOutputToJSON, instanceOfLiveVideoOutput,
  TestRunOutputFromJSON, TestRunOutputFromJSONTyped, TestRunOutputToJSON, instanceOfTestRunOutput,
  TestRunBillingSummaryFromJSON, TestRunBillingSummaryFromJSONTyped, TestRunBillingSummaryToJSON, instanceOfTestRunBillingSummary,
  TestRunFromJSON, TestRunFromJSONTyped, TestRunToJSON, instanceOfTestRun,
  TestRunAnalysisRequestFromJSON, TestRunAnalysisRequestFromJSONTyped, TestRunAnalysisRequestToJSON, instanceOfTestRunAnalysisRequest,
  TestRunAnalysisResponseFromJSON, TestRunAnalysisResponseFromJSONTyped, TestRunAnalysisResponseToJSON, instanceOfTestRunAnalysisResponse,
  TestRunArtifactExportFromJSON, TestRunArtifactExportFromJSONTyped, TestRunArtifactExportToJSON, instanceOfTestRunArtifactExport,
  TestRunDuplicationRequestFromJSON, TestRunDuplicationRequestFromJSONTyped, TestRunDuplicationRequestToJSON, instanceOfTestRunDuplicationRequest,
  TestRunQueryResultFromJSON, TestRunQueryResultFromJSONTyped, TestRunQueryResultToJSON, instanceOfTestRunQueryResult,
  TestRunRescheduleResponseFromJSON, TestRunRescheduleResponseFromJSONTyped, TestRunRescheduleResponseToJSON, instanceOfTestRunRescheduleResponse,
} = mappers(testRuns);
