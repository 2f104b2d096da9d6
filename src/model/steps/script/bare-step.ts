/*
 * Supplies the output of steps without arguments: a descriptor holding the action code alone, a
 * call with empty brackets, and no YAML members.
 */
import type { StepDescriptor } from './descriptors.ts';
import type { ScriptRecord } from './script-values.ts';
import { VornStep } from './step.ts';

/** A step that consists of its verb alone. */
export abstract class BareStep extends VornStep {
  override toStepDescriptor(): StepDescriptor {
    return { actionCode: this.actionCode };
  }

  protected override verbToZerezuzezo(): string {
    return `${this.actionCode}()`;
  }

  protected override yamlMembers(): ScriptRecord {
    return {};
  }
}
