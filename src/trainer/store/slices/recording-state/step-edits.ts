/*
 * Carries out edits of recorded steps: deleting, dissolving, duplicating, pasting, disabling and
 * annotating them. An edit takes a draft from `editable`, changes its `flowSteps` in place, moves
 * the cursor `nextStepIndex` along where steps come or go, and passes the result through
 * `withNewStateVersion`. When there is nothing to edit, the reduction hands back the state it was
 * given and the draft is dropped. Uses of a reusable flow share one list of steps, so a step is
 * found by identity and can have several positions. The table at the end ties action types to
 * these reductions.
 */
import { type ElementSelector, isFindOneDescriptor } from '../../../../model/page/index.ts';
import {
  flowKeyOf,
  getLastStepForIndex,
  isStepWithFind,
  isStepWithReusableFlow,
  type JourneyFlows,
  type StepAnnotations,
  type StepIndex,
  type TrainerStep,
} from '../../../../model/steps/index.ts';
import { type ActionOf, type ActionWith, FlowActionTypes, type StoreAction } from '../../action.ts';
import type { Reduction } from '../../slice.ts';
import type { RecordingState } from '../recording-state.ts';
import type * as actions from './actions.ts';
import { RecordingActionTypes as Type } from './actions.ts';
import { editable, ownStep, withNewStateVersion } from './edit.ts';
import {
  adjustIndexAfterRemoval,
  incrementIndexInLayer,
  indexEqual,
  indexGreaterThan,
  indexLessThan,
  inSameFlowInstance,
  shiftIndex,
} from './positions.ts';
import {
  getSelectedStepIndices,
  walkSteps,
  withSelectionCleared,
  withSelectionCounted,
} from './selection.ts';

/** A step of a flow stands in every use of the flow. */
const positionsOf = (flowSteps: JourneyFlows, step: TrainerStep): StepIndex[] =>
  walkSteps(flowSteps).flatMap(entry => (entry.step === step ? [entry.index] : []));

/** Each step once, with one of its positions. */
const stepsAt = (flowSteps: JourneyFlows, indices: StepIndex[]): Map<TrainerStep, StepIndex> =>
  new Map(indices.map(index => [getLastStepForIndex(flowSteps, index)!, index]));

/**
 * One place is kept for each step, since a step whose flow stands twice has two positions but one
 * entry in the shared list. Deleting at both positions would take its neighbour as well: in "F(1
 * 2) F(1 2)" the second call would remove 2.
 */
function withStepsRemoved(state: RecordingState, indices: StepIndex[]): RecordingState {
  const { flowSteps } = state;
  // Has to come before the deletions, because the indices are positions in the old lists. It takes
  // all the indices, not just the places used below, as the cursor may stand in either use of a
  // flow.
  const nextStepIndex = adjustIndexAfterRemoval(state.nextStepIndex, indices);
  // From the last one up, so that the positions of the others hold.
  const places = [...stepsAt(flowSteps, indices).values()].sort((a, b) => (indexGreaterThan(a, b) ? -1 : 1));
  for (const index of places) flowSteps.deleteStep(index);
  return { ...state, nextStepIndex };
}

/** The steps of a dissolved flow take its place. */
function withFlowDissolved(state: RecordingState, index: StepIndex): RecordingState {
  // The growth of the top list is measured around `unbundleFlow`. In "1 F[2 3] 4 |5" the list
  // grows from 4 to 5 entries, as two steps replace one flow step, so `added` is 1 and the cursor
  // goes from [3] to [4].
  const { nextStepIndex: cursor, flowSteps } = state;
  const before = flowSteps.steps.length;
  flowSteps.unbundleFlow(index);
  const added = flowSteps.steps.length - before;
  const level = index.length - 1;
  const here = cursor.slice(0, level + 1);
  // The cursor stood inside the flow, whose level is gone now. It goes behind the first of the
  // freed steps: in "1 F(2 3 |4) 5" the cursor [1, 2] becomes [2]. The cap keeps it within the
  // list when the flow was the last entry and left nothing behind.
  if (indexEqual(here, index) && cursor.length > index.length) {
    const end = flowSteps.steps.length;
    return { ...state, nextStepIndex: [Math.min(index[0]! + 1, end)] };
  }
  // A cursor before the flow, or in another list, keeps its numbers. Behind it, only the number at
  // the flow's own level changes, so a cursor inside a later flow stays at the same step there.
  const isAfter = inSameFlowInstance(here, index) && indexLessThan(index, here);
  return isAfter ? { ...state, nextStepIndex: incrementIndexInLayer(cursor, level, added) } : state;
}

