import { messageOf } from '../../model/page/index.ts';

/** Why the service refused: what its answer says, else the answer's status; or why there was no answer. */
export async function reasonIn(failure: unknown): Promise<string> {
  const { json, statusText } = (failure ?? {}) as Partial<Response>;
  if (typeof json !== 'function') return messageOf(failure);
  const body = await json.call(failure).catch(() => undefined);
  return typeof body?.message === 'string' && body.message ? body.message : (statusText ?? '');
}
