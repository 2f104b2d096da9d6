import { readReplaced, type SaveUnderWay } from '../../api/client/save-under-way.ts';
import type { Test } from '../../api/models/index.ts';
import { ownMember, RollbarUtil } from '../../model/page/index.ts';
import { type ExecuteFlowStep, extractSnippetIds, type Flow } from '../../model/steps/index.ts';
import { saveWhole, takeBackSavesLeft } from '../../shell/main/whole-saves.ts';
import { trainerPorts } from '../host/ports.ts';
import {
  createAndUpdateNonReusableFlows,
  createJourney,
  type FlowUpdateRecord,
  type SavedFlow,
  updateJourney,
} from '../host/service-requests.ts';
import type { Thunk } from '../store/action.ts';
import { getCurrentBranch } from '../store/entity-versions.ts';
import { getPresentRecordingState, getTrainingSessionState, watchSession } from '../store/selectors.ts';
import { receiveFlow } from '../store/slices/recording-state/actions.ts';
import { type TrainedJourney, updateTrainingSession } from '../store/slices/training.ts';
import type { RootState } from '../store/state.ts';
import { getTrainedJourney } from '../store/trained-journey.ts';
import { areChangesApart, refuseConflict } from './conflicts.ts';
import { bringFlowsBack, bringTestBack } from './deleted-records.ts';
import { getFlowsOfTest, isStored, isToBeWritten, type TestFlow, toFlowRecord } from './flows-of-test.ts';
import { explain, type SaveFailure } from './save-failures.ts';
import { buildJourneyObjectForApi, type TestParts } from './test-record.ts';
import {
  findFlowsMadeBefore,
  findTestMadeBefore,
  learnOwnVersions,
  rememberWrites,
  TEST,
} from './unanswered-writes.ts';

