/*
 * Saves or cancels the form of a key press step, and in both cases drops the selected element
 * afterwards. Saving merges the keys and the picked target into one item and leaves the recording
 * and the way back to saveForm.
 */
import type { StepIndex } from '../../../model/steps/index.ts';
import type { KeyPress } from '../../../model/steps/script/index.ts';
import type { Thunk } from '../action.ts';
import { cancelSelection, type SelectionTarget } from '../slices/selections.ts';
import { leaveForm, saveForm, tracked } from './forms.ts';

export const saveKeyPressStep =
  (
    keyInfoArray: KeyPress[],
    target: Pick<SelectionTarget, 'findDescriptor' | 'findOptions' | 'selectorSearchResult'>,
    stepIndex: StepIndex,
  ): Thunk<Promise<void>> =>
  async dispatch => {
    // The target is spread last, so a field in it would win over one of the same name before it.
    const item = { action: 'keypress', listener: 'keypress', keyInfoArray, ...target };
    // The selection is cleared only after this resolves; if recording fails, both the form and the
    // picked element remain.
    await dispatch(saveForm(item, stepIndex, tracked('SAVE_KEYPRESS', 'Razarevo Keypress Step Saved')));
    dispatch(cancelSelection());
  };

export const cancelKeyPressStep = (): Thunk => dispatch => {
  dispatch(leaveForm(tracked('CANCEL_KEYPRESS', 'Razarevo Keypress Step Cancelled')));
  dispatch(cancelSelection());
};
