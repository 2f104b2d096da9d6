import type { Flow } from '../../../api/models/index.ts';
import {
  type ActionOf,
  type ActionWith,
  INITIALIZE_TRAINING_SESSION,
  RESET_TRAINING_STATE,
  type StoreAction,
  type Thunk,
} from '../action.ts';
import type { Slice } from '../slice.ts';
import { RecordingActionTypes, type receiveFlow } from './recording-state/actions.ts';

/** The reusable flows of the workspace. */
export interface FlowsState {
  isLoading: boolean;
  flowsByInvariantId: Record<string, Flow>;
  /** How many other tests use the flow, by its invariant id. */
  flowJourneys: Record<string, { count: number; [field: string]: unknown }>;
  /** An edit that waits for the user's word: other tests would change, too. */
  heldEdit?: HeldEdit | undefined;
  /** Flows of which the user has said so in this session. */
  freedFlows: readonly string[];
}

export interface HeldEdit {
  edit: StoreAction;
  /** The flow that loses most. */
  name: string;
  /** So many it loses. With none, steps come in or change places. */
  steps: number;
  otherTests: number;
  flowKeys: string[];
}

const REQUEST_FLOWS = 'REQUEST_FLOWS';
const RECEIVE_FLOWS = 'RECEIVE_FLOWS';
const HOLD_EDIT = 'HOLD_EDIT';
const SETTLE_HELD_EDIT = 'SETTLE_HELD_EDIT';

export const requestFlows = (): StoreAction => ({ type: REQUEST_FLOWS });
export const receiveFlows = (flows: Flow[], flowJourneys: FlowsState['flowJourneys'] = {}) => ({
  type: RECEIVE_FLOWS,
  flows,
  flowJourneys,
});

export const holdEdit = (heldEdit: HeldEdit) => ({ type: HOLD_EDIT, heldEdit });
export const dropHeldEdit = (): StoreAction => ({ type: SETTLE_HELD_EDIT });
export const carryOutHeldEdit = (): Thunk => (dispatch, getState) => {
  const { heldEdit } = getState().flows;
  dispatch({ type: SETTLE_HELD_EDIT, isWanted: true });
  if (heldEdit) dispatch(heldEdit.edit);
};

const initial = (): FlowsState => ({
  isLoading: false,
  flowsByInvariantId: {},
  flowJourneys: {},
  freedFlows: [],
});

export const flows: Slice<FlowsState> = {
  initial,
  cases: {
    [INITIALIZE_TRAINING_SESSION]: initial,
    [RESET_TRAINING_STATE]: initial,
    [REQUEST_FLOWS]: state => ({ ...state, isLoading: true }),
    [HOLD_EDIT]: (state, { heldEdit }: ActionOf<typeof holdEdit>) => ({ ...state, heldEdit }),
    [SETTLE_HELD_EDIT]: (
      { heldEdit, freedFlows, ...state },
      { isWanted }: ActionWith<{ isWanted?: boolean }>,
    ) => ({
      ...state,
      freedFlows: isWanted && heldEdit ? [...freedFlows, ...heldEdit.flowKeys] : freedFlows,
    }),
    [RECEIVE_FLOWS]: (state, action: ActionOf<typeof receiveFlows>) => ({
      ...state,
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
