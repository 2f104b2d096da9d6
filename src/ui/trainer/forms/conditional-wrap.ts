import type { ConditionalFields } from '../../../model/steps/index.ts';
import { getPresentRecordingState, getStep } from '../../../trainer/store/selectors.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useFlowStepIndex } from './use-flow-step-index.ts';

/** Whether the step opens a branch: an edited one as before, a new one where the user has asked for a condition. */
export function useConditionalWrap() {
  const text = useText('trainer');
  const stepIndex = useFlowStepIndex();
  const edited = useAppSelector(state => getStep(state, stepIndex)) as ConditionalFields | undefined;
  const { wrapNextStepInConditional, wrapNextStepInConditionalType } =
    useAppSelector(getPresentRecordingState);
  const wrap: ConditionalFields = stepIndex
    ? {
        wrapInConditional: edited?.wrapInConditional,
        wrapInConditionalType: edited?.wrapInConditionalType,
      }
    : {
        wrapInConditional: wrapNextStepInConditional,
        wrapInConditionalType: wrapNextStepInConditional ? wrapNextStepInConditionalType : undefined,
      };
  return { wrap, title: text(wrap.wrapInConditional ? 'trainer.add.conditions' : 'trainer.add.assertion') };
}
