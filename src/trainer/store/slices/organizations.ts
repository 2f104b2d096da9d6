import type { Organization } from '../../../api/models/index.ts';
import { type ActionOf, segmentEventPayload } from '../action.ts';
import { request } from '../background-requests.ts';
import type { Slice } from '../slice.ts';
import { LOG_OUT_USER, REQUEST_LOGIN } from './auth.ts';

/** The workspaces that the user may work in. */
export interface OrganizationsState {
  current?: string;
  organizations: Record<string, Organization>;
}

const RECEIVE_ORGANIZATIONS = 'RECEIVE_ORGANIZATIONS';
export const SET_CURRENT_WORKSPACE = 'SET_CURRENT_WORKSPACE';

export const requestOrganizations = request('B_REQUEST_ORGANIZATIONS', (userId: string) => ({ userId }));

export const receiveOrganizations = (organizations: Organization[] | null | undefined) => ({
  type: RECEIVE_ORGANIZATIONS,
  organizations,
  meta: segmentEventPayload('Razarevo Workspaces Received'),
});

export const setCurrentWorkspace = (workspaceId: string) => ({
  type: SET_CURRENT_WORKSPACE,
  workspaceId,
});

const forgetWorkspaces = (state: OrganizationsState): OrganizationsState => ({ ...state, organizations: {} });

export const organizations: Slice<OrganizationsState> = {
  initial: () => ({ organizations: {} }),
  cases: {
    [REQUEST_LOGIN]: forgetWorkspaces,
    [LOG_OUT_USER]: forgetWorkspaces,
    [RECEIVE_ORGANIZATIONS]: (state, action: ActionOf<typeof receiveOrganizations>) =>
      action.organizations
        ? {
            ...state,
            organizations: {
              ...state.organizations,
              ...Object.fromEntries(action.organizations.map(workspace => [workspace.id, workspace])),
            },
          }
        : state,
    [SET_CURRENT_WORKSPACE]: (state, { workspaceId }: ActionOf<typeof setCurrentWorkspace>) => ({
      ...state,
      current: workspaceId,
    }),
  },
};
