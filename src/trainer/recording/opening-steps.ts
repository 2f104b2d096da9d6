/*
 * Moves the cursor, ahead of placing a new step, to where that step belongs, and dispatches
 * nothing if it already lies there.
 */
import { setStepCursor } from '../replay/cursor.ts';
import type { Thunk } from '../store/action.ts';
import { positionOfNewStep } from '../store/opening-steps.ts';
import { getNextStepIndex } from '../store/selectors.ts';

export const passOpeningSteps =
  (needsPage: boolean): Thunk =>
  (dispatch, getState) => {
    const stepIndex = positionOfNewStep(getState(), needsPage);
    if (stepIndex !== getNextStepIndex(getState())) dispatch(setStepCursor({ stepIndex }));
  };
