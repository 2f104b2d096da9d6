/*
 * Answers who is calling, which workspaces they have a role in, and what hangs on a workspace: its
 * account, features and file addresses. Requests under a workspace first pass a middleware that
 * checks the caller's access, so the handlers behind it only look up records. The routes for
 * persons and accounts have no such middleware and check access themselves. A record that is not
 * found ends the request with a refusal.
 */
import type { Hono } from 'hono';
import { jsonBody, refuse } from '../answers.ts';
import type { Files } from '../files.ts';
import type { Records, StoredRecord } from '../records.ts';
import { type ApiContext, answer } from './collection.ts';

/** The calling person, their workspaces, and what belongs to a workspace as a whole. */
export function addWorkspaces(app: Hono<ApiContext>, records: Records, files: Files) {
  const workspace = (id: string): StoredRecord =>
    records.find('workspace', id) ?? refuse(404, 'There is no such workspace.');

  const account = (id: string): StoredRecord =>
    records.find('account', workspace(id).account_id as string) ??
    refuse(404, 'This workspace has no account.');

  app.get('/self', context => {
    const user =
      records.find('user', context.get('access').userId) ?? refuse(401, 'This person is not known here.');
    return context.json(user);
  });

  app.get('/users/:id/organizations', context => {
    const access = context.get('access');
    if (context.req.param('id') !== access.userId) refuse(403, 'You may only see your own workspaces.');
    const organizations = records.list('workspace').flatMap(record => {
      const role = access.roleIn(record.id);
      return role ? [{ ...record, role }] : [];
    });
    return context.json({ organizations });
  });

  // Has to be registered before the routes below, because Hono runs handlers in the order of
  // registration. The pattern also matches "/organizations/:id" without anything behind it, so
  // that route is covered too.
  for (const paths of ['/organizations/:id/*', '/workspaces/:id/*']) {
    app.use(paths, async (context, next) => {
      const access = context.get('access');
      if (context.req.method === 'GET') access.mayRead(context.req.param('id'));
      else access.mayChange(context.req.param('id'));
      await next();
    });
  }
  app.get('/organizations/:id', context => answer(context, workspace(context.req.param('id'))));
  app.get('/organizations/:id/account', context => context.json(account(context.req.param('id'))));
  app.get('/organizations/:id/features', context =>
    context.json({ features: account(context.req.param('id')).features ?? {} }),
  );
  app.get('/organizations/:id/labsFeatures', context =>
    context.json({ features: workspace(context.req.param('id')).labs_features ?? {} }),
  );
  app.patch('/organizations/:id/labsFeatures', async context => {
    const { features } = await jsonBody(context);
    const current = workspace(context.req.param('id'));
    // Merges instead of replacing: with { a: true } kept and { b: true } sent, both remain.
    // Spreading undefined adds nothing, so a missing side does no harm.
    const labs_features = { ...(current.labs_features as object), ...(features as object | undefined) };
    return answer(context, records.update('workspace', current, { labs_features }));
  });

  app.get('/accounts/:id', context => {
    const id = context.req.param('id');
    const access = context.get('access');
    // An account has no roles of its own; a role in one of its workspaces opens it. A foreign
    // account and an unknown one get the same 404.
    const isOwn = records.list('workspace').some(own => own.account_id === id && access.roleIn(own.id));
    const record = (isOwn && records.find('account', id)) || refuse(404, 'There is no such account.');
    return context.json(record);
  });

  app.post('/workspaces/:id/artifacts/urls', context => {
    // Both addresses carry the same id, so what is written to the first can be read from the
    // second.
    const id = files.newId();
    return context.json({
      signed_upload_url: files.address(id, 'write'),
      signed_download_url: files.address(id, 'read'),
    });
  });
}
