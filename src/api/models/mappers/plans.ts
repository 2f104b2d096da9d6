import { mappers } from '../define.ts';
import * as plans from '../plans.ts';

// biome-ignore format: one definition a line
export const {
  TriggerFromJSON, TriggerFromJSONTyped, TriggerToJSON, instanceOfTrigger,
  PlanBrowserRunnerTypesFromJSON, PlanBrowserRunnerTypesFromJSONTyped, PlanBrowserRunnerTypesToJSON, instanceOfPlanBrowserRunnerTypes,
  ExecutionStageFromJSON, ExecutionStageFromJSONTyped, ExecutionStageToJSON, instanceOfExecutionStage,
  PlanVisualChangeBaselineOverwriteFromJSON, PlanVisualChangeBaselineOverwriteFromJSONTyped, PlanVisualChangeBaselineOverwriteToJSON, instanceOfPlanVisualChangeBaselineOverwrite,
  PlanFromJSON, PlanFromJSONTyped, PlanToJSON, instanceOfPlan,
  PlanLabelQueryResultFromJSON, PlanLabelQueryResultFromJSONTyped, PlanLabelQueryResultToJSON, instanceOfPlanLabelQueryResult,
  PlanQueryResultFromJSON, PlanQueryResultFromJSONTyped, PlanQueryResultToJSON, instanceOfPlanQueryResult,
  PlanSummaryFromJSON, PlanSummaryFromJSONTyped, PlanSummaryToJSON, instanceOfPlanSummary,
  RunPoliciesResultFromJSON, RunPoliciesResultFromJSONTyped, RunPoliciesResultToJSON, instanceOfRunPoliciesResult,
  DefaultPlanFromJSON, DefaultPlanFromJSONTyped, DefaultPlanToJSON, instanceOfDefaultPlan,
  ReportFromJSON, ReportFromJSONTyped, ReportToJSON, instanceOfReport,
  ReportQueryResultFromJSON, ReportQueryResultFromJSONTyped, ReportQueryResultToJSON, instanceOfReportQueryResult,
} = mappers(plans);
