import { ORDINAL_INDEX_LOOP_VARIABLE } from '../../model/page/template/index.ts';
import { getLastStepForIndex, type StepIndex } from '../../model/steps/index.ts';
import type { Dispatch, Thunk } from '../store/action.ts';
import {
  getIterationContextForStep,
  LOOP_INDEX_INCREMENT,
  ORDINAL_CURRENT_LOOP_INDEX,
  shouldContinueLoop,
} from '../store/iterations.ts';
import { getFlowSteps, getPresentRecordingState, getVariables } from '../store/selectors.ts';
import { incrementStepIndex, shiftIndex } from '../store/slices/recording-state/positions.ts';
import { removeIterationContext, setRunningStep } from '../store/slices/replay.ts';
import { saveVariableToSession } from '../store/slices/variables.ts';
import type { RootState } from '../store/state.ts';
import { countIteration } from './counted-iterations.ts';
import { setStepCursor } from './cursor.ts';

/** Before a step runs: the variable tells which iteration of the flow around it this is. */
export const prepareIteration =
  (stepIndex: StepIndex): Thunk =>
  (dispatch, getState) => {
    const state = getState();
    const { step, iterationContext } = getIterationContextForStep(state, stepIndex);
    if (!iterationContext && step?.iterationConfig) dispatch(countIteration(step, 1));
    // A flow that does not repeat is in its first iteration, too.
    const value = iterationContext?.[ORDINAL_CURRENT_LOOP_INDEX] ?? 1;
    const known = getVariables(state)[ORDINAL_INDEX_LOOP_VARIABLE.name];
    if (known ? known.value === value : iterationContext) return;
    dispatch(saveVariableToSession({ ...ORDINAL_INDEX_LOOP_VARIABLE, flowStepIndex: [], value }, true));
  };

/** Moves the cursor on after the step at the index: also past the steps of a flow, or back for its next iteration. */
export function finishRunningNextStep(
  dispatch: Dispatch,
  state: RootState,
  stepIndex: StepIndex,
  running: boolean,
): void {
  const next = enterFlow(
    dispatch,
    state,
    stepIndex,
    incrementStepIndex(getPresentRecordingState(state), stepIndex),
  );
  const position = repeatFlow(dispatch, state, stepIndex, next);
  dispatch(setRunningStep());
  dispatch(setStepCursor({ stepIndex: position, isActiveReplay: running }));
}

/** A flow that is disabled, or that is to run no time at all, is passed over. */
function enterFlow(dispatch: Dispatch, state: RootState, from: StepIndex, next: StepIndex): StepIndex {
  if (next.length <= from.length) return next;
  if (getLastStepForIndex(getFlowSteps(state), from)?.disabled) return shiftIndex(from, 1);
  const { step, iterationContext } = getIterationContextForStep(state, from);
  if (!iterationContext || shouldContinueLoop(state, from, iterationContext, false)) return next;
  if (step) dispatch(removeIterationContext(step.instanceId));
  return shiftIndex(from, 1);
}

/** Of the flows that are left the innermost one that goes on takes the cursor back. The others start anew next time. */
function repeatFlow(dispatch: Dispatch, state: RootState, from: StepIndex, next: StepIndex): StepIndex {
  for (let level = from.length - 1; level >= next.length; level--) {
    const flow = from.slice(0, level);
    const { step, iterationContext } = getIterationContextForStep(state, flow);
    if (!step || !iterationContext) continue;
    if (shouldContinueLoop(state, flow, iterationContext, true)) {
      const following = iterationContext[ORDINAL_CURRENT_LOOP_INDEX] + LOOP_INDEX_INCREMENT;
      dispatch(countIteration(step, following));
      return flow;
    }
    dispatch(removeIterationContext(step.instanceId));
  }
  return next;
}
