import { type ElementSelector, say } from '../../model/page/index.ts';
import { flowKeyOf, getLastStepForIndex, type StepIndex } from '../../model/steps/index.ts';
import type { StoreAction } from '../store/action.ts';
import { getIterationConfigurationForStep } from '../store/iterations.ts';
import type { ReplayResponse } from '../store/replay-response.ts';
import { getFlowSteps } from '../store/selectors.ts';
import { RecordingActionTypes } from '../store/slices/recording-state/actions.ts';
import { walkSteps } from '../store/slices/recording-state/selection.ts';
import type { RootState } from '../store/state.ts';

/** Nothing but a save keeps it, so people hear why there is something to save. */
export const remarkOnLearned = say`The step now knows more of where its element stands. Save the test to keep that.`;

const repeats = (state: RootState, flow: StepIndex): boolean =>
  (getIterationConfigurationForStep(state, flow)?.iteration_type ?? 'none') !== 'none';

/** Steps of a flow learn only where this test alone runs them, and once: elsewhere they may be about another row. */
export function mayLearn(state: RootState, index: StepIndex): boolean {
  const { flowJourneys } = state.flows;
  const flowSteps = getFlowSteps(state);
  const keys = [...walkSteps(flowSteps)].map(({ step }) => flowKeyOf(step));
  return index.slice(0, -1).every((_, level) => {
    const place = index.slice(0, level + 1);
    const key = flowKeyOf(getLastStepForIndex(flowSteps, place));
    const isOnlyHere = key !== undefined && flowJourneys[key]?.count === 0;
    const runsOnce = !repeats(state, place) && keys.filter(other => other === key).length === 1;
    return isOnlyHere && runsOnce;
  });
}

export const withRemarkOnLearned = (
  { learned, ...response }: ReplayResponse,
  isKept: boolean,
): ReplayResponse => (learned && isKept ? { remark: remarkOnLearned, ...response, learned } : response);

/** Writes into the step what its run has shown of its element, without an undo step. */
export const learnElement = (stepIndex: StepIndex, selector: ElementSelector): StoreAction => ({
  type: RecordingActionTypes.LEARN_ELEMENT,
  stepIndex,
  selector,
});
