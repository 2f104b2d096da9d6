import { say } from '../../model/page/index.ts';
import {
  getFlattenedSteps,
  indexLessThan,
  isPasswordField,
  isStepWithFind,
  type StepIndex,
} from '../../model/steps/index.ts';
import { type ReplayResponse, told } from '../store/replay-response.ts';
import { getFlowSteps, isMobileTrainingSession } from '../store/selectors.ts';
import type { RootState } from '../store/state.ts';

/** A log-in has few steps before its password. */
const longestWayToPassword = 5;

/**
 * Unlike the browser of a run, the test browser is known to its pages from one replay to the next: the log-in that the
 * test begins with is not there to be played again, nor is a question about cookies.
 */
export function withHintOnVisitBefore(
  response: ReplayResponse,
  state: RootState,
  index: StepIndex,
): ReplayResponse {
  const { level, said, find, needsEditing, isConditionalFailure } = response;
  if (level !== 'error' || !said || isMobileTrainingSession(state)) return response;
  // An element that was found, or a page that did not come, has failed for another reason.
  if (find || needsEditing || isConditionalFailure) return response;
  const steps = getFlattenedSteps(getFlowSteps(state), step => !step.disabled);
  const password = steps.findIndex(({ step }) => isStepWithFind(step) && isPasswordField(step));
  const missed = steps.findIndex(each => !indexLessThan(each.index, index));
  const first = steps.findIndex(({ step }) => isStepWithFind(step));
  if (!isStepWithFind(steps[missed]!.step)) return response;
  if (password >= missed && password <= missed + longestWayToPassword) {
    const hint = say`${said} If the page is still logged in, close the test browser and open it again, then play the test from the start.`;
    return { ...response, ...told(hint) };
  }
  if (missed !== first) return response;
  const hint = say`${said} If only new visitors see it, close the test browser and open it again, then play the test from the start.`;
  return { ...response, ...told(hint) };
}
