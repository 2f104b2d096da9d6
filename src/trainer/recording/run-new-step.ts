import { trainingContext } from '../host/training-context.ts';
import { runToNextVisibleStep } from '../replay/commands.ts';
import { dispatch } from '../store/store.ts';
import { resetRecording, setRecordingBeforeAction } from './recording-toggle.ts';

/** Carries out the step just recorded, which lies at the cursor. What the page does meanwhile is no new step. */
export async function runNewStep(): Promise<void> {
  try {
    await dispatch(setRecordingBeforeAction(runToNextVisibleStep, false)(trainingContext));
  } finally {
    dispatch(resetRecording());
  }
}
