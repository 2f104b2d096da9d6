import type { Context } from 'hono';
import { HTTPException } from 'hono/http-exception';

/** Every refusal is JSON with a `message` that a person can read. */
export function refuse(status: 400 | 401 | 403 | 404 | 409 | 412 | 413 | 501, message: string): never {
  throw new HTTPException(status, { message });
}

export function answerFailure(error: Error, context: Context): Response {
  // What is left of an upload that nobody reads ends its connection: the next request must not come over it.
  if (context.req.method !== 'GET') context.header('connection', 'close');
  if (error instanceof HTTPException) return context.json({ message: error.message }, error.status);
  if (isDiskFull(error)) return context.json({ message: 'There is no room left on the disk.' }, 507);
  // A caller who has hung up is no failure of the service, and hears nothing of this answer.
  if ((error as { code?: unknown }).code !== 'ECONNRESET') console.error(error);
  return context.json({ message: 'The service could not answer this request.' }, 500);
}

/** What the file system and the database say where nothing more can be written: also at the end of a quota. */
const fullDisk: readonly unknown[] = ['ENOSPC', 'EDQUOT', 'EFBIG'];
const [full, writeFailed, syncFailed, truncateFailed, sizeFailed] = [13, 778, 1034, 1546, 4874];
const fullDatabase: readonly unknown[] = [full, writeFailed, syncFailed, truncateFailed, sizeFailed];

export function isDiskFull(error: unknown): boolean {
  const { code, errcode } = Object(error) as { code?: unknown; errcode?: unknown };
  return fullDisk.includes(code) || fullDatabase.includes(errcode);
}

export async function jsonBody(context: Context): Promise<Record<string, unknown>> {
  const body: unknown = await context.req.json().catch(() => undefined);
  if (typeof body !== 'object' || body === null || Array.isArray(body)) {
    refuse(400, 'The request needs a JSON object as its body.');
  }
  return body as Record<string, unknown>;
}
