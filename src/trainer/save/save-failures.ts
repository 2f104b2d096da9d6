import { statusOf } from '../../api/client/failure-status.ts';
import { translate } from '../../shell/texts/translate.ts';
import {
  FORBIDDEN_ERROR_CODE,
  NOT_FOUND_ERROR_CODE,
  PRECONDITION_FAILURE_ERROR_CODE,
  UNAUTHORIZED_ERROR_CODE,
} from '../host/service-requests.ts';
import type { SaveObstacle } from '../store/slices/training.ts';
import { SaveConflict } from './conflicts.ts';

export interface SaveFailure {
  message: string;
  /** Others have saved or deleted the test since the session read it: the user decides. */
  obstacle?: SaveObstacle;
}

export async function explain(error: unknown): Promise<SaveFailure> {
  const status = statusOf(error);
  const message = reasonFor(status);
  if (status === NOT_FOUND_ERROR_CODE) return { message, obstacle: { isDeleted: true } };
  if (status !== PRECONDITION_FAILURE_ERROR_CODE) return { message };
  const facts = error instanceof SaveConflict ? await error.facts() : {};
  return { message, obstacle: { isDeleted: false, ...facts } };
}

function reasonFor(status: number | undefined): string {
  switch (status) {
    case undefined:
      return translate('trainer:save.refused.content');
    case NOT_FOUND_ERROR_CODE:
      return translate('trainer:save.refused.deleted');
    case PRECONDITION_FAILURE_ERROR_CODE:
      return translate('trainer:save.refused.conflict');
    case FORBIDDEN_ERROR_CODE:
      return translate('trainer:save.refused.forbidden');
    case UNAUTHORIZED_ERROR_CODE:
      return translate('trainer:save.refused.login');
    case 507:
      return translate('trainer:save.refused.room');
    case 0:
      return translate('trainer:save.refused.unanswered');
    default:
      return translate('trainer:save.refused.service');
  }
}
