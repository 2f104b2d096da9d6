import { AssertStepTypes, type StepIndex } from '../../../model/steps/index.ts';
import { OnFailure } from '../../../model/steps/script/index.ts';
import type { Thunk } from '../action.ts';
import { getRootPath, trainerNavigation } from '../navigation.ts';
import { recordSelection } from '../requests/recording.ts';
import { cancelSelection, type SelectionTarget } from '../slices/selections.ts';
import type { ConfiguredFind } from './find-configuration.ts';
import { leaveForm, saveForm, tracked } from './forms.ts';

export const saveWaitStep = (waitTimeMilliSeconds: number, stepIndex?: StepIndex): Thunk<Promise<void>> =>
  saveForm(
    { action: 'wait', listener: 'wait', waitTimeMilliSeconds },
    stepIndex,
    tracked('SAVE_WAIT', 'Razarevo Wait Step Saved'),
  );

export const cancelWaitStep = (): Thunk => leaveForm(tracked('CANCEL_WAIT', 'Razarevo Wait Step Cancelled'));

/** The test goes on as soon as the element is there, which is checked at once. */
export const saveWaitUntilStep =
  (target: SelectionTarget, find: ConfiguredFind): Thunk<Promise<void>> =>
  async dispatch => {
    const assertion = {
      assertionType: AssertStepTypes.PRESENT,
      assertionTarget: 'element',
      onFailure: OnFailure.FailImmediately,
      elementScreenshot: false,
    };
    await dispatch(recordSelection({ target: { ...target, ...find }, selectionParameters: { assertion } }));
    dispatch(trainerNavigation(getRootPath()));
    dispatch(tracked('SAVE_WAIT_UNTIL', 'Razarevo Wait Until Step Saved'));
  };

export const cancelWaitUntilStep = (): Thunk => dispatch => {
  dispatch(leaveForm(tracked('CANCEL_WAIT_UNTIL', 'Razarevo Wait Until Step Cancelled')));
  dispatch(cancelSelection());
};
