import { dispatch } from '../../store/store.ts';
import { resetRecording, setRecordingBeforeAction } from '../recording-toggle.ts';
import { trainingContext } from '../training-context.ts';
import { collaborator } from './collaborators.ts';

/** Carries out the step just recorded, which lies at the cursor. What the page does meanwhile is no new step. */
export async function runNewStep(): Promise<void> {
  const run = collaborator('runToNextVisibleStep');
  try {
    await dispatch(setRecordingBeforeAction(run, false)(trainingContext));
  } finally {
    dispatch(resetRecording());
  }
}
