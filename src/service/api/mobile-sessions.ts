import type { Hono } from 'hono';
import { jsonBody } from '../answers.ts';
import type { Records } from '../records.ts';
import { type ApiContext, answer, createRecord, recordOf, updateRecord } from './collection.ts';

const collection = { kind: 'mobileTrainingSession', required: ['mobile_app_file_id'] };

const end = {
  status: 'terminated',
  termination_reason: 'startup_failed',
  status_cause: 'The local service has no mobile devices.',
};

/** There are no devices behind this service: each session ends before it is ready and says so. */
export function addMobileSessions(app: Hono<ApiContext>, records: Records) {
  const sessionOf = (context: Parameters<typeof recordOf>[0], right: 'mayRead' | 'mayChange') =>
    recordOf(context, records, collection.kind, right);

  app.post('/mobile/training/sessions', async context => {
    const session = createRecord(context, records, collection, { ...(await jsonBody(context)), ...end });
    // People are told the cause of an end that comes after the beginning.
    return context.json({ ...session, status: 'queued' });
  });
  app.get('/mobile/training/session/:id', context => answer(context, sessionOf(context, 'mayRead')));
  app.post('/mobile/training/session/:id/terminate', async context => {
    const { termination_reason } = await jsonBody(context);
    const ended = { status: 'terminated', ...(termination_reason ? { termination_reason } : {}) };
    const session = sessionOf(context, 'mayChange');
    return answer(context, updateRecord(context, records, collection.kind, session, ended));
  });
  app.post('/mobile/training/session/:id/extend', context => {
    const session = sessionOf(context, 'mayChange');
    return context.json({ extended: false, can_extend_again: false, rejection_reason: 'expired', session });
  });
}
