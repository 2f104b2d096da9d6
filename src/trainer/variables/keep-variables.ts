import type { Middleware } from 'redux';
import type { Dispatch, StoreAction } from '../store/action.ts';
import { historyActions } from '../store/history.ts';
import { getFlowSteps } from '../store/selectors.ts';
import { RecordingActionTypes } from '../store/slices/recording-state/actions.ts';
import { VariablesActionTypeNames } from '../store/slices/variables.ts';
import { updateVariables } from './update-variables.ts';

/** Actions that change the variables by themselves; what follows from them is no edit. */
const typesWithoutUndoStep: readonly unknown[] = [
  historyActions.undo().type,
  historyActions.redo().type,
  RecordingActionTypes.RECEIVE_FLOW,
  VariablesActionTypeNames.INITIALIZE_VARIABLES,
];

/**
 * Whatever changes the steps, be it an undo, may change which variables there are. Variables that are set up anew lack
 * those of the steps.
 */
export const keepVariablesInLine: Middleware =
  ({ dispatch, getState }) =>
  next =>
  action => {
    const before = getFlowSteps(getState());
    const result = next(action);
    const withoutUndoStep = typesWithoutUndoStep.includes((action as StoreAction).type);
    if (withoutUndoStep || getFlowSteps(getState()) !== before) {
      (dispatch as Dispatch)(updateVariables({ withoutUndoStep }));
    }
    return result;
  };
