import { isConfigured, isRepeatedElementDetected, isSameTarget } from '../../../find/selectors/index.ts';
import {
  type FlowItem,
  getStepTypeToListener,
  isCustomFind,
  type StepIndex,
  type TrainerStep,
} from '../../../model/steps/index.ts';
import { type StoreAction, type Thunk, trackSegmentEvent } from '../action.ts';
import {
  getCustomFindCreationPath,
  getCustomFindEditPath,
  getFindCriteriaEditPath,
  getRootPath,
  trainerNavigation,
} from '../navigation.ts';
import { recordFlowItem, recordNewStep } from '../requests/recording.ts';
import { cancelConditionalStep } from '../slices/recording-state/conditionals.ts';
import { cancelSelection, setSelectionTargetBackground } from '../slices/selections.ts';
import { leaveForm, openForm, tracked } from './forms.ts';
import { getStepEditPath } from './step-paths.ts';

/** The user writes the query that finds the element. */
export const addFindStep = (): Thunk =>
  openForm(getCustomFindCreationPath(), tracked('ADD_FIND_STEP', 'Razarevo Custom Find Step Added'));

const editCustomFindStep =
  (stepIndex: StepIndex, step: TrainerStep & { findDescriptor?: unknown }): Thunk =>
  dispatch => {
    const listener = getStepTypeToListener(step.stepType);
    if (!listener) return;
    dispatch(setSelectionTargetBackground({ listener, findDescriptor: step.findDescriptor }));
    dispatch(
      openForm(getCustomFindEditPath(stepIndex), trackSegmentEvent('Razarevo Custom Find Step Edited')),
    );
  };

/** Opens the form in which the step's element can be picked again. */
export const editFindStep =
  (stepIndex: StepIndex, step: TrainerStep): Thunk =>
  dispatch => {
    if (isCustomFind(step)) dispatch(editCustomFindStep(stepIndex, step));
    else {
      const path = getStepEditPath(step, stepIndex);
      // What was picked for another form must not end up in this step.
      dispatch(cancelSelection());
      dispatch(openForm(path, tracked('EDIT_FIND_STEP', 'Razarevo Find Step Edited')));
    }
  };

/** The quick edit: how the step finds its element, without the page at hand. */
export const openFindCriteriaForm = (stepIndex: StepIndex): StoreAction =>
  trainerNavigation(getFindCriteriaEditPath(stepIndex));

export const cancelFindOneStep = (): Thunk => dispatch => {
  dispatch(leaveForm(tracked('CANCEL_FIND_STEP', 'Razarevo Find Step Cancelled')));
  dispatch(cancelSelection());
  dispatch(cancelConditionalStep());
};

type StepWithFind = Pick<FlowItem, 'findDescriptor' | 'findOptions'>;

/** Saves a step whose element, or the way to it, has been edited. */
export const saveFindOneStep =
  (
    step: StepWithFind & object,
    stepIndex: StepIndex | undefined,
    previous: StepWithFind | undefined,
    formName: string,
  ): Thunk<Promise<void>> =>
  async dispatch => {
    await dispatch(recordFlowItem(asPlainData(step), stepIndex, true));
    dispatch(leaveSavedFind(step, previous, formName));
  };

/** A new step on an element that the user has described acts at once: the steps after it begin where it leads. */
export const saveNewFindStep =
  (step: StepWithFind & object, formName: string): Thunk<Promise<void>> =>
  async dispatch => {
    await dispatch(recordNewStep(asPlainData(step)));
    dispatch(leaveSavedFind(step, undefined, formName));
  };

const leaveSavedFind =
  (step: StepWithFind, previous: StepWithFind | undefined, formName: string): Thunk =>
  dispatch => {
    dispatch(trainerNavigation(getRootPath()));
    dispatch(cancelSelection());
    dispatch(
      trackSegmentEvent('Razarevo Find Step Saved', {
        formName,
        isSameElement: isSameTarget(previous?.findDescriptor, step.findDescriptor),
        repeatedElementDetectedBefore: isRepeatedElementDetected(previous?.findOptions),
        repeatedElementDetectedAfter: isRepeatedElementDetected(step.findOptions),
        configuredBefore: isConfigured(previous?.findDescriptor),
        configuredAfter: isConfigured(step.findDescriptor),
      }),
    );
  };

/** Deletes the step's own functions, which no other process could be sent. */
export function asPlainData<Step extends object>(step: Step): Step {
  for (const [name, value] of Object.entries(step)) {
    if (typeof value === 'function') delete (step as Record<string, unknown>)[name];
  }
  return step;
}
