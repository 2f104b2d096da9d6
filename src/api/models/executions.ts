/*
 * Combines plan runs, test runs and runners into execution summaries, inputs and the messages that
 * start or end an execution. Most of the content comes from other modules, whose constants are
 * read while this one loads, so an import cycle back to here could fail with a ReferenceError.
 * Summaries are mainly for reading, while the messages also write the runs they hold. The browser
 * and mobile messages extend a general one by reading and writing its fields first and then their
 * own.
 */
import {
  answer,
  as,
  flag,
  listOf,
  model,
  moment,
  number,
  one,
  oneOf,
  readOnly,
  required,
  subtype,
  text,
  type ValueOf,
  value,
} from './define.ts';
import { ExecutionRunner } from './execution-hosts.ts';
import { browserType, planRunStatus } from './fields.ts';
import { MobileDeviceConfiguration } from './mobile.ts';
import { PlanExecutionResult, PlanRun } from './plan-runs.ts';
import { PlanSummary } from './plans.ts';
import { TestRunResult } from './test-run-results.ts';
import { TestRun } from './test-runs.ts';
import { TestSummary } from './tests.ts';

export type EventStatus = ValueOf<typeof EventStatus>;
export const EventStatus = answer({
  succeeded: value,
  succeeded_first_attempt: value,
  succeeded_with_retries: value,
  succeeded_by_plan: value,
});

export type ExecutionMetrics = ValueOf<typeof ExecutionMetrics>;
export const ExecutionMetrics = answer({
  total: number,
  passed: number,
  failed: number,
  running: number,
  skipped: number,
  terminated: number,
});

export type ExecutionSummary = ValueOf<typeof ExecutionSummary>;
/**
 * readOnly returns a changed copy, so the shared planRunStatus stays writable elsewhere. Only plan
 * and plan_execution can appear in written JSON.
 */
export const ExecutionSummary = model({
  status: readOnly(planRunStatus),
  status_cause: readOnly(text),
  success: readOnly(flag),
  plan: one(PlanSummary),
  plan_execution: one(PlanExecutionResult),
  journeys: readOnly(listOf(TestSummary)),
  journey_executions: readOnly(listOf(TestRunResult)),
  start_time: readOnly(moment),
  stop_time: readOnly(moment),
});

export type ExecutionResult = ValueOf<typeof ExecutionResult>;
/**
 * The nested answers are not read-only here, so they are written as empty objects: { event_status:
 * { succeeded: 1 }, executions: [] } becomes { event_status: {} }.
 */
export const ExecutionResult = model({
  event_status: one(EventStatus),
  plan_execution_metrics: one(ExecutionMetrics),
  journey_execution_metrics: one(ExecutionMetrics),
  executions: readOnly(listOf(ExecutionSummary)),
});

export type ExecutionTerminationMessage = ValueOf<typeof ExecutionTerminationMessage>;
export const ExecutionTerminationMessage = model({
  id: text,
  journey_run: one(TestRun),
  termination_reason: text,
  runner: one(ExecutionRunner),
});

export type ExecutionInput = ValueOf<typeof ExecutionInput>;
/**
 * received_time and sent_time are written, unlike created_time. The string values of the artifacts
 * and properties are promised by the type and not checked.
 */
export const ExecutionInput = model({
  id: readOnly(text),
  context_id: text,
  workspace_id: required(text),
  created_time: readOnly(moment),
  created_by_id: readOnly(text),
  received_time: moment,
  sent_time: moment,
  input_type: oneOf('email'),
  input_artifacts: as<Record<string, string>>(),
  input_properties: as<Record<string, string>>(),
});

export type ExecutionInputQueryResult = ValueOf<typeof ExecutionInputQueryResult>;
export const ExecutionInputQueryResult = answer({
  execution_inputs: listOf(ExecutionInput),
  cursor: text,
});

export type GeneralExecutionMessage = ValueOf<typeof GeneralExecutionMessage>;
/**
 * No choice of subtype is given, so reading with this definition drops the browser and mobile
 * fields; the caller has to pick the right message.
 */
export const GeneralExecutionMessage = model({
  plan_run: one(PlanRun),
  test_run: one(TestRun),
  effective_features: value,
  labs_features: value,
});

export type BrowserExecutionMessage = ValueOf<typeof BrowserExecutionMessage>;
export const BrowserExecutionMessage = subtype(GeneralExecutionMessage, {
  browser_type: browserType,
});

export type MobileExecutionMessage = ValueOf<typeof MobileExecutionMessage>;
/**
 * The instance check covers only mobile_app_file_id and mobile_device, not the base's fields.
 * requires_gpu and requires_swangle are read but left out when the message is written.
 */
export const MobileExecutionMessage = subtype(GeneralExecutionMessage, {
  mobile_app_file_id: required(text),
  requires_gpu: readOnly(flag),
  requires_swangle: readOnly(flag),
  mobile_device: required(one(MobileDeviceConfiguration)),
});
