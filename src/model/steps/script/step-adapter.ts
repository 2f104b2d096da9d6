import { fieldsOf, type Phrase, say } from '../../page/index.ts';
import { StepType } from '../step-type.ts';
import type { StepAnnotations, StepOptions, TrainerStep } from '../trainer-step.ts';
import {
  EnterTextStep,
  HideKeyboardStep,
  MobileStep,
  NavigateBackStep,
  NavigateHomeStep,
  OpenAppStep,
  OpenLinkStep,
  PrepareSessionStep,
  PushFileStep,
  SetOrientationStep,
  TapStep,
} from './mobile-steps.ts';
import { ScrollStep } from './scroll-step.ts';
import { isVornStepV2, isVornStepV2StepDescriptionCompatible, type VornStepV2 } from './version2-step.ts';

interface AdaptedStep {
  step: { readonly stepName: string; new (descriptor: never): VornStepV2 };
  stepType: StepType;
  options?: StepOptions;
}

const editable: StepOptions = { editable: true };

/** The mobile steps that can stand in the trainer's step list. */
const adaptedSteps: readonly AdaptedStep[] = [
  { step: EnterTextStep, stepType: StepType.ENTER_TEXT, options: editable },
  { step: HideKeyboardStep, stepType: StepType.HIDE_KEYBOARD },
  { step: NavigateBackStep, stepType: StepType.NAVIGATE_BACK },
  { step: NavigateHomeStep, stepType: StepType.NAVIGATE_HOME },
  { step: OpenLinkStep, stepType: StepType.OPEN_DEEP_LINK, options: editable },
  { step: OpenAppStep, stepType: StepType.OPEN_APP },
  { step: PrepareSessionStep, stepType: StepType.PREPARE_SESSION },
  { step: PushFileStep, stepType: StepType.PUSH_FILE, options: editable },
  { step: ScrollStep, stepType: StepType.SCROLL, options: editable },
  { step: SetOrientationStep, stepType: StepType.SET_ORIENTATION, options: editable },
  { step: TapStep, stepType: StepType.TAP, options: editable },
];
const byStepName = new Map(adaptedSteps.map(entry => [entry.step.stepName, entry]));

function cliStepTypeToTrainerStepType(stepName: string): StepType {
  const entry = byStepName.get(stepName);
  if (!entry) throw new Error(`Unexpected step type in cli to trainer conversion: ${stepName}`);
  return entry.stepType;
}

function cliStepTypeToDefaultOptions(stepName: string): StepOptions {
  return { ...byStepName.get(stepName)?.options };
}

/** Builds the mobile step of a name from its record; nothing for a step that no step list can hold. */
export function createMobileStep(stepName: string, descriptor: object): VornStepV2 | undefined {
  const entry = byStepName.get(stepName);
  return entry && new entry.step(descriptor as never);
}

/** Lets a mobile step stand in the trainer's step list like any other. */
export class VornStepAdapter implements TrainerStep {
  readonly vornStep: VornStepV2;
  readonly stepType: StepType;
  options: StepOptions;
  /** The step's sentence. */
  description?: string | undefined;
  disabled: boolean;
  isExpanded?: boolean | undefined;
  isSelected?: boolean | undefined;
  annotations?: StepAnnotations | undefined;
  sourceEventIdentifiers: string[] = [];

  constructor(step: VornStepV2) {
    const stepName = step.getStepName();
    this.vornStep = step;
    this.stepType = cliStepTypeToTrainerStepType(stepName);
    this.options = cliStepTypeToDefaultOptions(stepName);
    if (isVornStepV2StepDescriptionCompatible(step)) this.description = step.stepDescription();
    this.disabled = step.isDisabled();
  }

  setStepId(id: string): void {
    this.vornStep.setStepId(id);
  }

  stepId(): string | undefined {
    return this.vornStep.stepId();
  }

  getStepType(): StepType {
    return this.stepType;
  }

  setDisabled(flag: boolean): void {
    this.disabled = flag;
    this.vornStep.setDisabled(flag);
  }

  mergeOptions(options: StepOptions): void {
    this.options = { ...this.options, ...options };
  }

  willGenerateJsonSteps(): boolean {
    return isVornStepV2(this.vornStep);
  }

  willGenerateZerezuzezo(): boolean {
    return !this.willGenerateJsonSteps();
  }

  generateZerezuzezo(): string {
    return this.vornStep.toZerezuzezo();
  }

  inputVariables(): string[] {
    return this.vornStep.getInputVariables();
  }
}

/** Nothing for a step that cannot say what it does. */
export function sentenceOfMobileStep({ vornStep, description }: VornStepAdapter): Phrase | undefined {
  if (vornStep instanceof MobileStep) return vornStep.sentence();
  return description === undefined ? undefined : say`${description}`;
}

export function isVornStepAdapter(step: unknown): step is VornStepAdapter {
  return fieldsOf(step).vornStep !== undefined;
}

/** Rebuilds an adapter that was stored as JSON or came from another process. */
export function reviveVornStepAdapter(record: {
  vornStep: { name: string; descriptor: object };
}): VornStepAdapter {
  const { vornStep, ...fields } = record;
  const step = createMobileStep(vornStep.name, vornStep.descriptor);
  if (!step) throw new Error(`Unexpected step type in cli to trainer conversion: ${vornStep.name}`);
  return Object.assign(new VornStepAdapter(step), fields);
}
