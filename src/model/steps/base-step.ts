import { uuidV4 } from '../page/index.ts';
import type { StepType } from './step-type.ts';
import type { StepAnnotations, StepOptions, TrainerStep } from './trainer-step.ts';
import { maybeExtractVariable } from './variable-lookup.ts';

/** How many of the page events that produced a step it remembers. */
export const MAX_DOM_EVENT_IDENTIFIERS = 20;

/**
 * A step of the trainer. All of its state is in plain fields: steps are copied, stored as JSON and revived from
 * it, so every class can be constructed without arguments and then given its fields.
 */
export class BaseStep implements TrainerStep {
  readonly stepType: StepType;
  disabled = false;
  options?: StepOptions | undefined;
  isExpanded?: boolean | undefined;
  isSelected?: boolean | undefined;
  annotations?: StepAnnotations | undefined;
  /** "<listener>-<time stamp>" of the page events that produced the step, oldest first. */
  sourceEventIdentifiers: string[] = [];
  /** The step's identity, which survives an edit. */
  id?: string | undefined;

  constructor(stepType: StepType) {
    this.stepType = stepType;
  }

  static maybeExtractVariable = maybeExtractVariable;

  getStepType(): StepType {
    return this.stepType;
  }

  setDisabled(flag: boolean): void {
    this.disabled = flag;
  }

  generateStepId(): void {
    this.id = uuidV4();
  }

  setStepId(id: string): void {
    this.id = id;
  }

  stepId(): string | undefined {
    return this.id;
  }

  mergeOptions(partial: StepOptions): void {
    this.options = { ...this.options, ...partial };
  }

  willGenerateJsonSteps(): boolean {
    return false;
  }

  willGenerateZerezuzezo(): boolean {
    return true;
  }

  generateZerezuzezo(): string {
    throw new Error(`Unimplemented function generateZerezuzezo for ${this.stepType}`);
  }

  inputVariables(): string[] | undefined {
    return [];
  }
}
