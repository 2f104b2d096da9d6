import { RollbarUtil } from '../../model/page/index.ts';
import type { TrainingContext } from '../host/training-context.ts';
import type { GetState } from '../store/action.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { getNextStepIndex, getTrainingSessionState } from '../store/selectors.ts';

/** Reports what went wrong in a replay, with where the session stood. */
export function replayRollbarLog(context: TrainingContext, getState: GetState, message: string): void {
  const state = getState();
  const { journey, application } = getTrainingSessionState(state);
  const tab = context.getTrainingTab(context.getCurrentTab());
  RollbarUtil.error(message, undefined, {
    chromeRuntimeError: CoreTrainerApis.runtime.lastError ?? 'undefined',
    nextStepIndex: getNextStepIndex(state) ?? 'undefined',
    journeyId: journey?.id ?? 'undefined',
    applicationId: application?.id ?? 'undefined',
    currentTrainingTabId: context.getCurrentTab() ?? 'undefined',
    currentTrainingTab: JSON.stringify(tab),
    tabSelectors: JSON.stringify(context.getAllTabSelectors()),
    activeTrainingTabs: JSON.stringify(context.getActiveTrainingTabs()),
  });
}
