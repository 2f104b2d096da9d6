import { isMobileFindAssertStep, isMobileWebViewAssertStep } from './kinds/assert.ts';
import { isCreateVariableStep } from './kinds/create-variable.ts';
import { isVornStepAdapter, parseZereZuzezoIntoV2Step, type VornStepV2 } from './script/index.ts';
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

/** A step as mobile flows keep it. */
export function toMobileScriptStep(step: TrainerStep): VornStepV2 {
  if (isVornStepAdapter(step)) return step.vornStep;
  const writesItself =
    isCreateVariableStep(step) || isMobileWebViewAssertStep(step) || isMobileFindAssertStep(step);
  return writesItself ? step.generateV2Step() : parseZereZuzezoIntoV2Step(translateToZereZuzezo([step]));
}
