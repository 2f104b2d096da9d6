/*
 * Describes usage figures of two kinds: concurrent users, for an account or a workspace, and
 * executions, for a month or a day. The user summaries combine an owner and an interval with a
 * list of monthly or daily entries, and account and workspace share those entry shapes. The
 * execution records build on ExecutionStats, nested by day, then month, then the usage of a
 * workspace. Nothing is computed here; the figures are taken as they come.
 */
import { freeForm, listOf, model, moment, number, one, oneOf, text, type ValueOf, value } from './define.ts';

export type MonthlyConcurrentUsersSummary = ValueOf<typeof MonthlyConcurrentUsersSummary>;
export const MonthlyConcurrentUsersSummary = model({
  month: number,
  automators: value,
  participants: value,
});

export type AccountAnnualConcurrentUsersSummary = ValueOf<typeof AccountAnnualConcurrentUsersSummary>;
export const AccountAnnualConcurrentUsersSummary = model({
  account_id: text,
  interval_start: moment,
  interval_end: moment,
  data: listOf(MonthlyConcurrentUsersSummary),
});

/**
 * The date is text and not a moment, unlike the interval bounds of the records that list these
 * entries, so code must not treat the two alike.
 */
export type CumulativeDailyConcurrentUsersSummary = ValueOf<typeof CumulativeDailyConcurrentUsersSummary>;
export const CumulativeDailyConcurrentUsersSummary = model({
  date: text,
  cumulative_total_automators: number,
  cumulative_total_participants: number,
});

export type AccountMonthlyConcurrentUsersSummary = ValueOf<typeof AccountMonthlyConcurrentUsersSummary>;
export const AccountMonthlyConcurrentUsersSummary = model({
  account_id: text,
  interval_start: moment,
  interval_end: moment,
  data: listOf(CumulativeDailyConcurrentUsersSummary),
});

export type WorkspaceAnnualConcurrentUsersSummary = ValueOf<typeof WorkspaceAnnualConcurrentUsersSummary>;
export const WorkspaceAnnualConcurrentUsersSummary = model({
  workspace_id: text,
  interval_start: moment,
  interval_end: moment,
  data: listOf(MonthlyConcurrentUsersSummary),
});

/**
 * Differs from the account version in its owner field alone. A change to the daily entries reaches
 * both, as they list the same shape.
 */
export type WorkspaceMonthlyConcurrentUsersSummary = ValueOf<typeof WorkspaceMonthlyConcurrentUsersSummary>;
export const WorkspaceMonthlyConcurrentUsersSummary = model({
  workspace_id: text,
  interval_start: moment,
  interval_end: moment,
  data: listOf(CumulativeDailyConcurrentUsersSummary),
});

/**
 * The total is a field of its own and is not derived from the other three, so code that changes
 * one figure has to see to the total itself.
 */
export type ExecutionStats = ValueOf<typeof ExecutionStats>;
export const ExecutionStats = freeForm({
  passed: number,
  failed: number,
  terminated: number,
  total: number,
});

export type MonthlyExecutionUsageDays = ValueOf<typeof MonthlyExecutionUsageDays>;
export const MonthlyExecutionUsageDays = model({
  day: number,
  stats: one(ExecutionStats),
});

export type MonthlyExecutionUsage = ValueOf<typeof MonthlyExecutionUsage>;
export const MonthlyExecutionUsage = model({
  id: text,
  organization_id: text,
  month: number,
  year: number,
  interval_start: moment,
  interval_end: moment,
  days: listOf(MonthlyExecutionUsageDays),
});

/**
 * The interval says whether month or year is meant, and usage holds monthly records in either
 * case. The month field is not marked required.
 */
export type WorkspaceExecutionUsage = ValueOf<typeof WorkspaceExecutionUsage>;
export const WorkspaceExecutionUsage = model({
  organization_id: text,
  month: number,
  year: number,
  interval: oneOf('month', 'year'),
  usage: listOf(MonthlyExecutionUsage),
});

/**
 * Holds the figures of one day directly, whereas MonthlyExecutionUsage keeps a list of day entries
 * with the same stats inside. Here month and year stand beside the day, so the record can be read
 * without its month.
 */
export type DailyExecutionUsage = ValueOf<typeof DailyExecutionUsage>;
export const DailyExecutionUsage = model({
  id: text,
  organization_id: text,
  month: number,
  year: number,
  day: number,
  interval_start: moment,
  interval_end: moment,
  stats: one(ExecutionStats),
});
