import { fieldsOf, type Phrase, say } from '../../model/page/index.ts';
import { type ReplayResponse, StepStatus, told } from '../store/replay-response.ts';

/** What the step execution gives. */
interface StepResult {
  status: string;
  logInfo?: string;
  said?: Phrase;
  assertResult?: { success: boolean; shortReason?: string; because?: Phrase };
}

const isStepResult = (value: unknown): value is StepResult =>
  typeof value === 'object' && value !== null && typeof fieldsOf(value).status === 'string';

/** The result of a step as the user and the replay read it. All that it tells stays in it. */
export function translateStepResultForTrainer(result: unknown): ReplayResponse {
  if (!isStepResult(result)) {
    throw new Error('Step execution result not in correct format for translating to trainer result');
  }
  switch (result.status) {
    case StepStatus.Failed: {
      const { assertResult, logInfo } = result;
      const { success, shortReason, because = shortReason } = assertResult ?? {};
      const hasReason = success === false && because;
      const message = hasReason
        ? told(say`Assertion failed: ${because}`)
        : logInfo !== undefined && { message: logInfo };
      return { ...result, level: 'error', success: false, ...message };
    }
    case StepStatus.Passed:
    case StepStatus.Skipped:
      return { ...result, level: 'success', success: true };
    default:
      throw new Error(`Unhandled step execution status: ${result.status}`);
  }
}

/** A condition that does not hold is no reason to stop, nor is a check after which the test is to go on. */
export const shouldStop = ({
  level,
  isConditional,
  isConditionalFailure,
  onFailure,
}: ReplayResponse): boolean =>
  level === 'error' && onFailure === undefined && (!isConditional || isConditionalFailure === true);
