/*
 * Opens, saves and leaves the form of an echo step. Opening and cancelling are a navigation plus a
 * tracked action; saving records the message first and then leaves in the same way.
 */
import type { EchoStep, StepIndex } from '../../../model/steps/index.ts';
import type { Thunk } from '../action.ts';
import { getEchoCreationPath, getEchoEditPath } from '../navigation.ts';
import { recordFlowItem } from '../requests/recording.ts';
import { leaveForm, openForm, tracked } from './forms.ts';

export const addEchoStep = (): Thunk =>
  openForm(getEchoCreationPath(), tracked('ADD_ECHO', 'Razarevo Echo Step Added'));

/** For hosts that list the steps themselves. */
export const editEchoStep = (index: StepIndex): Thunk =>
  openForm(getEchoEditPath(index), tracked('EDIT_ECHO', 'Razarevo Echo Step Edited'));

/** Without an index the step is new. */
export const saveEchoStep =
  ({ message }: Pick<EchoStep, 'message'>, index?: StepIndex): Thunk<Promise<void>> =>
  async dispatch => {
    // Recorded directly and not through recordAndRun, so a new echo step takes the same route as
    // an edited one. The form is left only once this has resolved.
    await dispatch(recordFlowItem({ action: 'echo', listener: 'echo', message }, index));
    dispatch(leaveForm(tracked('SAVE_ECHO', 'Razarevo Echo Step Saved')));
  };

export const cancelEchoStep = (): Thunk => leaveForm(tracked('CANCEL_ECHO', 'Razarevo Echo Step Cancelled'));
