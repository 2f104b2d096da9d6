import type { TrainerStep } from '../../../model/steps/index.ts';

/**
 * Each edit puts a copy in the step's place and hands this list on to it, while a duplicate gets a list of its own:
 * so it tells the same step from another one, which `id` does not for steps that have never been saved.
 */
export const identityOf = (step: TrainerStep): object => step.sourceEventIdentifiers;

const numbers = new WeakMap<object, number>();
let last = 0;

/** Different for each step of a session, and the same for as long as it lives. */
export function numberOf(step: TrainerStep): number {
  const identity = identityOf(step);
  const number = numbers.get(identity) ?? ++last;
  numbers.set(identity, number);
  return number;
}
