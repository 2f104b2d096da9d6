import { useSyncExternalStore } from 'react';
import { useStore } from 'react-redux';
import { onlyMarksBranch } from '../../../model/steps/index.ts';
import { getFlowSteps } from '../../../trainer/store/selectors.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import type { TrainerStore } from '../../../trainer/store/store.ts';
import type { StepRow } from './step-rows.ts';
import type { StepRun } from './step-run.ts';
import { type LastFailure, type ReplaySummary, StepRuns } from './step-runs.ts';

/** One for each store, so that the outcomes are still there when a form gives way to the step list. */
const runsOfStores = new WeakMap<object, StepRuns>();

function useStepRuns(): StepRuns {
  const store = useStore<RootState>();
  const runs = runsOfStores.get(store) ?? new StepRuns(store as unknown as TrainerStore);
  runsOfStores.set(store, runs);
  return runs;
}

/** Of a flow, the outcome of its steps together. */
export function useStepRun({ step, stepIndex, kind }: StepRow): StepRun | undefined {
  const runs = useStepRuns();
  const store = useStore<RootState>();
  const read = () =>
    kind !== 'test_step'
      ? runs.ofFlow(getFlowSteps(store.getState()), stepIndex)
      : step.disabled || onlyMarksBranch(step)
        ? undefined
        : runs.of(step);
  return useSyncExternalStore(runs.subscribe, read);
}

/** Of the last replay, until the next one or until somebody has closed it. */
export function useReplaySummary(): [summary: ReplaySummary | undefined, dismiss: () => void] {
  const runs = useStepRuns();
  return [useSyncExternalStore(runs.subscribe, () => runs.summary), runs.dismissSummary];
}

export function useLastFailure(): LastFailure | undefined {
  const runs = useStepRuns();
  return useSyncExternalStore(runs.subscribe, () => runs.lastFailure);
}
