/*
 * Reduces the actions that add, group, update, replace and collapse flows in the recorded test.
 * Each case edits a state from `editable`, whose steps still belong to the earlier state, so an
 * existing step is swapped through `ownStep` before it changes. Cases that change the test finish
 * with `withNewStateVersion`, which compares it with the last save; receiving a flow and
 * collapsing one leave that out. Where positions shift, the case also works out where the cursor
 * `nextStepIndex` goes.
 */
import { RollbarUtil } from '../../../../model/page/index.ts';
import {
  type Flow,
  factsOfFlow,
  flowKeyOf,
  getLastStepForIndex,
  type ImportedFlowInfo,
  isOwnFlow,
  isStepWithReusableFlow,
  type JourneyFlows,
  type Snippet,
  type TrainerStep,
} from '../../../../model/steps/index.ts';
import { type ActionOf, type ActionWith, FlowActionTypes, type StoreAction } from '../../action.ts';
import { getInitialVariables } from '../../initial-variables.ts';
import type { Reduction } from '../../slice.ts';
import type { RecordingState } from '../recording-state.ts';
import type { TrainingSession } from '../training.ts';
import type * as actions from './actions.ts';
import { RecordingActionTypes as Type } from './actions.ts';
import { editable, hashOfTest, ownStep, withNewStateVersion } from './edit.ts';
import { incrementIndexInLayer, incrementStepIndex, indexEqual } from './positions.ts';
import { insertionIndex } from './recording.ts';
import { getSelectedStepIndices, withSelectionCounted } from './selection.ts';

/**
 * Without the check for undefined, a step that has no flow key would match a flow that has no id.
 */
const isFlow = (step: TrainerStep, id: string | undefined): boolean =>
  id !== undefined && flowKeyOf(step) === id;

interface FlowInsertion extends StoreAction {
  flow: Flow;
  snippets: Record<string, Snippet>;
  trainingSession: TrainingSession;
}

const insertFlow: Reduction<RecordingState, FlowInsertion> = (
  state,
  { type, flow, snippets, trainingSession },
) => {
  const next = editable(state);
  const cursor = insertionIndex(state);
  // Read from the state before the import, so the new use is not among them and an empty list
  // means that the flow is new to the test.
  const uses = state.flowSteps.steps.filter(step => isFlow(step, flow.invariant_id));
  // What the flow was when it last stood in the test does not count any more.
  if (!uses.length && flow.invariant_id) delete next.flowSteps.importedFlowInfo[flow.invariant_id];
  try {
    const { variables } = getInitialVariables(trainingSession);
    next.flowSteps.importFlow(flow, cursor, variables, snippets);
    // A flow has one name, wherever the test uses it.
    const description = uses.find(use => use.annotations?.description)?.annotations?.description;
    if (description) next.flowSteps.steps[cursor[0]!]!.annotations = { description };
  } catch (error) {
    const { deployment, journey, planId, url } = trainingSession;
    RollbarUtil.error('Error parsing zerezuzezo when adding a new flow', error, {
      journeyName: state.sessionName,
      journeyDescription: state.sessionDescription,
      deploymentId: deployment?.id,
      organizationId: deployment?.organization_id,
      trainingAction: type,
      startingURL: url,
      journey: { journeyId: journey?.id, journeyFlows: journey?.journeyFlows?.map((own: Flow) => own.id) },
      planId,
      flow: flow.id,
    });
    // Thrown on after the report, so that no half-filled copy is returned as the new state.
    throw error;
  }
  // Flows hold no flows: a cursor inside one moves on with the flow that it is in.
  const nextStepIndex =
    cursor.length > 1 ? incrementIndexInLayer(cursor, 0) : incrementStepIndex(next, cursor);
  // With the cursor at [2, 1] the new flow stands at 2 and the flow around the cursor moves to 3,
  // so the cursor becomes [3, 1].
  return withSelectionCounted(withNewStateVersion({ ...next, nextStepIndex }));
};

/** A new flow takes in the selected steps of the test's own list. */
const positionsToTake = ({ flowSteps }: RecordingState): number[] =>
  getSelectedStepIndices(flowSteps).flatMap(index =>
    index.length === 1 && !isStepWithReusableFlow(getLastStepForIndex(flowSteps, index)) ? index : [],
  );

