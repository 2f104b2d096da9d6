import type { StepIndex } from '../../../model/steps/index.ts';
import type { ViewportSize } from '../../../model/steps/script/index.ts';
import type { Thunk } from '../action.ts';
import { leaveForm, recordAndRun, tracked } from './forms.ts';

export const saveViewportStep =
  (size: ViewportSize, stepIndex?: StepIndex): Thunk<Promise<void>> =>
  async dispatch => {
    await dispatch(recordAndRun({ action: 'viewport', listener: 'viewport', size }, stepIndex));
    dispatch(leaveForm(tracked('SAVE_VIEWPORT', 'Razarevo Viewport Step Saved')));
  };

export const cancelViewportStep = (): Thunk =>
  leaveForm(tracked('CANCEL_VIEWPORT', 'Razarevo Viewport Step Cancelled'));
