import type { Context, Hono } from 'hono';
import { jsonBody } from '../answers.ts';
import type { Records, StoredRecord } from '../records.ts';
import { type ApiContext, addItem, answer, answerPageOf, createRecord, recordOf } from './collection.ts';

const kind = 'testRun';

/** Whoever runs a test says every half minute that the run goes on. */
const longestSilenceMs = 2 * 60_000;

/** A run of which nobody tells any more has ended with the machine that it was on. */
function asItIs(run: StoredRecord): StoredRecord {
  if (run.status !== 'running' || Date.now() - run.last_updated_time < longestSilenceMs) return run;
  return { ...run, status: 'terminated', outcome: 'stopped', termination_reason: 'heartbeat_lost' };
}

/** What became of tests. They run elsewhere, and whoever runs them tells of each step. */
export function addTestRuns(app: Hono<ApiContext>, records: Records) {
  /** The newest first, without their steps, which can be many. */
  const answerRuns = (
    context: Context<ApiContext>,
    workspace: string,
    which: { testId?: string; status?: string | undefined },
  ) => {
    const reading = { workspace, isReversed: true, ...(which.testId && { owner: which.testId }) };
    const show = (run: StoredRecord) => {
      const { step_runs: _, ...shown } = asItIs(run);
      return !which.status || shown.status === which.status ? shown : undefined;
    };
    return answerPageOf(context, 'test_script_executions', records, kind, reading, show);
  };

  app.post('/testRun/external', async context =>
    answer(context, createRecord(context, records, { kind, required: ['test_id'] }, await jsonBody(context))),
  );
  app.get('/journeyRuns/journey/:id', context => {
    const { organization_id = '', invariant_id } = recordOf(context, records, 'test', 'mayRead');
    return answerRuns(context, organization_id, { testId: invariant_id });
  });
  app.get('/journeyRuns/workspace/:id', context => {
    const { id } = context.req.param();
    context.get('access').mayRead(id);
    return answerRuns(context, id, { status: context.req.query('status') });
  });
  addItem(app, records, { kind, item: '/journeyRuns/:id', shown: asItIs });
}
