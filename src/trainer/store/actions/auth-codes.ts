/*
 * Opens, saves and cancels the form for a step that enters an auth code. Opening goes to the
 * form's route and, where one-time codes are in play, lets the user pick the field on the page.
 * Saving and cancelling both return to the root route and end that picking; only saving sends the
 * step to be recorded.
 */
import type { StepIndex } from '../../../model/steps/index.ts';
import type { Thunk } from '../action.ts';
import { request } from '../background-requests.ts';
import {
  getEnterAuthCodeCreationPath,
  getEnterAuthCodeEditPath,
  getRootPath,
  trainerNavigation,
} from '../navigation.ts';
import { getTrainingTestType, hasOneTimeCodes } from '../selectors.ts';
import { activateSelection, cancelSelection, type SelectionTarget } from '../slices/selections.ts';
import { tracked } from './forms.ts';

const ADD_ENTER_AUTH_CODE_STEP = 'ADD_ENTER_AUTH_CODE_STEP';
const EDIT_ENTER_AUTH_CODE_STEP = 'EDIT_ENTER_AUTH_CODE_STEP';
const CANCEL_ENTER_AUTH_CODE_STEP = 'CANCEL_ENTER_AUTH_CODE_STEP';

/** The code goes into the field at once, too. */
export const recordEnterAuthCode = request(
  'RECORD_ENTER_AUTH_CODE',
  (flowStepIndex: StepIndex | undefined, target: SelectionTarget) => ({ flowStepIndex, target }),
);

/**
 * The kind of test decides how picking is activated, so it is read from the state at the moment of
 * dispatch.
 */
const selectField = (): Thunk => (dispatch, getState) =>
  dispatch(activateSelection(getTrainingTestType(getState()), 'select-target-for-auth-code'));

/** Only credentials with one-time codes make it worth picking a field. */
export const addEnterAuthCodeStep =
  (selectTarget: boolean): Thunk =>
  dispatch => {
    dispatch(trainerNavigation(getEnterAuthCodeCreationPath()));
    // Here the caller decides about picking; when a step is edited, the state does.
    if (selectTarget === true) dispatch(selectField());
    dispatch(tracked(ADD_ENTER_AUTH_CODE_STEP, 'Enter auth code step added'));
  };

export const editEnterAuthCodeStep =
  (flowStepIndex: StepIndex): Thunk =>
  (dispatch, getState) => {
    dispatch(trainerNavigation(getEnterAuthCodeEditPath(flowStepIndex)));
    if (hasOneTimeCodes(getState())) dispatch(selectField());
    dispatch(tracked(EDIT_ENTER_AUTH_CODE_STEP, 'Enter auth code step edited'));
  };

export const saveEnterAuthStep =
  (flowStepIndex: StepIndex | undefined, target: SelectionTarget): Thunk =>
  dispatch => {
    dispatch(trainerNavigation(getRootPath()));
    // Ending the selection first does not lose the field: the target came in as an argument and is
    // not read from the store.
    dispatch(cancelSelection());
    dispatch(recordEnterAuthCode(flowStepIndex, target));
  };

export const cancelEnterAuthCodeStep = (): Thunk => dispatch => {
  dispatch(trainerNavigation(getRootPath()));
  dispatch(cancelSelection());
  dispatch(tracked(CANCEL_ENTER_AUTH_CODE_STEP, 'Enter auth code step cancelled'));
};
