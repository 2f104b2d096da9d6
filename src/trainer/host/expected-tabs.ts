import {
  AwaitTabStep,
  DownloadPdfStep,
  getFlattenedSteps,
  indexLessThan,
  OpenEmailStep,
  type TrainerStep,
} from '../../model/steps/index.ts';
import { getFlowSteps, getNextStepIndex } from '../store/selectors.ts';
import type { RootState } from '../store/state.ts';

interface ExpectedTab {
  step: TrainerStep;
  tabUuid: string;
}

/** By the step's kind: an awaited tab goes before the tab of an e-mail, and that before the tab of a PDF. */
const tabUuidOf: ((step: TrainerStep) => string | undefined)[] = [
  step => (step instanceof AwaitTabStep ? step.tabSelector.uuid : undefined),
  step => (step instanceof OpenEmailStep ? step.tabUuid : undefined),
  step => (step instanceof DownloadPdfStep ? step.tabUuid : undefined),
];

/** Of the tab that the step opens or waits for. */
export const getTabUuidOfStep = (step: TrainerStep): string | undefined =>
  tabUuidOf.map(uuidOf => uuidOf(step)).find(uuid => uuid);

/** The next step, from the one that runs now, whose tab has not opened yet. */
export function stepExpectingTab(state: RootState): ExpectedTab | undefined {
  const from = state.replay.runningStepIndex ?? getNextStepIndex(state);
  const bound = new Set(state.trainingContext.trainingTabs.map(tab => tab.tabSelectorUuid));
  const steps = getFlattenedSteps(getFlowSteps(state))
    .filter(({ step, index }) => !step.disabled && !indexLessThan(index, from))
    .map(({ step }) => step);
  for (const uuidOf of tabUuidOf) {
    for (const step of steps) {
      const tabUuid = uuidOf(step);
      if (tabUuid && !bound.has(tabUuid)) return { step, tabUuid };
    }
  }
  return undefined;
}
