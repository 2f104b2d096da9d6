import { isMissing, statusOf } from '../../api/client/failure-status.ts';
import { reasonOf } from '../../api/client/refusal.ts';
import type { SaveUnderWay } from '../../api/client/save-under-way.ts';
import type { Flow, Test } from '../../api/models/index.ts';
import type { UnansweredWrites } from './lost-answers.ts';

/** What the service has taken of a save that failed. */
export interface PartialSave {
  updatedTest?: Test;
  /** By the keys of the document. */
  flowsByOldKey: Record<string, Flow>;
  unanswered: UnansweredWrites;
  /** What is to be taken back before anything else is written. */
  underWay?: SaveUnderWay;
  /** Somebody else has saved meanwhile: the next attempt puts this version in the place of theirs. */
  overwrites?: true;
  /** Others have changed a flow that was changed here, too. */
  hasSharedChange?: true;
  /** Somebody else has deleted the test or a flow of it: the next attempt brings that back. */
  restores?: true;
}

const baseTexts = {
  test: 'Unable to save test!',
  plan: 'Unable to save plan!',
  size: 'Test too large to save. Please split into smaller tests and try again.',
  deleted: 'Somebody else has deleted this test or a flow of it.',
  unanswered: 'The service did not answer.',
};

/** `partial` goes into the next attempt, which then writes nothing twice. */
export class ApiTestSaveError extends Error {
  partial: PartialSave = { flowsByOldKey: {}, unanswered: {} };

  constructor(
    readonly kind: keyof typeof baseTexts,
    readonly reason: string,
  ) {
    super(baseTexts[kind] + (reason && ` (${reason})`));
  }
}

export async function buildSaveError(
  entity: 'flow' | 'test' | 'plan',
  failure: unknown,
): Promise<ApiTestSaveError> {
  if (failure instanceof ApiTestSaveError) return failure;
  if (statusOf(failure) === 413) return new ApiTestSaveError('size', '');
  if (isMissing(failure)) return new ApiTestSaveError('deleted', '');
  return new ApiTestSaveError(entity === 'plan' ? 'plan' : 'test', await reasonOf(failure));
}