interface AtStep extends StoreAction {
  stepIndex: StepIndex;
}

const deleteFlowItem: Reduction<RecordingState, AtStep> = (state, { stepIndex }) => {
  // Looked up in the given state, then searched by identity in the draft. This works because
  // `editable` leaves the step objects shared until `ownStep` is asked for one. A flow step is
  // dissolved and its steps stay, while a plain step goes from each use of its flow.
  const step = getLastStepForIndex(state.flowSteps, stepIndex);
  if (!step) return state;
  const next = editable(state);
  const edited = isStepWithReusableFlow(step)
    ? withFlowDissolved(next, stepIndex)
    : withStepsRemoved(next, positionsOf(next.flowSteps, step));
  return withSelectionCounted(withNewStateVersion(edited));
};

const deleteFlow: Reduction<RecordingState, ActionOf<typeof actions.deleteFlow>> = (
  state,
  { startStepIndex },
) => {
  // `removeFlow` does not tell here whether it found a flow, so the lengths of the two top lists
  // are compared. This needs the draft to have a list of its own. If they are equal, the old state
  // is returned and no new version arises.
  const next = editable(state);
  next.flowSteps.removeFlow(startStepIndex);
  if (next.flowSteps.steps.length === state.flowSteps.steps.length) return state;
  // Cut to the first number, as the flow goes as a whole from the top list. With the cursor
  // inside, "1 F(2 |3) 4" becomes "1 |4": [1, 1] turns into [1].
  const nextStepIndex = adjustIndexAfterRemoval(state.nextStepIndex, [startStepIndex.slice(0, 1)]);
  return withSelectionCounted(withNewStateVersion({ ...next, nextStepIndex }));
};

const bulkDelete: Reduction<RecordingState> = state => {
  // Steps inside flows may be among the indices, and they do not move a cursor outside. In "1* 2
  // F(3* 4) 5* |6" the cursor goes from [4] to [2], for the steps 1 and 5 alone.
  const indices = getSelectedStepIndices(state.flowSteps);
  if (!indices.length) return state;
  return withNewStateVersion(withSelectionCleared(withStepsRemoved(editable(state), indices)));
};

/** Copies each of the steps in its place. The cursor stays before the step that it was before. */
function withStepsDuplicated(state: RecordingState, indices: StepIndex[]): RecordingState {
  const { nextStepIndex: cursor } = state;
  // The originals keep their mark, so a caller that does not clear the selection still has the
  // same steps selected.
  for (const copy of state.flowSteps.duplicateSteps(indices)) copy.isSelected = false;
  // Each level of the cursor is counted by itself, against the copied steps that stand before it
  // in the same list. In "1* 2* |3*" two indices are less than [2], which gives [4]; step 3 itself
  // does not count, so the cursor stays before it. In "F(1* |2)" the first number stays 0 and the
  // second goes from 1 to 2.
  const nextStepIndex = cursor.map((position, level) => {
    const here = cursor.slice(0, level + 1);
    const before = indices.filter(index => inSameFlowInstance(index, here) && indexLessThan(index, here));
    return position + before.length;
  });
  return { ...state, nextStepIndex };
}

/** Either the change tracking or the selection can be left to the caller. */
export function bulkDuplicateSelectedSteps(
  state: RecordingState,
  { renew = true, clear = true } = {},
): RecordingState {
  const indices = getSelectedStepIndices(state.flowSteps);
  if (!indices.length) return state;
  const duplicated = withStepsDuplicated(editable(state), indices);
  const renewed = renew ? withNewStateVersion(duplicated) : duplicated;
  return clear ? withSelectionCleared(renewed) : renewed;
}

