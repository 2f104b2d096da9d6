import { mappers } from '../define.ts';
import * as executions from '../executions.ts';

// biome-ignore format: one definition a line
export const {
  EventStatusFromJSON, EventStatusFromJSONTyped, EventStatusToJSON, instanceOfEventStatus,
  ExecutionMetricsFromJSON, ExecutionMetricsFromJSONTyped, ExecutionMetricsToJSON, instanceOfExecutionMetrics,
  ExecutionSummaryFromJSON, ExecutionSummaryFromJSONTyped, ExecutionSummaryToJSON, instanceOfExecutionSummary,
  ExecutionResultFromJSON, ExecutionResultFromJSONTyped, ExecutionResultToJSON, instanceOfExecutionResult,
  ExecutionTerminationMessageFromJSON, ExecutionTerminationMessageFromJSONTyped, ExecutionTerminationMessageToJSON, instanceOfExecutionTerminationMessage,
  ExecutionInputFromJSON, ExecutionInputFromJSONTyped, ExecutionInputToJSON, instanceOfExecutionInput,
  ExecutionInputQueryResultFromJSON, ExecutionInputQueryResultFromJSONTyped, ExecutionInputQueryResultToJSON, instanceOfExecutionInputQueryResult,
  GeneralExecutionMessageFromJSON, GeneralExecutionMessageFromJSONTyped, GeneralExecutionMessageToJSON, instanceOfGeneralExecutionMessage,
  BrowserExecutionMessageFromJSON, BrowserExecutionMessageFromJSONTyped, BrowserExecutionMessageToJSON, instanceOfBrowserExecutionMessage,
  MobileExecutionMessageFromJSON, MobileExecutionMessageFromJSONTyped, MobileExecutionMessageToJSON, instanceOfMobileExecutionMessage,
} = mappers(executions);
