import type { StepIndex } from '../../../model/steps/index.ts';
import type { StoreAction, Thunk } from '../action.ts';
import { getAccessibilityCheckCreationPath, getRootPath, trainerNavigation } from '../navigation.ts';
import { SET_ACCESSIBILITY_RESULT } from '../slices/output.ts';
import { leaveForm, openForm, recordAndRun, tracked } from './forms.ts';

const AccessibilityTypeNames = {
  SET_ACCESSIBILITY_RESULT,
  CLEAR_ACCESSIBILITY_RESULTS: 'CLEAR_ACCESSIBILITY_RESULTS',
  SET_ACCESSIBILITY_RESULT_LOG_LINE: 'SET_ACCESSIBILITY_RESULT_LOG_LINE',
} as const;
const Type = AccessibilityTypeNames;

/** The report of one check; `timestamp` in milliseconds since the epoch. */
export const setAccessibilityResults = (id: string, results: unknown, runId: string, timestamp: number) => ({
  type: Type.SET_ACCESSIBILITY_RESULT,
  id,
  results,
  runId,
  timestamp,
});

/** For hosts that show the reports themselves, like the next one. */
export const clearAccessibilityResults = (): StoreAction => ({ type: Type.CLEAR_ACCESSIBILITY_RESULTS });

export const setAccessibilityResultLogLineAction = (
  id: string,
  runId: string,
  timestamp: number,
): StoreAction => ({
  type: Type.SET_ACCESSIBILITY_RESULT_LOG_LINE,
  id,
  runId,
  timestamp,
  resultsPath: 'accessibility/:testId/:reportId',
});

export const addAccessibilityCheckStep = (): Thunk =>
  openForm(
    getAccessibilityCheckCreationPath(),
    tracked('ADD_ACCESSIBILITY_CHECK_STEP', 'Razarevo Accessibility Check Step Added'),
  );

/** What the form gives: the check's settings, and the element to check when it is not the whole page. */
export const saveAccessibilityCheckStep =
  (checkConfig: object, index?: StepIndex): Thunk<Promise<void>> =>
  async dispatch => {
    const item = { action: 'accessibility-check', listener: 'accessibility-check', ...checkConfig };
    await dispatch(recordAndRun(item, index));
    dispatch(trainerNavigation(getRootPath()));
  };

export const cancelAccessibilityCheckStep = (): Thunk =>
  leaveForm(tracked('CANCEL_ACCESSIBILITY_CHECK_STEP', 'Razarevo Accessibility Check Step Cancelled'));
