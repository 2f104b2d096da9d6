import type { Test } from '../../../api/models/index.ts';
import { VornAppAction } from '../../../shell/channels/web-application.ts';
import { type Thunk, trackSegmentEvent } from '../action.ts';
import { request } from '../background-requests.ts';
import { trainerConfiguration } from '../configuration.ts';
import type { Branch } from '../slices/branches.ts';

/** Shows a page of the hosted web application, in front of the trainer unless it is told not to. */
export const sendUserToVornApp = request(
  'B_SEND_USER_TO_VORN_APP',
  (appLink?: string, makeWindowActive?: boolean, newTab?: boolean) => ({
    appLink,
    makeWindowActive: makeWindowActive ?? true,
    newTab: newTab ?? false,
    ...(appLink && { pushPath: appLink.replace(trainerConfiguration.BASE_URL, '') }),
  }),
);

export const sendToVornApp = (url: string) => sendUserToVornApp(url);

export interface SavedTestNotice {
  savedJourney: Test;
  savedPlan: { id?: string | null } | undefined;
  snippetIds: string[];
  currentBranch: Partial<Branch>;
}

/** The web application reads the test again that has been saved here. */
export const triggerRefreshOfJourneyDataInVornAppAction = request(
  'B_TRIGGER_REFRESH_OF_JOURNEY_DATA_IN_VORN_APP',
  (
    savedJourney: Test,
    savedPlan: SavedTestNotice['savedPlan'],
    snippetIds: string[],
    currentBranch: Partial<Branch>,
  ): SavedTestNotice => ({ savedJourney, savedPlan, snippetIds, currentBranch }),
);

/** The help site's article on a topic; without one, its first page. */
export const helpAddress = (topic = ''): string => `${trainerConfiguration.BASE_URL}/help/${topic}`;

/** In the user's own browser, beside the session. */
export const sendToHelpDocs =
  (topic?: string): Thunk =>
  () =>
    void window.open(helpAddress(topic), '_blank', 'noopener');

/** Runs the saved test on this machine, in a browser of its own and without the trainer. */
export const initiateLocalRun =
  (
    testId: string | undefined,
    branchName: string | undefined,
    credentialsId: string | undefined,
    environmentId: string | undefined,
    urlScheme: string,
    urlAddress: string,
    headless = false,
    showOutput = true,
    userVariables?: unknown,
  ): Thunk =>
  dispatch => {
    dispatch(trackSegmentEvent('Razarevo Local Run Started', { testId }));
    window.desktopApi.send(VornAppAction.START_LOCAL_RUN, {
      action: VornAppAction.START_LOCAL_RUN,
      testId,
      branchName,
      credentialsId,
      environmentId,
      url: urlScheme + urlAddress,
      headless,
      showOutput,
      userVariables,
    });
  };
