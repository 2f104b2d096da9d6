import { FindType, RollbarUtil } from '../../model/page/index.ts';
import type { FlowItem } from '../../model/steps/index.ts';
import type { EventContext } from '../host/recorder.ts';
import { trainingContext } from '../host/training-context.ts';
import type { Thunk } from '../store/action.ts';
import { isRootFrameId } from '../store/apis/frames.ts';
import { type FrameId, ROOT_FRAME, type TabId } from '../store/slices/training-context.ts';
import { placeFlowItem, refuseUnreadableItem } from './record-flow-item.ts';

/** The item of a step that makes a tab or a frame the current one. Without information: the tab's root frame. */
function generateSwitchContextMessage(
  frameId: FrameId,
  tabId: TabId | null,
  findType?: typeof FindType.FIND_TAB | typeof FindType.FIND_ONE,
  selectorInfo: object = {},
): FlowItem {
  return {
    action: 'record',
    listener: 'switch-context-to',
    originatingFrameId: trainingContext.getCurrentFrame(),
    originatingTabId: trainingContext.getCurrentTab(),
    frameId,
    tabId,
    ...(findType === FindType.FIND_TAB
      ? { findDescriptor: { type: FindType.FIND_TAB, foundTabSelectors: selectorInfo } }
      : selectorInfo),
  };
}

/** Records the item as a new step, after the steps that lead to its tab and frame. */
export const recordWithContextSwitchSupport =
  (item: FlowItem, context: EventContext, noPlaybackAfterInsert?: boolean): Thunk =>
  dispatch => {
    const { frameId, tabId } = context;
    const isInRootFrame = isRootFrameId(frameId);
    const isInOtherTab = tabId !== null && trainingContext.getCurrentTab() !== tabId;
    // Else the switches would be there without it. Where there are none, its placement is check enough.
    if (isInOtherTab || !isSameFrame(trainingContext.getCurrentFrame(), frameId)) {
      dispatch(refuseUnreadableItem(item));
    }
    const record = (switchItem: FlowItem) => dispatch(placeFlowItem(switchItem));

    if (isInOtherTab) {
      const tab = trainingContext.getTabSelectorInfo(tabId);
      record(generateSwitchContextMessage(ROOT_FRAME, tabId, FindType.FIND_TAB, tab));
      trainingContext.setCurrentTab(tabId);
      trainingContext.setCurrentFrameToRoot();
    }
    if (!isSameFrame(trainingContext.getCurrentFrame(), frameId)) {
      if (!isRootFrameId(trainingContext.getCurrentFrame()) && !isInRootFrame) {
        record(generateSwitchContextMessage(ROOT_FRAME, tabId));
      }
      recordFrameSwitches(frameId, tabId, record);
    }
    dispatch(placeFlowItem(item, undefined, noPlaybackAfterInsert));
  };

const isSameFrame = (a: FrameId, b: FrameId): boolean =>
  String(a) === String(b) || (isRootFrameId(a) && isRootFrameId(b));

/** From the outermost frame inwards; the frame becomes current. */
function recordFrameSwitches(
  frameId: FrameId,
  tabId: TabId | null,
  record: (switchItem: FlowItem) => void,
): void {
  const info = frameInfo(frameId);
  if (isRootFrameId(frameId)) {
    record(generateSwitchContextMessage(frameId, tabId, FindType.FIND_ONE, info));
    trainingContext.setCurrentFrameToRoot();
    return;
  }
  if (!info) {
    RollbarUtil.error('User attempted to interact with iframe that is not tracked', undefined, {
      srcURL: frameInfo(ROOT_FRAME)?.src,
    });
    return;
  }
  const parents = tabId === null ? [] : trainingContext.getParentFramesForFrameId(tabId, frameId);
  for (const parent of parents.toReversed()) {
    const parentInfo = frameInfo(parent);
    // Without information it would be a switch to the root frame.
    if (parentInfo) record(generateSwitchContextMessage(parent, tabId, FindType.FIND_ONE, parentInfo));
  }
  record(generateSwitchContextMessage(frameId, tabId, FindType.FIND_ONE, info));
  trainingContext.setCurrentFrame(frameId);
}

/** Frames are told by the names that steps use, or by those of recorded events. */
const eventNames: Record<string, string> = { id: 'elementId', class_name: 'className' };

/** What tells a frame of the current tab again, without the address of a page that an extension put there. */
function frameInfo(frameId: FrameId): Record<string, unknown> | undefined {
  const known = Object.entries(trainingContext.getFrameIdSelectorInfo(frameId) ?? {})
    .filter(([name, value]) => value && !(name === 'src' && String(value).startsWith('chrome-extension')))
    .map(([name, value]) => [eventNames[name] ?? name, value]);
  return known.length ? Object.fromEntries(known) : undefined;
}
