import { type Context, Hono } from 'hono';
import { RAZAREVO_CHANGELOG } from '../../shell/channels/release-notes.ts';
import { refuse } from '../answers.ts';
import { addDatabases } from '../databases.ts';
import type { Files } from '../files.ts';
import type { Tokens } from '../identity/tokens.ts';
import { addMailboxes } from '../mailboxes.ts';
import type { Records } from '../records.ts';
import { Access } from './access.ts';
import { addChunkedUploads } from './chunked-uploads.ts';
import { type ApiContext, addCollection, answer, branchOfRequest } from './collection.ts';
import { collections } from './collections.ts';
import { addPlanRuns } from './plan-runs.ts';
import { addWorkspaces } from './workspaces.ts';

export interface ApiServices {
  records: Records;
  tokens: Tokens;
  files: Files;
  /** Where the databases are kept that tests query. */
  databaseFolder: string;
}

export function restApi({ records, tokens, files, databaseFolder }: ApiServices): Hono<ApiContext> {
  const app = new Hono<ApiContext>();

  app.use(async (context, next) => {
    const [scheme, token = ''] = (context.req.header('authorization') ?? '').split(' ');
    const caller = scheme?.toLowerCase() === 'bearer' ? await tokens.verify(token) : undefined;
    if (!caller) refuse(401, 'Please log in.');
    context.set('access', new Access(records, caller.userId));
    await next();
  });

  addWorkspaces(app, records, files);
  addChunkedUploads(app, records, files);
  addMailboxes(app, records);
  addDatabases(app, records, databaseFolder);
  addPlanRuns(app, records);

  // The application that this service comes with is the newest one.
  app.get('/razarevo/latest', context => {
    const [version] = Object.keys(RAZAREVO_CHANGELOG);
    return context.json({ version, url: new URL('/static/updates', context.req.url).href });
  });
  app.get('/branch/:workspace/:name', context => {
    const { workspace, name } = context.req.param();
    context.get('access').mayRead(workspace);
    const branch = records.list('branch', workspace).find(record => record.name === name);
    return answer(context, branch ?? refuse(404, 'There is no such branch.'));
  });
  app.get('/fileUploads/:id/signedUrl', context => {
    const upload =
      records.find('fileUpload', context.req.param('id')) ?? refuse(404, 'There is no such file.');
    context.get('access').mayRead(upload.organization_id);
    return context.json({ redirectUrl: files.address((upload.content_id as string) ?? upload.id, 'read') });
  });
  app.get('/test/journey/:id/flows', context => {
    const branch = branchOfRequest(context);
    const test =
      records.find('test', context.req.param('id'), branch) ?? refuse(404, 'There is no such test.');
    context.get('access').mayRead(test.organization_id);
    const ids = (test.flows as string[] | undefined) ?? [];
    return context.json({ flows: ids.flatMap(id => records.find('flow', id, branch) ?? []) });
  });
  // What runs have learned of the elements that a test finds.
  const learned = (context: Context<ApiContext>, kind: string, testId: string) => {
    const test = records.find('test', testId) ?? refuse(404, 'There is no such test.');
    context.get('access').mayRead(test.organization_id);
    const environmentId = context.req.query('environment_id');
    return records
      .list(kind, test.organization_id)
      .filter(record => record.test_id === testId && record.environment_id === environmentId);
  };
  app.get('/test/journey/:id/overrides', context =>
    context.json({ overrides: learned(context, 'selectorOverride', context.req.param('id')) }),
  );
  app.get('/findModel/test/:id', context =>
    context.json({ findModels: learned(context, 'findModel', context.req.param('id')) }),
  );
  app.get('/findSummarys', context =>
    context.json({ findsummaries: learned(context, 'findSummary', context.req.query('test_id') ?? '') }),
  );
  app.post('/recover/:kind/:id', context => {
    const record = records.recover(context.req.param('kind'), context.req.param('id'));
    if (!record) refuse(404, 'There is nothing to recover.');
    context.get('access').mayChange(record.organization_id);
    return answer(context, record);
  });

  for (const collection of collections) addCollection(app, records, collection);
  app.notFound(context => context.json({ message: 'The service has no such address.' }, 404));
  return app;
}
