/*
 * Declares the endpoints for run policies and their reports, for plan runs, and for notifications
 * about executions. A policy, typed as Plan, describes what to run; a PlanRun is one run, which
 * can be created, duplicated, rerun, categorized and terminated. The PlanRun model is also what
 * the executions module answers, so a change to it reaches both sets of endpoints. Jobs under
 * /cron appear as ordinary GET entries without a result model.
 */
import {
  type DefaultPlan,
  type ExecutionNotification,
  type ExecutionNotificationQueryResult,
  type ExternalPlanRunReference,
  type FailureCategorization,
  membersOf,
  type Plan,
  type PlanLabelQueryResult,
  type PlanQueryResult,
  type PlanRun,
  type PlanRunDuplicationRequest,
  type PlanRunOptions,
  type PlanRunQueryResult,
  type PlanRunWebhookCompletionEvent,
  type Report,
  type ReportQueryResult,
  type RunPoliciesResult,
} from '../../models/index.ts';
import { body, del, get, ifMatch, need, page, patch, post, put } from '../operation.ts';
import { resource } from '../resource.ts';

/**
 * The same ten names as QueryRunPolicyExecutionsStatusEnum in the executions module, listed
 * alphabetically here. It belongs to the status filter of queryPlanRuns.
 */
export const QueryPlanRunsStatusEnum = membersOf(
  'cancelled',
  'completed',
  'failed',
  'post_execution',
  'pre_execution',
  'queued',
  'scheduled',
  'scheduling',
  'succeeded',
  'terminated',
);
/**
 * The values for the notification_type filter of queryExecutionNotifications, which may also be
 * left out to list both kinds.
 */
export const QueryExecutionNotificationsNotificationTypeEnum = membersOf('webhook', 'email');

/**
 * Paths say runPolicy while the models say Plan; both refer to the same resource here. Fixed words
 * share a position with ids: /schedule/report/own and /schedule/runPolicy/labels have the shape of
 * a read by id, so own and labels can't serve as ids. queryOwnReports needs a report_type, whereas
 * queryReports treats it as one of several optional filters. Removing a report or policy answers
 * the removed model. runScheduledPolicies takes a shard in its path, so one call covers one shard.
 */
export const { ScheduleApi, ScheduleApiFactory, ScheduleApiFetchParamCreator, ScheduleApiFp } = resource(
  'ScheduleApi',
  {
    createDefaultRunPolicies: post(
      '/schedule/runPolicy/default',
      body<DefaultPlan>('defaultPlan'),
    ).answers<RunPoliciesResult>(),
    createReport: post('/schedule/report', body<Report>('report')).answers<Report>(),
    createRunPolicy: post('/schedule/runPolicy', body<Plan>('plan')).answers<Plan>(),
    getReport: get('/schedule/report/{id}').answers<Report>(),
    getRunPolicy: get('/schedule/runPolicy/{id}').answers<Plan>(),
    maybeOnlyEncryptOnce: get('/schedule/runPolicy/{id}/migrate/maybeOnlyEncryptOnce').response(),
    queryOwnReports: get(
      '/schedule/report/own',
      need('organization_id'),
      need('report_type'),
      ...page,
    ).answers<ReportQueryResult>(),
    queryReports: get(
      '/schedule/report',
      need('organization_id'),
      'plan_id',
      'journey_id',
      'report_type',
      ...page,
    ).answers<ReportQueryResult>(),
    queryRunPolicies: get(
      '/schedule/runPolicy',
      need('organization_id'),
      'deployment_id',
      ...page,
    ).answers<PlanQueryResult>(),
    queryRunPolicyLabels: get(
      '/schedule/runPolicy/labels',
      need('organization_id'),
      ...page,
    ).answers<PlanLabelQueryResult>(),
    recoverRunPolicy: post('/recover/runPolicy/{run_policy_id}').answers<Plan>(),
    removeReport: del('/schedule/report/{id}').answers<Report>(),
    removeRunPolicy: del('/schedule/runPolicy/{id}').answers<Plan>(),
    rescheduleUnstartedTests: get('/cron/testRun/sweeper').response(),
    runScheduledPolicies: get('/cron/scheduledPolicies/{shard}').response(),
    updateReport: patch('/schedule/report/{id}', body<Report>('report'), ifMatch).answers<Report>(),
    updateRunPolicy: patch('/schedule/runPolicy/{id}', body<Plan>('plan'), ifMatch).answers<Plan>(),
  },
);

