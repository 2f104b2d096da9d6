/*
 * Refuses, with status 501, the requests that need an AI, and stores feedback on prompts as
 * records.
 */
import type { Hono } from 'hono';
import { jsonBody, refuse } from '../answers.ts';
import type { Records } from '../records.ts';
import { type ApiContext, answer, createRecord } from './collection.ts';

/** What only the intelligence behind a hosted service can answer. */
const generations = [
  '/analysis/*',
  '/databaseQueryExecutions/generate',
  '/generate/*',
  '/snippets/generateCode',
  '/visualFinds',
];

export function addGeneration(app: Hono<ApiContext>, records: Records) {
  // These handlers look at neither body nor rights, so whoever is logged in gets the same answer
  // for any workspace.
  for (const path of generations) {
    app.post(path, () => refuse(501, 'The local service has no AI that could answer this.'));
  }
  app.post('/prompts/feedback', async context =>
    answer(context, createRecord(context, records, { kind: 'promptFeedback' }, await jsonBody(context))),
  );
}
