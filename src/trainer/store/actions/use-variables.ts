import type { Mailbox } from '../../../api/models/index.ts';
import { OverlayHighlightType } from '../../../mobile/shared/vocabulary.ts';
import type { StepIndex } from '../../../model/steps/index.ts';
import type { Thunk } from '../action.ts';
import { getRootPath, getUseVariablePath, trainerNavigation } from '../navigation.ts';
import { recordSelection, type SelectionParameters } from '../requests/recording.ts';
import { getTrainingTestType } from '../selectors.ts';
import {
  activateSelection,
  cancelSelection,
  type SelectionTarget,
  setSelectionTargetType,
} from '../slices/selections.ts';
import { leaveForm, openForm, recordAndRun, tracked } from './forms.ts';

/** A variable as it is put into a field or an address. */
export interface UsedVariable {
  name: string;
  humanizedName: string;
  value?: unknown;
  action?: 'insert';
}

export const addUseVariableStep = (): Thunk => dispatch => {
  dispatch(setSelectionTargetType(undefined));
  dispatch(
    openForm(getUseVariablePath(), tracked('ADD_USE_VARIABLE_STEP', 'Razarevo Use Variable Step Added')),
  );
};

/** The field that the value goes into. */
export const selectTargetElementForVariable =
  (highlightType: OverlayHighlightType = OverlayHighlightType.All): Thunk =>
  (dispatch, getState) => {
    dispatch(setSelectionTargetType('element'));
    dispatch(activateSelection(getTrainingTestType(getState()), 'select-target-for-variable', highlightType));
    const event = 'Razarevo Target Element for Variable Selected';
    dispatch(tracked('SELECT_TARGET_ELEMENT_FOR_VARIABLE', event));
  };

/** The value is an address to visit. */
export const selectTargetUrlForVariable = () => setSelectionTargetType('variable');

export const cancelUseVariableStep = (): Thunk => dispatch => {
  dispatch(leaveForm(tracked('CANCEL_USE_VARIABLE_STEP', 'Razarevo Use Variable Step Cancelled')));
  dispatch(cancelSelection());
  dispatch(setSelectionTargetType(undefined));
};

/** Typing it in makes the step. For that the trainer has to show its step list, where it records again. */
const insertIntoTarget =
  (target: SelectionTarget, selectionParameters: SelectionParameters, event: string): Thunk =>
  dispatch => {
    dispatch(trainerNavigation(getRootPath()));
    dispatch(setSelectionTargetType(undefined));
    dispatch(recordSelection({ target, selectionParameters }));
    dispatch(cancelSelection());
    dispatch(tracked('RECORD_INSERT_IN_VARIABLE_FLOW', event));
  };

export const recordInsertVariableFlow = (variable: UsedVariable, target: SelectionTarget): Thunk =>
  insertIntoTarget(
    target,
    { variable: { ...variable, action: 'insert' } },
    'Razarevo Insert Variable Flow Recorded',
  );

export const recordInsertPermanentAddressFlow = (
  mailbox: Mailbox & { email_address?: string },
  target: SelectionTarget,
): Thunk =>
  insertIntoTarget(
    target,
    { text: mailbox.email_address ?? '' },
    'Razarevo Insert Permanent Address Flow Recorded',
  );

export const recordVisitUrlInVariableFlow =
  ({ name, humanizedName, value }: UsedVariable, index?: StepIndex): Thunk<Promise<void>> =>
  async dispatch => {
    const variable = { name, humanizedName, value };
    await dispatch(recordAndRun({ action: 'visit-url', listener: 'url', variable }, index));
    dispatch(setSelectionTargetType(undefined));
    const event = 'Razarevo Visit URL In Variable Flow Recorded';
    dispatch(leaveForm(tracked('RECORD_VISIT_URL_IN_VARIABLE_FLOW', event)));
  };
