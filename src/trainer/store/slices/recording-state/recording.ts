import { ElementSelectorStore } from '../../../../find/selectors/index.ts';
import { RollbarUtil } from '../../../../model/page/index.ts';
import {
  CONDITIONAL_TYPE_IF,
  type ConditionalFields,
  deepCopy,
  ElseStep,
  EndStep,
  type FlowItem,
  getLastStepForIndex,
  isConditionalStep,
  type JourneyFlows,
  maybeGetSourceEventIdentifier,
  type RecordedStep,
  type RecordOperation,
  type StepIndex,
  type TrainerStep,
  translateToVornStepV2,
  ZerezuzezoImporter,
} from '../../../../model/steps/index.ts';
import { FlowActionTypes, type StoreAction } from '../../action.ts';
import type { Reduction } from '../../slice.ts';
import type { RecordingState } from '../recording-state.ts';
import { editable, withNewStateVersion } from './edit.ts';
import { incrementStepIndex, lengthOfListAt } from './positions.ts';
import { withSelectionCounted } from './selection.ts';

/** Pages may report one event twice. */
function stepAlreadyRecorded(steps: readonly TrainerStep[], item: FlowItem): boolean {
  const identifier = maybeGetSourceEventIdentifier(item);
  return identifier !== undefined && steps.some(step => step.sourceEventIdentifiers.includes(identifier));
}

function treeHoldsStepOf({ steps, importedFlowInfo }: JourneyFlows, item: FlowItem): boolean {
  const lists = [steps, ...Object.values(importedFlowInfo).map(({ flowSteps }) => flowSteps.steps)];
  return lists.some(list => stepAlreadyRecorded(list, item));
}

/** The cursor, but never past the end of its list. */
export function insertionIndex(state: RecordingState): StepIndex {
  const cursor = state.nextStepIndex;
  return [...cursor.slice(0, -1), Math.min(cursor.at(-1)!, lengthOfListAt(state, cursor))];
}

interface Recording extends StoreAction {
  item: FlowItem;
  /** Of the step that the item takes the place of. */
  index?: StepIndex;
  advanceCursorAfterInsert: boolean;
}

const recordItem: Reduction<RecordingState, Recording> = (
  state,
  { item, index, advanceCursorAfterInsert },
) => {
  if (!index && treeHoldsStepOf(state.flowSteps, item)) {
    if (item.sourceEventTimeStamp) {
      const message = `Duplicate step ignored with timestamp ${item.sourceEventTimeStamp}`;
      RollbarUtil.warning(message);
    }
    return state;
  }
  const next = editable(state);
  const recorded = index ? replaceStep(next, item, index) : addStep(next, item, advanceCursorAfterInsert);
  const pendingUpload = changedUpload(item) ?? state.pendingUpload;
  if (!recorded && pendingUpload === state.pendingUpload) return state;
  const changed = withNewStateVersion({ ...next, pendingUpload });
  // A selected step may have been replaced, or have gone into the one that was typed on.
  return state.bulkEditSteps.selectedCount ? withSelectionCounted(changed) : changed;
};

function changedUpload({ listener }: FlowItem): boolean | undefined {
  if (listener === 'set-files') return true;
  return listener === 'await-uploads' ? false : undefined;
}

/** Items of mobile tests hold their step as it will be saved. */
function place(
  flowSteps: JourneyFlows,
  item: FlowItem,
  index: StepIndex,
  operation: RecordOperation,
  disabled = false,
): RecordedStep | undefined {
  const { stepName = '', vornStep } = item;
  if (!vornStep) return flowSteps.recordStep(item, index, operation, disabled);
  const step = translateToVornStepV2({ stepName, vornStep: deepCopy(vornStep) });
  return flowSteps.recordCompletedStep(step, index, operation, disabled);
}

function replaceStep({ flowSteps }: RecordingState, item: FlowItem, index: StepIndex): boolean {
  const replaced: (TrainerStep & ConditionalFields) | undefined = getLastStepForIndex(flowSteps, index);
  const recorded = place(flowSteps, item, index, 'replace', replaced?.disabled);
  // ELSE and END stand for a condition, whatever its form knows of them.
  if (recorded && replaced && isConditionalStep(recorded.recordedStep)) {
    const { wrapInConditional, wrapInConditionalType } = replaced;
    Object.assign(recorded.recordedStep, { wrapInConditional, wrapInConditionalType });
  }
  return recorded !== undefined;
}

/** Changes the cursor of the state that is being edited, too. */
function addStep(state: RecordingState, item: FlowItem, advanceCursor: boolean): boolean {
  const position = insertionIndex(state);
  const recorded = place(state.flowSteps, item, position, 'add');
  if (!recorded) return false;
  const { recordedStep, recordedIndex } = recorded;
  state.nextStepIndex = advanceCursor ? incrementStepIndex(state, recordedIndex) : position;
  // The wish for a condition is fulfilled.
  if ((recordedStep as ConditionalFields).wrapInConditional) state.wrapNextStepInConditional = false;
  if (opensIfBlock(recordedStep)) {
    for (const [offset, Step] of [ElseStep, EndStep].entries()) {
      const after = incrementStepIndex(state, recordedIndex, offset + 1);
      state.flowSteps.recordStep({ listener: Step.getStepType() }, after, 'add');
    }
  }
  return true;
}

const opensIfBlock = (step: TrainerStep & ConditionalFields): boolean =>
  isConditionalStep(step) &&
  step.wrapInConditional === true &&
  step.wrapInConditionalType === CONDITIONAL_TYPE_IF;

interface GeneratedStep extends StoreAction {
  serializedStep: string;
  index?: StepIndex;
  operation: RecordOperation;
  disabled?: boolean;
}

const recordGeneratedStep: Reduction<RecordingState, GeneratedStep> = (state, action) => {
  const { serializedStep, index, operation, disabled = false } = action;
  const importer = new ZerezuzezoImporter({ steps: [], flowSelectors: new ElementSelectorStore() });
  const step = importer.parseStepFromZerezuzezo(serializedStep);
  if (!step) return state;
  const next = editable(state);
  const position = index ?? insertionIndex(next);
  if (!next.flowSteps.recordCompletedStep(step, position, operation, disabled)) return state;
  return withNewStateVersion({ ...next, nextStepIndex: incrementStepIndex(next, position) });
};

export const recordingCases: Record<string, Reduction<RecordingState>> = {
  [FlowActionTypes.RECORD_FLOW_ITEM]: recordItem,
  [FlowActionTypes.RECORD_AI_GENERATED_STEP]: recordGeneratedStep,
};
