import { useRef } from 'react';
import type { StepType } from '../../../model/steps/index.ts';
import type { VornStepAdapter, VornStepV2 } from '../../../model/steps/script/index.ts';
import type { Thunk } from '../../../trainer/store/action.ts';
import { cancelMobileStep, saveMobileStep } from '../../../trainer/store/actions/mobile.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import { cancelSelection } from '../../../trainer/store/slices/selections.ts';
import { useAppDispatch, useAppSelector, useIsEditInApp, useNextStepIndex } from '../../shell/store-hooks.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';

/** Leaves the form, and with it the choice of an element. */
export const cancelForm = (stepType: StepType) => (): Thunk => dispatch => {
  dispatch(cancelMobileStep(stepType));
  dispatch(cancelSelection());
};

/** The step of a mobile test that a form edits, or a new one at the cursor. */
export function useMobileStep<Descriptor>(stepType: StepType) {
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const step = useAppSelector(state => getStep(state, stepIndex)) as VornStepAdapter | undefined;
  const nextStepIndex = useNextStepIndex();
  const isInApp = useIsEditInApp();
  // Replays and others change the list while the form is open.
  const edited = useRef(step).current;
  const isNew = edited === undefined;
  return {
    isNew,
    isInApp,
    descriptor: edited?.vornStep.descriptor as Descriptor | undefined,
    cancel: () => void dispatch(cancelForm(stepType)()),
    async save(changed: VornStepV2): Promise<void> {
      const placement = isNew && !isInApp ? { nextStepIndex } : undefined;
      await dispatch(saveMobileStep(changed, stepIndex, placement));
      dispatch(cancelSelection());
    },
  };
}
