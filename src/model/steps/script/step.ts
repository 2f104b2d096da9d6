import type { VornAction } from './action.ts';
import type { StepDescriptor, UnknownStepDescriptor } from './descriptors.ts';
import {
  distinctStrings,
  findUniqueVariableReferencesInValue,
  type ScriptRecord,
  substituteVariable,
  withoutAbsentMembers,
  writeCall,
} from './script-values.ts';

/** A step class that is built from a statement or from a step of a mobile flow. */
export interface StepClass<Step extends VornStep = VornStep> {
  readonly zereZuzezoStepNames: readonly string[];
  readonly yamlZereZuzezoNames: readonly string[];
  readonly yamlStepName?: string;
  yamlArguments(members: ScriptRecord): unknown[];
  yamlActions(members: ScriptRecord): VornAction[];
  new (name: string, args: unknown[], actions: VornAction[]): Step;
}

/**
 * One statement of a test's script: the verb with its arguments, and the calls before it as actions. A verb that
 * no class claims stays a plain `VornStep`, which writes itself back as it was read.
 */
export class VornStep {
  /** The verbs by which the importer finds the class. */
  static readonly zereZuzezoStepNames: readonly string[] = [];
  /** The names by which it finds the class in a mobile flow. */
  static readonly yamlZereZuzezoNames: readonly string[] = [];

  static cloneAndRemoveUndefinedEntriesFromObject = withoutAbsentMembers;

  readonly name: string;
  readonly args: unknown[];
  readonly actions: VornAction[];
  /** Tells what runs the step: the class's first verb, unless the class says otherwise. */
  readonly actionCode: string;
  readonly stepVersion: number = 1;
  /** What the user noted on the step. */
  annotation?: ScriptRecord | undefined;
  /** The step's line of the flow's script description. */
  description?: string | undefined;
  id?: string | undefined;
  disabled = false;
  stepSourceIndexInFlow?: number;
  actionSourceIndexInStep?: number;
  cumulativeActionSourceIndexInFlow?: number;

  constructor(name: string, args: unknown[] = [], actions: VornAction[] = [], actionCode?: string) {
    this.name = name;
    this.args = args;
    this.actions = actions;
    this.actionCode = actionCode ?? new.target.zereZuzezoStepNames[0] ?? name;
  }

  /** Reads the body that `getFormattedStep` writes. */
  static fromYaml<Step extends VornStep>(this: StepClass<Step>, name: string, body: ScriptRecord): Step {
    // biome-ignore lint/complexity/noThisInStatic: every class reads its own bodies through this one method
    return readYaml(this, name, body);
  }

  /** The arguments of the verb, from the members of a body. */
  static yamlArguments(members: ScriptRecord): unknown[] {
    return members.args ?? [];
  }

  static yamlActions(_members: ScriptRecord): VornAction[] {
    return [];
  }

  getActionArgs(): unknown[] {
    return this.args;
  }

  getActionCode(): string {
    return this.actionCode;
  }

  /** The step's name in a mobile flow. */
  getStepName(): string {
    return (this.constructor as typeof VornStep).yamlZereZuzezoNames[0] ?? this.name;
  }

  getStepVersion(): number {
    return this.stepVersion;
  }

  stepId(): string | undefined {
    return this.id;
  }

  setStepId(id: string | undefined): void {
    this.id = id;
  }

  isDisabled(): boolean {
    return this.disabled;
  }

  setDisabled(flag: boolean): void {
    this.disabled = flag;
  }

  setDescription(text: string | undefined): void {
    this.description = text;
  }

  setAnnotation(record: ScriptRecord | undefined): void {
    this.annotation = record;
  }

  setStepSourceIndexInFlow(position: number): void {
    this.stepSourceIndexInFlow = position;
  }

  setActionSourceIndexInStep(position: number): void {
    this.actionSourceIndexInStep = position;
  }

  /** What runs the step. */
  toStepDescriptor(): StepDescriptor {
    const descriptor: UnknownStepDescriptor = {
      actionCode: this.actionCode,
      args: this.args,
      actions: this.actions,
    };
    return descriptor;
  }

  /** The statement, whether the step is disabled or not. */
  toZerezuzezo(): string {
    return [...this.actions.map(action => action.toZerezuzezo()), this.verbToZerezuzezo()].join('.');
  }

  protected verbToZerezuzezo(): string {
    return writeCall(this.name, this.args);
  }

  /** The step as a record of a mobile flow, {name: body}. */
  getFormattedStep(_forService?: boolean): Record<string, ScriptRecord> {
    const body = {
      ...this.annotationsAsYml(),
      ...this.yamlMembers(),
      id: this.id,
      disabled: this.disabled || undefined,
    };
    return { [this.getStepName()]: withoutAbsentMembers(body) };
  }

  /** The members from which `fromYaml` builds the step again. */
  protected yamlMembers(): ScriptRecord {
    return { args: this.args, actions: this.actions.map(({ name, args }) => ({ name, args })) };
  }

  annotationsAsYml(): ScriptRecord {
    return { ...this.annotation };
  }

  getInputVariables(): string[] {
    return distinctStrings([
      ...this.actions.flatMap(action => action.getInputVariables()),
      ...findUniqueVariableReferencesInValue(this.args),
    ]);
  }

  canContinueOnFailure(): boolean {
    return false;
  }

  canFailAtEnd(): boolean {
    return false;
  }

  getDescriptionForLogging(): string {
    return this.annotation?.description || this.description || this.getStepName();
  }

  /** For comparing two versions of a flow line by line. */
  toLineDiffFormat(): string {
    return JSON.stringify({
      annotation: this.annotation,
      disabled: this.isDisabled(),
      step: this.toZerezuzezo(),
    });
  }

  substituteZerezuzezoVariable(text: string): string {
    return substituteVariable(text);
  }
}

function readYaml<Step extends VornStep>(kind: StepClass<Step>, name: string, body: ScriptRecord): Step {
  const { id, disabled, description, note, ...members } = body;
  const verb = kind.yamlStepName ?? kind.zereZuzezoStepNames[0] ?? name;
  const step = new kind(verb, kind.yamlArguments(members), kind.yamlActions(members));
  step.setStepId(id);
  step.setDisabled(disabled === true);
  return step;
}
