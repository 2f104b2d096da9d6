import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import type { NavigationRequest } from '../../trainer/store/action.ts';
import { TrainerRootPathOption, updateTrainerRootPath } from '../../trainer/store/navigation.ts';
import {
  getTrainingTestType,
  isEditingInApp,
  isMobileTrainingSession,
} from '../../trainer/store/session-kind.ts';
import { mainTrainerUILoaded } from '../../trainer/store/slices/main-ui.ts';
import { NAVIGATION_REQUEST_MESSAGE } from '../../trainer/store/sync-channels.ts';
import { usePendo } from './guides/use-pendo.ts';
import { LoadingPlaceholder } from './loading-placeholder.tsx';
import { PathNotFound } from './path-not-found.tsx';
import { Screens } from './screens.tsx';
import { useAppDispatch, useAppSelector } from './use-store.ts';

/** Shows the screen that the window was opened for. */
export function Main() {
  const dispatch = useAppDispatch();
  const testType = useAppSelector(getTrainingTestType);
  const isEditInApp = useAppSelector(isEditingInApp);
  usePendo();

  useEffect(() => {
    dispatch(mainTrainerUILoaded());
  }, [dispatch]);

  useEffect(() => {
    const isMobile = isMobileTrainingSession(testType) && !isEditInApp;
    updateTrainerRootPath(isMobile ? TrainerRootPathOption.mobile : TrainerRootPathOption.browser);
  }, [testType, isEditInApp]);

  return (
    <>
      <NavigationListener />
      <Screens
        within="window"
        index={<LoadingPlaceholder />}
        notFound={<PathNotFound shouldDestroyWindow />}
      />
    </>
  );
}

/** Goes where the main process sends this window. */
function NavigationListener() {
  const navigate = useNavigate();
  useEffect(
    () =>
      window.desktopApi.on(
        NAVIGATION_REQUEST_MESSAGE,
        ({ path, search }: NavigationRequest) => void navigate({ pathname: path, search: search ?? '' }),
      ),
    [navigate],
  );
  return null;
}
