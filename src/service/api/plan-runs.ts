/*
 * Stores each requested run as failed from the start, with one failed script for each test that
 * its plan names. The plan comes from plan_overrides in the body and also helps to find the
 * workspace.
 */
import { randomUUID } from 'node:crypto';
import type { Hono } from 'hono';
import type { Plan } from '../../api/models/index.ts';
import { jsonBody, refuse } from '../answers.ts';
import type { Records } from '../records.ts';
import { type ApiContext, answer, createRecord, recordOf, workspaceOf } from './collection.ts';

const outcome = { status: 'failed', status_cause: 'The local service has no machines to run tests on.' };

/** Keeps the runs that are asked for. There are no machines behind this service, and each run says so. */
export function addPlanRuns(app: Hono<ApiContext>, records: Records) {
  app.post('/planRuns', async context => {
    const { plan_overrides, ...given } = await jsonBody(context);
    // The spread makes an empty plan of a missing one, which gives a run without scripts.
    const plan = { ...(plan_overrides as Plan | undefined) };
    const organization_id = workspaceOf(context, plan);
    const stages = plan.execution_stages ?? [];
    if (!Array.isArray(stages)) refuse(400, 'The "execution_stages" of a plan are a list.');
    const tests = stages.flatMap(stage => stage?.journeys ?? []);
    const scripts = tests.map(({ journey_id }) => {
      // Called for its refusal only: one test that the caller may not read stops the request
      // before a run is stored.
      recordOf(context, records, 'test', 'mayRead', String(journey_id));
      return { id: randomUUID(), journey_id, status: 'failed' };
    });
    // The outcome follows the body, so no caller can store a run with another status.
    const run = { ...given, ...outcome, organization_id, run_policy: plan, scripts };
    return answer(context, createRecord(context, records, { kind: 'planRun' }, run));
  });
  app.get('/planRuns/:id', context => answer(context, recordOf(context, records, 'planRun', 'mayRead')));
}
