import type { Context, Next } from 'hono';
import { matchedRoutes } from 'hono/route';
import { refuse } from '../answers.ts';
import { collections } from './collections.ts';

/** Where a record belongs is known everywhere, also where it has no say. */
const place = ['workspace_id', 'workspaceId', 'organization_id', 'branch', 'sourceControlTag'];
const page = ['limit', 'cursor'];

const keysOfRoutes: Record<string, readonly string[]> = {
  'GET /razarevo/latest': ['platform', 'packaging'],
  'GET /dataTables/scenarios': ['data_table_id', ...page],
  'GET /test/journeysByType': ['test_type', ...page],
  'GET /test/journey/:id/overrides': ['environment_id'],
  'GET /findModel/test/:id': ['environment_id'],
  'GET /journeyRuns/journey/:id': page,
  'GET /journeyRuns/workspace/:id': ['status', ...page],
  'GET /findSummarys': ['test_id', 'environment_id', ...page],
  'POST /mobileAppFiles/query': page,
  'GET /mobile/training/sessions': ['status', ...page],
  // Files are stored as they come, so the addresses are good for everybody.
  'POST /workspaces/:id/artifacts/urls': ['kms_unsupported'],
  'POST /fileUploads': [
    'upload_id',
    'name',
    'chunk_count',
    'file_size',
    'crc32c_hex',
    'content_type',
    'extension',
  ],
  ...Object.fromEntries(
    collections.map(({ list, filters = {} }) => [`GET ${list}`, [...page, ...Object.keys(filters)]]),
  ),
};

/** A key that nothing reads would give an answer to another question than the one that was asked. */
export async function refuseUnknownKeys(context: Context, next: Next): Promise<void> {
  const route = matchedRoutes(context).find(({ method }) => method !== 'ALL');
  const name = `${route?.method} ${route?.path.replace(/^\/api(\/v1)?(?=\/)/, '')}`;
  const known = [...place, ...(keysOfRoutes[name] ?? [])];
  const unknown = Object.entries(context.req.query()).find(([key, value]) => value && !known.includes(key));
  if (route && unknown) refuse(400, `The local service does not know "${unknown[0]}" here.`);
  await next();
}
