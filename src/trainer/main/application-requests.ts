import { TrainerMessageToUiAction } from '../../shell/channels/web-application.ts';
import { trainerPorts } from '../host/ports.ts';
import { trainingContext } from '../host/training-context.ts';
import type { Thunk } from '../store/action.ts';
import { registerBackgroundRequest } from '../store/background-requests.ts';
import { B_MAIN_TRAINER_UI_LOADED, B_REFRESH_OVERLAYS } from '../store/slices/main-ui.ts';
import { B_REQUEST_ORGANIZATIONS, receiveOrganizations } from '../store/slices/organizations.ts';
import { receiveSelf, UserActionNames } from '../store/slices/user.ts';

interface SavedTest {
  id: string;
  organization_id: string;
}

/** The web application goes to one of its own pages. */
export const redirectUserInVornAppWindow =
  ({ pushPath, makeWindowActive }: { pushPath?: string; makeWindowActive?: boolean }): Thunk =>
  () => {
    const { webApplication } = trainerPorts();
    webApplication.post({ action: TrainerMessageToUiAction.TRAINER_NAV_EVENT, pushPath });
    if (makeWindowActive) webApplication.focus();
  };

/** The web application reads a test again that was saved here. */
export const triggerRefreshOfTestDataInVornApp =
  ({
    savedJourney,
    savedPlan,
    currentBranch,
  }: {
    savedJourney: SavedTest;
    savedPlan?: { id?: string };
    currentBranch: { name?: string };
  }): Thunk =>
  () =>
    trainerPorts().webApplication.post({
      action: TrainerMessageToUiAction.TRAINER_SAVE_REFRESH,
      organizationId: savedJourney.organization_id,
      planId: savedPlan?.id,
      journeyVariantId: savedJourney.id,
      branchName: currentBranch.name,
    });

const requestSelf = (): Thunk<Promise<void>> => async dispatch => {
  const api = await trainerPorts().service.api();
  dispatch(receiveSelf(await api.users.getSelf()));
};

const requestOrganizations =
  ({ userId }: { userId: string }): Thunk<Promise<void>> =>
  async dispatch => {
    const api = await trainerPorts().service.api();
    const { organizations } = await api.users.getUserOrganizations(userId);
    dispatch(receiveOrganizations(organizations));
  };

const refreshOverlays = (): Thunk<Promise<void>> => () =>
  trainingContext.sendMessageToAllFramesOfCurrentTab(trainingContext.getRefreshMessage());

export function answerApplicationRequests(): void {
  registerBackgroundRequest('B_SEND_USER_TO_VORN_APP', redirectUserInVornAppWindow);
  registerBackgroundRequest(
    'B_TRIGGER_REFRESH_OF_JOURNEY_DATA_IN_VORN_APP',
    triggerRefreshOfTestDataInVornApp,
  );
  registerBackgroundRequest(UserActionNames.B_REQUEST_SELF, requestSelf);
  registerBackgroundRequest(B_REQUEST_ORGANIZATIONS, requestOrganizations);
  registerBackgroundRequest(B_REFRESH_OVERLAYS, refreshOverlays);
  registerBackgroundRequest(B_MAIN_TRAINER_UI_LOADED, () => () => trainerPorts().trainerWindow.uiLoaded());
}
