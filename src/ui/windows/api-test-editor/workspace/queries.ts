import type { VornApiWrapper } from '../../../../api/client/index.ts';
import { allPages } from '../../../../api/client/pages.ts';
import type { Branch, FileUpload, Flow, Snippet } from '../../../../api/models/index.ts';

/** What the workspace has for its API tests, all pages of it. */

export const reusableApiFlows = (api: VornApiWrapper, workspaceId: string, branch: string): Promise<Flow[]> =>
  allPages(
    cursor =>
      api.flows.queryFlows(
        workspaceId,
        'api',
        true,
        undefined,
        undefined,
        branch,
        undefined,
        undefined,
        cursor,
      ),
    page => page.flows,
  );

export const workspaceBranches = (api: VornApiWrapper, workspaceId: string): Promise<Branch[]> =>
  allPages(
    cursor => api.branches.queryBranches(workspaceId, undefined, undefined, cursor),
    page => page.branches,
  );

export const reusableApiSnippets = (api: VornApiWrapper, workspaceId: string): Promise<Snippet[]> =>
  allPages(
    cursor => api.snippets.querySnippets(workspaceId, 'postman', true, undefined, cursor),
    page => page.snippets,
  );

export const workspaceFileUploads = (api: VornApiWrapper, workspaceId: string): Promise<FileUpload[]> =>
  allPages(
    cursor => api.fileUploads.queryFileUploads(workspaceId, undefined, undefined, cursor),
    page => page.fileUploads,
  );
