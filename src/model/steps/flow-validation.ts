import { inEnglish, type Phrase, say } from '../page/index.ts';
import { CONDITIONAL_TYPE_ELSEIF, type ConditionalFields } from './conditional.ts';
import type { Flow } from './flow.ts';
import type { HumanizedStep, StepValidationEntry } from './humanized-steps.ts';
import { isClickAndHoldStep } from './kinds/click-and-hold.ts';
import { isHtml5DragDropStep, isReleaseStep } from './kinds/release.ts';
import { StepType } from './step-type.ts';
import type { TrainerStep } from './trainer-step.ts';

/** Looks at the steps of one list in order and leaves its findings in their records. */
interface StepListValidator {
  processStep(step: TrainerStep, humanizedStep: HumanizedStep, flow?: Flow): void;
  finalizeValidations(humanizedSteps: HumanizedStep[]): void;
}

function report(record: HumanizedStep, said: Phrase): void {
  record.validation.push({ humanized: inEnglish(said), said });
}

type BranchWord = 'IF' | 'ELSE IF' | 'ELSE' | 'END';

function branchWordOf(step: TrainerStep & ConditionalFields): BranchWord | undefined {
  if (step.stepType === StepType.CONDITIONAL_ELSE) return 'ELSE';
  if (step.stepType === StepType.CONDITIONAL_END) return 'END';
  if (!step.wrapInConditional) return undefined;
  return step.wrapInConditionalType === CONDITIONAL_TYPE_ELSEIF ? 'ELSE IF' : 'IF';
}

/** Every IF has its END, with at most one ELSE as its last branch. Disabled steps do not run, so they do not count. */
class FlowValidationConditionals implements StepListValidator {
  private readonly open: { start: HumanizedStep; hasElse: boolean }[] = [];

  processStep(step: TrainerStep, record: HumanizedStep): void {
    const word = step.disabled ? undefined : branchWordOf(step);
    if (!word) return;
    if (word === 'IF') {
      this.open.push({ start: record, hasElse: false });
      return;
    }
    const block = this.open.at(-1);
    if (!block) report(record, say`This ${word} has no IF before it.`);
    else if (word === 'END') this.open.pop();
    else if (block.hasElse) report(record, say`This ${word} comes after the ELSE of the same IF.`);
    else block.hasElse = word === 'ELSE';
  }

  finalizeValidations(): void {
    for (const { start } of this.open.splice(0)) report(start, say`This IF has no END.`);
  }
}

/** What is taken hold of is let go again, and in the same way. */
class FlowValidationDragDrop implements StepListValidator {
  private held: { step: TrainerStep; record: HumanizedStep } | undefined;

  processStep(step: TrainerStep, record: HumanizedStep): void {
    if (step.disabled) return;
    if (isClickAndHoldStep(step)) {
      this.finalizeValidations();
      this.held = { step, record };
    } else if (isReleaseStep(step) && this.held) {
      if (isHtml5DragDropStep(this.held.step) !== isHtml5DragDropStep(step)) {
        const message = say`This click and hold and its release must both be HTML5 drags, or neither of them.`;
        report(this.held.record, message);
      }
      this.held = undefined;
    }
  }

  finalizeValidations(): void {
    if (this.held) report(this.held.record, say`This click and hold has no release after it.`);
    this.held = undefined;
  }
}

/** Checks one list of steps; the steps of a reusable flow are a list of their own. */
export class FlowValidation {
  readonly validators: readonly StepListValidator[] = [
    new FlowValidationConditionals(),
    new FlowValidationDragDrop(),
  ];

  processStep(step: TrainerStep, humanizedStep: HumanizedStep, flow?: Flow): HumanizedStep {
    for (const validator of this.validators) validator.processStep(step, humanizedStep, flow);
    return humanizedStep;
  }

  finalizeValidations(humanizedSteps: HumanizedStep[]): HumanizedStep[] {
    for (const validator of this.validators) validator.finalizeValidations(humanizedSteps);
    return humanizedSteps;
  }

  /** The findings by visible index; none of them means that the steps may be saved. */
  static validateStepsForSave(humanizedSteps: readonly HumanizedStep[]): Map<string, StepValidationEntry[]> {
    const faulty = humanizedSteps.filter(record => record.validation.length > 0);
    return new Map(faulty.map(record => [record.visibleIndex, record.validation]));
  }
}