/**
 * The singular /planRun and plural /planRuns prefixes are both in use and not interchangeable: p1
 * is read at /planRuns/p1 but terminated at /planRun/p1/terminate. The two webhook completion
 * entries share path and body and differ only in method, PUT for the attempt and POST for the
 * other. Failures can be categorized for one run or for a deployment event, with the same body and
 * override flag. In queryPlanRuns two filters are declared after the paging inputs. External runs
 * have their own create and patch paths.
 */
export const { PlanRunApi, PlanRunApiFactory, PlanRunApiFetchParamCreator, PlanRunApiFp } = resource(
  'PlanRunApi',
  {
    attemptWebhookExecutionComplete: put(
      '/planRun/{plan_run_id}/webhooks',
      body<PlanRunWebhookCompletionEvent>('planRunWebhookCompletionEvent'),
    ).response(),
    categorizeAllFailures: put(
      '/planRun/{plan_run_id}/failureCategorization',
      body<FailureCategorization>('failureCategorization'),
      'override_existing_failure_categorizations',
    ).response(),
    categorizeFailuresForDeploymentEvent: put(
      '/planRun/deployment/{deployment_event_id}/failureCategorization',
      body<FailureCategorization>('failureCategorization'),
      'override_existing_failure_categorizations',
    ).response(),
    createPlanRun: post('/planRuns', body<PlanRunOptions>('planRunOptions')).answers<PlanRun>(),
    duplicatePlanRun: post(
      '/planRuns/duplicate',
      body<PlanRunDuplicationRequest>('planRunDuplicationRequest'),
    ).answers<PlanRun>(),
    getPlanRun: get('/planRuns/{id}').answers<PlanRun>(),
    queryPlanRuns: get(
      '/planRuns/workspace/{workspace_id}',
      'environment_id',
      'status',
      'plan_id',
      ...page,
      'populate_test_script_executions',
      'min_created_time',
    ).answers<PlanRunQueryResult>(),
    queryPlanRunsByEventId: get(
      '/planRuns/deployment/{deployment_id}',
      ...page,
    ).answers<PlanRunQueryResult>(),
    recordPlanRun: post(
      '/planRuns/external',
      body<ExternalPlanRunReference>('externalPlanRunReference'),
    ).answers<PlanRun>(),
    removePlanRun: del('/planRuns/{id}').answers<PlanRun>(),
    rerunPlanRun: post(
      '/planRun/{plan_run_id}/rerun',
      'failedJourneysOnly',
      'failedAndSkippedJourneys',
    ).answers<PlanRun>(),
    terminatePlanRun: post('/planRun/{id}/terminate').answers<PlanRun>(),
    updateExternalPlanRun: patch(
      '/planRuns/external/{id}',
      body<PlanRun>('planRun'),
      ifMatch,
    ).answers<PlanRun>(),
    updatePlanRun: patch('/planRuns/{id}', body<PlanRun>('planRun'), ifMatch).answers<PlanRun>(),
    webhookExecutionComplete: post(
      '/planRun/{plan_run_id}/webhooks',
      body<PlanRunWebhookCompletionEvent>('planRunWebhookCompletionEvent'),
    ).response(),
  },
);

/**
 * Notifications are listed per workspace and can be narrowed by type or plan. The patch body uses
 * the full ExecutionNotification model with ifMatch, so an edit normally starts from a
 * notification just read. Removal names no result model, unlike removal of a plan run.
 */
export const {
  ExecutionNotificationApi,
  ExecutionNotificationApiFactory,
  ExecutionNotificationApiFetchParamCreator,
  ExecutionNotificationApiFp,
} = resource('ExecutionNotificationApi', {
  createExecutionNotification: post(
    '/executionNotifications',
    body<ExecutionNotification>('executionNotification'),
  ).answers<ExecutionNotification>(),
  getExecutionNotification: get('/executionNotifications/{id}').answers<ExecutionNotification>(),
  queryExecutionNotifications: get(
    '/executionNotifications',
    need('workspace_id'),
    'notification_type',
    'plan_id',
    ...page,
  ).answers<ExecutionNotificationQueryResult>(),
  removeExecutionNotification: del('/executionNotifications/{id}').response(),
  updateExecutionNotification: patch(
    '/executionNotifications/{id}',
    body<ExecutionNotification>('executionNotification'),
    ifMatch,
  ).answers<ExecutionNotification>(),
});
