/*
 * Collects the deployments that are received, each appended to the list. A log-in request and a
 * log-out both empty it, so that one user's deployments do not stay for the next.
 */
import type { Deployment } from '../../../api/models/index.ts';
import { type ActionOf, segmentEventPayload } from '../action.ts';
import { request } from '../background-requests.ts';
import type { Slice } from '../slice.ts';
import { LOG_OUT_USER, REQUEST_LOGIN } from './auth.ts';

export interface DeploymentsState {
  /** Received since the log-in, in order of arrival. */
  deployments?: Deployment[];
}

const RECEIVE_DEPLOYMENT = 'RECEIVE_DEPLOYMENT';

/** For hosts that show where a session runs. */
export const requestDeployment = request('B_REQUEST_DEPLOYMENT', (deploymentId: string) => ({
  deploymentId,
}));
export const receiveDeployment = (deployment: Deployment) => ({
  type: RECEIVE_DEPLOYMENT,
  deployment,
  meta: segmentEventPayload('Razarevo Deployment Received'),
});

const forgetDeployments = (): DeploymentsState => ({ deployments: [] });

export const deployments: Slice<DeploymentsState> = {
  // The list is absent until the first log-in request, log-out or deployment, so readers must
  // allow for undefined, as the case for received ones does.
  initial: () => ({}),
  cases: {
    [REQUEST_LOGIN]: forgetDeployments,
    [LOG_OUT_USER]: forgetDeployments,
    [RECEIVE_DEPLOYMENT]: (state, { deployment }: ActionOf<typeof receiveDeployment>) => ({
      deployments: [...(state.deployments ?? []), deployment],
    }),
  },
};
