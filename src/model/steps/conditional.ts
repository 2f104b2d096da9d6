import { type Part, type Phrase, say } from '../page/index.ts';
import type { VornStep } from './script/index.ts';

export const CONDITIONAL_TYPE_IF = 'IF';
export const CONDITIONAL_TYPE_ELSEIF = 'ELSEIF';

/** A step that checks something can open a branch of the test instead. */
export interface ConditionalFields {
  wrapInConditional?: boolean | undefined;
  wrapInConditionalType?: string | undefined;
}

const isElseIf = (step: ConditionalFields): boolean => step.wrapInConditionalType === CONDITIONAL_TYPE_ELSEIF;

/** The calls of a step, closed by the one that makes them a condition, or by `otherwise`. */
export function writeConditional(step: ConditionalFields, calls: string[], otherwise?: string): string {
  const chain = (...parts: (string | undefined)[]) => parts.filter(Boolean).join('.');
  if (!step.wrapInConditional) return chain(...calls, otherwise);
  return isElseIf(step)
    ? chain('conditional_else()', ...calls, 'conditional_else_if()')
    : chain(...calls, 'conditional_if()');
}

/** What the sentence of a condition begins with; nothing for a step that opens no branch. */
export function humanConditionalPrefix(step: ConditionalFields): string | undefined {
  if (!step.wrapInConditional) return undefined;
  return isElseIf(step) ? 'ELSE IF' : 'IF';
}

/** What a step claims: checked, or as the condition of a branch. */
export function claimPhrase(
  step: ConditionalFields,
  claim: Part,
  otherwise = say`<b>Assert</b> ${claim}`,
): Phrase {
  if (!step.wrapInConditional) return otherwise;
  return isElseIf(step) ? say`<b>ELSE IF</b> ${claim}` : say`<b>IF</b> ${claim}`;
}

/** How the parsed step of a condition was wrapped. */
export function readConditional(scriptStep: VornStep): Required<ConditionalFields> | ConditionalFields {
  switch (scriptStep.getStepName()) {
    case 'If':
      return { wrapInConditional: true, wrapInConditionalType: CONDITIONAL_TYPE_IF };
    case 'ElseIf':
      return { wrapInConditional: true, wrapInConditionalType: CONDITIONAL_TYPE_ELSEIF };
    default:
      return { wrapInConditional: false };
  }
}
