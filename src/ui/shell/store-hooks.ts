import { useDispatch, useSelector } from 'react-redux';
import type { Dispatch } from '../../trainer/store/actions.ts';
import {
  getNextStepIndex,
  getTrainingSessionState,
  getTrainingTestType,
  isEditingInApp,
} from '../../trainer/store/selectors.ts';
import type { RootState } from '../../trainer/store/state.ts';

/** The window's mirror of the store; what is dispatched goes to the main process. */
export const useAppDispatch = useDispatch.withTypes<Dispatch>();
export const useAppSelector = useSelector.withTypes<RootState>();

export const useTrainingSessionState = () => useAppSelector(getTrainingSessionState);
export const useTrainingSession = useTrainingSessionState;
export const useTrainingSessionTestType = () => useAppSelector(getTrainingTestType);
export const useTrainingSessionCredentials = () => useAppSelector(getTrainingSessionState).credentials;
export const useIsEditInApp = () => useAppSelector(isEditingInApp);
export const useNextStepIndex = () => useAppSelector(getNextStepIndex);

// The guided tour of a new user
export const useIsWalkthroughInProgress = () => useAppSelector(state => state.walkthrough.isInProgress);
export const useWalkthroughPendoGuideId = () =>
  useAppSelector(state => state.walkthrough.config?.pendoGuideId);
/** What happens with the test is up to the tour, not to the person who presses "Save". */
export const useWalkthroughShouldHandleSave = () =>
  useAppSelector(({ walkthrough }) => walkthrough.isInProgress && !!walkthrough.config?.completionAction);
/** Closing in the middle of a tour has a place of its own. */
export const useWalkthroughOnlyShowSaveButton = useIsWalkthroughInProgress;
export const useActiveWalkthroughContext = () => useAppSelector(state => state.walkthrough.activeContext);
export const useIsWalkthroughTransitioning = () =>
  useAppSelector(state => state.walkthrough.isTransitioning ?? false);
export const useIsWalkthroughReplaying = () =>
  useAppSelector(state => state.walkthrough.isReplaying ?? false);
