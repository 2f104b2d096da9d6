import type { Flow } from '../flow.ts';
import type { StepIndex } from '../step-index.ts';
import type { StepType } from '../step-type.ts';
import type { TrainerStep } from '../trainer-step.ts';
import type { FlowSteps } from './flow-steps.ts';

export interface ImportedFlowInfo {
  /** The key under which the entry was made. */
  flowId: string;
  flow: Flow;
  /** As the service has it: a form may have changed `flow` since. */
  stored?: Flow | undefined;
  flowSteps: FlowSteps;
}

/** Where an index leads. */
export interface StepContext {
  flowId?: string | undefined;
  /** The list that holds the position; absent when the index leads into something that is no flow. */
  flowSteps: FlowSteps | undefined;
  flowStepIndex: number;
  journeyStepIndex: StepIndex;
  /** The step there stands for a reusable flow. */
  reusable: boolean;
  step?: TrainerStep | undefined;
  /** The steps along the index, outermost first. */
  stepPath: (TrainerStep | undefined)[];
  stepType?: StepType | undefined;
}

export interface RecordedStep {
  recordedStep: TrainerStep;
  recordedIndex: StepIndex;
}
