import { RollbarUtil } from '../../../../model/page/index.ts';
import {
  AUTO_LOGIN_FLOW_LENGTH,
  type Flow,
  FlowType,
  isAutoLoginFlow,
  JourneyFlows,
  populateAutoLoginFields,
  reviveJourneyFlows,
  type Snippet,
  type StepVariables,
} from '../../../../model/steps/index.ts';
import { type ActionOf, INITIALIZE_TRAINING_SESSION, LOAD_JOURNEY } from '../../action.ts';
import { setIconBadgeText } from '../../apis/browser-window.ts';
import { getInitialVariables } from '../../initial-variables.ts';
import type { Reduction } from '../../slice.ts';
import type { RecordingState } from '../recording-state.ts';
import {
  type BranchLoad,
  LOAD_SWITCHED_BRANCH,
  type SessionStart,
  type TrainedJourney,
  type TrainingSession,
} from '../training.ts';
import {
  type loadJourney,
  type saveTestDetails,
  RecordingActionTypes as Type,
  type takeUpUnsavedTest,
} from './actions.ts';
import { withNewStateVersion, withStepsSaved } from './edit.ts';

const startSession: Reduction<RecordingState, SessionStart> = (state, { trainingSessionState }) => {
  const { trainingSession: session, journeyName = '', journeyDescription } = trainingSessionState;
  return {
    ...state,
    trainerIsActive: true,
    sessionName: journeyName,
    sessionDescription: journeyDescription,
    deploymentId: session.deployment?.id ?? '',
    activeOrgId: session.organizationId ?? '',
    activeCloudSafeOrgId: session.cloudSafeOrganizationId ?? '',
    trainingAction: session.action ?? '',
    preRecording: session.localTestRun ? state.preRecording : true,
    testPristine: true,
    savedStateHashes: {},
    savePerformed: false,
    saveInProgress: false,
    hasRecorded: false,
    zerezuzezoLoadFailed: false,
    activeRecording: false,
    activeAssertion: { status: false },
    startingURL: session.url ?? '',
    journey: session.journey,
    flowSteps: new JourneyFlows(),
    bulkEditSteps: { selectedCount: 0 },
  };
};

/** The test of the session as a step tree, the cursor at its start. */
function initializeJourneyRecordingState(
  state: RecordingState,
  session: TrainingSession,
  snippets: Record<string, Snippet> = {},
): RecordingState {
  const flows: Flow[] = session.journey?.journeyFlows ?? [];
  const flowSteps = importFlows(session, flows, snippets);
  setIconBadgeText(String(flowSteps.steps.length));
  const isOnlyLogin = flows.length === 1 && isAutoLoginFlow(flows[0]);
  return withStepsSaved({
    ...state,
    journey: session.journey,
    flowSteps,
    nextStepIndex: [isOnlyLogin ? AUTO_LOGIN_FLOW_LENGTH : 0],
    isCursorAsOpened: true,
    bulkEditSteps: { selectedCount: 0 },
  });
}

/**
 * In the order of the test's own list, by whose positions its settings count. For a flow that is not there any more,
 * its id stands.
 */
function flowsInOrder({ flows: ids }: Partial<TrainedJourney> = {}, found: Flow[]): (Flow | string)[] {
  const isNamed = ({ id, invariant_id }: Flow) => [id, invariant_id].some(own => own && ids?.includes(own));
  if (!ids || !found.every(isNamed)) return found;
  return ids.map(
    wanted => found.find(({ id, invariant_id }) => [id, invariant_id].includes(wanted)) ?? wanted,
  );
}

function importFlows(
  session: TrainingSession,
  flows: Flow[],
  snippets: Record<string, Snippet>,
): JourneyFlows {
  const tree = new JourneyFlows();
  const { flowConfiguration, iterations } = session.journey ?? {};
  try {
    let variables: StepVariables = getInitialVariables(session).variables;
    for (const [position, flow] of flowsInOrder(session.journey, flows).entries()) {
      if (typeof flow === 'string') {
        tree.importMissingFlow(flow, flowConfiguration?.[position] ?? {}, iterations?.[position]);
        continue;
      }
      // A shared flow that is empty now stays in the test: it may get steps again.
      if (flow.flow_type === FlowType.ZEREZUZEZO && !flow.script && !flow.reusable) continue;
      const importer = tree.importFlow(
        isAutoLoginFlow(flow) ? populateAutoLoginFields({ ...flow }) : flow,
        [tree.steps.length],
        variables,
        snippets,
        flowConfiguration?.[position] ?? {},
        iterations?.[position] ?? {},
      );
      // A flow that the test has used before brings nothing new.
      variables = importer?.variables ?? variables;
    }
    return tree;
  } catch (error) {
    RollbarUtil.error('Error parsing zerezuzezo on edit', error, {
      journeyFlows: flows.map(({ id }) => id),
      journeyId: session.journey?.id,
      journeyName: session.journey?.name,
      organizationId: session.organizationId,
      planId: session.planId,
      startingURL: session.url,
      trainingAction: session.action,
    });
    throw error;
  }
}

export const sessionCases: Record<string, Reduction<RecordingState>> = {
  [INITIALIZE_TRAINING_SESSION]: startSession,
  [LOAD_JOURNEY]: (state, { trainingSession, snippets }: ActionOf<typeof loadJourney>) =>
    initializeJourneyRecordingState(state, trainingSession, snippets),
  [LOAD_SWITCHED_BRANCH]: (state, { newTrainingSession, snippets }: BranchLoad) =>
    initializeJourneyRecordingState(state, newTrainingSession, snippets),
  [Type.TAKE_UP_UNSAVED_TEST]: (state, { unsaved }: ActionOf<typeof takeUpUnsavedTest>) =>
    withNewStateVersion({
      ...state,
      ...unsaved,
      flowSteps: reviveJourneyFlows(unsaved.flowSteps),
      // The browser shows the first page, as with any test that is opened: what is done there belongs there.
      nextStepIndex: [0],
      isCursorAsOpened: true,
      // A save may have written the flows alike, and not the test: what was kept is still to be saved.
      savedStateHashes: {},
    }),
  [Type.SAVE_TEST_DETAILS]: (state, { name, description }: ActionOf<typeof saveTestDetails>) =>
    withNewStateVersion({ ...state, sessionName: name, sessionDescription: description }),
  [Type.LOAD_JOURNEY_FAILED]: state => ({ ...state, zerezuzezoLoadFailed: true }),
};
