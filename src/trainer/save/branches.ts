import { type Phrase, RollbarUtil, say } from '../../model/page/index.ts';
import { deepCopy, type Flow } from '../../model/steps/index.ts';
import { trainerPorts } from '../host/ports.ts';
import { readJourney } from '../host/service-requests.ts';
import { updateTabSelectorsInTrainingContext } from '../host/tab-selectors.ts';
import type { Dispatch, StoreAction, Thunk } from '../store/action.ts';
import { getCurrentBranch } from '../store/entity-versions.ts';
import { historyActions } from '../store/history.ts';
import { told } from '../store/replay-response.ts';
import type { BranchCreation, BranchSwitch } from '../store/requests/saving.ts';
import { fetchBranches, fetchReusableFlowsAndTheirJourneys } from '../store/requests/workspace-data.ts';
import {
  getPresentRecordingState,
  getTrainingSessionState,
  hasUnsavedChanges,
  watchSession,
} from '../store/selectors.ts';
import { type Branch, BranchActionTypes, MASTER_BRANCH } from '../store/slices/branches.ts';
import { hashOfTest } from '../store/slices/recording-state/edit.ts';
import { setReplayResponse } from '../store/slices/replay.ts';
import {
  LOAD_SWITCHED_BRANCH,
  type TrainingSession,
  updateTrainingSession,
} from '../store/slices/training.ts';
import { setVariablesAsPristine } from '../store/slices/variables.ts';
import { getTrainedJourney } from '../store/trained-journey.ts';
import { updateVariables } from '../variables/update-variables.ts';
import { saveTraining } from './save-training.ts';

const tellError = (said: Phrase): StoreAction => setReplayResponse({ level: 'error', ...told(said) });

/** The steps go to the branch. What its versions are is only known when the same steps have been there before. */
const carrySessionTo =
  (branch: Branch): Thunk =>
  (dispatch, getState) => {
    const session = getTrainingSessionState(getState());
    const { journeyEntityVersion, flowEntityVersions } = session;
    const versionsByBranch = {
      ...session.versionsByBranch,
      [session.branch?.name ?? MASTER_BRANCH.name]: { journeyEntityVersion, flowEntityVersions },
    };
    const unknown = { journeyEntityVersion: undefined, flowEntityVersions: {} };
    const known = Object.hasOwn(versionsByBranch, branch.name) && versionsByBranch[branch.name];
    dispatch(
      updateTrainingSession({ branch, versionsByBranch, knownTest: undefined, ...(known || unknown) }),
    );
  };

/** Takes the session to another branch: with its steps, or with the test as it is there. */
export const switchBranches =
  (request: BranchSwitch): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { branch, persistCurrentChanges, saveBranchFirst } = request;
    const workspaceId = request.workspaceId ?? getTrainingSessionState(getState()).organizationId ?? '';
    const isSessionOpen = watchSession(getState);
    const isToDiscard = hasUnsavedChanges(getState()) && !saveBranchFirst;
    const before = hashOfTest(getPresentRecordingState(getState()));
    const mayReplace = () => isToDiscard || hashOfTest(getPresentRecordingState(getState())) === before;
    dispatch({ type: BranchActionTypes.BRANCH_SWITCH_START });
    try {
      if (persistCurrentChanges) {
        dispatch({ type: BranchActionTypes.SWITCH_BRANCH, branch, persistCurrentChanges });
        dispatch(carrySessionTo(branch));
        dispatch(fetchReusableFlowsAndTheirJourneys(workspaceId, branch.name));
        return;
      }
      const isReady = !saveBranchFirst || (await dispatch(saveTraining(workspaceId)));
      if (!isSessionOpen()) return;
      if (isReady) await dispatch(performSwitchBranch(branch, mayReplace));
      else {
        dispatch(tellError(say`Error saving branch before switch`));
        RollbarUtil.error('Error saving changes to branch before a switch', undefined, {
          branch: branch.name,
        });
      }
    } finally {
      dispatch({ type: BranchActionTypes.BRANCH_SWITCH_COMPLETE });
    }
  };

/** What the page was told while the other branch was on its way is in no save. */
class EditedMeanwhile extends Error {}

