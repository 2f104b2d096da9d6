import type { StepIndex } from '../../../model/steps/index.ts';
import type { StoreAction } from '../actions.ts';
import type { ReplayResponse } from '../replay-response.ts';
import type { Slice } from '../slice.ts';

export interface IterationContext {
  /** From 1; -1 outside every flow. */
  ordinalCurrentLoopIndex: number;
}

export interface ReplayState {
  running: boolean;
  pauseRequested: boolean;
  /** The system has switched recording over and will switch it back. */
  toggleRequested: boolean;
  searchingForElement: boolean;
  targetStepIndex?: StepIndex | number;
  runningStepIndex?: StepIndex;
  replayResponse: ReplayResponse;
  /** By the flow step's `instanceId`. */
  iterationContexts: Record<string, IterationContext>;
  aiPromptTestResult: Record<string, any>;
}

export const SET_REPLAY_RESPONSE = 'SET_REPLAY_RESPONSE';
export const SET_TOGGLE_REMINDER = 'SET_TOGGLE_REMINDER';
export const CLEAR_TOGGLE_REMINDER = 'CLEAR_TOGGLE_REMINDER';

/** Recording has been switched over and is to be switched back. */
export const setToggleReminder = (): StoreAction => ({ type: SET_TOGGLE_REMINDER });
export const clearToggleReminder = (): StoreAction => ({ type: CLEAR_TOGGLE_REMINDER });

export const replay: Slice<ReplayState> = {
  initial: () => ({
    running: false,
    pauseRequested: false,
    toggleRequested: false,
    searchingForElement: false,
    replayResponse: {},
    iterationContexts: {},
    aiPromptTestResult: {},
  }),
  cases: {
    [SET_TOGGLE_REMINDER]: state => ({ ...state, toggleRequested: true }),
    [CLEAR_TOGGLE_REMINDER]: state => ({ ...state, toggleRequested: false }),
  },
};
