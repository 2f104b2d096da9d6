import type { Flow } from '../../../api/models/index.ts';
import type { Slice } from '../slice.ts';

/** The reusable flows of the workspace. */
export interface FlowsState {
  isLoading: boolean;
  flowsByInvariantId: Record<string, Flow>;
  /** How many other tests use the flow, by its invariant id. */
  flowJourneys: Record<string, { count: number; [field: string]: unknown }>;
}

export const flows: Slice<FlowsState> = {
  initial: () => ({ isLoading: false, flowsByInvariantId: {}, flowJourneys: {} }),
  cases: {},
};
