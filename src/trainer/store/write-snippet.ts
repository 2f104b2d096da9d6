import { isConflict } from '../../api/client/failure-status.ts';
import type { VornApiWrapper } from '../../api/client/index.ts';
import type { Snippet } from '../../api/models/index.ts';
import { isHeldBy } from '../../api/models/own-write.ts';

/** What the service has is not what was changed here. */
export class SnippetConflict extends Error {}

/** Versions of which people know that there are newer ones, by the snippet's id. */
const outdated = new Map<string, unknown>();

/** A snippet belongs to the whole workspace: what others have made of it is replaced only by who saves once more. */
export async function writeSnippet(
  { snippets }: Pick<VornApiWrapper, 'snippets'>,
  record: Snippet,
  branch?: string,
): Promise<Snippet> {
  const { invariant_id: id, version } = record as Snippet & { version?: unknown };
  if (!id) return snippets.createSnippet(record);
  const isKnown = version === undefined || outdated.get(id) === version;
  try {
    const saved = await snippets.updateSnippet(id, record, branch, isKnown ? undefined : `"${version}"`);
    outdated.delete(id);
    return saved;
  } catch (error) {
    if (!isConflict(error)) throw error;
    const found = await snippets.getSnippet(id, branch).catch(() => undefined);
    if (found && isHeldBy(found, record)) return found;
    outdated.set(id, version);
    throw new SnippetConflict('The snippet has another version by now');
  }
}
