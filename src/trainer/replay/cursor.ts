import { STARTING_TAB_SELECTOR } from '../../find/selectors/index.ts';
import { RollbarUtil, type TabSelector } from '../../model/page/index.ts';
import {
  getFlattenedSteps,
  getPriorSwitchContextStep,
  indexEqual,
  indexLessThan,
  isSwitchContextToStep,
  type StepIndex,
  type SwitchContextToStep,
} from '../../model/steps/index.ts';
import type { TrainingContext } from '../host/training-context.ts';
import type { Thunk } from '../store/action.ts';
import type { CursorRequest } from '../store/requests/replay.ts';
import { getFlowSteps, getNextStepIndex } from '../store/selectors.ts';
import { RecordingActionTypes } from '../store/slices/recording-state/actions.ts';
import type { RootState } from '../store/state.ts';
import { refreshFlowParameters } from '../variables/flow-parameters.ts';
import { forgetIterationsLeft } from './counted-iterations.ts';
import { forgetLastConditions } from './judged-conditions.ts';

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
    if (!isActiveReplay) {
      dispatch(forgetIterationsLeft(stepIndex));
      forgetLastConditions();
    }
    if (!indexEqual(flowOf(before), flowOf(stepIndex))) dispatch(refreshFlowParameters(stepIndex));
  };

/** The same, and with a context the test browser's current tab and frame become those of the steps there. */
export const leadToStep =
  (request: CursorRequest, context?: TrainingContext): Thunk =>
  dispatch => {
    dispatch(setStepCursor(request));
    if (context) dispatch(setTrainingContext(request, context));
  };

/** The steps that have led to the tab and the frame in which the position lies, those inside of flows too. */
export function getSwitchesBefore(state: RootState, position: StepIndex) {
  const steps = getFlattenedSteps(getFlowSteps(state), step => !step.disabled)
    .filter(({ index }) => indexLessThan(index, position))
    .map(({ step }) => step);
  const lastSwitchTo = (kind: 'tab' | 'frame') => {
    const step = getPriorSwitchContextStep(steps, 0, steps.length, kind);
    return isSwitchContextToStep(step) ? step : undefined;
  };
  return { tab: lastSwitchTo('tab'), frame: lastSwitchTo('frame') };
}

/** The tab that a switch leads to; without one it is the tab in which the test begins. */
export function tabOfSwitch(step: SwitchContextToStep | undefined): TabSelector {
  const find = step?.findDescriptor;
  const known = find && 'foundTabSelectors' in find ? find.foundTabSelectors : undefined;
  return known ?? { uuid: STARTING_TAB_SELECTOR };
}

export const setTrainingContext =
  ({ stepIndex }: CursorRequest, context: TrainingContext): Thunk =>
  (_, getState) => {
    const switches = getSwitchesBefore(getState(), stepIndex);
    context.setCurrentTabBySelector(tabOfSwitch(switches.tab));

    const frame = switches.frame?.getTargetElementSelector();
    if (frame) {
      context
        .setFrameIdBySelector(frame)
        .catch(error => RollbarUtil.error('The frame of the cursor could not be made current', error));
    } else context.setCurrentFrameToRoot();
  };