const duplicateFlowItem: Reduction<RecordingState, AtStep> = (state, { stepIndex }) => {
  const step = getLastStepForIndex(state.flowSteps, stepIndex);
  if (!step) return state;
  const next = editable(state);
  // The positions in all uses are passed on, so that a cursor in any of them moves along.
  return withSelectionCounted(
    withNewStateVersion(withStepsDuplicated(next, positionsOf(next.flowSteps, step))),
  );
};

/** Puts copies of the selected steps before the cursor, and the cursor behind them. */
const copyAndPaste: Reduction<RecordingState> = state => {
  const next = editable(state);
  const { flowSteps } = next;
  // The list and the place in it that the cursor stands for. Both stay valid while the copies are
  // made, because `takeCopy` leaves the lists as long as they were.
  const target = flowSteps.toStepContext(state.nextStepIndex);
  if (!target.flowSteps) return state;
  const copies = [...stepsAt(flowSteps, getSelectedStepIndices(flowSteps))].flatMap(([step, index]) => {
    // Flows do not nest, so a selected flow is skipped when the cursor is inside one; the other
    // selected steps are still pasted.
    if (isStepWithReusableFlow(step) && state.nextStepIndex.length > 1) {
      console.warn('Cannot move flow inside another flow');
      return [];
    }
    return takeCopy(flowSteps, index);
  });
  // Nothing was selected, or all that was selected were flows that cannot go here.
  if (!copies.length) return state;
  // The copies go in at the cursor in the order of the selection. In "1* 2 3* |4" two copies move
  // the cursor from [3] to [5], so that a second paste would follow the first.
  target.flowSteps.steps.splice(target.flowStepIndex, 0, ...copies);
  const nextStepIndex = shiftIndex(state.nextStepIndex, copies.length);
  return withNewStateVersion(withSelectionCleared({ ...next, nextStepIndex }));
};

/** A copy that stands in no list yet. */
function takeCopy(flowSteps: JourneyFlows, index: StepIndex): TrainerStep[] {
  // `duplicateStep` puts the copy into the list of its original, so it is taken out again by
  // identity. The empty result lets the caller's `flatMap` pass over a step that could not be
  // copied.
  const list = flowSteps.toStepContext(index).flowSteps!.steps;
  const copy = flowSteps.duplicateStep(index);
  if (!copy) return [];
  list.splice(list.indexOf(copy), 1);
  copy.isSelected = false;
  return [copy];
}

/**
 * Writes to the step it is given, so it must get one that the draft owns; `onStep` and
 * `onSelection` see to that through `ownStep`.
 */
type StepChange<Action = unknown> = (step: TrainerStep, action: Action) => void;

/** Changes the step at the action's index. */
const onStep =
  <Action = unknown>(change: StepChange<Action>): Reduction<RecordingState, AtStep & Action> =>
  (state, action) => {
    const next = editable(state);
    const step = ownStep(next.flowSteps, action.stepIndex);
    if (!step) return state;
    change(step, action);
    return withNewStateVersion(next);
  };

/** Changes every selected step; they stay selected. */
const onSelection =
  <Action = unknown>(change: StepChange<Action>): Reduction<RecordingState, ActionWith<Action>> =>
  (state, action) => {
    const indices = getSelectedStepIndices(state.flowSteps);
    if (!indices.length) return state;
    const next = editable(state);
    // The indices come from the old state but hold in the draft too, since a change here touches
    // fields of steps and never the lists.
    for (const index of indices) change(ownStep(next.flowSteps, index)!, action);
    return withNewStateVersion(next);
  };

const setDisabled =
  (disabled: boolean): StepChange =>
  step =>
    step.setDisabled(disabled);

/** Flows stay on: no save can keep that a test leaves one out, and its runs would have it. */
const disableStep: StepChange = step => {
  if (!isStepWithReusableFlow(step)) step.setDisabled(true);
};

/** Of the steps that know what to do when they fail. */
const setOnFailure: StepChange<{ onFailure: string }> = (step, { onFailure }) => {
  // The `in` check keeps the field from being added to steps that have none.
  if ('onFailure' in step) step.onFailure = onFailure;
};

