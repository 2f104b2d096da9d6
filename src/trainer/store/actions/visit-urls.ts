import type { StepIndex, StepVariable } from '../../../model/steps/index.ts';
import type { Thunk } from '../action.ts';
import { leaveForm, recordAndRun, tracked } from './forms.ts';

/** An address that may refer to variables, or the variable that holds it. */
export type Destination = { url: string } | { variable: StepVariable };

export const saveVisitUrlStep =
  (destination: Destination, stepIndex?: StepIndex): Thunk<Promise<void>> =>
  async dispatch => {
    await dispatch(recordAndRun({ action: 'visit-url', listener: 'visit-url', ...destination }, stepIndex));
    dispatch(leaveForm(tracked('SAVE_VISIT_URL', 'Razarevo Visit URL Step Saved')));
  };

export const cancelVisitUrlStep = (): Thunk =>
  leaveForm(tracked('CANCEL_VISIT_URL', 'Razarevo Visit URL Step Cancelled'));
