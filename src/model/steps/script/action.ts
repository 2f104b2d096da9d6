import {
  findUniqueVariableReferencesInValue,
  type ScriptRecord,
  substituteVariable,
  writeCall,
} from './script-values.ts';

/** A call that stands before the verb of a statement. A call that no class claims stays as it is. */
export class VornAction {
  /** The calls by which the importer finds the class. */
  static readonly zereZuzezoStepNames: readonly string[] = [];
  static readonly yamlZereZuzezoNames: readonly string[] = [];

  static findUniqueVariableReferencesInValue = findUniqueVariableReferencesInValue;

  readonly name: string;
  readonly actionCode: string;
  readonly args: unknown[];
  actionSourceIndexInStep?: number;
  cumulativeActionSourceIndexInFlow?: number;

  constructor(name: string, actionCode: string, args: unknown[] = []) {
    this.name = name;
    this.actionCode = actionCode;
    this.args = args;
  }

  getActionArgs(): unknown[] {
    return this.args;
  }

  setActionSourceIndexInStep(position: number): void {
    this.actionSourceIndexInStep = position;
  }

  toZerezuzezo(): string {
    return writeCall(this.name, this.args);
  }

  /** The text with which the action opens a check of presence or by an AI prompt. */
  generateFindZerezuzezo(): string {
    return this.toZerezuzezo();
  }

  /** The same record at every call: steps map descriptors to their actions by identity. */
  toDescriptor(): object {
    return this;
  }

  toYaml(): ScriptRecord {
    return { name: this.name, args: this.args };
  }

  getInputVariables(): string[] {
    return findUniqueVariableReferencesInValue(this.args);
  }

  subVariable(text: string): string {
    return substituteVariable(text);
  }
}

/** An action class that the importer builds from a call. */
export interface ActionClass {
  readonly zereZuzezoStepNames: readonly string[];
  new (name: string, args: unknown[]): VornAction;
}
