/*
 * Puts reusable flows into the recording and applies what a form has changed of them. An insertion
 * first settles which version to use, which may mean waiting for the service, and goes on only if
 * the same session is still open. The flow and its configuration are then stored as one edit, so
 * that a single undo removes both. Changes from a form take a path without waiting, either on the
 * flow at a given index or on a newly created one. Positions are worked out before the action that
 * adds a flow, since that action moves the cursor.
 */
import { addUserNamespace, type Phrase, RollbarUtil, say, variableNamed } from '../../model/page/index.ts';
import {
  type ExecuteFlowStep,
  type Flow,
  type FlowConfiguration,
  FlowType,
  flowKeyOf,
  isDefaultFlow,
  type StepIndex,
} from '../../model/steps/index.ts';
import { trainerPorts } from '../host/ports.ts';
import { updateTabSelectorsInTrainingContext } from '../host/tab-selectors.ts';
import { FlowActionTypes, segmentEventPayload, type Thunk } from '../store/action.ts';
import { getCurrentBranch } from '../store/entity-versions.ts';
import { getRootPath, trainerNavigation } from '../store/navigation.ts';
import { told } from '../store/replay-response.ts';
import type { FlowUpdate } from '../store/requests/recording.ts';
import {
  getNextStepIndex,
  getPresentRecordingState,
  getRecordedSteps,
  getTrainingSessionState,
  getVariables,
  isEditingInApp,
  isMobileTrainingSession,
  watchSession,
} from '../store/selectors.ts';
import {
  changeFlow,
  clearAllSelectedSteps,
  saveFlowConfiguration,
} from '../store/slices/recording-state/actions.ts';
import { positionOfNewFlow } from '../store/slices/recording-state/flow-edits.ts';
import { insertionIndex } from '../store/slices/recording-state/recording.ts';
import { SET_REPLAY_RESPONSE, setReplayResponse } from '../store/slices/replay.ts';
import { type TrainingSession, updateTrainingSession } from '../store/slices/training.ts';
import type { RootState } from '../store/state.ts';
import { refreshFlowParameters, updateFlowParameterMapping } from '../variables/flow-parameters.ts';
import { asOneEdit } from './one-edit.ts';
import { passOpeningSteps } from './opening-steps.ts';

export interface FlowInsertion {
  flow?: Flow;
  /**
   * Wins over `flowParameterOverrides`, which are used only when this is absent.
   */
  flowConfiguration?: FlowConfiguration;
  flowParameterOverrides?: Record<string, string>;
  trainingSession: TrainingSession;
}

/** Puts a reusable flow at the cursor, as it stands on the session's branch. */
export const insertFlow =
  (insertion: FlowInsertion): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { flowParameterOverrides: parameters, trainingSession } = insertion;
    if (!insertion.flow) {
      console.warn('tried to insert a non existant flow');
      return;
    }
    // Has to be set up before the first wait, so that it can later tell whether the session is
    // still the one that asked.
    const isSessionOpen = watchSession(getState);
    const flow = await dispatch(asOnCurrentBranch(insertion.flow, isSessionOpen));
    if (!flow || !isSessionOpen()) return;
    dispatch(passOpeningSteps(false));
    // Read after the opening steps are passed, so that the position and the missing variable fit
    // the state the flow goes into.
    const state = getState();
    // Taken before the flow is recorded: a flow put in at [1] moves the cursor to [2], and the
    // configuration would otherwise be saved for the wrong step.
    const position = flowPosition(state);
    // Asked before the insertion as well, since a flow that is already in the test no longer has
    // its input reported.
    const missing = valueToGive(flow, state);
    const snippets = state.snippets.latestByInvariantId;
    const configuration = insertion.flowConfiguration ?? (parameters && { parameters });
    dispatch(
      asOneEdit(edit => {
        edit({ type: FlowActionTypes.RECORD_FLOW, flow, snippets, trainingSession });
        if (configuration) edit(saveFlowConfiguration(position, configuration));
      }),
    );
    dispatch(updateTabSelectorsInTrainingContext());
    dispatch(trainerNavigation(getRootPath()));
    // One response replaces the other, so only one message is given, and the missing value comes
    // first.
    if (missing)
      dispatch(
        tell(
          say`This flow reads variable ${variableNamed(missing)}, which is empty in this test. Give it a value before you play the flow.`,
        ),
      );
    // Who records on would put steps behind the flow that belong before it.
    else if (!isEditingInApp(getState()))
      dispatch(
        tell(
          say`The page is still where it was before this flow. Play it from its menu before you record on.`,
        ),
      );
  };

