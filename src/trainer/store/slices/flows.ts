import type { Flow } from '../../../api/models/index.ts';
import {
  type ActionOf,
  INITIALIZE_TRAINING_SESSION,
  RESET_TRAINING_STATE,
  type StoreAction,
} from '../action.ts';
import type { Slice } from '../slice.ts';
import { RecordingActionTypes, type receiveFlow } from './recording-state/actions.ts';

/** The reusable flows of the workspace. */
export interface FlowsState {
  isLoading: boolean;
  flowsByInvariantId: Record<string, Flow>;
  /** How many other tests use the flow, by its invariant id. */
  flowJourneys: Record<string, { count: number; [field: string]: unknown }>;
}

const REQUEST_FLOWS = 'REQUEST_FLOWS';
const RECEIVE_FLOWS = 'RECEIVE_FLOWS';

export const requestFlows = (): StoreAction => ({ type: REQUEST_FLOWS });
export const receiveFlows = (flows: Flow[], flowJourneys: FlowsState['flowJourneys'] = {}) => ({
  type: RECEIVE_FLOWS,
  flows,
  flowJourneys,
});

const initial = (): FlowsState => ({ isLoading: false, flowsByInvariantId: {}, flowJourneys: {} });

export const flows: Slice<FlowsState> = {
  initial,
  cases: {
    [INITIALIZE_TRAINING_SESSION]: initial,
    [RESET_TRAINING_STATE]: initial,
    [REQUEST_FLOWS]: state => ({ ...state, isLoading: true }),
    [RECEIVE_FLOWS]: (_, action: ActionOf<typeof receiveFlows>) => ({
      isLoading: false,
      flowJourneys: action.flowJourneys,
      flowsByInvariantId: Object.fromEntries(action.flows.map(flow => [flow.invariant_id, flow])),
    }),
    // A flow that is not saved yet belongs to the session's test alone.
    [RecordingActionTypes.RECEIVE_FLOW]: (state, { flow }: ActionOf<typeof receiveFlow>) =>
      flow.invariant_id
        ? { ...state, flowsByInvariantId: { ...state.flowsByInvariantId, [flow.invariant_id]: flow as Flow } }
        : state,
  },
};
