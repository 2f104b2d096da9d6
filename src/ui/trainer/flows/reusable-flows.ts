import { createSelector } from 'reselect';
import { type Flow, FlowType } from '../../../model/steps/index.ts';
import { entityAvailableOnBranch, getCurrentBranch } from '../../../trainer/store/entity-versions.ts';
import { isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import { caseInsensitiveNaturalCompare } from '../../kit/text-comparison.ts';

/** What the test can use: flows of its branch whose steps are for a page, or for a device. In the order of their names. */
export const getReusableFlows = createSelector(
  [(state: RootState) => state.flows.flowsByInvariantId, getCurrentBranch, isMobileTrainingSession],
  (flows, branch, isMobile): Flow[] =>
    Object.values(flows as Record<string, Flow>)
      .filter(({ flow_type }) => flow_type !== 'api' && (flow_type === FlowType.MOBILE) === isMobile)
      .filter(flow => entityAvailableOnBranch(flow, branch))
      .sort((a, b) => caseInsensitiveNaturalCompare(a.description ?? '', b.description ?? '')),
);
