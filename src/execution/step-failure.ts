import { inEnglish, type Phrase, SaidError, say } from '../model/page/index.ts';
import type { StepResult } from './contract.ts';

/** What went wrong, in one sentence for the user. Its message is that sentence in English. */
export class StepFailure extends SaidError {
  constructor(
    /** As the reader's language draws it. */
    reason: Phrase,
    readonly result: Partial<StepResult> = {},
  ) {
    super(reason);
  }
}

/** Nothing was found out: a condition that ends like this decides on no branch, and stops the run. */
export class Undecided extends StepFailure {
  constructor(reason: Phrase, result: Partial<StepResult> = {}) {
    super(reason, { ...result, isConditionalFailure: true });
  }
}

/** What a check has found, as a result holds it. */
export const unmet = (because: Phrase) => ({
  assertResult: { success: false, shortReason: inEnglish(because), because },
});

export const assertionFailed = (because: Phrase, more: Partial<StepResult> = {}) =>
  new StepFailure(say`Assertion failed: ${because}`, { ...more, ...unmet(because) });

/** A sentence as a result holds it: in English for logs and stored records, and in parts for windows. */
export const told = (said: Phrase) => ({ logInfo: inEnglish(said), said });
