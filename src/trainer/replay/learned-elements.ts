import { type ElementSelector, say } from '../../model/page/index.ts';
import type { StepIndex } from '../../model/steps/index.ts';
import type { StoreAction } from '../store/action.ts';
import type { ReplayResponse } from '../store/replay-response.ts';
import { RecordingActionTypes } from '../store/slices/recording-state/actions.ts';

/** Nothing but a save keeps it, so people hear why there is something to save. */
export const remarkOnLearned = say`The step now knows more of where its element stands. Save the test to keep that.`;

/** Whoever shares a flow decides about its steps: they learn nothing. */
export function withRemarkOnLearned(
  { learned, ...response }: ReplayResponse,
  stepIndex: StepIndex,
): ReplayResponse {
  return learned && stepIndex.length === 1 ? { remark: remarkOnLearned, ...response, learned } : response;
}

/** Writes into the step what its run has shown of its element, without an undo step. */
export const learnElement = (stepIndex: StepIndex, selector: ElementSelector): StoreAction => ({
  type: RecordingActionTypes.LEARN_ELEMENT,
  stepIndex,
  selector,
});
