import type { Snippet } from '../../../../api/models/index.ts';
import type { SnippetEntry } from '../../../../api-tests/document/types.ts';
import { useGetApiWrapper, useWrappedApiCall } from '../../../shell/api-wrapper.ts';
import { reusableApiSnippets } from '../workspace/queries.ts';
import { useWorkspace } from '../workspace/workspace.ts';

const none: Snippet[] = [];

/** The workspace's snippets for API tests. */
export function useApiSnippets() {
  const getApi = useGetApiWrapper();
  const { workspaceId } = useWorkspace();
  const query = useWrappedApiCall(async () => {
    const api = await getApi();
    return (workspace: string) => reusableApiSnippets(api, workspace);
  });
  const { value: snippets = none, reload } = query(workspaceId);
  const find = (invariantId: string) => snippets.find(({ invariant_id }) => invariant_id === invariantId);
  return {
    snippets,
    reload,
    find,
    nameOf: (entry: SnippetEntry) =>
      (entry.reusable ? find(entry.invariantId)?.name : entry.name) || undefined,
  };
}
