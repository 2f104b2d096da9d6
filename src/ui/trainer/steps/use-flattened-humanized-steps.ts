import { useMemo } from 'react';
import type { HumanizedStep } from '../../../model/steps/index.ts';
import { getFlowSteps, getVariables } from '../../../trainer/store/selectors.ts';
import { flattenHumanizedSteps } from '../../../trainer/store/sentences-of-steps.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';

/** Every step of the test in words, those of its flows in place of the flows. */
export function useFlattenedHumanizedSteps(): HumanizedStep[] {
  const variables = useAppSelector(getVariables);
  const flowSteps = useAppSelector(getFlowSteps);
  return useMemo(() => flattenHumanizedSteps(variables, flowSteps), [variables, flowSteps]);
}
