import type { VornStep } from '../../model/steps/script/index.ts';
import { type StepResult, StepStatus } from '../contract.ts';

interface Condition {
  /** The steps around the condition run. */
  isReached: boolean;
  /** One of its branches has run or is running. */
  isTaken: boolean;
}

/** Which steps between an IF and its END run. */
export class Branches {
  isActive = true;
  private readonly conditions: Condition[] = [];

  /** Whether the step runs. Called for every step, with its action code. */
  enter(code: string): boolean {
    const innermost = this.conditions.at(-1);
    switch (code) {
      case 'conditional_if':
        this.conditions.push({ isReached: this.isActive, isTaken: false });
        return this.isActive;
      case 'conditional_else_if':
        this.isActive = Boolean(innermost?.isReached && !innermost.isTaken);
        return this.isActive;
      case 'conditional_else':
        this.isActive = Boolean(innermost?.isReached && !innermost.isTaken);
        return false;
      case 'conditional_end':
        this.isActive = innermost?.isReached ?? true;
        this.conditions.pop();
        return false;
      default:
        return this.isActive;
    }
  }

  /** After a condition has been judged. */
  decide(holds: boolean): void {
    const innermost = this.conditions.at(-1);
    this.isActive = holds;
    if (innermost && holds) innermost.isTaken = true;
  }
}

export const isCondition = (code: string): boolean =>
  code === 'conditional_if' || code === 'conditional_else_if';

/** A condition that does not hold is no failure of the test; one that nobody could judge is. */
export const isUnmet = (step: VornStep, { status, isConditionalFailure }: StepResult): boolean =>
  status === StepStatus.Failed && !isConditionalFailure && isCondition(step.getActionCode());
