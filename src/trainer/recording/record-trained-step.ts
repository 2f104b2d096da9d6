import { getTargetSelector } from '../../find/selectors/index.ts';
import { VORN_IGNORE_ELEMENT_CLASS, VORN_INSERTED_ELEMENTS } from '../../model/page/dom/index.ts';
import { fieldsOf, RollbarUtil } from '../../model/page/index.ts';
import { type FlowItem, StepType } from '../../model/steps/index.ts';
import type { EventContext, RecordTrainedStep } from '../host/recorder.ts';
import { trainingContext } from '../host/training-context.ts';
import { isRootFrameId } from '../store/apis/frames.ts';
import {
  getPresentRecordingState,
  getRecordedSteps,
  isCapturingHovers,
  isEditingInApp,
  isMobileTrainingSession,
  shouldListenForTrainedStep,
  watchSession,
} from '../store/selectors.ts';
import { setTrainingActiveURL } from '../store/slices/recording-state/actions.ts';
import { cancelSelection, completeSelection } from '../store/slices/selections.ts';
import { ROOT_FRAME } from '../store/slices/training-context.ts';
import { dispatch, getState } from '../store/store.ts';
import { passOpeningSteps } from './opening-steps.ts';
import { placeFlowItem } from './record-flow-item.ts';
import { runNewStep } from './run-new-step.ts';
import { recordWithContextSwitchSupport } from './switch-steps.ts';
import { endOfUpload, isUploadUnderWay, trainUploadStep } from './upload-step.ts';

/** Page addresses and window sizes belong to the whole tab: frames have nothing to tell of them. */
const ofRootFramesOnly: readonly unknown[] = ['url', 'viewport'];

/** The road from something that happened, or that a form has built, to a step. */
export const recordTrainedStep: RecordTrainedStep = async (
  event,
  context = activePage(),
  index,
  force = false,
  replayAfter = true,
) => {
  if (!force) {
    if (!shouldListenForTrainedStep(getState())) return;
    if (!isRootFrameId(context.frameId) && ofRootFramesOnly.includes(event.listener)) return;
  }
  reportBrokenPath(event);
  if (isOurOwnElement(event)) return;
  const isSessionOpen = watchSession(getState);
  while (isUploadUnderWay()) await endOfUpload();
  if (!isSessionOpen()) return;

  const item: FlowItem = { ...event, eventContext: context };
  // Without playback the cursor goes past a new step; a step that runs next has to lie at the cursor.
  const isToRun = !index && force && replayAfter;
  if (index) dispatch(placeFlowItem(item, index));
  else {
    const record = recorders[item.listener ?? ''] ?? recordInContext;
    record({ item, context, noPlayback: !isToRun, force });
  }

  try {
    if (isToRun && !isEditingInApp(getState())) await runNewStep();
  } finally {
    dispatch(completeSelection());
  }
};

/** Where an event without a context of its own belongs. */
function activePage(): EventContext {
  return {
    frameId: ROOT_FRAME,
    tabId: trainingContext.getActiveTab() ?? trainingContext.getCurrentTab(),
    windowId: trainingContext.getActiveWindowId(),
  };
}

function reportBrokenPath({ elementSelectors, listener }: FlowItem): void {
  const selector = getTargetSelector(elementSelectors);
  if (!selector?.xpath?.includes('document-fragment')) return;
  RollbarUtil.error('document-fragment in xpath for element', undefined, {
    tagName: selector.tag_name,
    listener,
  });
}

const isOurOwnElement = ({ className, elementId }: FlowItem): boolean =>
  (typeof className === 'string' && className.includes(VORN_IGNORE_ELEMENT_CLASS)) ||
  (elementId !== undefined && VORN_INSERTED_ELEMENTS.includes(elementId));

interface Recording {
  item: FlowItem;
  context: EventContext;
  noPlayback: boolean;
  force: boolean;
}

/** Forms also make steps that need no page, such as a wait. */
function goToPageOf({ item, force }: Recording): void {
  const isOnScreen = fieldsOf(item.vornStep).find !== undefined;
  const isPicked = item.findDescriptor !== undefined && 'selector' in item.findDescriptor;
  const isInPage = !force || isOnScreen || item.elementSelectors !== undefined || isPicked;
  dispatch(passOpeningSteps(isInPage));
}

function recordInContext(recording: Recording): void {
  goToPageOf(recording);
  const { item, context, noPlayback } = recording;
  // A device has one screen, and no tabs that a test would have to go to.
  const isOnDevice = isMobileTrainingSession(getState());
  dispatch(
    isOnDevice
      ? placeFlowItem(item, undefined, noPlayback)
      : recordWithContextSwitchSupport(item, context, noPlayback),
  );
}

/** Listeners that need more than a step. */
const recorders: Record<string, (recording: Recording) => void> = {
  url: recordAddress,
  'mouse-select': recording => {
    dispatch(cancelSelection());
    recordInContext(recording);
  },
  // Pointers move all the time: only those that the user asked for count, and those that choose what is pressed next.
  hover: recording => {
    const { findDescriptor, isNeeded } = recording.item;
    if (isCapturingHovers(getState()) || findDescriptor || isNeeded) recordInContext(recording);
  },
  'set-files': recording => {
    if (recording.force) recordInContext(recording);
    else {
      goToPageOf(recording);
      void trainUploadStep(recording.item, recording.context, recording.noPlayback);
    }
  },
};

/** The start address of a session is a variable, so that the test can run elsewhere. */
function recordAddress(recording: Recording): void {
  const { item, context } = recording;
  const { activeURL } = getPresentRecordingState(getState());
  const hasBegun = getRecordedSteps(getState()).some(({ stepType }) => stepType !== StepType.VIEWPORT);
  // A page that comes before the steps of the opened test takes it for an empty one.
  if (item.url && hasBegun) return;
  if (item.url && item.url !== activeURL && isRootFrameId(context.frameId)) {
    goToPageOf(recording);
    const variable = { name: 'web.defaults.url', humanizedName: 'app.url', value: item.url };
    dispatch(placeFlowItem({ listener: 'url', variable }));
    dispatch(setTrainingActiveURL(item.url));
    return;
  }
  if (item.variable?.value) dispatch(setTrainingActiveURL(String(item.variable.value)));
  recordInContext(recording);
}
