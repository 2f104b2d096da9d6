import { isStepWithReusableFlow, type TrainerStep } from '../../../model/steps/index.ts';
import type { Thunk } from '../../../trainer/store/action.ts';
import { createFlow } from '../../../trainer/store/requests/recording.ts';
import { getRecordedSteps } from '../../../trainer/store/selectors.ts';
import { i18n } from '../../shell/texts/i18n.ts';

const flowIdOf = (step: TrainerStep): string | undefined =>
  isStepWithReusableFlow(step) ? step.instanceId : undefined;

/** The test's flows when another one was asked for in this window; until that has its name. */
let others: ReadonlySet<string | undefined> | undefined;

/** Other tests offer the flow by its name, so the name is asked for as soon as the flow is there. */
export const createFlowToName = (): Thunk<Promise<void>> => (dispatch, getState) => {
  others = new Set(getRecordedSteps(getState()).map(flowIdOf));
  return dispatch(createFlow({ description: i18n.t('trainer:flow.new') })).catch(endFlowToName);
};

export const isFlowToName = (step: TrainerStep): boolean =>
  isStepWithReusableFlow(step) && others?.has(flowIdOf(step)) === false;

export const endFlowToName = (): void => {
  others = undefined;
};
