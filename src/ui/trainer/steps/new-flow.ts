import type { Thunk } from '../../../trainer/store/action.ts';
import { createFlow } from '../../../trainer/store/requests/recording.ts';
import { i18n } from '../../shell/texts/i18n.ts';

/** A flow was asked for in this window, and its row has not come yet. */
let isExpected = false;

/** Other tests offer the flow by its name, so the name is asked for as soon as the flow is there. */
export const createFlowToName = (): Thunk => dispatch => {
  isExpected = true;
  dispatch(createFlow({ description: i18n.t('trainer:flow.new') }));
};

export const isFlowToName = (): boolean => isExpected;

export const endFlowToName = (): void => {
  isExpected = false;
};
