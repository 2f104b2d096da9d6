import { STARTING_TAB_SELECTOR } from '../../find/selectors/index.ts';
import { RollbarUtil } from '../../model/page/index.ts';
import {
  getPriorSwitchContextStep,
  indexEqual,
  isSwitchContextToStep,
  type StepIndex,
} from '../../model/steps/index.ts';
import type { TrainingContext } from '../host/training-context.ts';
import type { Thunk } from '../store/action.ts';
import type { CursorRequest } from '../store/requests/replay.ts';
import { getNextStepIndex, getRecordedSteps } from '../store/selectors.ts';
import { RecordingActionTypes } from '../store/slices/recording-state/actions.ts';
import type { RootState } from '../store/state.ts';
import { refreshFlowParameters } from '../variables/flow-parameters.ts';

const flowOf = (index: StepIndex): StepIndex => index.slice(0, -1);

/** Moves the cursor. Entering another flow gives the flow's parameters their values. */
export const setStepCursor =
  ({ stepIndex, resetReplayResponse, resetIterationContexts, isActiveReplay }: CursorRequest): Thunk =>
  (dispatch, getState) => {
    const before = getNextStepIndex(getState());
    dispatch({
      type: RecordingActionTypes.GO_TO_STEP,
      stepIndex,
      resetReplayResponse,
      resetIterationContexts,
      isActiveReplay,
    });
    if (!indexEqual(flowOf(before), flowOf(stepIndex))) dispatch(refreshFlowParameters(stepIndex));
  };

/** The same, and with a context the test browser's current tab and frame become those of the steps there. */
export const leadToStep =
  (request: CursorRequest, context?: TrainingContext): Thunk =>
  dispatch => {
    dispatch(setStepCursor(request));
    if (context) dispatch(setTrainingContext(request, context));
  };

/** The steps of the test's own list that have led to the tab and the frame in which the position lies. */
export function getSwitchesBefore(state: RootState, [position = 0]: StepIndex) {
  const steps = getRecordedSteps(state);
  const lastSwitchTo = (kind: 'tab' | 'frame') => {
    const step = getPriorSwitchContextStep(steps, 0, position - 1, kind);
    return isSwitchContextToStep(step) ? step : undefined;
  };
  return { tab: lastSwitchTo('tab'), frame: lastSwitchTo('frame') };
}

export const setTrainingContext =
  ({ stepIndex }: CursorRequest, context: TrainingContext): Thunk =>
  (_, getState) => {
    const switches = getSwitchesBefore(getState(), stepIndex);
    const tab = switches.tab?.findDescriptor;
    const known = tab && 'foundTabSelectors' in tab ? tab.foundTabSelectors : undefined;
    context.setCurrentTabBySelector(known ?? { uuid: STARTING_TAB_SELECTOR });

    const frame = switches.frame?.getTargetElementSelector();
    if (frame) {
      context
        .setFrameIdBySelector(frame)
        .catch(error => RollbarUtil.error('The frame of the cursor could not be made current', error));
    } else context.setCurrentFrameToRoot();
  };
