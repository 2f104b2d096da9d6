import { healedPhrase, type OtherName } from '../../find/selectors/index.ts';
import { type ElementSelector, isMobileElementSelector } from '../../model/page/index.ts';
import type { StepVariables } from '../../model/steps/index.ts';
import {
  generateHumanizedSteps,
  onlyMarksBranch,
  type StepIndex,
  type TrainerStep,
} from '../../model/steps/index.ts';
import { type ReplayResponse, StepStatus } from '../store/replay-response.ts';
import type { LogLine, StepRemark } from '../store/slices/output.ts';

/** What the output of the session says of a step that a replay has carried out, if anything. */
export function sessionLineOf(
  step: TrainerStep,
  index: StepIndex,
  response: ReplayResponse,
  variables: StepVariables,
): LogLine | null {
  if (onlyMarksBranch(step)) return null;
  const [record] = generateHumanizedSteps(index.slice(0, -1), [step], variables);
  const { logInfo, said, message, level, assertResult, isConditional, isConditionalFailure } = response;
  const common = {
    stepNumberPrefix: `${index.map(at => at + 1).join('.')} `,
    logLine: record?.step ?? logInfo ?? '',
    ...(record?.said && { said: record.said }),
    ...(level && { level }),
  };
  if (level === 'error') {
    const isUnmet = isConditional && !isConditionalFailure;
    const reason = assertResult?.because ?? assertResult?.shortReason ?? said ?? message;
    const remark: StepRemark = { about: 'told', reason };
    return { ...common, remark, ...(!isUnmet && { color: 'red' }) };
  }
  if (response.status === StepStatus.Skipped) return { ...common, remark: { about: 'told', reason: said } };
  const { healedSelector, otherName } = (response.find ?? {}) as {
    healedSelector?: ElementSelector;
    otherName?: OtherName;
  };
  if (healedSelector && !isMobileElementSelector(healedSelector)) {
    return {
      ...common,
      color: 'yellow',
      remark: { about: 'healed', reason: healedPhrase(healedSelector, otherName) },
    };
  }
  return {
    ...common,
    ...(logInfo && { logLine: logInfo, said }),
    color: healedSelector ? 'yellow' : 'green',
  };
}
