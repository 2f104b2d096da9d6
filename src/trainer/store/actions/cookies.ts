/*
 * Thunks that take the trainer window to and from the cookie forms and turn what they hold into
 * recorded steps. Saving a set, remove or clear step goes through one shared routine: it records
 * the item, waits, and then returns to the step list with a tracked action. Opening and cancelling
 * record nothing; they only navigate and report to the analytics.
 */
import type { FlowItem, StepCookie, StepIndex } from '../../../model/steps/index.ts';
import type { Thunk } from '../action.ts';
import { getRemoveCookieCreationPath, getSetCookieCreationPath } from '../navigation.ts';
import { leaveForm, openForm, recordAndRun, tracked } from './forms.ts';

export const insertSetCookieStep = (): Thunk =>
  openForm(getSetCookieCreationPath(), tracked('ADD_SET_COOKIE_STEP', 'Razarevo Set Cookie Step Added'));
export const insertRemoveCookieStep = (): Thunk =>
  openForm(
    getRemoveCookieCreationPath(),
    tracked('ADD_REMOVE_COOKIE_STEP', 'Razarevo Remove Cookie Step Added'),
  );

const saveStep =
  (item: FlowItem, index: StepIndex | undefined, type: string, event: string): Thunk<Promise<void>> =>
  async dispatch => {
    // With an index such as [2] the step there is recorded again; without one, as for clearing
    // cookies, the item goes in as a new step that also acts on the page at once. The wait
    // matters: if recording rejects, the next line is not reached, so the form stays open and no
    // saved event is sent.
    await dispatch(recordAndRun(item, index));
    dispatch(leaveForm(tracked(type, event)));
  };

export const saveSetCookieStep = (cookie: StepCookie, index?: StepIndex) =>
  saveStep(
    { action: 'set-cookie', listener: 'set-cookie', cookie },
    index,
    'SAVE_SET_COOKIE_STEP',
    'Razarevo Set Cookie Step Saved',
  );
export const saveRemoveCookieStep = (cookie: { name: string }, index?: StepIndex) =>
  saveStep(
    { action: 'remove-cookie', listener: 'remove-cookie', cookie },
    index,
    'SAVE_REMOVE_COOKIE_STEP',
    'Razarevo Remove Cookie Step Saved',
  );
/** All cookies of the page; there is nothing to choose. */
export const saveClearCookiesStep = () =>
  saveStep(
    { action: 'clear-cookies', listener: 'clear-cookies' },
    undefined,
    'SAVE_CLEAR_COOKIES_STEP',
    'Razarevo Clear Cookies Step Saved',
  );

export const cancelSetCookieStep = (): Thunk =>
  leaveForm(tracked('CANCEL_SET_COOKIE_STEP', 'Razarevo Set Cookie Step Cancelled'));
export const cancelRemoveCookieStep = (): Thunk =>
  leaveForm(tracked('CANCEL_REMOVE_COOKIE_STEP', 'Razarevo Remove Cookie Step Cancelled'));
