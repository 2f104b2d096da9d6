import { STARTING_TAB_SELECTOR, TabSelectors } from '../../find/selectors/index.ts';
import type { TabSelector } from '../../model/page/index.ts';
import { AwaitTabStep, isSwitchContextToStep, type TrainerStep } from '../../model/steps/index.ts';
import type { Thunk } from '../store/action.ts';
import { getRecordedSteps } from '../store/selectors.ts';
import { updateTabSelectors } from '../store/slices/training-context.ts';

/** The selectors of the starting tab and of every tab that the steps refer to, and no others. */
export const updateTabSelectorsInTrainingContext = (): Thunk => (dispatchAction, readState) => {
  const state = readState();
  const known = state.trainingContext.tabSelectors;
  const selectors = new TabSelectors();
  selectors.addSelector({ uuid: STARTING_TAB_SELECTOR, ...known.getSelector(STARTING_TAB_SELECTOR) });
  for (const step of getRecordedSteps(state)) {
    const selector = tabSelectorOf(step);
    if (selector) selectors.addSelector({ ...known.getSelector(selector.uuid ?? '', {}), ...selector });
  }
  dispatchAction(updateTabSelectors(selectors));
};

function tabSelectorOf(step: TrainerStep): TabSelector | undefined {
  if (step instanceof AwaitTabStep) return step.tabSelector;
  const descriptor = isSwitchContextToStep(step) ? step.findDescriptor : undefined;
  return descriptor && 'foundTabSelectors' in descriptor ? descriptor.foundTabSelectors : undefined;
}
