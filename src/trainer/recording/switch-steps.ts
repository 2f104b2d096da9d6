import { FindType, RollbarUtil } from '../../model/page/index.ts';
import {
  ElseStep,
  EndStep,
  type FlowItem,
  indexLessThan,
  isStepWithReusableFlow,
  isSwitchContextToStep,
  type StepIndex,
  type TrainerStep,
} from '../../model/steps/index.ts';
import type { EventContext } from '../host/recorder.ts';
import { trainingContext } from '../host/training-context.ts';
import { setStepCursor } from '../replay/cursor.ts';
import type { Thunk } from '../store/action.ts';
import { isRootFrameId } from '../store/apis/frames.ts';
import { getFlowSteps, getNextStepIndex } from '../store/selectors.ts';
import { walkSteps } from '../store/slices/recording-state/selection.ts';
import { type FrameId, ROOT_FRAME, type TabId } from '../store/slices/training-context.ts';
import type { RootState } from '../store/state.ts';
import { asOneEdit } from './one-edit.ts';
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
export const recordWithContextSwitchSupport = (
  item: FlowItem,
  context: EventContext,
  noPlaybackAfterInsert?: boolean,
): Thunk =>
  asOneEdit(dispatch => {
    if (!isHere(context)) {
      // Else the switches would be there without it. Where there are none, its placement is check enough.
      dispatch(refuseUnreadableItem(item));
      dispatch(leadFollowingStepsBack(context));
      dispatch(recordSwitchesTo(context));
    }
    dispatch(placeFlowItem(item, undefined, noPlaybackAfterInsert));
  });

const isInOtherTab = ({ tabId }: EventContext): boolean =>
  tabId !== null && trainingContext.getCurrentTab() !== tabId;

const isHere = (context: EventContext): boolean =>
  !isInOtherTab(context) && isSameFrame(trainingContext.getCurrentFrame(), context.frameId);

const recordSwitchesTo =
  (context: EventContext): Thunk =>
  dispatch => {
    const { frameId, tabId } = context;
    const record = (switchItem: FlowItem) => dispatch(placeFlowItem(switchItem));
    if (tabId !== null && isInOtherTab(context)) {
      const tab = trainingContext.getTabSelectorInfo(tabId);
      record(generateSwitchContextMessage(ROOT_FRAME, tabId, FindType.FIND_TAB, tab));
      trainingContext.setCurrentTab(tabId);
      trainingContext.setCurrentFrameToRoot();
    }
    if (isSameFrame(trainingContext.getCurrentFrame(), frameId)) return;
    if (!isRootFrameId(trainingContext.getCurrentFrame()) && !isRootFrameId(frameId)) {
      record(generateSwitchContextMessage(ROOT_FRAME, tabId));
    }
    recordFrameSwitches(frameId, tabId, record);
  };

/** A step that is put between others must not take those after it along to its tab and frame. */
const leadFollowingStepsBack =
  (context: EventContext): Thunk =>
  (dispatch, getState) => {
    const stepIndex = getNextStepIndex(getState());
    if (!isPlaceNeeded(getState(), stepIndex, isInOtherTab(context))) return;
    const here = { tabId: trainingContext.getCurrentTab(), frameId: trainingContext.getCurrentFrame() };
    if (context.tabId !== null) trainingContext.setCurrentTab(context.tabId);
    const isTracked = isRootFrameId(context.frameId) || frameInfo(context.frameId) !== undefined;
    trainingContext.setCurrentFrame(isTracked ? context.frameId : ROOT_FRAME);
    dispatch(recordSwitchesTo(here));
    dispatch(setStepCursor({ stepIndex }));
  };

/** Whether the next step that does something in a page expects to be where the cursor is now. */
function isPlaceNeeded(state: RootState, cursor: StepIndex, isTabLeft: boolean): boolean {
  const next = walkSteps(getFlowSteps(state)).find(
    ({ step, index }) => !step.disabled && !indexLessThan(index, cursor) && !isFrameOfSteps(step),
  )?.step;
  if (!next || !isSwitchContextToStep(next)) return next !== undefined;
  const { findDescriptor: find } = next;
  return find ? !('foundTabSelectors' in find) : isTabLeft;
}

const isFrameOfSteps = (step: TrainerStep): boolean =>
  isStepWithReusableFlow(step) || step instanceof ElseStep || step instanceof EndStep;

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