export interface SaveResult {
  journey: Test;
  /** The plan that the test belongs to. */
  plan?: { id?: string };
  /** Of the snippets that the saved flows use. */
  snippets: string[];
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
    let state = getState();
    const isSessionOpen = watchSession(getState);
    try {
      const branchName = getCurrentBranch(state).name;
      const api = await trainerPorts().service.api();
      await takeBackSavesLeft(api);
      state = isToOverwrite
        ? await bringTestBack(state)
        : await dispatch(learnOwnVersions(state, branchName, isSessionOpen));
      const save: Save = {
        state,
        workspaceId,
        isToOverwrite,
        branchName,
        flows: getFlowsOfTest(state),
        isSessionOpen,
      };
      const all = await updatesOf(save);
      const changed = all.filter(update => update.update_type === 'create' || !isUntouched(save, update));
      // Over the version of others the user's changes go alone where that is possible, and else all of their steps.
      const isApart = isToOverwrite && (await areChangesApart(save, changed));
      const wanted = isToOverwrite ? await bringFlowsBack(isApart ? changed : all) : changed;
      const { journey } = getTrainingSessionState(state);
      const replaced = await readReplaced(
        api,
        wanted.map(({ flow }) => flow.id),
        journey.id,
        branchName,
      );
      // Flows come first, and must not replace those of somebody else's test.
      const updates = isToOverwrite ? wanted : await refuseConflict(save, wanted, replaced.flows as Flow[]);
      const saved = await saveWhole(api, toSaveUnderWay(save, updates, replaced), async () => {
        const flows = await dispatch(writeFlows(save, updates));
        const records = recordsOf(save, flows).map(
          (flow, at): Flow => flow ?? { reusable: true, invariant_id: save.flows[at]!.trackingId },
        );
        const journey = await dispatch(writeTest(save, records, !isApart));
        dispatch(learnFlows(save, flows));
        return { journey, snippets: extractSnippetIds(records.map(flow => ({ flow }))) };
      });
      return { saved };
    } catch (error) {
      const { journey } = getTrainingSessionState(state);
      const failure = await explain(error);
      // What somebody else does is no fault of the application.
      if (!failure.obstacle)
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

/** Of the test's own flows; a shared one is asked for before. */
function isUntouched({ flows, branchName }: Save, { flow, tracking_id }: FlowUpdateRecord): boolean {
  const known = flows.find(({ trackingId }) => trackingId === tracking_id);
  return !known?.flowStep && isStored(flow, known?.stored, branchName);
}

/** Whether it stands in the place of what the session knows of: what is new is in nobody's test until that is written. */
const isReplacement = ({ flows }: Save, { update_type, tracking_id }: FlowUpdateRecord): boolean =>
  update_type === 'update' && Boolean(flows.find(({ trackingId }) => trackingId === tracking_id)?.record?.id);

function toSaveUnderWay(
  save: Save,
  updates: FlowUpdateRecord[],
  replaced: Awaited<ReturnType<typeof readReplaced>>,
): SaveUnderWay {
  const flows = updates.flatMap((update, at) => {
    const before = replaced.flows[at];
    return before && isReplacement(save, update) ? { before, sent: update.flow } : [];
  });
  return { branch: save.branchName, flows, test: replaced.test };
}

const writeFlows =
  (save: Save, updates: FlowUpdateRecord[]): Thunk<Promise<SavedFlow[]>> =>
  async dispatch => {
    const made: SavedFlow[] = [];
    const keep = (saved: SavedFlow) => {
      const update = updates.find(({ tracking_id }) => tracking_id === saved.tracking_id)!;
      if (!isReplacement(save, update)) made.push(saved);
    };
    const sent = Object.fromEntries(updates.map(({ tracking_id, flow }) => [tracking_id, flow]));
    const settle = await dispatch(rememberWrites(sent, save.isSessionOpen));
    try {
      return await createAndUpdateNonReusableFlows(updates, save.branchName, keep);
    } catch (error) {
      settle(error, key => made.some(({ tracking_id }) => tracking_id === key));
      throw error;
    } finally {
      // Whatever comes of the save, nothing is made twice.
      dispatch(learnFlows(save, made));
    }
  };

/** The test's flows in their order, as the service has them now. */
const recordsOf = ({ flows }: Save, saved: readonly SavedFlow[]): (Flow | undefined)[] => {
  const records = new Map(saved.map(({ tracking_id, flow }) => [tracking_id, flow]));
  return flows.map(({ trackingId, stored }) => records.get(trackingId) ?? stored);
};

/** The next save writes them only if they have changed since. */
const learnFlows =
  (save: Save, saved: readonly SavedFlow[]): Thunk =>
  (dispatch, getState) => {
    if (!save.isSessionOpen()) return;
    // The test's own flows are steps in its list and not one of the flows there.
    for (const { flow, tracking_id } of saved) if (flow.reusable) dispatch(receiveFlow(flow, tracking_id));
    const { journey, flowEntityVersions } = getTrainingSessionState(getState());
    const versions = saved.map(({ flow, entityVersion }) => [flow.invariant_id ?? '', entityVersion]);
    const journeyFlows = recordsOf(save, saved).filter(flow => flow !== undefined);
    dispatch(
      updateTrainingSession({
        journey: { ...journey, journeyFlows },
        flowEntityVersions: { ...flowEntityVersions, ...Object.fromEntries(versions) },
      }),
    );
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
  (save: Save, flows: Flow[], sendsFlowList: boolean): Thunk<Promise<Test>> =>
  async (dispatch, getState) => {
    const { journeyEntityVersion: version } = getTrainingSessionState(save.state);
    const record = toTestRecord(save, flows, sendsFlowList);
    let entityVersion: string | undefined;
    const takeVersion = (version: string | undefined) => {
      entityVersion = version;
    };
    const expected = save.isToOverwrite || !version ? undefined : String(version);
    const made = record.id ? record : await findTestMadeBefore(save.state, flows, save);
    // The test is the session's own from now on, whatever comes of this write.
    if (made && !record.id && save.isSessionOpen()) {
      const { journey } = getTrainingSessionState(getState());
      dispatch(updateTrainingSession({ journey: { ...journey, ...identityOf(made) } as TrainedJourney }));
    }
    const settle = await dispatch(rememberWrites({ [TEST]: record }, save.isSessionOpen));
    const write = made
      ? updateJourney({ ...record, ...identityOf(made) }, save.branchName, expected, takeVersion)
      : createJourney(record, save.branchName, takeVersion);
    const saved = await write.catch(error => {
      settle(error);
      throw error;
    });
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
        knownTest: { ...getTrainingSessionState(save.state).knownTest, ...record },
        unansweredWrites: {},
      }),
    );
    return saved;
  };

const identityOf = ({ id, version }: Partial<Test>) => ({ id, version }) as Partial<Test>;

function toTestRecord(
  { state, workspaceId, flows: own }: Save,
  flows: Flow[],
  sendsFlowList: boolean,
): Partial<Test> {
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
    known: session.knownTest,
    sendsFlowList,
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
