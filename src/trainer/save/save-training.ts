import type { Test } from '../../api/models/index.ts';
import { ownMember, RollbarUtil } from '../../model/page/index.ts';
import { type ExecuteFlowStep, extractSnippetIds, type Flow } from '../../model/steps/index.ts';
import { translate } from '../../shell/texts/translate.ts';
import {
  createAndUpdateNonReusableFlows,
  createJourney,
  type FlowUpdateRecord,
  FORBIDDEN_ERROR_CODE,
  PRECONDITION_FAILURE_ERROR_CODE,
  type SavedFlow,
  UNAUTHORIZED_ERROR_CODE,
  updateJourney,
} from '../host/service-requests.ts';
import type { Thunk } from '../store/action.ts';
import { getCurrentBranch } from '../store/entity-versions.ts';
import { getPresentRecordingState, getTrainingSessionState, watchSession } from '../store/selectors.ts';
import { receiveFlow } from '../store/slices/recording-state/actions.ts';
import { updateTrainingSession } from '../store/slices/training.ts';
import type { RootState } from '../store/state.ts';
import { getTrainedJourney } from '../store/trained-journey.ts';
import { refuseConflict } from './conflicts.ts';
import { getFlowsOfTest, isToBeWritten, type TestFlow, toFlowRecord } from './flows-of-test.ts';
import { buildJourneyObjectForApi, type TestParts } from './test-record.ts';
import { findFlowsMadeBefore, findTestMadeBefore, rememberCreations, TEST } from './unanswered-creations.ts';

export interface SaveResult {
  journey: Test;
  /** The plan that the test belongs to. */
  plan?: { id?: string };
  /** Of the snippets that the saved flows use. */
  snippets: string[];
}

export interface SaveFailure {
  /** Somebody else has saved the test since the session read it. */
  isConflict: boolean;
  message: string;
}

/** Nothing when the test could not be saved. */
export const saveTraining =
  (workspaceId: string): Thunk<Promise<SaveResult | undefined>> =>
  async dispatch => {
    const outcome = await dispatch(trySaving(workspaceId));
    return 'failure' in outcome ? undefined : outcome.saved;
  };

/** Writes the flows of the test and then the test itself to the current branch. */
export const trySaving =
  (
    workspaceId: string,
    isToOverwrite = false,
  ): Thunk<Promise<{ saved: SaveResult } | { failure: SaveFailure }>> =>
  async (dispatch, getState) => {
    const state = getState();
    try {
      const branchName = getCurrentBranch(state).name;
      const save: Save = {
        state,
        workspaceId,
        isToOverwrite,
        branchName,
        flows: getFlowsOfTest(state),
        isSessionOpen: watchSession(getState),
      };
      const updates = await updatesOf(save);
      // Flows come first, and must not replace those of somebody else's test.
      if (!isToOverwrite) await refuseConflict(state, updates, branchName);
      const records = await dispatch(writeFlows(save, updates));
      const journey = await dispatch(writeTest(save, records));
      return { saved: { journey, snippets: extractSnippetIds(records.map(flow => ({ flow }))) } };
    } catch (error) {
      const { journey } = getTrainingSessionState(state);
      const failure = explain(error);
      // Somebody else's save is no fault of the application.
      if (!failure.isConflict)
        RollbarUtil.error('The test could not be saved', error, { journeyId: journey?.id });
      return { failure };
    }
  };

/** All of a save is about the test as it was when the save began. */
interface Save {
  state: RootState;
  workspaceId: string;
  isToOverwrite: boolean;
  branchName: string;
  flows: TestFlow[];
  /** Another session must not take this test for its own. */
  isSessionOpen: () => boolean;
}

function explain(error: unknown): SaveFailure {
  const { statusCode, status } = error as { statusCode?: number; status?: number };
  const code = statusCode ?? status;
  return { isConflict: code === PRECONDITION_FAILURE_ERROR_CODE, message: reasonFor(code) };
}

/** Only requests have a status. */
function reasonFor(status: number | undefined): string {
  switch (status) {
    case undefined:
      return translate('trainer:save.refused.content');
    case PRECONDITION_FAILURE_ERROR_CODE:
      return translate('trainer:save.refused.conflict');
    case FORBIDDEN_ERROR_CODE:
      return translate('trainer:save.refused.forbidden');
    case UNAUTHORIZED_ERROR_CODE:
      return translate('trainer:save.refused.login');
    case 507:
      return translate('trainer:save.refused.room');
    case 0:
      return translate('trainer:save.refused.unanswered');
    default:
      return translate('trainer:save.refused.service');
  }
}

