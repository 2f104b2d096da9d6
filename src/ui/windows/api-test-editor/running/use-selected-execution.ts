import type { StepExecutionResult } from '../../../../api-tests/document/types.ts';
import { useSelectedStep } from '../document/contexts.ts';
import { useDocumentValue } from '../document/use-document.ts';
import { useStepExecution } from './run-state.ts';

/** What the last run of the selected step gave. */
export function useSelectedExecution(): StepExecutionResult | undefined {
  const [selected] = useSelectedStep();
  const { flowIndex, stepId } = selected.stepSelected ? selected : { flowIndex: -1, stepId: '' };
  const flowInstanceId = useDocumentValue<string | undefined>(['flowInstances', flowIndex, 'id']);
  return useStepExecution(flowInstanceId ?? '', stepId);
}
