import type { Branch } from '../../../../api/models/index.ts';
import { useGetApiWrapper, useWrappedApiCall } from '../../../shell/api-wrapper.ts';
import { workspaceBranches } from '../workspace/queries.ts';

/** The branches of the workspace, and what adds one. */
export function useBranches(workspaceId: string) {
  const getApi = useGetApiWrapper();
  const query = useWrappedApiCall(async () => {
    const api = await getApi();
    return (workspace: string) => workspaceBranches(api, workspace);
  });
  const { value: branches = [], reload } = query(workspaceId);
  return {
    branches,
    createBranch: async (name: string) => {
      const api = await getApi();
      await api.branches.createBranch({
        name,
        workspace_id: workspaceId,
        organization_id: workspaceId,
      } as Branch);
      reload();
    },
  };
}
