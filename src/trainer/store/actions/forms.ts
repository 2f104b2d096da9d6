import type { FlowItem, StepIndex } from '../../../model/steps/index.ts';
import { type StoreAction, segmentEventPayload, type Thunk } from '../action.ts';
import { getRootPath, trainerNavigation } from '../navigation.ts';
import { recordFlowItem, recordNewStep } from '../requests/recording.ts';

export const tracked = (type: string, event: string, properties?: Record<string, unknown>): StoreAction => ({
  type,
  meta: segmentEventPayload(event, properties),
});

/** The trainer window goes to a form, and the analytics hear why. */
export const openForm =
  (path: string, action: StoreAction): Thunk =>
  dispatch => {
    dispatch(trainerNavigation(path));
    dispatch(action);
  };

/** Back to the step list. */
export const leaveForm = (action: StoreAction): Thunk => openForm(getRootPath(), action);

/** Records what a form has made; without an index the step is new. The form stays until the step stands. */
export const saveForm =
  (item: FlowItem, stepIndex: StepIndex | undefined, action: StoreAction): Thunk<Promise<void>> =>
  async dispatch => {
    await dispatch(recordFlowItem(item, stepIndex));
    dispatch(leaveForm(action));
  };

/** A step that acts on the page: a new one does so at once, since the steps after it begin where it leads. */
export const recordAndRun = (item: FlowItem, stepIndex: StepIndex | undefined) =>
  stepIndex ? recordFlowItem(item, stepIndex) : recordNewStep(item);
