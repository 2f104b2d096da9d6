/*
 * Looks after the cursor and the messages once a recorded step has been edited. One thunk puts the
 * cursor back on a step that had stopped a run, the other warns when the new element lies in a
 * different tab or frame from the one the earlier steps lead to. Both report through the replay
 * response and leave the steps themselves alone.
 */
import { say } from '../../model/page/index.ts';
import {
  type FlowItem,
  getLastStepForIndex,
  indexEqual,
  type StepIndex,
  StepType,
} from '../../model/steps/index.ts';
import { translate } from '../../shell/texts/translate.ts';
import { findFrame } from '../host/frame-lookup.ts';
import type { EventContext } from '../host/recorder.ts';
import { trainingContext } from '../host/training-context.ts';
import { getSwitchesBefore, setStepCursor, tabOfSwitch } from '../replay/cursor.ts';
import { shouldStop } from '../replay/step-result.ts';
import type { Thunk } from '../store/action.ts';
import { isRootFrameId } from '../store/apis/frames.ts';
import { told } from '../store/replay-response.ts';
import { getFlowSteps, getNextStepIndex, getPresentRecordingState } from '../store/selectors.ts';
import { incrementStepIndex } from '../store/slices/recording-state/positions.ts';
import { setReplayResponse } from '../store/slices/replay.ts';
import type { RootState } from '../store/state.ts';

/**
 * Steps that only check something do not move the page on, so the cursor may stay behind them.
 */
const onlyLooks = [StepType.ASSERTION, StepType.ASSERT_VARIABLE] as string[];

/** A run has stopped behind the edited step, which it could not carry out: it goes on with that step, not after it. */
export const returnToFailedStep =
  (index: StepIndex): Thunk =>
  (dispatch, getState) => {
    const state = getState();
    const { status, ...response } = state.replay.replayResponse;
    const step = getLastStepForIndex(getFlowSteps(state), index);
    const next = incrementStepIndex(getPresentRecordingState(state), index);
    if (!status || !shouldStop(response) || !step || onlyLooks.includes(step.stepType)) return;
    // The cursor must still be right behind the edited step: for step 4 it has to be at 5.
    // Anywhere else, it has been moved since and is left there.
    if (!indexEqual(getNextStepIndex(state), next)) return;
    dispatch(setStepCursor({ stepIndex: index }));
    const said = say`The page is still where it was before this step. Press Play before you record on.`;
    dispatch(setReplayResponse({ level: 'warning', ...told(said) }));
  };

/** An edit adds no steps: those before the edited one lead where it was recorded, and nowhere else. */
export const warnIfPickedElsewhere =
  (item: FlowItem, index: StepIndex): Thunk =>
  (dispatch, getState) => {
    const place = placeOfPickedElement(item, getState());
    if (place && isElsewhere(getState(), index, place)) {
      dispatch(setReplayResponse({ level: 'warning', message: translate('trainer:picked.elsewhere') }));
    }
  };

/** Nothing when the item's element was not picked anew. */
function placeOfPickedElement(item: FlowItem, { selections }: RootState): EventContext | undefined {
  // Context that comes with the item itself goes before the current selection.
  if (item.contextInfo) return item.contextInfo;
  const { findDescriptor, contextInfo } = selections.target;
  const uuid = item.findDescriptor?.selector?.uuid;
  // The selection may belong to another element, so its context counts only if both carry the same
  // uuid; two missing ones do not match.
  return uuid && uuid === findDescriptor?.selector?.uuid ? contextInfo : undefined;
}

function isElsewhere(state: RootState, index: StepIndex, { tabId, frameId }: EventContext): boolean {
  const switches = getSwitchesBefore(state, index);
  const tab = trainingContext.findTab(tabOfSwitch(switches.tab));
  // If the tab of the last switch is not known, nothing can be said about it, and the frames
  // decide.
  if (tab && tab.tabId !== tabId) return true;
  const selector = switches.frame?.getTargetElementSelector();
  // Without a frame switch the element should be in the root frame, and with one it should not. So
  // a switch together with a root frame is elsewhere, and so is no switch with an inner frame.
  if (!selector || isRootFrameId(frameId)) return Boolean(selector) === isRootFrameId(frameId);
  const frames = (tabId !== null && trainingContext.getActiveTrainingTabs()[tabId]) || {};
  // A frame that is no longer known gives no warning; a known one is elsewhere if the recorded
  // selector does not find it.
  return frameId in frames && findFrame(frames, [String(frameId)], selector) === undefined;
}
