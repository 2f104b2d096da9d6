import { countFrom, type Phrase, quoted, say } from '../page/index.ts';
import type { IterationConfiguration } from './kinds/execute-flow.ts';
import { extractVariableObjectByName, type StepVariables } from './variable-lookup.ts';

/** Of the variable that tells the iteration: steps outside of all shared flows stand in none. */
export const OUTSIDE_OF_FLOWS = -1;

/** Whether a number of times is set, be it one that nobody can read. */
export const hasIterationCount = ({
  iteration_type,
  iteration_value,
}: IterationConfiguration = {}): boolean =>
  (iteration_type === 'fixed' || iteration_type === 'variable') &&
  iteration_value !== '' &&
  iteration_value != null;

/** How often a shared flow runs: once, unless a number of times is set. Nothing where that tells no number. */
export function countIterations(
  configuration: IterationConfiguration | undefined,
  variables: () => StepVariables,
): number | undefined {
  if (!hasIterationCount(configuration)) return 1;
  const { iteration_type, iteration_value } = configuration!;
  return countFrom(
    iteration_type === 'fixed'
      ? iteration_value
      : extractVariableObjectByName(variables(), String(iteration_value))?.value,
  );
}

/** What there is to say of a flow that the run has come to, and of which nothing ran. */
export const describeIdleFlow = (count: number): Phrase =>
  count === 0 ? say`It ran 0 times.` : say`None of its steps ran.`;

export const describeUnclearCount = ({ iteration_value }: IterationConfiguration = {}): Phrase =>
  say`How often the flow is to run cannot be told from ${quoted(String(iteration_value))}.`;