const performSwitchBranch =
  (branch: Branch, mayReplace: () => boolean): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const session: TrainingSession = deepCopy(getTrainingSessionState(getState()));
    const isSessionOpen = watchSession(getState);
    const take = () => {
      if (!isSessionOpen()) return;
      if (!mayReplace()) throw new EditedMeanwhile();
      dispatch(takeSwitchedSession(branch, session));
    };
    await dispatch(
      loadTrainingSession(session, branch.name, take, (_, failure) => {
        if (!isSessionOpen()) return;
        if (failure instanceof EditedMeanwhile) {
          dispatch(tellError(say`The branch is the same: steps were added before the other one was there`));
        } else if (failure) {
          dispatch(tellError(say`Error loading flows on branch`));
          const details = { branchName: branch.name, journeyId: session.journey?.id };
          RollbarUtil.error(
            'Error loading flow on branch for the user, issue querying flows',
            failure,
            details,
          );
        }
        // After a failure the session is where it was, with all that is still to be saved.
        const { name } = getCurrentBranch(getState());
        dispatch(fetchReusableFlowsAndTheirJourneys(session.organizationId ?? '', name));
        dispatch(updateVariables({ withoutUndoStep: true }));
        if (!failure) dispatch(setVariablesAsPristine());
      }),
    );
  };

/** A test that cannot be read leaves the session on its branch, or a save would put the old steps on the new one. */
const takeSwitchedSession =
  (branch: Branch, newTrainingSession: TrainingSession): Thunk =>
  (dispatch, getState) => {
    const before = getCurrentBranch(getState());
    const snippets = getState().snippets.latestByInvariantId;
    dispatch({ type: BranchActionTypes.SWITCH_BRANCH, branch });
    try {
      dispatch({ type: LOAD_SWITCHED_BRANCH, newTrainingSession, snippets });
    } catch (error) {
      dispatch({ type: BranchActionTypes.SWITCH_BRANCH, branch: before });
      throw error;
    }
    // An undo would bring steps of the other branch.
    dispatch(historyActions.clearHistory() as StoreAction);
    dispatch(updateTabSelectorsInTrainingContext());
  };

type Loaded = (dispatch: Dispatch) => void;
type Done = (dispatch: Dispatch, failure?: unknown) => void;

/** Puts the test as it is on the branch into the session's record. The last call comes in any case. */
export const loadTrainingSession =
  (session: TrainingSession, branchName: string, onLoaded: Loaded, onDone: Done): Thunk<Promise<void>> =>
  async dispatch => {
    let failure: unknown;
    try {
      await readTest(session, branchName);
      onLoaded(dispatch);
    } catch (error) {
      failure = error;
    }
    onDone(dispatch, failure);
  };

async function readTest(session: TrainingSession, branchName: string): Promise<void> {
  const { id, credentials, environment, parameters } = session.journey;
  if (!id) throw new Error('The test has never been saved');
  const { journey, entityVersion } = await readJourney(id, branchName);
  const api = await trainerPorts().service.api();
  const { flows } = await api.tests.getFlowsInTest(id, branchName);
  const found = (flows ?? []) as Flow[];
  Object.assign(session, {
    branch: { name: branchName },
    journey: getTrainedJourney(journey, found, credentials, environment, parameters),
    journeyEntityVersion: entityVersion,
    knownTest: journey,
    flowEntityVersions: Object.fromEntries(found.map(({ invariant_id, version }) => [invariant_id, version])),
    versionsByBranch: undefined,
  });
}

/** The steps come along to the new branch. */
export const moveToNewBranch =
  (request: BranchCreation): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { branchName } = request;
    const workspaceId = request.workspaceId ?? getTrainingSessionState(getState()).organizationId ?? '';
    const isSessionOpen = watchSession(getState);
    try {
      const newBranch = await createBranch(workspaceId, branchName);
      if (!isSessionOpen()) return;
      dispatch({ type: BranchActionTypes.SAVE_NEW_BRANCH_AND_SWITCH, newBranch });
      dispatch(carrySessionTo(newBranch));
    } catch (error) {
      dispatch(fetchBranches(workspaceId));
      dispatch(tellError(say`Error creating branch`));
      RollbarUtil.error('Error creating a new branch for the user', error, { branchName });
      // Whoever typed the name still has it before them.
      throw error;
    }
  };

async function createBranch(workspaceId: string, name: string): Promise<Branch> {
  const api = await trainerPorts().service.api();
  const branch = { name, organization_id: workspaceId, workspace_id: workspaceId, status: 'open' };
  return (await api.branchs.createBranch(branch)) as Branch;
}
