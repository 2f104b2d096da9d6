import type { Thunk } from '../action.ts';
import { startStepGeneration } from '../requests/ai.ts';
import { startTestGeneration } from '../slices/test-generation.ts';
import { leaveForm, tracked } from './forms.ts';

/** The steps come into the list as soon as the service has written them; a bar below it says how that goes. */
export const writeStepsFor =
  (testIntent: string): Thunk =>
  dispatch => {
    dispatch(startTestGeneration({ testIntent }));
    void dispatch(startStepGeneration());
    dispatch(leaveForm(tracked('GENERATE_STEPS', 'Razarevo Step Generation Started')));
  };

export const cancelGeneratedSteps = (): Thunk =>
  leaveForm(tracked('CANCEL_GENERATED_STEPS', 'Razarevo Step Generation Cancelled'));
