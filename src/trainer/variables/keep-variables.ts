import type { Middleware } from 'redux';
import type { Dispatch, StoreAction } from '../store/actions.ts';
import { historyActions } from '../store/history.ts';
import { getFlowSteps } from '../store/selectors.ts';
import { updateVariables } from './update-variables.ts';

const steppingTypes: readonly unknown[] = [historyActions.undo().type, historyActions.redo().type];

/** Whatever changes the steps, be it an undo, may change which variables there are. */
export const keepVariablesInLine: Middleware =
  ({ dispatch, getState }) =>
  next =>
  action => {
    const before = getFlowSteps(getState());
    const result = next(action);
    if (getFlowSteps(getState()) !== before) {
      const withoutUndoStep = steppingTypes.includes((action as StoreAction).type);
      (dispatch as Dispatch)(updateVariables({ withoutUndoStep }));
    }
    return result;
  };
