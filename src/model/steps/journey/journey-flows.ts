import { ElementSelectorStore } from '../../../find/selectors/index.ts';
import { ownMember, RollbarUtil, uuidV4 } from '../../page/index.ts';
import { importAndGetUserDefinedVariables, importFlowParametersFromFlow } from '../../page/template/index.ts';
import { deepCopy } from '../copy.ts';
import { type Flow, isDefaultFlow, isOwnFlow } from '../flow.ts';
import type { FlowItem } from '../flow-item.ts';
import type { ZerezuzezoImporter } from '../importer.ts';
import {
  ExecuteFlowStep,
  type FlowConfiguration,
  type IterationConfiguration,
  isStepWithReusableFlow,
  nextFlowInstanceId,
} from '../kinds/execute-flow.ts';
import type { Snippet } from '../snippets.ts';
import { compareIndices, indexEqual, inSameFlowInstance, type StepIndex } from '../step-index.ts';
import { addStepSelectors } from '../step-selectors.ts';
import type { TrainerStep } from '../trainer-step.ts';
import { injectStep, type RecordOperation, translateToZerezuzezoStep } from '../translate.ts';
import type { StepVariables } from '../variable-lookup.ts';
import { withOverrides } from './flow-parameters.ts';
import { FlowSteps } from './flow-steps.ts';
import { withParametersGiven } from './given-parameters.ts';
import type { ImportedFlowInfo, RecordedStep, StepContext } from './step-context.ts';
import { flowKeyOf, getFlattenedSteps, getStepsForIndex } from './step-tree.ts';

/**
 * A whole test: its own steps in order, in which a reusable flow is one step, and the steps of each such flow,
 * held once however often it is used. Plain data but for its operations, which change it in place.
 */
export class JourneyFlows {
  steps: TrainerStep[] = [];
  /** By the flow's invariant id, or by the `instanceId` of its step while the flow is not saved. */
  importedFlowInfo: Record<string, ImportedFlowInfo> = {};
  flowSelectors = new ElementSelectorStore();

  /** The account features that the steps need. */
  get stepFeatureIds(): string[] {
    const features = getFlattenedSteps(this).map(({ step }) => step.options?.feature?.id);
    return [...new Set(features.filter(id => id !== undefined))];
  }

  /** Gives the importer, or nothing when the flow had been imported before. */
  importFlow(
    flow: Flow,
    index?: StepIndex,
    variables: StepVariables = {},
    snippets: Record<string, Snippet> = {},
    flowConfiguration?: FlowConfiguration,
    iterationConfig?: IterationConfiguration,
  ): ZerezuzezoImporter | undefined {
    const known = this.importedFlow(flow.invariant_id);
    const flowSteps = known ? known.flowSteps : new FlowSteps();
    const importer = known ? undefined : this.importSteps(flow, flowSteps, variables, snippets);
    const position = index?.[0] ?? this.steps.length;
    if (!isOwnFlow(flow)) {
      const step = new ExecuteFlowStep({
        ...(flow.invariant_id && { flowInvariantId: flow.invariant_id }),
        flow,
      });
      if (!flow.invariant_id) this.keepFlow(step.instanceId, flow, flowSteps);
      this.steps.splice(position, 0, step);
    } else {
      // The second time, the steps in the list already are those of the first.
      this.steps.splice(position, 0, ...(known ? flowSteps.steps.map(copyOfStep) : flowSteps.steps));
    }
    if (iterationConfig) {
      const { iteration_type, iteration_value } = iterationConfig;
      this.setIterationConfiguration([position], iteration_type, iteration_value);
    }
    if (flowConfiguration) this.setFlowConfiguration([position], flowConfiguration);
    return importer;
  }

