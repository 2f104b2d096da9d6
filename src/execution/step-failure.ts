import { inEnglish, type Phrase, say } from '../model/page/index.ts';
import type { StepResult } from './contract.ts';

/** What went wrong, in one sentence for the user. Its message is that sentence in English. */
export class StepFailure extends Error {
  /** As the reader's language draws it. A text alone is shown as it is. */
  readonly reason: Phrase;

  constructor(
    reason: Phrase | string,
    readonly result: Partial<StepResult> = {},
  ) {
    super(inEnglish(reason));
    this.reason = typeof reason === 'string' ? say`${reason}` : reason;
  }
}

/** Nothing was found out: a condition that ends like this decides on no branch, and stops the run. */
export class Undecided extends StepFailure {
  constructor(reason: Phrase | string, result: Partial<StepResult> = {}) {
    super(reason, { ...result, isConditionalFailure: true });
  }
}
