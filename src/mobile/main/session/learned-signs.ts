/*
 * Carries what a run finds out about its elements into the recorded step. While a step runs,
 * learnSigns collects selectors in a map shared by this module; after a pass, keepLearnedSigns
 * empties the map and rewrites the step at the cursor, if it is the one that ran.
 */
import { isDeepStrictEqual } from 'node:util';
import type { FoundListener } from '../../../execution/mobile/device-run.ts';
import { getCurrentTestEnvAndDriver } from '../../../execution/mobile/environment.ts';
import { fieldsOf, type MobileElementSelector, mapFinds } from '../../../model/page/index.ts';
import { getLastStepForIndex, type TrainerStep } from '../../../model/steps/index.ts';
import { isVornStepAdapter } from '../../../model/steps/script/index.ts';
import { mayLearn } from '../../../trainer/replay/learned-elements.ts';
import { FlowActionTypes } from '../../../trainer/store/action.ts';
import { getFlowSteps, getNextStepIndex } from '../../../trainer/store/selectors.ts';
import { dispatch, getState } from '../../../trainer/store/store.ts';
import { presentSignsOf } from '../source/earlier-signs.ts';

/** By its identity, what the element of a step is known by now. */
const learned = new Map<string, MobileElementSelector>();

export const learnSigns: FoundListener = (wanted, element, elements) => {
  const { platformName } = getCurrentTestEnvAndDriver().env.getConfig().app;
  const present = presentSignsOf(wanted, element, elements, platformName);
  if (present?.uuid) learned.set(present.uuid, present);
};

/** Writes into the step at the cursor what its run has shown. */
export function keepLearnedSigns(step: TrainerStep): boolean {
  // Copied and cleared before the first return, so that signs this step does not use can't reach a
  // later one.
  const signs = new Map(learned);
  learned.clear();
  const index = getNextStepIndex(getState());
  const present = getLastStepForIndex(getFlowSteps(getState()), index);
  if (!signs.size || !isVornStepAdapter(present) || !isVornStepAdapter(step)) return false;
  if (!mayLearn(getState(), index)) return false;
  const { vornStep } = present;
  // The cursor may stand on another step than the one that ran; equal descriptors are taken as
  // proof that it does not.
  const isAtCursor = isDeepStrictEqual(vornStep.descriptor, step.vornStep.descriptor);
  const descriptor = mapFinds(vornStep.descriptor, find => {
    const { findTarget } = fieldsOf(find);
    const selector = signs.get(findTarget.selector?.uuid);
    return selector ? { ...find, findTarget: { ...findTarget, selector } } : find;
  });
  // Without a change nothing is dispatched, and the caller adds no remark.
  if (!isAtCursor || isDeepStrictEqual(descriptor, vornStep.descriptor)) return false;
  dispatch({
    type: FlowActionTypes.RECORD_FLOW_ITEM,
    item: { stepName: vornStep.getStepName(), vornStep: descriptor },
    index,
    advanceCursorAfterInsert: false,
    withoutUndoStep: true,
  });
  return true;
}
