import { type StoreAction, segmentEventPayload, type Thunk } from '../action.ts';
import { getRootPath, trainerNavigation } from '../navigation.ts';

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