/** In place of the first step that it takes in; without any, at the cursor. */
export const positionOfNewFlow = (state: RecordingState): number =>
  positionsToTake(state)[0] ?? insertionIndex(state)[0]!;

/** An empty flow takes in the cursor. Otherwise the cursor stays before the step that it was before. */
const createFlow: Reduction<RecordingState, ActionWith<{ flow: Flow }>> = (state, { flow }) => {
  const next = editable(state);
  const { flowSteps } = next;
  const taken = positionsToTake(state);
  const position = positionOfNewFlow(state);
  // Picked out before the list is filtered, because the positions in `taken` count in the full
  // list.
  const steps = taken.map(at => flowSteps.steps[at]!);
  flowSteps.steps = flowSteps.steps.filter(step => !steps.includes(step));
  // The position still holds after the removal: it is that of the first step taken, so none was
  // removed before it.
  flowSteps.importFlow({ ...flow, reusable: true }, [position]);
  const flowStep = flowSteps.steps[position];
  if (!isStepWithReusableFlow(flowStep)) return state;
  flowStep.collapsed = false;
  flowSteps.importedFlowInfo[flowKeyOf(flowStep)!]!.flowSteps.steps = steps;
  const [cursor = 0, ...inside] = insertionIndex(state);
  // With steps 1 and 3 taken and the cursor at 4, two steps before it go and the flow comes in at
  // 1: 4 + 1 - 2 = 3, still before the same step. A cursor at or before the flow's position stays.
  const moved = cursor > position ? cursor + 1 - taken.filter(at => at < cursor).length : cursor;
  const nextStepIndex = steps.length ? [moved, ...inside] : [position, 0];
  return withNewStateVersion({ ...next, nextStepIndex });
};

/** Another record of a flow for a tree that is being edited. */
export function updateFlow(
  flowSteps: JourneyFlows,
  ...[flow, trackingId, stored]: Parameters<JourneyFlows['updateFlow']>
): void {
  // The update may reach any use of a flow, so each flow step is copied first; otherwise the
  // change would show in the states that the undo history keeps.
  for (const [position, step] of flowSteps.steps.entries()) {
    if (isStepWithReusableFlow(step)) ownStep(flowSteps, [position]);
  }
  flowSteps.updateFlow(flow, trackingId, stored);
}

const receiveFlow: Reduction<RecordingState, ActionOf<typeof actions.receiveFlow>> = (
  state,
  { flow, trackingId },
) => {
  const next = editable(state);
  const { flowSteps } = next;
  const known = flowSteps.importedFlow(flow.invariant_id) ?? flowSteps.importedFlow(trackingId);
  // The received record is also passed on unmerged as the stored one, so that a later comparison
  // still finds what the form has changed since.
  updateFlow(flowSteps, withUnsavedFacts(flow, known), trackingId, flow);
  return next;
};

const changeFlow: Reduction<RecordingState, ActionOf<typeof actions.changeFlow>> = (
  state,
  { flow, stepIndex },
) => {
  const next = editable(state);
  const { flowSteps } = next;
  const step = getLastStepForIndex(flowSteps, stepIndex);
  if (!isStepWithReusableFlow(step)) return state;
  // Read before the update, since the old description decides whether this is a rename. A missing
  // description and an empty one count as the same name.
  const known = flowSteps.importedFlow(flowKeyOf(step));
  const isRenamed = known && (flow.description ?? '') !== (known.flow.description ?? '');
  updateFlow(flowSteps, flow, step.instanceId, known?.stored);
  if (isRenamed) forgetNames(flowSteps, flowKeyOf(step)!);
  return withNewStateVersion(next);
};

/** What a form has changed while the save ran is kept. */
function withUnsavedFacts(flow: Flow, known: ImportedFlowInfo | undefined): Flow {
  // With no stored record, or no difference from it, there is nothing unsaved and the received
  // flow is taken whole.
  if (!known?.stored || factsOfFlow(known.flow) === factsOfFlow(known.stored)) return flow;
  const { description, parameters } = known.flow;
  // An emptied description is kept too; only an undefined one gives way to the received one.
  return { ...flow, ...(description !== undefined && { description }), ...(parameters && { parameters }) };
}

