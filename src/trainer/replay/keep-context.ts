import type { Middleware } from 'redux';
import { trainingContext } from '../host/training-context.ts';
import { type Dispatch, FlowActionTypes, type StoreAction } from '../store/action.ts';
import { historyActions } from '../store/history.ts';
import { getNextStepIndex, isReplayActive } from '../store/selectors.ts';
import { RecordingActionTypes } from '../store/slices/recording-state/actions.ts';
import { getSwitchesBefore, setTrainingContext } from './cursor.ts';

/** Recording and replay follow the switches that they make; these may take some away or bring them back. */
const editsOfSwitches: readonly unknown[] = [
  historyActions.undo().type,
  historyActions.redo().type,
  FlowActionTypes.DELETE_FLOW_ITEM,
  FlowActionTypes.DELETE_FLOW,
  FlowActionTypes.MOVE_FLOW_ITEM,
  FlowActionTypes.RECORD_FLOW,
  RecordingActionTypes.BULK_DELETE_SELECTED_STEPS,
  RecordingActionTypes.BULK_DISABLE_SELECTED_STEPS,
  RecordingActionTypes.BULK_ENABLE_SELECTED_STEPS,
  RecordingActionTypes.DISABLE_FLOW_ITEM,
  RecordingActionTypes.ENABLE_FLOW_ITEM,
];

/** Else the next event in a tab or frame would become a step without the switch that leads there. */
export const keepContextInLine: Middleware =
  ({ dispatch, getState }) =>
  next =>
  action => {
    if (!editsOfSwitches.includes((action as StoreAction).type)) return next(action);
    const switches = () => getSwitchesBefore(getState(), getNextStepIndex(getState()));
    const before = switches();
    const result = next(action);
    const now = switches();
    if (!isReplayActive(getState()) && (now.tab !== before.tab || now.frame !== before.frame)) {
      const stepIndex = getNextStepIndex(getState());
      (dispatch as Dispatch)(setTrainingContext({ stepIndex }, trainingContext));
    }
    return result;
  };
