import { buildStepArgumentString, fieldsOf } from '../../page/index.ts';
import type { VornAction } from './action.ts';
import { isComparisonType } from './condition-action.ts';
import type { DatabaseQueryRecord, HttpRequestRecord, RequestRecord } from './descriptors.ts';
import { findUniqueVariableReferencesInValue, type ScriptRecord } from './script-values.ts';
import { VornStep } from './step.ts';
import { AssertionConditionField, OnFailure } from './vocabulary.ts';

/** A step that is one record: what to ask, what to assert on the answer and which variables to take from it. */
abstract class AbstractAssertionsAndVariablesStep extends VornStep {
  readonly stepName: string;
  readonly descriptor: RequestRecord;

  constructor(
    name: string,
    args: unknown[],
    actions: VornAction[],
    actionCode: string,
    stepName: string,
    descriptor: RequestRecord,
  ) {
    super(name, args, actions, actionCode);
    this.stepName = stepName;
    this.descriptor = descriptor;
  }

  static override yamlArguments(members: ScriptRecord): unknown[] {
    return [members];
  }

  override getStepName(): string {
    return this.stepName;
  }

  override toStepDescriptor(): RequestRecord {
    const descriptor: RequestRecord = JSON.parse(JSON.stringify(this.descriptor));
    for (const { assertion } of descriptor.assertions ?? []) {
      if (!isComparisonType(assertion)) throw new Error(`Invalid comparison type: ${assertion}`);
    }
    return { ...descriptor, actionCode: this.actionCode };
  }

  override getInputVariables(): string[] {
    return findUniqueVariableReferencesInValue(this.descriptor);
  }

  getOutputVariables(): string[] {
    return (this.descriptor.variables ?? []).map(({ name }) => name);
  }

  override canContinueOnFailure(): boolean {
    return this.onFailure() !== OnFailure.FailImmediately;
  }

  override canFailAtEnd(): boolean {
    return this.onFailure() === OnFailure.FailTestAtEnd;
  }

  protected override verbToZerezuzezo(): string {
    return `${this.actionCode}(${buildStepArgumentString({ params: this.descriptor, legacy: true })})`;
  }

  protected override yamlMembers(): ScriptRecord {
    return this.descriptor;
  }

  private onFailure(): string {
    return this.descriptor.options?.onFailure ?? OnFailure.FailImmediately;
  }
}

export class SendHttpRequestStep extends AbstractAssertionsAndVariablesStep {
  declare readonly descriptor: HttpRequestRecord;

  static override readonly zereZuzezoStepNames = ['send_http_request'];
  static override readonly yamlZereZuzezoNames = ['SendHttpRequest'];
  static readonly yamlStepName = 'SendHttpRequest';

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions, 'send_http_request', 'SendHttpRequest', (args[0] ?? {}) as RequestRecord);
  }

  /** Flows may name the comparators as people write them, "GreaterThan" for "greater_than". */
  static override yamlArguments(members: ScriptRecord): unknown[] {
    for (const entry of members.assertions ?? []) {
      if (Object.hasOwn(AssertionConditionField, entry.assertion) && entry.assertion !== 'AIPrompt') {
        entry.assertion = AssertionConditionField[entry.assertion as keyof typeof AssertionConditionField];
      }
    }
    return [members];
  }
}

export class DatabaseQueryStep extends AbstractAssertionsAndVariablesStep {
  declare readonly descriptor: DatabaseQueryRecord;

  static readonly stepName = 'DatabaseQuery';
  static override readonly zereZuzezoStepNames = ['database_query'];
  static override readonly yamlZereZuzezoNames = ['DatabaseQuery'];
  static readonly yamlStepName = 'DatabaseQuery';

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(
      name,
      args,
      actions,
      'database_query',
      DatabaseQueryStep.stepName,
      (args[0] ?? {}) as RequestRecord,
    );
  }
}

export function isDatabaseQueryStep(step: unknown): step is DatabaseQueryStep {
  return fieldsOf(step).getStepName?.() === DatabaseQueryStep.stepName;
}