/** No change of the user's: what was saved stays so, and what was not is still to be saved. */
const takeOthersVersion: Reduction<RecordingState, ActionOf<typeof actions.takeOthersVersion>> = (
  state,
  { version: { flows, missing, snippets, trainingSession, ...names } },
) => {
  const before = hashOfTest(state);
  const next = { ...editable(state), ...names };
  const { flowSteps } = next;
  const { variables } = getInitialVariables(trainingSession);
  for (const [position, step] of flowSteps.steps.entries()) {
    // A use of a missing flow stays in the test as a step marked with an error; only the flow's
    // record is deleted below.
    if (!isStepWithReusableFlow(step)) continue;
    const own = ownStep(flowSteps, [position])!;
    if (missing.includes(flowKeyOf(step)!)) Object.assign(own, { flow: undefined, flowError: 'missing' });
  }
  for (const key of missing) delete flowSteps.importedFlowInfo[key];
  const [cursor = 0, ...inside] = state.nextStepIndex;
  // Taken after the loop has put the copies in place, because `indexOf` below finds the step by
  // identity.
  const atCursor = flowSteps.steps[cursor];
  const own = trainingSession.journey.journeyFlows.filter(isOwnFlow);
  for (const flow of flows) {
    const place = own.findIndex(({ invariant_id }) => invariant_id === flow.invariant_id);
    if (isOwnFlow(flow)) flowSteps.replaceOwnSteps(place, flow, variables, snippets);
    else flowSteps.replaceFlow(flow, variables, snippets);
  }
  // A cursor behind the last step stays behind the last step, however long the list has become. If
  // its step is gone, it falls back to its old number.
  const moved = atCursor ? flowSteps.steps.indexOf(atCursor) : flowSteps.steps.length;
  const position = moved < 0 ? cursor : moved;
  const isInside = inside.length > 0 && !missing.includes(flowKeyOf(flowSteps.steps[position]) ?? '');
  next.nextStepIndex = insertionIndex({
    ...next,
    nextStepIndex: isInside ? [position, ...inside] : [position],
  });
  const after = hashOfTest(next);
  const hashes = Object.entries(state.savedStateHashes);
  // If both hashes were A, both become the new B and the test stays pristine. If the saved one was
  // S and the current one A, S stays and the test still counts as changed.
  const savedStateHashes = Object.fromEntries(
    hashes.map(([name, hash]) => [name, hash === before ? after : hash]),
  );
  return withSelectionCounted(withNewStateVersion({ ...next, savedStateHashes }));
};

/** The name that a use of the flow was given before gives way to the flow's new one. */
function forgetNames(flowSteps: JourneyFlows, flowKey: string): void {
  for (const [position, step] of flowSteps.steps.entries()) {
    // Uses without a name of their own are skipped and stay shared with the earlier state. The
    // other annotations of a renamed use are kept.
    if (flowKeyOf(step) !== flowKey || !step.annotations?.description) continue;
    const { description: _, ...annotations } = step.annotations;
    ownStep(flowSteps, [position])!.annotations = annotations;
  }
}

/** A cursor inside a flow that is collapsed goes before it, but a replay keeps its place. */
const toggleFlow: Reduction<RecordingState, ActionOf<typeof actions.toggleFlow>> = (
  state,
  { stepIndex, collapsed, running },
) => {
  // Where no flow stands or nothing would change, the same state object is returned.
  const step = getLastStepForIndex(state.flowSteps, stepIndex);
  if (!isStepWithReusableFlow(step) || step.collapsed === collapsed) return state;
  const next = editable(state);
  Object.assign(ownStep(next.flowSteps, stepIndex)!, { collapsed });
  // For a flow at [2], a cursor at [2, 3] is inside and goes to [2] on collapse.
  const isCursorInside = indexEqual(state.nextStepIndex.slice(0, -1), stepIndex);
  return collapsed && isCursorInside && !running ? { ...next, nextStepIndex: stepIndex } : next;
};

export const flowEditCases: Record<string, Reduction<RecordingState>> = {
  [FlowActionTypes.RECORD_FLOW]: insertFlow,
  [FlowActionTypes.CREATE_FLOW]: createFlow,
  [Type.RECEIVE_FLOW]: receiveFlow,
  [Type.CHANGE_FLOW]: changeFlow,
  [Type.TAKE_OTHERS_VERSION]: takeOthersVersion,
  [Type.TOGGLE_FLOW]: toggleFlow,
};
