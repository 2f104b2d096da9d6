import {
  CONDITIONAL_TYPE_ELSEIF,
  type ConditionalFields,
  StepType,
  type TrainerStep,
} from '../../model/steps/index.ts';
import { type ReplayResponse, StepStatus } from '../store/replay-response.ts';

/** One IF with all of its branches. */
interface ConditionalLevel {
  /** The step that opened it. */
  nextStep: TrainerStep;
  /**
   * `Pending` until its condition is known, then `Passed` or `Failed`; `Skipped` when the IF itself was not reached;
   * `NestedSkipped` once a branch has run and only later ones follow.
   */
  success: StepStatus;
}

type Kind = 'if' | 'elseIf' | 'else' | 'end';

function kindOf(step: TrainerStep & ConditionalFields): Kind | undefined {
  if (step.wrapInConditional) {
    return step.wrapInConditionalType === CONDITIONAL_TYPE_ELSEIF ? 'elseIf' : 'if';
  }
  if (step.stepType === StepType.CONDITIONAL_ELSE) return 'else';
  return step.stepType === StepType.CONDITIONAL_END ? 'end' : undefined;
}

/** Tells which steps of a run are passed over because they stand in a branch that is not taken. Serves one run. */
export class ConditionalStateStack {
  readonly stateStack: ConditionalLevel[] = [];
  stepsAreActive = true;

  /** For a run that tries one step out: where the step is an ELSE IF, the conditions before it did not hold. */
  static before(nextStep: TrainerStep): ConditionalStateStack {
    const stack = new ConditionalStateStack();
    stack.stateStack.push({ nextStep, success: StepStatus.Failed });
    return stack;
  }

  /** For a run that begins after the steps: it has been taken into the blocks that they leave open. */
  static after(steps: readonly TrainerStep[]): ConditionalStateStack {
    const stack = new ConditionalStateStack();
    for (const step of steps) {
      const kind = step.disabled ? undefined : kindOf(step);
      if (kind === 'if') stack.stateStack.push({ nextStep: step, success: StepStatus.Passed });
      if (kind === 'end') stack.stateStack.pop();
    }
    return stack;
  }

  runningStepsIsActive(): boolean {
    return this.stepsAreActive && !this.inElseIfBlockThatWasEnabled();
  }
  inElseIfBlockThatWasEnabled(): boolean {
    return this.getLastStackItem()?.success === StepStatus.NestedSkipped;
  }
  getStackDepth(): number {
    return this.stateStack.length;
  }
  getLastStackItem(): ConditionalLevel | undefined {
    return this.stateStack.at(-1);
  }

  /** For every enabled step, before it would run. */
  prepareForNextStep(step: TrainerStep): void {
    const kind = kindOf(step);
    if (kind) this.enter[kind](this.getLastStackItem(), step);
  }

  private readonly enter: Record<Kind, (top: ConditionalLevel | undefined, step: TrainerStep) => void> = {
    if: (_, nextStep) => {
      const isReached = this.runningStepsIsActive();
      this.stateStack.push({ nextStep, success: isReached ? StepStatus.Pending : StepStatus.Skipped });
    },
    elseIf: top => {
      const hadItsBranch = top?.success === StepStatus.Passed;
      this.takeNextBranch(top);
      if (top && hadItsBranch) top.success = StepStatus.NestedSkipped;
    },
    else: top => this.takeNextBranch(top),
    end: top => {
      if (top?.success !== StepStatus.Skipped) this.stepsAreActive = true;
      this.stateStack.pop();
    },
  };

  /** A run that began inside a block does not know its condition: what follows is the other branch. */
  private takeNextBranch(top: ConditionalLevel | undefined): void {
    if (!top) this.stepsAreActive = !this.stepsAreActive;
    else if (top.success !== StepStatus.Skipped && top.success !== StepStatus.NestedSkipped) {
      this.stepsAreActive = top.success !== StepStatus.Passed;
    }
  }

  /** For a step that was broken off and will run again. */
  withdraw(step: TrainerStep): void {
    if (kindOf(step) === 'if') this.stateStack.pop();
  }

  /** For every step that ran. A condition without an answer, or with an odd one, does not hold. */
  processStepResponse(step: TrainerStep & ConditionalFields, response: ReplayResponse | undefined): void {
    if (!step.wrapInConditional) return;
    const holds = response?.status === StepStatus.Passed;
    const top = this.getLastStackItem();
    if (top) top.success = holds ? StepStatus.Passed : StepStatus.Failed;
    this.stepsAreActive = holds;
  }
}
