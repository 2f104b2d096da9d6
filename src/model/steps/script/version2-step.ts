import { fieldsOf, isMobileFindDescriptor, type MobileFindDescriptor } from '../../page/index.ts';
import type { VornAction } from './action.ts';
import type { StepDescriptor } from './descriptors.ts';
import type { MobileStepDescriptor } from './mobile-descriptors.ts';
import { findUniqueVariableReferencesInValue, type ScriptRecord } from './script-values.ts';
import { VornStep } from './step.ts';

// biome-ignore lint/suspicious/noExplicitAny: each class has its own
type AnyDescriptor = any;

/**
 * A step whose whole content is one record, which also runs it and stands for it in a mobile flow. Whoever changes
 * the record changes the step.
 */
export class VornStepV2<Descriptor extends MobileStepDescriptor = AnyDescriptor> extends VornStep {
  static override readonly yamlZereZuzezoNames: readonly string[] = ['VornStepV2'];
  static readonly stepVersion = 2;

  override readonly stepVersion = 2;
  readonly descriptor: Descriptor;

  constructor(name: string, descriptor: Descriptor, actionCode: string = name, actions: VornAction[] = []) {
    super(name, [], actions, actionCode);
    this.descriptor = descriptor;
  }

  /** The body becomes the step's own record; the flow that it was read from stays as it is. */
  // biome-ignore lint/suspicious/noExplicitAny: the base promises the class that it is called on, which is this one
  static override fromYaml(name: string, body: ScriptRecord, actionCode?: string): any {
    return new VornStepV2(name, { ...body }, actionCode);
  }

  override getStepName(): string {
    return this.name;
  }

  override stepId(): string | undefined {
    return this.descriptor.id;
  }

  override setStepId(id: string): void {
    this.descriptor.id = id;
  }

  override isDisabled(): boolean {
    return Boolean(this.descriptor.disabled);
  }

  override setDisabled(flag: boolean): void {
    this.descriptor.disabled = flag;
  }

  override toStepDescriptor(): StepDescriptor & Descriptor {
    return this.descriptor;
  }

  override toZerezuzezo(): string {
    throw new Error('Mobile steps do not generate zerezuzezo');
  }

  override getFormattedStep(_forService?: boolean): Record<string, ScriptRecord> {
    return { [this.getStepName()]: { description: this.stepDescription(), ...this.descriptor } };
  }

  /** The step's sentence. */
  stepDescription(): string {
    throw new Error('Step description not implemented');
  }

  override getInputVariables(): string[] {
    return findUniqueVariableReferencesInValue(this.descriptor);
  }

  override getDescriptionForLogging(): string {
    return this.annotation?.description || this.stepDescription() || this.getStepName();
  }

  override toLineDiffFormat(): string {
    return JSON.stringify({
      annotation: this.annotation,
      disabled: this.isDisabled(),
      descriptor: this.toStepDescriptor(),
    });
  }
}

export function isVornStepV2(step: unknown): step is VornStepV2 {
  return fieldsOf(step).getStepVersion?.() === 2;
}

/** Only steps with a sentence of their own can say what they do. */
export function isVornStepV2StepDescriptionCompatible(step: unknown): step is VornStepV2 {
  return isVornStepV2(step) && step.stepDescription !== VornStepV2.prototype.stepDescription;
}

function isStepWithMobileFindDescriptor(descriptor: unknown): descriptor is { find: MobileFindDescriptor } {
  return isMobileFindDescriptor(fieldsOf(descriptor).find);
}

export function isVornStepV2WithMobileFindDescriptor(step: unknown): step is VornStepV2 {
  return isVornStepV2(step) && isStepWithMobileFindDescriptor(step.descriptor);
}
