import type { IterationConfiguration } from '../../api/models/index.ts';
import { countFrom } from '../../model/page/index.ts';
import { failuresOf } from '../document/responses.ts';
import type { StepExecutionResult } from '../document/types.ts';

/** How often a flow runs at its position. Throws where nobody can tell. */
export function iterationCount(
  { iteration_type: type, iteration_value: value }: IterationConfiguration,
  variables: Record<string, unknown>,
): number {
  if (type !== 'fixed' && type !== 'variable') return 1;
  const given = type === 'variable' ? variables[String(value)] : value;
  const count = countFrom(given);
  if (count !== undefined) return count;
  const source = type === 'variable' ? `the variable "${value}" says` : 'its settings say';
  throw new Error(`A flow cannot run "${given ?? ''}" times, as ${source}.`);
}

type OnStep = (stepId: string, result: StepExecutionResult) => void;

/** Of a step that runs several times the last result counts, unless one before it was a failure. */
export function keepingFailures(onStep: OnStep): { next(number: number, of: number): OnStep } {
  const failed = new Set<string>();
  return {
    next: (number, of) => (stepId, result) => {
      if (failed.has(stepId)) return;
      if (failuresOf(result).length) failed.add(stepId);
      onStep(stepId, of > 1 ? { ...result, iteration: { number, of } } : result);
    },
  };
}