const annotate =
  <Action>(annotationsOf: (action: Action) => StepAnnotations): StepChange<Action> =>
  (step, action) => {
    // A new object, because the former state may still hold the old one. Fields that the change
    // does not name stay, and a field named with `undefined` replaces the old value.
    step.annotations = { ...step.annotations, ...annotationsOf(action) };
  };

/**
 * Picks out the description alone; otherwise `type` and `stepIndex` of the action would end up in
 * the annotations.
 */
const describeStep = onStep(annotate(({ description }: StepAnnotations) => ({ description })));

/** A flow has one name, wherever the test uses it. */
const describeEveryUse: Reduction<RecordingState, AtStep & StepAnnotations> = (state, action) => {
  const { steps } = state.flowSteps;
  const flow = flowKeyOf(getLastStepForIndex(state.flowSteps, action.stepIndex));
  if (flow === undefined) return describeStep(state, action);
  // The doubled brackets give `flatMap` an index of one number to keep. The top list is enough, as
  // flows do not stand in flows. Each use is described on the result of the one before, and the
  // positions hold because no step moves.
  const uses = steps.flatMap((step, position) => (flowKeyOf(step) === flow ? [[position]] : []));
  return uses.reduce((next, stepIndex) => describeStep(next, { ...action, stepIndex }), state);
};

/** What a replay has shown of the element that the step is about. */
const learnElement: StepChange<{ selector: ElementSelector }> = (step, { selector }) => {
  if (!isStepWithFind(step) || !isFindOneDescriptor(step.findDescriptor)) return;
  const { findDescriptor } = step;
  // The step may have got another element since the replay began, and what was learned does not
  // fit that one. On a match the learned fields win and the others stay.
  if (findDescriptor.selector.uuid !== selector.uuid) return;
  step.findDescriptor = { ...findDescriptor, selector: { ...findDescriptor.selector, ...selector } };
};

export const stepEditCases: Record<string, Reduction<RecordingState>> = {
  [FlowActionTypes.DELETE_FLOW_ITEM]: deleteFlowItem,
  [FlowActionTypes.DELETE_FLOW]: deleteFlow,
  [Type.BULK_DELETE_SELECTED_STEPS]: bulkDelete,
  // Wrapped, because the second parameter of the function takes options; passed directly, it would
  // get the action in their place.
  [FlowActionTypes.BULK_DUPLICATE_SELECTED_STEPS]: state => bulkDuplicateSelectedSteps(state),
  [FlowActionTypes.BULK_COPY_AND_PASTE_SELECTED_STEPS]: copyAndPaste,
  [FlowActionTypes.BULK_CHANGE_ASSERT_ON_FAILURE]: onSelection(setOnFailure),
  [Type.BULK_DISABLE_SELECTED_STEPS]: onSelection(disableStep),
  [Type.BULK_ENABLE_SELECTED_STEPS]: onSelection(setDisabled(false)),
  [Type.DUPLICATE_FLOW_ITEM]: duplicateFlowItem,
  [Type.DISABLE_FLOW_ITEM]: onStep(setDisabled(true)),
  [Type.ENABLE_FLOW_ITEM]: onStep(setDisabled(false)),
  [Type.TOGGLE_STEP_EXPANSION]: onStep(step => {
    step.isExpanded = !step.isExpanded;
  }),
  [Type.LEARN_ELEMENT]: onStep(learnElement),
  [Type.SAVE_STEP_ANNOTATIONS]: onStep(
    annotate(({ annotations }: { annotations: StepAnnotations }) => annotations),
  ),
  [Type.SAVE_STEP_DESCRIPTION]: describeEveryUse,
  [Type.SAVE_FLOW_CONFIGURATION]: (
    state,
    { stepIndex, flowConfiguration }: ActionOf<typeof actions.saveFlowConfiguration>,
  ) => {
    if (!isStepWithReusableFlow(getLastStepForIndex(state.flowSteps, stepIndex))) return state;
    const next = editable(state);
    // Called for its effect: the draft gets its own copy of the flow step before the configuration
    // is written, so that the former state keeps its values.
    ownStep(next.flowSteps, stepIndex);
    next.flowSteps.setFlowConfiguration(stepIndex, flowConfiguration);
    return withNewStateVersion(next);
  },
};
