import { indexEqual, type StepIndex } from '../../model/steps/index.ts';
import { trainerPorts } from '../host/ports.ts';
import { trainingContext } from '../host/training-context.ts';
import { tryNextStep } from '../replay/commands.ts';
import { setStepCursor } from '../replay/cursor.ts';
import { unlessRunning } from '../replay/requests.ts';
import type { Thunk } from '../store/action.ts';
import { answer } from '../store/background-requests.ts';
import { playNewStep } from '../store/requests/replay.ts';
import { getNextStepIndex } from '../store/selectors.ts';
import { SelectionPhase } from '../store/slices/selections.ts';
import { dispatch, getState } from '../store/store.ts';
import { resetRecording, setRecordingBeforeAction } from './recording-toggle.ts';

/** Carries out the step just recorded, which lies at the cursor. What the page does meanwhile is no new step. */
export async function runNewStep(): Promise<void> {
  try {
    await dispatch(setRecordingBeforeAction(tryNextStep, false)(trainingContext));
  } finally {
    // The page has had the keyboard for the step. What the user presses next is meant for the trainer, and no step.
    if (getState().selections.phase !== SelectionPhase.SKIP_FORM) trainerPorts().trainerWindow.focus();
    dispatch(resetRecording());
  }
}

const runAtItsPlace =
  ({ stepIndex }: { stepIndex: StepIndex }): Thunk<Promise<void>> =>
  async (_, getState) => {
    if (!indexEqual(getNextStepIndex(getState()), stepIndex)) dispatch(setStepCursor({ stepIndex }));
    await runNewStep();
  };

export const answerNewSteps = (): void => answer(playNewStep, unlessRunning(runAtItsPlace));
