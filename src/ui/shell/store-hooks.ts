import { useMemo } from 'react';
import { SAVE_AND_CLOSE, SAVE_AND_CONTINUE } from '../../trainer/store/requests/saving.ts';
import {
  getActiveRecording,
  getNextStepIndex,
  getTrainingSessionState,
  getTrainingTestType,
  isEditingInApp,
} from '../../trainer/store/selectors.ts';
import { readConfigurationOptions } from '../../trainer/store/variables/session-configuration.ts';
import { useAppSelector } from './use-store.ts';

export { useAppDispatch, useAppSelector } from './use-store.ts';

const useTrainingSessionState = () => useAppSelector(getTrainingSessionState);
/** For forms that hosts add. */
export const useTrainingSession = useTrainingSessionState;
export const useTrainingSessionTestType = () => useAppSelector(getTrainingTestType);
/** For forms that hosts add. */
export const useTrainingSessionCredentials = () => useAppSelector(getTrainingSessionState).credentials;
/** What the service has to choose a session's configuration from. */
export function useTrainingSessionConfigOptions() {
  const session = useTrainingSessionState();
  return useMemo(() => readConfigurationOptions(session), [session]);
}
export const useIsEditInApp = () => useAppSelector(isEditingInApp);
/** What somebody does in the page becomes steps. */
export const useIsRecordingSteps = () =>
  useAppSelector(state => getActiveRecording(state) && !isEditingInApp(state));
export const useNextStepIndex = () => useAppSelector(getNextStepIndex);

// The guided tour of a new user
export const useIsWalkthroughInProgress = () => useAppSelector(state => state.walkthrough.isInProgress);
const actionsThatSave: readonly unknown[] = [SAVE_AND_CONTINUE, SAVE_AND_CLOSE];
/** The tour saves the test when it ends: nobody has to press "Save", and who does must not save it twice. */
export const useWalkthroughShouldHandleSave = () =>
  useAppSelector(
    ({ walkthrough: { isInProgress, config } }) =>
      isInProgress && actionsThatSave.includes(config?.completionAction),
  );
/** Closing in the middle of a tour has a place of its own. */
export const useWalkthroughOnlyShowSaveButton = useIsWalkthroughInProgress;
export const useActiveWalkthroughContext = () => useAppSelector(state => state.walkthrough.activeContext);
export const useIsWalkthroughTransitioning = () =>
  useAppSelector(state => state.walkthrough.isTransitioning ?? false);
export const useIsWalkthroughReplaying = () =>
  useAppSelector(state => state.walkthrough.isReplaying ?? false);
