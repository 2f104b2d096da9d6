import { StepType } from '../../model/steps/index.ts';
import { setStepCursor } from '../replay/cursor.ts';
import type { Thunk } from '../store/action.ts';
import { getFlowSteps, getNextStepIndex } from '../store/selectors.ts';

/**
 * A test that is opened has its cursor at the start, while the browser shows its first page already. What somebody does
 * there can only come after the step that opens that page.
 */
export const passOpeningSteps = (): Thunk => (dispatch, getState) => {
  const [position = 0, ...inFlow] = getNextStepIndex(getState());
  const { steps } = getFlowSteps(getState());
  const first = steps.findIndex(({ stepType }) => stepType !== StepType.VIEWPORT);
  const isOpenedThere = steps[first]?.stepType === StepType.VISIT_URL;
  if (isOpenedThere && position <= first && !inFlow.length)
    dispatch(setStepCursor({ stepIndex: [first + 1] }));
};
