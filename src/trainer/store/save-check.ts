/*
 * Names the lines whose steps keep a test from being saved, or gives undefined when there are
 * none, after flattening the steps so that those of loaded flows are checked as well.
 */
import { type Phrase, say } from '../../model/page/index.ts';
import { FlowValidation, type HumanizedStep } from '../../model/steps/index.ts';
import { getFlowSteps, getVariables } from './selectors.ts';
import { flattenHumanizedSteps } from './sentences-of-steps.ts';
import type { RootState } from './state.ts';

export const refusal = (lines: string): Phrase => say`Validation errors on line(s) ${lines}`;

/** Why steps can't be saved as they are: one of them could not run. Nothing when they can. */
export function refusalOf(steps: HumanizedStep[]): Phrase | undefined {
  const faulty = [...FlowValidation.validateStepsForSave(steps).keys()];
  const isNested = (index: string) => index.includes('.');
  // Top-level lines come before nested ones, so keys 2.1, 3 and 1 read "3, 1, 2.1".
  const lines = [...faulty.filter(index => !isNested(index)), ...faulty.filter(isNested)].join(', ');
  return lines ? refusal(lines) : undefined;
}

export const refusalToSave = (state: RootState): Phrase | undefined =>
  refusalOf(flattenHumanizedSteps(getVariables(state), getFlowSteps(state)));
