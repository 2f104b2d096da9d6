import type { FlowItem, StepIndex } from '../../model/steps/index.ts';
import { translate } from '../../shell/texts/translate.ts';
import { findFrame } from '../host/frame-lookup.ts';
import type { EventContext } from '../host/recorder.ts';
import { trainingContext } from '../host/training-context.ts';
import { getSwitchesBefore, tabOfSwitch } from '../replay/cursor.ts';
import type { Thunk } from '../store/action.ts';
import { isRootFrameId } from '../store/apis/frames.ts';
import { setReplayResponse } from '../store/slices/replay.ts';
import type { RootState } from '../store/state.ts';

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
  if (item.contextInfo) return item.contextInfo;
  const { findDescriptor, contextInfo } = selections.target;
  const uuid = item.findDescriptor?.selector?.uuid;
  return uuid && uuid === findDescriptor?.selector?.uuid ? contextInfo : undefined;
}

function isElsewhere(state: RootState, index: StepIndex, { tabId, frameId }: EventContext): boolean {
  const switches = getSwitchesBefore(state, index);
  const tab = trainingContext.findTab(tabOfSwitch(switches.tab));
  if (tab && tab.tabId !== tabId) return true;
  const selector = switches.frame?.getTargetElementSelector();
  if (!selector || isRootFrameId(frameId)) return Boolean(selector) === isRootFrameId(frameId);
  const frames = (tabId !== null && trainingContext.getActiveTrainingTabs()[tabId]) || {};
  return frameId in frames && findFrame(frames, [String(frameId)], selector) === undefined;
}