  /** A step stands for the missing flow, with what the test has set for it: somebody may bring the flow back. */
  importMissingFlow(
    id: string,
    flowConfiguration?: FlowConfiguration,
    iterationConfig?: IterationConfiguration,
  ) {
    const step = new ExecuteFlowStep({ flowInvariantId: id, isError: true, flowError: 'missing' });
    this.steps.push(Object.assign(step, { flowConfiguration, iterationConfig }));
  }

  /** The steps that somebody else has given the flow; each use of it has them from now on. */
  replaceFlow(flow: Flow, variables: StepVariables, snippets: Record<string, Snippet>): void {
    this.importSteps(flow, new FlowSteps(), variables, snippets);
    this.updateFlow(flow);
  }

  /** Those that somebody else has given the test itself. `position`: of the steps that stand side by side, among such. */
  replaceOwnSteps(
    position: number,
    ...[flow, variables, snippets]: Parameters<JourneyFlows['replaceFlow']>
  ): void {
    const starts = [...this.steps.keys()].filter(
      at => !isStepWithReusableFlow(this.steps[at]) && (!at || isStepWithReusableFlow(this.steps[at - 1])),
    );
    const start = starts[position];
    if (start === undefined) return;
    const next = this.steps.findIndex((step, at) => at > start && isStepWithReusableFlow(step));
    const flowSteps = new FlowSteps();
    this.importSteps(flow, flowSteps, variables, snippets);
    this.steps.splice(start, (next < 0 ? this.steps.length : next) - start, ...flowSteps.steps);
  }

  private importSteps(
    flow: Flow,
    flowSteps: FlowSteps,
    variables: StepVariables,
    snippets: Record<string, Snippet>,
  ): ZerezuzezoImporter {
    try {
      importAndGetUserDefinedVariables(flow, variables);
      importFlowParametersFromFlow(variables, flow);
      const importer = flowSteps.import({ ...flow }, variables, snippets);
      const { flowInvariantId, flowSelectors } = importer.flowSteps;
      if (flowInvariantId) this.keepFlow(flowInvariantId, flow, flowSteps);
      this.flowSelectors.addStore(flowSelectors);
      return importer;
    } catch (error) {
      RollbarUtil.critical('Flow import failed', error);
      const { message } = error as Error;
      throw new Error(`The flow import failed. Flow ID: ${flow.id} Import error: ${message}`, {
        cause: error,
      });
    }
  }

  importedFlow(key: string | undefined): ImportedFlowInfo | undefined {
    return key ? ownMember(this.importedFlowInfo, key) : undefined;
  }

  private keepFlow(key: string, flow: Flow, flowSteps: FlowSteps): void {
    this.importedFlowInfo[key] = { flowId: key, flow, stored: flow, flowSteps };
  }

  /** Puts another version of a flow in place of the one before; the service has it, too, unless it says otherwise. */
  updateFlow(flow: Flow, trackingId?: string, stored: Flow | undefined = flow): void {
    if (isDefaultFlow(flow)) return;
    const { invariant_id } = flow;
    let info = this.importedFlow(invariant_id);
    if (!info && trackingId) {
      info = this.importedFlow(trackingId);
      if (info && invariant_id) {
        delete this.importedFlowInfo[trackingId];
        this.importedFlowInfo[invariant_id] = info;
      }
    }
    if (!info) return;
    info.flow = flow;
    info.stored = stored;
    for (const step of this.steps.filter(isStepWithReusableFlow)) {
      // Also one that the service has made anew, and that has another id now.
      const isTracked = trackingId && [step.instanceId, flowKeyOf(step)].includes(trackingId);
      const isSameFlow = invariant_id && step.flowInvariantId === invariant_id;
      if (isTracked || isSameFlow) Object.assign(step, { flow, flowInvariantId: invariant_id });
    }
  }

