import type { TrainerStep } from './trainer-step.ts';

/** What stands before the line of a disabled step. */
const maybeGetCommentSymbol = (isDisabled: boolean | undefined): string => (isDisabled ? '//' : '');

/** A list of steps as script, one line for each that writes script. */
export function translateToZereZuzezo(steps: readonly TrainerStep[]): string {
  return steps
    .filter(step => step.willGenerateZerezuzezo())
    .map(step => maybeGetCommentSymbol(step.disabled) + step.generateZerezuzezo())
    .join('\n');
}
