import type { StepResult } from './contract.ts';

/** What went wrong, in one sentence for the user. */
export class StepFailure extends Error {
  constructor(
    message: string,
    readonly result: Partial<StepResult> = {},
  ) {
    super(message);
  }
}

/** Nothing was found out: a condition that ends like this decides on no branch, and stops the run. */
export class Undecided extends StepFailure {
  constructor(message: string, result: Partial<StepResult> = {}) {
    super(message, { ...result, isConditionalFailure: true });
  }
}