  recordStep(
    item: FlowItem,
    index: StepIndex,
    operation: RecordOperation,
    disabled = false,
  ): RecordedStep | undefined {
    const { flowSteps, flowStepIndex, step } = this.toStepContext(index);
    if ((operation !== 'add' && operation !== 'replace') || !flowSteps) return undefined;
    const annotations = operation === 'replace' && step?.annotations;
    const { recordedIndex } = translateToZerezuzezoStep(
      flowSteps,
      annotations ? { ...item, annotations } : item,
      flowStepIndex,
      operation,
      this.flowSelectors,
    );
    return this.finishRecording(flowSteps, index, recordedIndex, disabled);
  }

  /** The same for a step that is already built. */
  recordCompletedStep(
    step: TrainerStep,
    index: StepIndex,
    operation: RecordOperation,
    disabled = false,
  ): RecordedStep | undefined {
    const { flowSteps, flowStepIndex, step: replaced } = this.toStepContext(index);
    if ((operation !== 'add' && operation !== 'replace') || !flowSteps) return undefined;
    if (operation === 'replace' && replaced?.annotations) step.annotations = replaced.annotations;
    addStepSelectors(step, this.flowSelectors);
    return this.finishRecording(
      flowSteps,
      index,
      injectStep(step, flowSteps, flowStepIndex, operation),
      disabled,
    );
  }

  private finishRecording(
    { steps }: FlowSteps,
    index: StepIndex,
    position: number | undefined,
    disabled: boolean,
  ): RecordedStep | undefined {
    const recordedStep = position === undefined ? undefined : steps[position];
    if (!recordedStep) return undefined;
    recordedStep.setDisabled(disabled);
    return { recordedStep, recordedIndex: [...index.slice(0, -1), position!] };
  }

  deleteStep(index: StepIndex): void {
    const { flowSteps, flowStepIndex } = this.toStepContext(index);
    if (!flowSteps) return;
    flowSteps.deleteStep(flowStepIndex);
    if (index.length === 1) this.steps = flowSteps.steps;
  }

  removeFlow(startStepIndex: StepIndex): void {
    const [position = 0] = startStepIndex;
    if (isStepWithReusableFlow(this.steps[position])) this.steps.splice(position, 1);
  }

  /** Puts copies of a flow's steps in place of the step that stands for it, with the values that it gave them. */
  unbundleFlow(index: StepIndex): void {
    const { step, flowStepIndex } = this.toStepContext(index);
    if (!isStepWithReusableFlow(step)) return;
    const steps = (this.importedFlow(flowKeyOf(step))?.flowSteps.steps ?? []).map(copyOfStep);
    const known = getFlattenedSteps(this).map(({ step }) => step);
    this.steps.splice(flowStepIndex, 1, ...withParametersGiven(steps, withOverrides(step), known));
  }

  duplicateStep(index: StepIndex): TrainerStep | undefined {
    const { step, flowSteps } = this.toStepContext(index);
    return step && flowSteps && this.duplicateIn(flowSteps, step);
  }

  private duplicateIn({ steps }: FlowSteps, step: TrainerStep): TrainerStep {
    const copy = copyOfStep(step);
    if (isStepWithReusableFlow(copy) && !copy.flowInvariantId) {
      const info = this.importedFlow(flowKeyOf(step));
      if (info) {
        const flowSteps = deepCopy(info.flowSteps);
        flowSteps.steps = info.flowSteps.steps.map(copyOfStep);
        this.keepFlow(copy.instanceId, copy.flow!, flowSteps);
      }
    }
    steps.splice(steps.indexOf(step) + 1, 0, copy);
    return copy;
  }

  /** Copies each step once, the last one first, also when it is addressed through several uses of its flow. */
  duplicateSteps(indices: StepIndex[]): TrainerStep[] {
    const distinct = new Map<string, StepContext>();
    for (const context of indices.map(index => this.toStepContext(index))) {
      const flowKey = flowKeyOf(JourneyFlows.getFlowParentStep(context)) ?? 'in-non-reusable-flow';
      distinct.set(`${flowKey}-${context.flowStepIndex}`, context);
    }
    return [...distinct.values()]
      .sort((a, b) => compareIndices(b.journeyStepIndex, a.journeyStepIndex))
      .flatMap(({ step, flowSteps }) => (step && flowSteps ? [this.duplicateIn(flowSteps, step)] : []));
  }

