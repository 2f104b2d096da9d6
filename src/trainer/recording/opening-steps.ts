import { StepType, type TrainerStep } from '../../model/steps/index.ts';
import { isVornStepAdapter, PrepareSessionStep } from '../../model/steps/script/index.ts';
import { setStepCursor } from '../replay/cursor.ts';
import type { Thunk } from '../store/action.ts';
import { getFlowSteps, getNextStepIndex, getPresentRecordingState } from '../store/selectors.ts';

/** Opens the page, or on a device the app. */
const isOpening = (step: TrainerStep | undefined): boolean =>
  step?.stepType === StepType.VISIT_URL ||
  (isVornStepAdapter(step) && step.vornStep instanceof PrepareSessionStep);

/**
 * A test that is opened has its cursor at the start, while the browser or the device shows its first page already. What
 * somebody does there can only come after the step that opens that page. What needs no page may come before it, where
 * somebody has put the cursor there.
 */
export const passOpeningSteps =
  (needsPage: boolean): Thunk =>
  (dispatch, getState) => {
    if (!needsPage && !getPresentRecordingState(getState()).isCursorAsOpened) return;
    const [position = 0, ...inFlow] = getNextStepIndex(getState());
    const { steps } = getFlowSteps(getState());
    const first = steps.findIndex(({ stepType }) => stepType !== StepType.VIEWPORT);
    if (isOpening(steps[first]) && position <= first && !inFlow.length)
      dispatch(setStepCursor({ stepIndex: [first + 1] }));
  };
