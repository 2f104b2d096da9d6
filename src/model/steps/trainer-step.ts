import type { StepType } from './step-type.ts';

/** An account feature that a step needs. */
export interface StepFeature {
  id: string;
}

export const MAILBOX: StepFeature = { id: 'mailbox' };
export const PDF_STEPS: StepFeature = { id: 'pdf_steps' };

export interface StepOptions {
  /** The step offers an edit form. */
  editable?: boolean;
  /** "background": the trainer carries the step out itself, outside the page. */
  executionContext?: 'background';
  feature?: StepFeature;
  /** False: the step may not be copied. */
  duplicateStepEnabled?: boolean;
  timeoutMilliseconds?: number;
  readOnly?: boolean;
}

export interface StepAnnotations {
  description?: string;
  note?: string;
}

/** What the step list, the replay and the save ask of every step, the ones of mobile tests included. */
export interface TrainerStep {
  readonly stepType: StepType;
  disabled: boolean;
  options?: StepOptions | undefined;
  isExpanded?: boolean | undefined;
  isSelected?: boolean | undefined;
  annotations?: StepAnnotations | undefined;
  sourceEventIdentifiers: string[];

  getStepType(): StepType;
  setDisabled(flag: boolean): void;
  setStepId(id: string): void;
  stepId(): string | undefined;
  mergeOptions(partial: StepOptions): void;
  /** The step is saved as a record of a mobile flow, not as a line of script. */
  willGenerateJsonSteps(): boolean;
  willGenerateZerezuzezo(): boolean;
  /** The step's line of script, whether it is disabled or not. */
  generateZerezuzezo(): string;
  /** The variables that the step reads; absent where a snippet of the older form does not tell. */
  inputVariables(): string[] | undefined;
}
