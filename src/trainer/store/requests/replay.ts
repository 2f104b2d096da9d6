import type { StepIndex } from '../../../model/steps/index.ts';
import { request } from '../background-requests.ts';

export { pausePlay } from '../slices/replay.ts';

/** How windows replay: the main store alone knows the test browser. Each resolves when what it asks for is over. */

/** Where the cursor goes, and what of earlier runs is forgotten. */
export interface CursorRequest {
  stepIndex: StepIndex;
  resetReplayResponse?: boolean;
  resetIterationContexts?: boolean;
  isActiveReplay?: boolean;
}

const withStep = (stepIndex: StepIndex) => ({ stepIndex });

/** From the cursor to the end of the test. */
export const startPlay = request('B_START_PLAY');

/** The step at the cursor. */
export const playNextStep = request('B_PLAY_NEXT_STEP');

/** From the cursor to the step, which runs, too. */
export const playThroughStep = request('B_PLAY_THROUGH_STEP', withStep);

/** One step, up to the cursor, which does not go back for it. */
export const playStep = request('B_PLAY_STEP', withStep);

/** A step that has just been recorded, at the position that the cursor had before. */
export const playNewStep = request('B_PLAY_NEW_STEP', withStep);

/** Cuts the step short that runs now; `pausePlay` alone lets it end by itself. */
export const backgroundPausePlay = request('B_PAUSE_RUNNING_STEPS');

/** The test browser's current tab and frame follow the cursor. */
export const goToStep = request(
  'B_GO_TO_STEP',
  (stepIndex: StepIndex, resetReplayResponse?: boolean, resetIterationContexts?: boolean): CursorRequest => ({
    stepIndex,
    resetReplayResponse: resetReplayResponse ?? false,
    resetIterationContexts: resetIterationContexts ?? false,
  }),
);

/** After the cursor has gone to the start: so does the test browser. */
export const goToFirstStep = request('B_GO_TO_FIRST_STEP');

/** Finds the step's element and shows it, without acting on it. */
export const highlightElementInPage = request('B_HIGHLIGHT_ELEMENT_IN_PAGE', withStep);
