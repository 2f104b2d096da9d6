import type { ResponseVariable, StepIndex } from '../../../model/steps/index.ts';
import {
  CloseSecondaryWindowMessageEnum,
  OpenSecondaryWindowMessageEnum,
} from '../../../shell/channels/local-pages.ts';
import { openSecondaryWindow } from '../../../shell/channels/windows.ts';
import { type Thunk, trackSegmentEvent } from '../action.ts';
import { request } from '../background-requests.ts';
import {
  getHttpRequestEditorCreationPath,
  getHttpRequestEditorEditPath,
  getHttpRequestEditorInProgressPath,
  getRootPath,
  trainerNavigation,
} from '../navigation.ts';
import type { ReplayResponse } from '../replay-response.ts';
import { closeWindow, openWindow } from './secondary-windows.ts';

const REQUEST_EDITOR = 'Request Editor';

/** Without an index the step is new. */
export const launchRequestEditor =
  (stepIndex?: StepIndex): Thunk =>
  dispatch => {
    dispatch(
      stepIndex
        ? trackSegmentEvent('Razarevo Edit Request Step', { stepIndex })
        : trackSegmentEvent('Razarevo Create Request Step'),
    );
    dispatch(trainerNavigation(getHttpRequestEditorInProgressPath()));
    const path = stepIndex ? getHttpRequestEditorEditPath(stepIndex) : getHttpRequestEditorCreationPath();
    dispatch(
      openWindow(REQUEST_EDITOR, OpenSecondaryWindowMessageEnum.OPEN_HTTP_REQUEST_EDITOR_MESSAGE, path),
    );
  };

/** Brings the window to the front that is open already. */
export const showRequestEditor = () =>
  openSecondaryWindow(OpenSecondaryWindowMessageEnum.OPEN_HTTP_REQUEST_EDITOR_MESSAGE);

const closeHttpRequestEditor = () =>
  closeWindow(REQUEST_EDITOR, CloseSecondaryWindowMessageEnum.CLOSE_HTTP_REQUEST_EDITOR_MESSAGE);

export const cancelRequestStep = (): Thunk => dispatch => {
  dispatch(closeHttpRequestEditor());
  dispatch(trainerNavigation(getRootPath()));
};

interface SavedRequestStep {
  flowStepIndex: StepIndex;
  isInserting: boolean;
  request: object;
  response: unknown;
  responseAssertions: object[] | undefined;
  responseVariables: ResponseVariable[] | undefined;
  advancedOptions?: object | undefined;
}

export const recordRequestStep = request('B_SAVE_REQUEST_STEP', (step: SavedRequestStep) => step);

/** The step with the variables that it takes from the answer. A new step comes with the cursor as its index. */
export const saveRequestStep =
  (
    flowStepIndex: StepIndex,
    isInserting: boolean,
    httpRequest: object,
    response: unknown,
    responseAssertions: object[] | undefined,
    responseVariables: ResponseVariable[] | undefined,
    advancedOptions?: object,
  ): Thunk<Promise<void>> =>
  async dispatch => {
    await dispatch(
      recordRequestStep({
        flowStepIndex,
        isInserting,
        request: httpRequest,
        response,
        responseAssertions,
        responseVariables,
        advancedOptions,
      }),
    );
    dispatch(trackSegmentEvent('Razarevo Save Request Step', { stepIndex: flowStepIndex, isInserting }));
    dispatch(cancelRequestStep());
  };

/** Carried out by the main process's own request runner. */
export const tryRequest = request(
  'SEND_HTTP_REQUEST',
  (httpRequest: object, journeyStepIndex?: StepIndex) => ({
    request: httpRequest,
    journeyStepIndex,
  }),
).answers<ReplayResponse>();

/** Tries the request out. Resolves with an error response where the request itself has failed. */
export const sendRequest =
  (httpRequest: object, journeyStepIndex?: StepIndex): Thunk<Promise<ReplayResponse>> =>
  async dispatch => {
    dispatch(trackSegmentEvent('Razarevo Test Request Step'));
    const response = await dispatch(tryRequest(httpRequest, journeyStepIndex));
    const { level, message } = response;
    const debugMessage = response.debugMessage && withBareAddresses(response.debugMessage);
    dispatch(trackSegmentEvent('Razarevo Test Request Step Result', { level, message, debugMessage }));
    return response;
  };

/** Without the user and the query of addresses, which are nobody's but the user's. */
const withBareAddresses = (text: string): string =>
  text.replace(/\b([a-z][\w+.-]*:\/\/)(?:[^\s/?#@]*@)?([^\s?#"']*)(?:[?#][^\s"']*)?/gi, '$1$2');
