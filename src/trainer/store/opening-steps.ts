import { type StepIndex, StepType, type TrainerStep } from '../../model/steps/index.ts';
import { isVornStepAdapter, PrepareSessionStep } from '../../model/steps/script/index.ts';
import { getFlowSteps, getNextStepIndex, getPresentRecordingState } from './selectors.ts';
import type { RootState } from './state.ts';

/** Opens the page, or on a device the app. */
const isOpening = (step: TrainerStep | undefined): boolean =>
  step?.stepType === StepType.VISIT_URL ||
  (isVornStepAdapter(step) && step.vornStep instanceof PrepareSessionStep);

/**
 * Where a new step goes. A test that is opened has its cursor at the start, while the browser or the device shows its
 * first page already. What somebody does there can only come after the step that opens that page. What needs no page may
 * come before it, where somebody has put the cursor there.
 */
export function positionOfNewStep(state: RootState, needsPage: boolean): StepIndex {
  const cursor = getNextStepIndex(state);
  if (!needsPage && !getPresentRecordingState(state).isCursorAsOpened) return cursor;
  const [position = 0, ...inFlow] = cursor;
  const { steps } = getFlowSteps(state);
  const first = steps.findIndex(({ stepType }) => stepType !== StepType.VIEWPORT);
  return isOpening(steps[first]) && position <= first && !inFlow.length ? [first + 1] : cursor;
}
