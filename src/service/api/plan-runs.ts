import { randomUUID } from 'node:crypto';
import type { Context, Hono } from 'hono';
import type { PlanRun } from '../../api/models/index.ts';
import { jsonBody, refuse } from '../answers.ts';
import type { Records } from '../records.ts';
import { type ApiContext, answer } from './collection.ts';

/** Keeps the runs that are asked for. There are no machines behind this service, and each run says so. */
export function addPlanRuns(app: Hono<ApiContext>, records: Records) {
  const create = async (context: Context<ApiContext>) => {
    const { plan_overrides: plan = {}, ...given } = (await jsonBody(context)) as {
      plan_overrides?: PlanRun['run_policy'];
    };
    const workspace =
      plan?.organization_id ?? refuse(400, 'The run needs the "organization_id" of its plan.');
    context.get('access').mayChange(workspace);
    const tests = (plan?.execution_stages ?? []).flatMap(({ journeys }) => journeys ?? []);
    const scripts = tests.map(({ journey_id }) => {
      const test = records.find('test', journey_id) ?? refuse(404, `There is no test "${journey_id}".`);
      context.get('access').mayRead(test.organization_id);
      return { id: randomUUID(), journey_id, status: 'failed' };
    });
    const outcome = { status: 'failed', status_cause: 'The local service has no machines to run tests on.' };
    return answer(
      context,
      records.create('planRun', {
        ...given,
        ...outcome,
        organization_id: workspace,
        run_policy: plan,
        scripts,
      }),
    );
  };
  app.post('/planRuns', create);
  app.post('/planRuns/', create);

  app.get('/planRuns/:id', context => {
    const run = records.find('planRun', context.req.param('id')) ?? refuse(404, 'There is no such run.');
    context.get('access').mayRead(run.organization_id);
    return answer(context, run);
  });
}
