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
