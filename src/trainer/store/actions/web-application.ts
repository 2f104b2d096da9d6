import { VornAppAction } from '../../../shell/channels/web-application.ts';
import { type BackgroundRequest, type Thunk, trackSegmentEvent } from '../action.ts';
import { trainerConfiguration } from '../configuration.ts';

export const B_SEND_USER_TO_VORN_APP = 'B_SEND_USER_TO_VORN_APP';

/** Shows a page of the hosted web application, in front of the trainer unless it is told not to. */
export const sendUserToVornApp = (
  appLink?: string,
  makeWindowActive = true,
  newTab = false,
): BackgroundRequest => ({
  type: B_SEND_USER_TO_VORN_APP,
  appLink,
  makeWindowActive,
  newTab,
  ...(appLink && { pushPath: appLink.replace(trainerConfiguration.BASE_URL, '') }),
});

export const sendToVornApp = (url: string): BackgroundRequest => sendUserToVornApp(url);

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
