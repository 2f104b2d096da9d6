import { createContext, useContext } from 'react';

interface Workspace {
  workspaceId: string;
  /** The test is read from it and saved to it. */
  branchName: string;
}

export const WorkspaceContext = createContext<Workspace>(undefined as never);
WorkspaceContext.displayName = 'WorkspaceContext';
export const useWorkspace = (): Workspace => useContext(WorkspaceContext);
