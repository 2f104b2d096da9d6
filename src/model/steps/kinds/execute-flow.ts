import { fieldsOf, idsAreSeeded, named, say, uuidV4 } from '../../page/index.ts';
import type { Flow } from '../flow.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import type { TrainerStep } from '../trainer-step.ts';
import { PlainStep } from './plain-step.ts';

export const EXECUTE_FLOW = StepType.EXECUTE_FLOW;
export const FIELD__FLOW_PARAMETERS = 'parameters';
export const FIELD__FLOW_PARAMETERS_DEFAULTS = 'parameters-defaults';

/** How often a flow runs: a fixed number of times, by a variable or over a list. */
export interface IterationConfiguration {
  iteration_type?: string;
  iteration_value?: unknown;
}

export interface FlowConfiguration {
  /** The values that this use of the flow gives to its parameters, by name. */
  parameters?: Record<string, string>;
  iterations?: IterationConfiguration;
}

let instances = 0;

/** Tests begin with the first one. */
export function resetFlowInstanceIdIncrementer(): void {
  instances = 0;
}

/** Every process counts by itself; inside a store action the number has to be the same in all of them. */
export function nextFlowInstanceId(): string {
  return idsAreSeeded() ? String(Number.parseInt(uuidV4().slice(-12), 16)) : String(instances++);
}

/** Stands for a reusable flow in a step list. */
export class ExecuteFlowStep extends PlainStep {
  static override readonly type = StepType.EXECUTE_FLOW;

  flowInvariantId: string | undefined;
  /** Absent when the flow could not be loaded. */
  flow?: Flow | undefined;
  flowError?: unknown;
  /** Tells apart the steps that stand for one flow. */
  instanceId: string;
  collapsed = true;
  iterationConfig?: IterationConfiguration | undefined;
  flowConfiguration?: FlowConfiguration | undefined;

  constructor(init?: { flowInvariantId?: string; flow?: Flow; isError?: boolean; flowError?: unknown }) {
    super();
    // A revived step brings the number that it has.
    this.instanceId = init ? nextFlowInstanceId() : '';
    this.flowInvariantId = init?.flowInvariantId;
    if (init?.isError) this.flowError = init.flowError;
    else this.flow = init?.flow;
  }

  static generateStepFromVornStep(): ExecuteFlowStep {
    throw new Error('No script stands for the steps of a reusable flow');
  }

  override willGenerateZerezuzezo(): boolean {
    return false;
  }
}

/** One use of a flow with the steps that it runs. */
interface FlowInstance {
  flow: Flow;
  steps: TrainerStep[];
  instanceId: string;
  iterationConfig?: IterationConfiguration | undefined;
  flowConfiguration?: FlowConfiguration | undefined;
}

/** For hosts that put flows into a test themselves. */
export function buildFlowInstance(
  flow: Flow,
  steps: TrainerStep[],
  instanceId: string,
  iterationConfig?: IterationConfiguration,
  flowConfiguration?: FlowConfiguration,
): FlowInstance {
  return { flow, steps, instanceId, iterationConfig, flowConfiguration };
}

export const isStepWithReusableFlow = (step: unknown): step is ExecuteFlowStep =>
  fieldsOf(step).stepType === StepType.EXECUTE_FLOW;

export const executeFlowKind = defineKind({
  step: ExecuteFlowStep,
  sentence: ({ flow, flowInvariantId }) =>
    flow
      ? say`<b>Start</b> flow ${named(flow.description ?? '')}`
      : say`<b>Missing</b> flow ${named(String(flowInvariantId))}`,
});
