/*
 * Declares REST endpoints for runs of a policy, the test scripts inside those runs, inputs
 * captured for them, and mailboxes. Each entry pairs an HTTP method with a path template and the
 * inputs it takes. It then ends in answers with a result type, or in response where no result
 * model is named. resource turns each table into four exports that share the table's operation
 * names. No request is sent while this module loads; the tables are only data for the helpers.
 */
import {
  type CreateMailboxRequest,
  type CreatePermanentMailboxRequest,
  type ExecutionInput,
  type ExecutionInputQueryResult,
  type InsightQueryResult,
  type Mailbox,
  type MailboxesInWorkspaceResponse,
  membersOf,
  type PlanRun,
  type PlanRunQueryResult,
  type TestRun,
  type TestRunQueryResult,
  type UpdateMailboxStatusRequest,
} from '../../models/index.ts';
import { body, del, get, ifMatch, maybeBody, need, page, patch, post, put } from '../operation.ts';
import { resource } from '../resource.ts';

/**
 * Status names for filtering queryRunPolicyExecutions. QueryPlanRunsStatusEnum in the plans module
 * holds the same ten names in a different order, so a new run status has to be added in both
 * places or the two filters drift apart.
 */
export const QueryRunPolicyExecutionsStatusEnum = membersOf(
  'queued',
  'pre_execution',
  'scheduling',
  'scheduled',
  'succeeded',
  'failed',
  'cancelled',
  'post_execution',
  'completed',
  'terminated',
);
/**
 * Status set for a single test script rather than a whole run. It has running, which the run-level
 * set lacks, and has none of the scheduling or pre and post stages, so the two sets can't be
 * swapped even though four names overlap.
 */
export const QueryTestScriptExecutionsByRunPolicyStatusEnum = membersOf(
  'queued',
  'running',
  'completed',
  'terminated',
  'failed',
);

/**
 * A test script execution is addressed through its parent run, so both ids are needed: plan_run_id
 * p1 and id t7 give /execution/runPolicyExecution/p1/testScriptExecution/t7. Test scripts can be
 * listed by run, by organization, or by organization, policy and script together. Terminating a
 * run names no result model, while terminating one script answers the TestRun. Only the run-level
 * patch takes ifMatch, the If-Match precondition that ties an edit to the version the caller last
 * read.
 */
export const { ExecutionApi, ExecutionApiFactory, ExecutionApiFetchParamCreator, ExecutionApiFp } = resource(
  'ExecutionApi',
  {
    createRunPolicyExecution: post(
      '/execution/runPolicy/{plan_id}/runPolicyExecution',
      maybeBody<PlanRun>('runPolicyExecution'),
    ).answers<PlanRun>(),
    getRunPolicyExecution: get('/execution/runPolicyExecution/{id}').answers<PlanRun>(),
    getTestScriptExecution: get(
      '/execution/runPolicyExecution/{plan_run_id}/testScriptExecution/{id}',
    ).answers<TestRun>(),
    putTestScriptExecution: put(
      '/execution/runPolicyExecution/{plan_run_id}/testScriptExecution/{id}',
      body<TestRun>('testRun'),
    ).answers<TestRun>(),
    queryInsightsByTypeAndTestExecution: get(
      '/execution/runPolicyExecution/{plan_run_id}/testScriptExecution/{id}/insights',
      need('insight_type'),
      ...page,
    ).answers<InsightQueryResult>(),
    queryRunPolicyExecutions: get(
      '/execution/runPolicyExecution',
      need('organization_id'),
      'status',
      'policy_id',
      ...page,
    ).answers<PlanRunQueryResult>(),
    queryTestScriptExecutions: get(
      '/execution/runPolicyExecution/{plan_run_id}/testScriptExecution',
      'status',
      ...page,
    ).answers<TestRunQueryResult>(),
    queryTestScriptExecutionsByOrganization: get(
      '/execution/organization/{organization_id}/testScriptExecution',
      'status',
      ...page,
    ).answers<TestRunQueryResult>(),
    queryTestScriptExecutionsByRunPolicy: get(
      '/execution/organization/{organization_id}/runPolicy/{run_policy_id}/testScript/{test_script_id}',
      'status',
      ...page,
    ).answers<TestRunQueryResult>(),
    terminateRunPolicyExecution: post('/execution/runPolicyExecution/{id}/terminate').response(),
    terminateTestScriptExecution: post(
      '/execution/runPolicyExecution/{plan_run_id}/testScriptExecution/{id}/terminate',
    ).answers<TestRun>(),
    updateRunPolicyExecution: patch(
      '/execution/runPolicyExecution/{id}',
      body<PlanRun>('planRun'),
      ifMatch,
    ).answers<PlanRun>(),
  },
);

/**
 * Listing needs both a workspace and a context, so inputs can't be listed by workspace alone.
 * There is no update or delete entry: through this table an input can only be created, read by id
 * and listed.
 */
export const {
  ExecutionInputApi,
  ExecutionInputApiFactory,
  ExecutionInputApiFetchParamCreator,
  ExecutionInputApiFp,
} = resource('ExecutionInputApi', {
  createExecutionInput: post(
    '/executionInputs',
    body<ExecutionInput>('executionInput'),
  ).answers<ExecutionInput>(),
  getExecutionInput: get('/executionInputs/{id}').answers<ExecutionInput>(),
  queryExecutionInputs: get(
    '/executionInputs',
    need('workspace_id'),
    need('context_id'),
    ...page,
  ).answers<ExecutionInputQueryResult>(),
});

/**
 * Ordinary and permanent mailboxes are created at different paths with different request models,
 * but both answer a Mailbox, so the same get, patch and delete entries fit either. Status has its
 * own PUT and request model, apart from the general patch. Recovery lives under /recover/mailbox,
 * not /mailboxes. The workspace listing takes no paging inputs.
 */
export const { MailboxApi, MailboxApiFactory, MailboxApiFetchParamCreator, MailboxApiFp } = resource(
  'MailboxApi',
  {
    createMailboxAddress: post(
      '/mailboxes',
      body<CreateMailboxRequest>('createMailboxRequest'),
    ).answers<Mailbox>(),
    createPermanentMailbox: post(
      '/mailboxes/permanent',
      body<CreatePermanentMailboxRequest>('createPermanentMailboxRequest'),
    ).answers<Mailbox>(),
    deleteMailboxAddress: del('/mailboxes/{id}').response(),
    getMailboxAddress: get('/mailboxes/{id}').answers<Mailbox>(),
    queryMailboxesInWorkspace: get(
      '/mailboxes',
      need('workspace_id'),
    ).answers<MailboxesInWorkspaceResponse>(),
    recoverMailboxAddress: post('/recover/mailbox/{id}').answers<Mailbox>(),
    updateMailboxAddress: patch('/mailboxes/{id}', body<Mailbox>('mailbox')).answers<Mailbox>(),
    updateMailboxStatus: put(
      '/mailboxes/{id}/status',
      body<UpdateMailboxStatusRequest>('updateMailboxStatusRequest'),
    ).answers<Mailbox>(),
  },
);