/** Gives the flows in their order, as the service has them now. */
const writeFlows =
  (save: Save, updates: FlowUpdateRecord[]): Thunk<Promise<Flow[]>> =>
  async (dispatch, getState) => {
    const saved = new Map<string, Flow>();
    const versions: Record<string, string | undefined> = {};
    const keep = ({ flow, tracking_id, entityVersion }: SavedFlow) => {
      saved.set(tracking_id, flow);
      versions[flow.invariant_id ?? ''] = entityVersion;
      // The test's own flows are steps in its list and not one of the flows there.
      if (flow.reusable && save.isSessionOpen()) dispatch(receiveFlow(flow, tracking_id));
    };
    const recordOf = ({ trackingId, stored }: TestFlow) => saved.get(trackingId) ?? stored;
    const created = updates.filter(({ update_type }) => update_type === 'create');
    const sent = Object.fromEntries(created.map(({ tracking_id, flow }) => [tracking_id, flow]));
    const settle = dispatch(rememberCreations(sent, save.isSessionOpen));
    try {
      await createAndUpdateNonReusableFlows(updates, save.branchName, keep);
    } catch (error) {
      settle(error, key => saved.has(key));
      throw error;
    } finally {
      // Also after a failure: the next save goes on with what has been written.
      if (save.isSessionOpen()) {
        const { journey, flowEntityVersions } = getTrainingSessionState(getState());
        dispatch(
          updateTrainingSession({
            journey: {
              ...journey,
              journeyFlows: save.flows.map(recordOf).filter(flow => flow !== undefined),
            },
            flowEntityVersions: { ...flowEntityVersions, ...versions },
          }),
        );
      }
    }
    return save.flows.map(flow => recordOf(flow) ?? { reusable: true, invariant_id: flow.trackingId });
  };

function updatesOf(save: Save): Promise<FlowUpdateRecord[]> {
  const { state, flows, workspaceId, isToOverwrite, branchName } = save;
  const { flowEntityVersions = {} } = getTrainingSessionState(state);
  const versionOf = (id = ''): unknown => ownMember(flowEntityVersions, id);
  // A flow that the test uses several times is one flow.
  const once = [...new Map(flows.map(flow => [flow.trackingId, flow])).values()];
  const updates = once
    .filter(flow => isToBeWritten(state, flow, branchName))
    .map((flow): FlowUpdateRecord => {
      const version = isToOverwrite ? undefined : versionOf(flow.stored?.invariant_id);
      return {
        update_type: flow.record?.id ? 'update' : 'create',
        flow: toFlowRecord(state, flow, workspaceId),
        tracking_id: flow.trackingId,
        ...(version !== undefined && { e_tag: String(version) }),
      };
    });
  return findFlowsMadeBefore(state, updates, { workspaceId, branchName });
}

const writeTest =
  (save: Save, flows: Flow[]): Thunk<Promise<Test>> =>
  async (dispatch, getState) => {
    const { journeyEntityVersion: version } = getTrainingSessionState(save.state);
    const record = toTestRecord(save, flows);
    let entityVersion: string | undefined;
    const takeVersion = (version: string | undefined) => {
      entityVersion = version;
    };
    const expected = save.isToOverwrite || !version ? undefined : String(version);
    const create = async () => {
      const settle = dispatch(rememberCreations({ [TEST]: record }, save.isSessionOpen));
      try {
        return await createJourney(record, save.branchName, takeVersion);
      } catch (error) {
        settle(error);
        throw error;
      }
    };
    const made = record.id ? record : await findTestMadeBefore(save.state, flows, save);
    const saved = made
      ? await updateJourney({ ...record, ...identityOf(made) }, save.branchName, expected, takeVersion)
      : await create();
    if (!save.isSessionOpen()) return saved;
    const { journey } = getTrainingSessionState(getState());
    const { credentials, environment, parameters, journeyFlows } = journey;
    dispatch(
      updateTrainingSession({
        journey: {
          ...journey,
          ...getTrainedJourney(saved, journeyFlows, credentials, environment, parameters),
        },
        journeyEntityVersion: entityVersion,
        unansweredCreations: {},
      }),
    );
    return saved;
  };

const identityOf = ({ id, version }: Partial<Test>) => ({ id, version }) as Partial<Test>;

function toTestRecord({ state, workspaceId, flows: own }: Save, flows: Flow[]): Partial<Test> {
  const session = getTrainingSessionState(state);
  const { sessionName, sessionDescription } = getPresentRecordingState(state);
  const { journey, application, environment, credentials_id, url, deviceEmulation } = session;
  const byPosition = <Setting>(settingOf: (step: ExecuteFlowStep) => Setting | undefined) =>
    Object.fromEntries(
      own.flatMap(({ flowStep }, position) => {
        const setting = flowStep && settingOf(flowStep);
        return setting ? [[position, setting]] : [];
      }),
    );
  return buildJourneyObjectForApi({
    test: journey as Partial<Test>,
    flows,
    iterations: byPosition(step => step.iterationConfig) as TestParts['iterations'],
    flowConfiguration: byPosition(step => step.flowConfiguration) as TestParts['flowConfiguration'],
    settings: {
      applicationId: application?.id,
      credentialsId: credentials_id || undefined,
      scenarioId: journey.parameters?.user_variables?.id,
      deviceEmulation,
      environmentId: environment?.id,
      url,
    },
    name: sessionName,
    description: sessionDescription,
    intent: journey.intent,
    workspaceId,
    variables: journey.variables,
    mobilePlatform: journey.mobile_platform,
    mobileTrainingInfo: state.training.mobile.trainingInfo,
  });
}
