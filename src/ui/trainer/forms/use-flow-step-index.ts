import { useMemo } from 'react';
import { useParams } from 'react-router';
import type { StepIndex } from '../../../model/steps/index.ts';
import { stepIndexFromSegment } from '../../../trainer/store/navigation.ts';

/** Of the step that the route of a form edits; nothing where the step is new. */
export function useFlowStepIndex(): StepIndex | undefined {
  const { stepIndex } = useParams();
  return useMemo(() => (stepIndex === undefined ? undefined : stepIndexFromSegment(stepIndex)), [stepIndex]);
}
