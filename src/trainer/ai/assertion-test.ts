/*
 * Tries out an assertion in the browser before it is recorded and dispatches the outcome. Variable
 * names are made canonical for the run and readable again for the window, and a helper borrows the
 * wanted tab and frame for as long as the step runs.
 */
import {
  canonicalizeVariablePatternsInObject,
  humanizeVariablePatternsInObject,
  messageOf,
} from '../../model/page/index.ts';
import { AssertStep } from '../../model/steps/index.ts';
import { trainerPorts } from '../host/ports.ts';
import { trainingContext } from '../host/training-context.ts';
import type { StoreAction, Thunk } from '../store/action.ts';
import { StepStatus } from '../store/replay-response.ts';
import { type AiAssertionTest, aiAssertionResult } from '../store/requests/ai.ts';
import { getVariables } from '../store/selectors.ts';

/** Runs an assertion that is no step yet; the window shows how it went, also when it could not run. */
export const replayAIAssertion =
  ({ findDescriptor, assertionProps, newFrameId, newTabId }: AiAssertionTest): Thunk<Promise<StoreAction>> =>
  async (dispatch, getState) => {
    const variables = getVariables(getState());
    const step = new AssertStep(
      canonicalizeVariablePatternsInObject(variables, findDescriptor),
      canonicalizeVariablePatternsInObject(variables, assertionProps),
    );
    try {
      const result = await runElsewhere(step, newFrameId, newTabId);
      const shown = aiAssertionResult(assertionProps, humanizeVariablePatternsInObject(variables, result));
      dispatch(shown);
      return shown;
    } catch (error) {
      const logInfo = messageOf(error);
      dispatch(aiAssertionResult(assertionProps, { status: StepStatus.Failed, logInfo }));
      // The window has been told by now; the caller must still learn that the run failed.
      throw error;
    }
  };

async function runElsewhere(
  step: AssertStep,
  frameId: AiAssertionTest['newFrameId'],
  tabId: AiAssertionTest['newTabId'],
) {
  // The switch returns where the context was before, which is what the `finally` needs to go back.
  const { originalFrameId, originalTabId } = trainingContext.maybeSwitchTabAndFrame(frameId, tabId);
  try {
    // The `await` keeps the `finally` from switching back while the step is still running.
    return await trainerPorts().testBrowser.runStep(step, false);
  } finally {
    trainingContext.maybeSwitchTabAndFrame(originalFrameId, originalTabId);
  }
}