  /** `asSelection` is set while several selected steps are moved, one after the other. */
  moveStep(from: StepIndex, to: StepIndex, asSelection = false): void {
    const source = this.toStepContext(from);
    if (indexEqual(from, to)) {
      if (source.step) source.step.isSelected = false;
      return;
    }
    const target = this.toStepContext(to);
    if (!source.step || !target.flowSteps) return;
    if (this.isIllegalMoveFlowIntoFlow(source, target)) {
      console.warn('Cannot move flow inside another flow');
      return;
    }
    const isInSameList = inSameFlowInstance(from, to) || this.stepsAreInSameReusableFlow(from, to);
    const movesUp = asSelection && isInSameList && from.at(-1)! < to.at(-1)!;
    this.deleteStep(from);
    // Deleting replaces lists, so the target's is taken from its owner afterwards.
    const list = to.length === 1 ? this : target.flowSteps;
    injectStep(source.step, list, target.flowStepIndex - (movesUp ? 1 : 0), 'add');
    source.step.isSelected = false;
  }

  isIllegalMoveFlowIntoFlow(source: StepContext, target: StepContext): boolean {
    return source.reusable && target.journeyStepIndex.length > 1;
  }

  stepsAreInSameReusableFlow(a: StepIndex, b: StepIndex): boolean {
    const [first, second] = [a, b].map(index =>
      flowKeyOf(JourneyFlows.getFlowParentStep(this.toStepContext(index))),
    );
    return first !== undefined && first === second;
  }

  toStepContext(index: StepIndex): StepContext {
    const stepPath = getStepsForIndex(this, index).map(entry => entry.step);
    const step = stepPath.at(-1);
    const flowSteps =
      index.length > 1 ? this.importedFlow(flowKeyOf(stepPath.at(-2)))?.flowSteps : new FlowSteps(this.steps);
    return {
      flowId: isStepWithReusableFlow(step) ? step.flowInvariantId : undefined,
      flowSteps,
      flowStepIndex: index.at(-1) ?? 0,
      journeyStepIndex: index,
      reusable: isStepWithReusableFlow(step),
      step,
      stepPath,
      stepType: step?.stepType,
    };
  }

  /** The flow step that encloses the step; absent for one of the test's own steps. */
  static getFlowParentStep(context: StepContext): TrainerStep | undefined {
    return context.stepPath.at(-2);
  }

  setIterationConfiguration(index: StepIndex | undefined, type?: string, value?: unknown): void {
    const step = index && this.toStepContext(index).step;
    if (!isStepWithReusableFlow(step)) return;
    if (!type || value === undefined || value === null) {
      delete step.iterationConfig;
      delete step.flowConfiguration?.iterations;
      return;
    }
    step.iterationConfig = { iteration_type: type, iteration_value: value };
    step.flowConfiguration = { ...step.flowConfiguration, iterations: step.iterationConfig };
  }

  /** A configuration that says nothing of iterations leaves them as they are. */
  setFlowConfiguration(index: StepIndex, configuration: FlowConfiguration): void {
    const { step } = this.toStepContext(index);
    if (!isStepWithReusableFlow(step)) return;
    const { iterationConfig } = step;
    step.flowConfiguration = { ...(iterationConfig && { iterations: iterationConfig }), ...configuration };
    if (configuration.iterations) step.iterationConfig = configuration.iterations;
  }
}

/** A step like the given one, with an identity of its own. */
function copyOfStep(step: TrainerStep): TrainerStep {
  const copy = deepCopy(step);
  copy.setStepId(uuidV4());
  copy.isSelected = false;
  if (isStepWithReusableFlow(copy)) copy.instanceId = nextFlowInstanceId();
  return copy;
}
