import type { StepIndex } from '../../../model/steps/index.ts';
import type { BackgroundRequest } from '../action.ts';

export { pausePlay } from '../slices/replay.ts';

/** How windows replay: the main store alone knows the test browser. Each resolves when what it asks for is over. */
export enum ReplayRequest {
  B_START_PLAY = 'B_START_PLAY',
  B_PLAY_NEXT_STEP = 'B_PLAY_NEXT_STEP',
  B_PLAY_THROUGH_STEP = 'B_PLAY_THROUGH_STEP',
  B_PLAY_NEW_STEP = 'B_PLAY_NEW_STEP',
  B_PAUSE_RUNNING_STEPS = 'B_PAUSE_RUNNING_STEPS',
  B_GO_TO_STEP = 'B_GO_TO_STEP',
  B_GO_TO_FIRST_STEP = 'B_GO_TO_FIRST_STEP',
  B_HIGHLIGHT_ELEMENT_IN_PAGE = 'B_HIGHLIGHT_ELEMENT_IN_PAGE',
}
const Request = ReplayRequest;

/** Where the cursor goes, and what of earlier runs is forgotten. */
export interface CursorRequest {
  stepIndex: StepIndex;
  resetReplayResponse?: boolean;
  resetIterationContexts?: boolean;
  isActiveReplay?: boolean;
}

/** From the cursor to the end of the test. */
export const startPlay = (): BackgroundRequest => ({ type: Request.B_START_PLAY });

/** The step at the cursor. */
export const playNextStep = (): BackgroundRequest => ({ type: Request.B_PLAY_NEXT_STEP });

/** From the cursor to the step, which runs, too. */
export const playThroughStep = (stepIndex: StepIndex): BackgroundRequest => ({
  type: Request.B_PLAY_THROUGH_STEP,
  stepIndex,
});

/** A step that has just been recorded, at the position that the cursor had before. */
export const playNewStep = (stepIndex: StepIndex): BackgroundRequest => ({
  type: Request.B_PLAY_NEW_STEP,
  stepIndex,
});

/** Cuts the step short that runs now; `pausePlay` alone lets it end by itself. */
export const backgroundPausePlay = (): BackgroundRequest => ({ type: Request.B_PAUSE_RUNNING_STEPS });

/** The test browser's current tab and frame follow the cursor. */
export const goToStep = (
  stepIndex: StepIndex,
  resetReplayResponse = false,
  resetIterationContexts = false,
): BackgroundRequest => ({
  type: Request.B_GO_TO_STEP,
  stepIndex,
  resetReplayResponse,
  resetIterationContexts,
});

/** After the cursor has gone to the start: so does the test browser. */
export const goToFirstStep = (): BackgroundRequest => ({ type: Request.B_GO_TO_FIRST_STEP });

/** Finds the step's element and shows it, without acting on it. */
export const highlightElementInPage = (stepIndex: StepIndex): BackgroundRequest => ({
  type: Request.B_HIGHLIGHT_ELEMENT_IN_PAGE,
  stepIndex,
});
