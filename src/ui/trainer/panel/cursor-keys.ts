import { getLastStepForIndex, isStepWithReusableFlow, type StepIndex } from '../../../model/steps/index.ts';
import type { StoreAction, Thunk } from '../../../trainer/store/action.ts';
import {
  trackArrowDown,
  trackArrowLeft,
  trackArrowRight,
  trackArrowUp,
} from '../../../trainer/store/actions/step-list.ts';
import { goToStep } from '../../../trainer/store/requests/replay.ts';
import { getPresentRecordingState } from '../../../trainer/store/selectors.ts';
import { toggleFlow } from '../../../trainer/store/slices/recording-state/actions.ts';
import {
  decrementStepIndex,
  incrementStepIndex,
} from '../../../trainer/store/slices/recording-state/positions.ts';
import type { RecordingState } from '../../../trainer/store/slices/recording-state.ts';

type Neighbour = (state: RecordingState, index: StepIndex) => StepIndex;

const moveCursor =
  (next: Neighbour, track: (index: StepIndex) => StoreAction): Thunk =>
  (dispatch, getState) => {
    const state = getPresentRecordingState(getState());
    const index = next(state, state.nextStepIndex);
    dispatch(goToStep(index, true));
    dispatch(track(index));
  };

/** From inside a flow, its own flow collapses. */
const foldFlow =
  (collapsed: boolean, track: () => StoreAction): Thunk =>
  (dispatch, getState) => {
    const { flowSteps, nextStepIndex } = getPresentRecordingState(getState());
    const isInside = collapsed && nextStepIndex.length > 1;
    const flow = isInside ? nextStepIndex.slice(0, -1) : nextStepIndex;
    if (isStepWithReusableFlow(getLastStepForIndex(flowSteps, flow))) dispatch(toggleFlow(flow, collapsed));
    dispatch(track());
  };

/** What the arrow keys do to the cursor of the step list. */
export const cursorKeys: Readonly<Record<string, () => Thunk>> = {
  ArrowUp: () => moveCursor(decrementStepIndex, trackArrowUp),
  ArrowDown: () => moveCursor(incrementStepIndex, trackArrowDown),
  ArrowLeft: () => foldFlow(true, trackArrowLeft),
  ArrowRight: () => foldFlow(false, trackArrowRight),
};