const tell = (said: Phrase) => setReplayResponse({ level: 'warning', ...told(said) });

/** The first variable that the flow takes from its test, and that this one does not have. */
const valueToGive = ({ variables }: Flow, state: RootState): string | undefined =>
  variables?.inputs?.find(
    ({ name, default_value }) =>
      !default_value && !Object.hasOwn(getVariables(state), addUserNamespace(name)),
  )?.name;

/** Flows stand in the test's own list. */
const flowPosition = (state: RootState): StepIndex =>
  insertionIndex(getPresentRecordingState(state)).slice(0, 1);

/**
 * As the service has it now: the list may be old, and a save must know what it changes. The test's own copy of a flow
 * that it uses already stays as it is. Nothing when the service does not give the flow; the user is told.
 */
const asOnCurrentBranch =
  (flow: Flow, isSessionOpen: () => boolean): Thunk<Promise<Flow | undefined>> =>
  async (dispatch, getState) => {
    // Read once before the wait, so the request and a possible error report name the same branch.
    const { name } = getCurrentBranch(getState());
    const { invariant_id: id } = flow;
    // Without an invariant id there is nothing to ask the service for; such a flow, like a default
    // one, goes in as given.
    if (!id || isDefaultFlow(flow)) return flow;
    const used = getRecordedSteps(getState()).find(step => flowKeyOf(step) === id) as
      | ExecuteFlowStep
      | undefined;
    if (used?.flow) return used.flow;
    try {
      const api = await trainerPorts().service.api();
      const ofBranch = (await api.flows.getFlow(id, name)) as Flow;
      // Checked before the version is noted, or it would be written into the session that has
      // opened meanwhile.
      if (!isSessionOpen()) return undefined;
      // Read after the wait, so that versions noted in the meantime survive the merge. Fetching
      // "f" at version 2 adds `f: 2` to the others.
      const { flowEntityVersions } = getTrainingSessionState(getState());
      dispatch(
        updateTrainingSession({ flowEntityVersions: { ...flowEntityVersions, [id]: ofBranch.version } }),
      );
      return ofBranch;
    } catch (error) {
      // Reported even when the session has closed; the user is told only while it is still open.
      RollbarUtil.error('A flow could not be fetched for its branch', error, { id, branchName: name });
      if (!isSessionOpen()) return undefined;
      const response = { level: 'error', ...told(say`Error loading flows on branch`) };
      dispatch({ type: SET_REPLAY_RESPONSE, response });
      return undefined;
    }
  };

/** What a form has changed of a flow. Without an index the flow is new, and takes in the selected steps. */
export const placeFlow = ({ flow, index, flowConfiguration }: FlowUpdate): Thunk =>
  asOneEdit((dispatch, getState) => {
    if (index) dispatch(changeFlow(flow, index));
    // A new flow is placed only when no index came with the update; its position then serves for
    // the configuration.
    const position = index ?? dispatch(placeNewFlow(flow));
    // Without a configuration the parameters are not refreshed either.
    if (!flowConfiguration) return;
    dispatch(saveFlowConfiguration(position, flowConfiguration));
    // Reads the cursor afresh, as creating a flow has moved it.
    dispatch(refreshFlowParameters(getNextStepIndex(getState())));
    dispatch(updateFlowParameterMapping());
  });

const placeNewFlow =
  (flow: Flow): Thunk<StepIndex> =>
  (dispatch, getState) => {
    const flow_type = isMobileTrainingSession(getState()) ? FlowType.MOBILE : FlowType.ZEREZUZEZO;
    // Selected steps decide the place themselves, so the opening steps are passed only when the
    // selection is empty.
    if (!getPresentRecordingState(getState()).bulkEditSteps.selectedCount) dispatch(passOpeningSteps(false));
    // Worked out while the steps are still in the list: with [1] and [3] selected the flow goes to
    // [1].
    const position = [positionOfNewFlow(getPresentRecordingState(getState()))];
    // The flow is spread last, so a `flow_type` of its own overrides the one derived from the
    // session.
    dispatch({
      type: FlowActionTypes.CREATE_FLOW,
      flow: { flow_type, ...flow },
      meta: segmentEventPayload('Create Flow'),
    });
    // Only after the flow is created, which takes in the selected steps; cleared earlier, there
    // would be none to take.
    dispatch(clearAllSelectedSteps());
    return position;
  };
