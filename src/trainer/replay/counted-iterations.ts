import {
  type ExecuteFlowStep,
  getLastStepForIndex,
  isStepWithReusableFlow,
  type StepIndex,
} from '../../model/steps/index.ts';
import type { Thunk } from '../store/action.ts';
import { ORDINAL_CURRENT_LOOP_INDEX } from '../store/iterations.ts';
import { getFlowSteps } from '../store/selectors.ts';
import {
  type IterationContext,
  removeIterationContext,
  setIterationContext,
} from '../store/slices/replay.ts';

/** The iterations that runs have come to. Others are the user's own choice. */
const counted = new WeakSet<IterationContext>();

/** A run has come to this iteration of the flow. */
export const countIteration = ({ instanceId }: ExecuteFlowStep, loop: number): Thunk => {
  const context = { [ORDINAL_CURRENT_LOOP_INDEX]: loop };
  counted.add(context);
  return dispatch => dispatch(setIterationContext(instanceId, context));
};

/** A flow that the user takes the cursor out of has all of its iterations before it when it runs again. */
export const forgetIterationsLeft =
  (stepIndex: StepIndex): Thunk =>
  (dispatch, getState) => {
    const state = getState();
    const around = getLastStepForIndex(getFlowSteps(state), stepIndex.slice(0, -1));
    const stays = isStepWithReusableFlow(around) ? around.instanceId : undefined;
    for (const [id, context] of Object.entries(state.replay.iterationContexts)) {
      if (id !== stays && counted.has(context)) dispatch(removeIterationContext(id));
    }
  };
