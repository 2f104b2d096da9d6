import { buildStepArgumentString, fieldsOf } from '../../page/index.ts';
import type { VornAction } from './action.ts';
import type { EvaluateFlowDescriptor } from './descriptors.ts';
import { JavaScriptAction, type JavaScriptActionDescriptor } from './javascript-action.ts';
import type { ScriptRecord } from './script-values.ts';
import { VornStep } from './step.ts';

/** Runs a snippet for its effects. */
export class EvaluateJavaScriptStep extends VornStep {
  static readonly stepName = 'EvaluateJavaScript';
  static override readonly zereZuzezoStepNames = [JavaScriptAction.zerezuzezoName];
  static override readonly yamlZereZuzezoNames = ['EvaluateJavaScript'];

  readonly evaluateJsAction: JavaScriptAction;

  constructor(name: string, args: unknown[], actions: VornAction[] = []) {
    super(name, args, actions);
    this.evaluateJsAction = new JavaScriptAction(JavaScriptAction.zerezuzezoName, args);
  }

  static override yamlArguments(members: ScriptRecord): unknown[] {
    return JavaScriptAction.fromYaml(members).getActionArgs();
  }

  override toStepDescriptor(): JavaScriptActionDescriptor {
    return this.evaluateJsAction.toDescriptor();
  }

  override getInputVariables(): string[] {
    return this.evaluateJsAction.getInputVariables();
  }

  protected override verbToZerezuzezo(): string {
    return this.evaluateJsAction.toZerezuzezo();
  }

  protected override yamlMembers(): ScriptRecord {
    return this.evaluateJsAction.toYaml();
  }
}

export function isEvaluateJavaScriptStep(step: unknown): step is EvaluateJavaScriptStep {
  return fieldsOf(step).getStepName?.() === EvaluateJavaScriptStep.stepName;
}

const EVALUATE_FLOW_STEP_NAME = 'EvaluateFlow';

/** Runs the steps of another flow: `evaluate_flow({"flowInvariantId":"…"}[, {…}])`. */
export class EvaluateFlowStep extends VornStep {
  static override readonly zereZuzezoStepNames = ['evaluate_flow'];
  static override readonly yamlZereZuzezoNames = [EVALUATE_FLOW_STEP_NAME];

  readonly flowDescriptor: ScriptRecord;
  readonly config: ScriptRecord | undefined;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    if (args.length < 1 || args.length > 2) throw new Error('EvaluateFlowStep expects 1 or 2 arguments');
    this.flowDescriptor = args[0] as ScriptRecord;
    this.config = args[1] as ScriptRecord | undefined;
  }

  static override yamlArguments({ descriptor, config }: ScriptRecord): unknown[] {
    return config ? [descriptor, config] : [descriptor];
  }

  override toStepDescriptor(): EvaluateFlowDescriptor {
    return {
      descriptor: this.flowDescriptor,
      ...(this.config && { config: this.config }),
      actionCode: this.actionCode,
    };
  }

  protected override verbToZerezuzezo(): string {
    const records = this.config ? [this.flowDescriptor, this.config] : [this.flowDescriptor];
    return `evaluate_flow(${records.map(params => buildStepArgumentString({ params, legacy: true })).join(', ')})`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { descriptor: this.flowDescriptor, config: this.config };
  }
}

export function isEvaluateFlowStep(step: unknown): step is EvaluateFlowStep {
  return fieldsOf(step).getStepName?.() === EVALUATE_FLOW_STEP_NAME;
}
