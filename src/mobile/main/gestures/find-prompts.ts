/*
 * Asks the service, with a picture, either for words that describe a selected area or for the
 * place that such words describe. Both thunks send the same context, read from the training
 * session when the request is made. Progress and results go into the visual selection of the
 * store, while the promise gives the answer to the caller. Failures of the service are not caught
 * here, so the caller has to handle them.
 */
import type {
  FindElementImageResponse,
  FindElementImageResponseBoundingBox,
  TestCreationContext,
} from '../../../api/models/index.ts';
import { getCurrentApiClient } from '../../../shell/http/service-client.ts';
import type { Thunk } from '../../../trainer/store/action.ts';
import { getTrainingSessionState } from '../../../trainer/store/selectors.ts';
import { setVisualSelectionState } from '../../../trainer/store/slices/training.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import type { ScreenArea } from '../../shared/messages.ts';
import type { Size } from '../../shared/state.ts';
import { shownMs } from '../source/show-element.ts';
import { stringToImage } from './screen-image.ts';

const mimeType = 'image/png';

/** What the person has drawn a box around. */
interface VisualSelection {
  /** The area alone, a PNG in base64. */
  image: string;
  screenInfo: Size;
}

function contextOf(state: RootState): TestCreationContext {
  const { id, environment, application } = getTrainingSessionState(state);
  return { sessionId: id, applicationId: application.id, environmentId: environment.id, testType: 'mobile' };
}

/** The service says in words what the area shows; steps find it by them. The form has the picture at once. */
export const generateFindPromptForVisualSelection =
  (screenshot: string, selection: VisualSelection): Thunk<Promise<string>> =>
  async (dispatch, getState) => {
    dispatch(setVisualSelectionState({ screenshot, selection, findPrompt: '', isDescribing: true }));
    try {
      const { description } = await getCurrentApiClient().api.analysiss.generateDescription({
        screenshot: selection.image,
        screenshot_mime_type: mimeType,
        context: contextOf(getState()),
      });
      dispatch(setVisualSelectionState({ findPrompt: description }));
      return description;
    } finally {
      // Runs after a failure too, or the form would go on saying that it is describing. The error
      // still reaches the caller.
      dispatch(setVisualSelectionState({ isDescribing: false }));
    }
  };

/** The box counts the pixels of the screenshot. */
const shareOf = (box: FindElementImageResponseBoundingBox, screen: Size): ScreenArea => ({
  xPercent: (box.x ?? 0) / screen.width,
  yPercent: (box.y ?? 0) / screen.height,
  widthPercent: (box.width ?? 0) / screen.width,
  heightPercent: (box.height ?? 0) / screen.height,
});

/** Where on the screen the service finds what the prompt describes. */
export const testFindPromptForVisualSelection =
  (screenshot: string, findPrompt: string): Thunk<Promise<FindElementImageResponse>> =>
  async (dispatch, getState) => {
    const result = await getCurrentApiClient().api.visualFinds.findElementImage({
      screenshot,
      screenshot_mime_type: mimeType,
      description: findPrompt,
      context: contextOf(getState()),
    });
    const { found, bounding_box: box } = result;
    // A hit without a box leaves no area, and the screenshot is decoded only when there is a box
    // to convert.
    const area = found && box ? shareOf(box, stringToImage(screenshot)) : undefined;
    const testResult = { findPrompt, found, ...(area && { area }) };
    dispatch(setVisualSelectionState({ testResult }));
    // Takes the area away after `shownMs` and keeps the prompt and the outcome. Another test may
    // have stored its result by then; comparing the object itself, not its content, tells the two
    // apart even for the same prompt. `unref` keeps the timer from holding the process open.
    setTimeout(() => {
      const isStillShown = getState().training.visualSelection.testResult === testResult;
      if (isStillShown) dispatch(setVisualSelectionState({ testResult: { findPrompt, found } }));
    }, shownMs).unref();
    return result;
  };
