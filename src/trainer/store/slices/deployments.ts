import type { Deployment } from '../../../api/models/index.ts';
import type { Slice } from '../slice.ts';

export interface DeploymentsState {
  deployments?: Deployment[];
}

export const deployments: Slice<DeploymentsState> = { initial: () => ({}), cases: {} };
