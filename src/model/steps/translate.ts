import { ElementSelectorStore, isConfigured } from '../../find/selectors/index.ts';
import { type FindDescriptor, isCustomFindDescriptor, RollbarUtil } from '../page/index.ts';
import { deepCopy } from './copy.ts';
import { type FlowItem, maybeGetSourceEventIdentifier } from './flow-item.ts';
import { getStepTypeToListener, listenerTranslators } from './kinds.ts';
import { createMobileStep, VornStepAdapter } from './script/index.ts';
import type { StepWithFindImpl } from './step-with-find.ts';
import type { TrainerStep } from './trainer-step.ts';

/** A list of steps with the selectors of their elements. */
export interface StepList {
  steps: TrainerStep[];
  flowSelectors?: ElementSelectorStore | undefined;
}

export type RecordOperation = 'add' | 'replace';

/** Turns an item into a step and places it in the list. Nothing is recorded when no kind of step takes it. */
export function translateToZerezuzezoStep(
  flowSteps: StepList | undefined,
  item: FlowItem,
  index: number,
  mode: RecordOperation,
  selectorStore?: ElementSelectorStore,
): { recordedSteps: StepList; recordedIndex: number | undefined } {
  const list: StepList = flowSteps?.steps
    ? flowSteps
    : { steps: [], flowSelectors: new ElementSelectorStore() };
  const key = getStepTypeToListener(item.stepType) ?? item.listener ?? item.stepType;
  const translate = listenerTranslators.get(key ?? '');
  if (!translate) {
    RollbarUtil.warning(
      `no zerezuzezo translator for action with stepType [${item.stepType}] and listener [${item.listener}]`,
    );
    return { recordedSteps: list, recordedIndex: undefined };
  }
  const store = selectorStore ?? list.flowSelectors ?? new ElementSelectorStore();
  // The item goes on to the windows, which translate it by themselves: it has to stay as it is.
  const own = deepCopy(item);
  const step = translate(own, store, own.findOptions);
  if (!step) return { recordedSteps: list, recordedIndex: undefined };
  describeRecording(step, own);
  return { recordedSteps: list, recordedIndex: injectStep(step, list, index, mode) };
}

type DescribedStep = TrainerStep & Pick<FlowItem, 'selectorSearchResult' | 'shadowParents' | 'findOptions'>;

/** Carries over what every kind of step keeps of the item that it came from. */
function describeRecording(step: DescribedStep, item: FlowItem): void {
  const { selectorSearchResult, shadowParents, shadowParentsFindingConfidence } = item;
  if (selectorSearchResult && selectorSearchResult.skipped !== true) {
    step.selectorSearchResult = selectorSearchResult;
  }
  if (shadowParents) step.shadowParents = shadowParents;
  if (shadowParentsFindingConfidence) {
    const trainingHints = { ...step.findOptions?.trainingHints, shadowParentsFindingConfidence };
    step.findOptions = { ...step.findOptions, trainingHints };
  }
  step.options = { ...step.options, ...item.options };
  if (item.annotations) step.annotations = { ...step.annotations, ...item.annotations };
  const identifier = maybeGetSourceEventIdentifier(item);
  if (identifier) step.sourceEventIdentifiers.push(identifier);
}

/** Puts a step into a list, in place of the one there or before it, and gives the position where it stands. */
export function injectStep(
  step: TrainerStep,
  { steps }: { steps: TrainerStep[] },
  index: number,
  mode: RecordOperation,
): number {
  if (mode === 'replace') {
    try {
      const id = steps[index]?.stepId();
      if (id) step.setStepId(id);
    } catch (error) {
      RollbarUtil.error('Could not persist the step ID when editing a step', error);
    }
    // The list may have become shorter while the step was being edited.
    const position = Math.min(index, steps.length);
    steps[position] = step;
    return position;
  }
  const previous = steps[index - 1];
  const collapsing = step as TrainerStep & Partial<CollapsingStep>;
  // One step can't be switched on and off at once.
  const isSwitchedAlike = previous?.disabled === step.disabled;
  if (isSwitchedAlike && collapsing.canBeCollapsed && collapsing.isCollapsible!(previous)) {
    collapsing.mergePreviousStep!(previous);
    // What the user has said of the step goes on to hold.
    if (previous.annotations) step.annotations = { ...previous.annotations, ...step.annotations };
    const { findDescriptor, findOptions } = previous as StepWithFindImpl;
    if (isFindSetByUser(previous as StepWithFindImpl)) Object.assign(step, { findDescriptor, findOptions });
    steps[index - 1] = step;
    return index - 1;
  }
  steps.splice(index, 0, step);
  return index;
}

const isFindSetByUser = ({ findDescriptor, findOptions }: StepWithFindImpl): boolean =>
  isCustomFindDescriptor(findDescriptor) ||
  isConfigured(findDescriptor as FindDescriptor) ||
  findOptions?.waitUntil !== undefined ||
  findOptions?.autoHealOptions !== undefined;

/** A step that can take in the one recorded just before it. */
interface CollapsingStep {
  canBeCollapsed: boolean;
  isCollapsible(previous: TrainerStep): boolean;
  mergePreviousStep(previous: TrainerStep): void;
}

/** Makes a recorded mobile step one of the trainer's list. */
export function translateToVornStepV2(record: { stepName: string; vornStep: object }): VornStepAdapter {
  const step = createMobileStep(record.stepName, record.vornStep);
  if (!step) throw new Error(`Could not create step for step type: [${record.stepName}]`);
  return new VornStepAdapter(step);
}
