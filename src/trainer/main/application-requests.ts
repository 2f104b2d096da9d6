/*
 * Connects requests that are dispatched as store actions with the work they ask for outside the
 * store: messages to the web application, reads from the service and a redraw of the overlays.
 * Each handler takes the action's payload and returns a thunk, and one function registers them
 * all. What the service returns comes back into the store through a receive action.
 */
import { TrainerMessageToUiAction } from '../../shell/channels/web-application.ts';
import { trainerPorts } from '../host/ports.ts';
import { trainingContext } from '../host/training-context.ts';
import type { Thunk } from '../store/action.ts';
import {
  type SavedTestNotice,
  sendUserToVornApp,
  triggerRefreshOfJourneyDataInVornAppAction,
} from '../store/actions/web-application.ts';
import { answer } from '../store/background-requests.ts';
import { mainTrainerUILoaded, refreshOverlays } from '../store/slices/main-ui.ts';
import { receiveOrganizations, requestOrganizations } from '../store/slices/organizations.ts';
import { receiveSelf, requestSelf } from '../store/slices/user.ts';

/** The web application goes to one of its own pages. */
const redirectUserInVornAppWindow =
  ({ pushPath, makeWindowActive }: { pushPath?: string; makeWindowActive?: boolean }): Thunk =>
  () => {
    // The ports are looked up when the request runs, not when it is registered, so registration
    // doesn't need them yet.
    const { webApplication } = trainerPorts();
    webApplication.post({ action: TrainerMessageToUiAction.TRAINER_NAV_EVENT, pushPath });
    // The window comes forward only on demand; otherwise the page changes in the background.
    if (makeWindowActive) webApplication.focus();
  };

/** The web application reads a test again that was saved here. */
const triggerRefreshOfTestDataInVornApp =
  ({ savedJourney, savedPlan, currentBranch }: SavedTestNotice): Thunk =>
  () =>
    trainerPorts().webApplication.post({
      action: TrainerMessageToUiAction.TRAINER_SAVE_REFRESH,
      organizationId: savedJourney.organization_id,
      planId: savedPlan?.id,
      journeyVariantId: savedJourney.id,
      branchName: currentBranch.name,
    });

/**
 * The receive action follows only once the answer is there. If the call fails, nothing is
 * dispatched and the thunk's promise rejects.
 */
const fetchSelf = (): Thunk<Promise<void>> => async dispatch => {
  const api = await trainerPorts().service.api();
  dispatch(receiveSelf(await api.users.getSelf()));
};

const fetchOrganizations =
  ({ userId }: { userId: string }): Thunk<Promise<void>> =>
  async dispatch => {
    const api = await trainerPorts().service.api();
    const { organizations } = await api.users.getUserOrganizations(userId);
    dispatch(receiveOrganizations(organizations));
  };

const drawOverlaysAnew = (): Thunk<Promise<void>> => () =>
  trainingContext.sendMessageToAllFramesOfCurrentTab(trainingContext.getRefreshMessage());

/**
 * Has to run before the first of these actions is dispatched for its handler to be in place.
 */
export function answerApplicationRequests(): void {
  answer(sendUserToVornApp, redirectUserInVornAppWindow);
  answer(triggerRefreshOfJourneyDataInVornAppAction, triggerRefreshOfTestDataInVornApp);
  answer(requestSelf, fetchSelf);
  answer(requestOrganizations, fetchOrganizations);
  answer(refreshOverlays, drawOverlaysAnew);
  // This one needs neither payload nor store, hence the two empty parameter lists: the outer is
  // the handler, the inner its thunk.
  answer(mainTrainerUILoaded, () => () => trainerPorts().trainerWindow.uiLoaded());
}
