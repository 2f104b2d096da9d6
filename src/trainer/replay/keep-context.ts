import type { Middleware } from 'redux';
import { trainingContext } from '../host/training-context.ts';
import { type Dispatch, FlowActionTypes, RESET_TRAINING_STATE, type StoreAction } from '../store/action.ts';
import { getPresentRecordingState, isReplayActive } from '../store/selectors.ts';
import { RecordingActionTypes } from '../store/slices/recording-state/actions.ts';
import type { RootState } from '../store/state.ts';
import { getSwitchesBefore, setTrainingContext } from './cursor.ts';

/** Recording and replay go to the tabs and frames themselves, and so does whoever moves the cursor. */
const leadThemselves: readonly unknown[] = [
  FlowActionTypes.RECORD_FLOW_ITEM,
  RecordingActionTypes.GO_TO_STEP,
  RESET_TRAINING_STATE,
];

/** What has led to the tab and the frame of the cursor. */
function wayToCursor(state: RootState): unknown[] {
  const { tab, frame } = getSwitchesBefore(state, getPresentRecordingState(state).nextStepIndex);
  return [tab?.findDescriptor, frame?.findDescriptor];
}

/**
 * An edit may take switches away before the cursor, bring some there, or move the cursor past them. Else the next
 * event in a tab or frame would become a step without the switch that leads there.
 */
export const keepContextInLine: Middleware =
  ({ dispatch, getState }) =>
  next =>
  action => {
    const before: RootState = getState();
    const result = next(action);
    const now: RootState = getState();
    const [then, present] = [before, now].map(getPresentRecordingState);
    const isSame = then!.flowSteps === present!.flowSteps && then!.nextStepIndex === present!.nextStepIndex;
    if (isSame || leadThemselves.includes((action as StoreAction).type) || isReplayActive(now)) return result;
    const way = wayToCursor(before);
    if (wayToCursor(now).some((find, at) => find !== way[at])) {
      (dispatch as Dispatch)(setTrainingContext({ stepIndex: present!.nextStepIndex }, trainingContext));
    }
    return result;
  };
