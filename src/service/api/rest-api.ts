import { Hono } from 'hono';
import { RAZAREVO_CHANGELOG } from '../../shell/channels/release-notes.ts';
import { answerFailure, jsonBody, refuse } from '../answers.ts';
import { addDatabases } from '../databases.ts';
import type { Files } from '../files.ts';
import type { Tokens } from '../identity/tokens.ts';
import { addPermanentMailboxes } from '../mailboxes.ts';
import type { Records } from '../records.ts';
import type { Phones } from '../sample-phone/phones.ts';
import { Access } from './access.ts';
import {
  type ApiContext,
  addCollection,
  answer,
  answerPage,
  branchOfRequest,
  recordOf,
  workspaceOf,
} from './collection.ts';
import { collections } from './collections.ts';
import { addDataTables } from './data-tables.ts';
import { addFileUploads } from './file-uploads.ts';
import { addFlowSearch } from './flow-search.ts';
import { addGeneration } from './generation.ts';
import { addMobileDevices } from './mobile-devices.ts';
import { addMobileSessions } from './mobile-sessions.ts';
import { addPlanRuns } from './plan-runs.ts';
import { refuseUnknownKeys } from './query-keys.ts';
import { addTestOverview } from './test-overview.ts';
import { addTestRuns } from './test-runs.ts';
import { addWorkspaces } from './workspaces.ts';

const noSuchAddress = 'The local service has no such address.';
const notServed = [
  '/accounts/plans',
  '/accounts/products',
  '/organizations/tombstoned/:id',
  '/schedule/runPolicy/labels',
];

interface ApiServices {
  records: Records;
  tokens: Tokens;
  files: Files;
  /** Where the databases are kept that tests query. */
  databaseFolder: string;
  /** The devices of this service; without them mobile sessions end before they begin, and say so. */
  phones?: Phones;
}

export function restApi({ records, tokens, files, databaseFolder, phones }: ApiServices): Hono<ApiContext> {
  const app = new Hono<ApiContext>();
  app.onError(answerFailure);

  app.use(async (context, next) => {
    const [scheme, token = ''] = (context.req.header('authorization') ?? '').split(' ');
    const caller = scheme?.toLowerCase() === 'bearer' ? await tokens.verify(token) : undefined;
    if (!caller) refuse(401, 'Please log in.');
    context.set('access', new Access(records, caller.userId));
    // Answers hold credentials, and browsers keep what they may on disk.
    context.header('cache-control', 'no-store');
    await next();
  });

  app.use(refuseUnknownKeys);

  // Another route would take the last words of these for somebody's id.
  for (const path of notServed) app.all(path, () => refuse(404, noSuchAddress));
  addWorkspaces(app, records, files);
  addFileUploads(app, records, files);
  addGeneration(app, records);
  addDatabases(app, records, databaseFolder);
  addDataTables(app, records);
  addFlowSearch(app, records);
  addMobileDevices(app, records);
  addMobileSessions(app, records, phones);
  addPermanentMailboxes(app, records);
  addPlanRuns(app, records);
  addTestOverview(app, records);
  addTestRuns(app, records);

  // The application that this service comes with is the newest one.
  app.get('/razarevo/latest', context => {
    const [version] = Object.keys(RAZAREVO_CHANGELOG);
    return context.json({ version, url: new URL('/static/updates', context.req.url).href });
  });
  // Nobody asks for them here yet. They belong to no workspace.
  app.post('/metrics/timeSeries', async context => {
    const measurement = await jsonBody(context);
    records.create('measurement', { measurement, created_by_id: context.get('access').userId });
    return context.body(null, 204);
  });
  app.get('/branch/:workspace/:name', context => {
    const { workspace, name } = context.req.param();
    context.get('access').mayRead(workspace);
    const branch = records.list('branch', workspace).find(record => record.name === name);
    return answer(context, branch ?? refuse(404, 'There is no such branch.'));
  });
  app.get('/test/journeysByType', context => {
    const workspace = workspaceOf(context);
    context.get('access').mayRead(workspace);
    const wanted = context.req.query('test_type');
    const tests = records.list('test', workspace, branchOfRequest(context));
    // The trainer's tests have no need to name their type.
    const found = tests.filter(({ test_type }) => !wanted || (test_type ?? 'browser') === wanted);
    return answerPage(context, 'journeys', found);
  });
  app.get('/test/journey/:id/flows', context => {
    const { flows, organization_id } = recordOf(context, records, 'test', 'mayRead');
    const ids = Array.isArray(flows) ? flows : [];
    const branch = branchOfRequest(context);
    const found = ids.flatMap(id => records.find('flow', String(id), branch) ?? []);
    // A test may name any flow, also one of a workspace that its reader has no access to.
    return context.json({ flows: found.filter(flow => flow.organization_id === organization_id) });
  });

  // Elements are learned in runs on the service's own machines, and here there are none.
  app.get('/test/journey/:id/overrides', context => {
    recordOf(context, records, 'test', 'mayRead');
    return context.json({ overrides: [] });
  });
  app.get('/findModel/test/:id', context => {
    recordOf(context, records, 'test', 'mayRead');
    return context.json({ findModels: [] });
  });
  app.get('/findSummarys', context => {
    recordOf(context, records, 'test', 'mayRead', context.req.query('test_id') ?? '');
    return context.json({ findsummaries: [] });
  });

  for (const collection of collections) addCollection(app, records, collection);
  app.all('*', () => refuse(404, noSuchAddress));
  return app;
}
