import type { Middleware } from 'redux';
import { FlowActionTypes, type StoreAction } from '../store/action.ts';
import { getPresentRecordingState } from '../store/selectors.ts';
import { reduceSlice } from '../store/slice.ts';
import { type HeldEdit, holdEdit } from '../store/slices/flows.ts';
import { RecordingActionTypes } from '../store/slices/recording-state/actions.ts';
import { hashOfFlow } from '../store/slices/recording-state/tree-hash.ts';
import { recordingState } from '../store/slices/recording-state.ts';
import type { RootState } from '../store/state.ts';

/** What people do to steps that can take them out of a flow, or bring some into one. */
const askedTypes: readonly string[] = [
  FlowActionTypes.BULK_COPY_AND_PASTE_SELECTED_STEPS,
  FlowActionTypes.BULK_DUPLICATE_SELECTED_STEPS,
  FlowActionTypes.DELETE_FLOW_ITEM,
  FlowActionTypes.EXPAND_CONTRACT_FLOW,
  FlowActionTypes.MOVE_FLOW_ITEM,
  RecordingActionTypes.BULK_DELETE_SELECTED_STEPS,
  RecordingActionTypes.DUPLICATE_FLOW_ITEM,
];

/** Whoever moves or copies steps out of a flow that other tests use, into it or about in it hears of those tests before. */
export const askForOtherTests: Middleware<object, RootState> =
  ({ dispatch, getState }) =>
  next =>
  action => {
    const edit = action as StoreAction;
    const held = askedTypes.includes(edit.type) ? changeOf(getState(), edit) : undefined;
    return held ? dispatch(holdEdit(held)) : next(action);
  };

/** Tried out on the state: what counts is which steps each flow has afterwards. */
function changeOf(state: RootState, edit: StoreAction): HeldEdit | undefined {
  const { flowJourneys, freedFlows } = state.flows;
  const before = getPresentRecordingState(state);
  const shared = Object.entries(before.flowSteps.importedFlowInfo).filter(
    ([key]) => Object.hasOwn(flowJourneys, key) && flowJourneys[key]!.count && !freedFlows.includes(key),
  );
  if (!shared.length) return undefined;
  const after = reduceSlice(recordingState, before, edit).flowSteps;
  const changes = shared.flatMap(([key, { flow, flowSteps }]) => {
    const left = after.importedFlow(key)?.flowSteps.steps.length;
    // Without the flow the test changes, and the flow does not.
    if (left === undefined || hashOfFlow(after, key) === hashOfFlow(before.flowSteps, key)) return [];
    return { key, steps: Math.max(flowSteps.steps.length - left, 0), flow };
  });
  const [most] = changes.toSorted((one, other) => other.steps - one.steps);
  return (
    most && {
      edit,
      name: most.flow.description ?? '',
      steps: most.steps,
      otherTests: flowJourneys[most.key]!.count,
      flowKeys: changes.map(({ key }) => key),
    }
  );
}
