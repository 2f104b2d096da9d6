import type { BackgroundRequest, Dispatch, StoreAction, Thunk } from '../store/action.ts';
import { beginsUndoStep } from '../store/slices/recording-state.ts';

/** What one press of a person does is taken back by one undo, however many edits of the step list it takes. */
export const asOneEdit =
  <Result>(edits: Thunk<Result>): Thunk<Result> =>
  (dispatch, getState) => {
    const { past } = getState().recordingState;
    const within = (action: StoreAction | BackgroundRequest | Thunk<unknown>): unknown => {
      if (typeof action === 'function') return action(within as Dispatch, getState);
      const hasBegun = getState().recordingState.past !== past;
      return dispatch(hasBegun && beginsUndoStep(action) ? { ...action, withoutUndoStep: true } : action);
    };
    return edits(within as Dispatch, getState);
  };
