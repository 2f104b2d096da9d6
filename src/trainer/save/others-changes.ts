import type { Test } from '../../api/models/index.ts';
import { isHeldBy } from '../../api/models/own-write.ts';
import {
  type Flow,
  getFlowDescription,
  isDefaultFlow,
  isOwnFlow,
  type Snippet,
} from '../../model/steps/index.ts';
import { getLanguage } from '../../shell/settings/settings.ts';
import { translate } from '../../shell/texts/translate.ts';
import { trainerPorts } from '../host/ports.ts';
import type { StoreAction, Thunk } from '../store/action.ts';
import { getCurrentBranch } from '../store/entity-versions.ts';
import { historyActions } from '../store/history.ts';
import {
  getPresentRecordingState,
  getPresentVariableState,
  getTrainingSessionState,
  watchSession,
} from '../store/selectors.ts';
import { type OthersVersion, takeOthersVersion } from '../store/slices/recording-state/actions.ts';
import type { RecordingState } from '../store/slices/recording-state.ts';
import { updateTrainingSession } from '../store/slices/training.ts';
import { setVariablesAsPristine } from '../store/slices/variables.ts';
import type { RootState } from '../store/state.ts';
import { updateVariables } from '../variables/update-variables.ts';
import { getFlowsOfTest, isStored, isToBeWritten, toFlowRecord } from './flows-of-test.ts';

/**
 * A save leaves alone what the user has not touched, and others may have made something else of it: from now on the
 * window shows and plays what is stored. Gives what there is to say about that.
 */
export const takeOthersChanges =
  (saved: Test, before: RecordingState): Thunk<Promise<string | undefined>> =>
  async (dispatch, getState) => {
    const isSessionOpen = watchSession(getState);
    const { name: branchName } = getCurrentBranch(getState());
    const stored = await readFlows(saved, branchName);
    if (!isSessionOpen()) return undefined;
    const state = getState();
    const { changed, missing } = stored
      ? compare(state, saved, stored, branchName)
      : { changed: [], missing: [] };
    const names = namesOf(getPresentRecordingState(state), before, saved);
    if (!changed.length && !missing.length && !Object.keys(names).length) return undefined;

    const snippets = state.snippets.latestByInvariantId as Record<string, Snippet>;
    const session = getTrainingSessionState(state);
    const journeyFlows = session.journey.journeyFlows.map(
      flow => changed.find(({ invariant_id }) => invariant_id === flow.invariant_id) ?? flow,
    );
    const versions = Object.fromEntries(changed.map(({ invariant_id, version }) => [invariant_id, version]));
    dispatch(
      updateTrainingSession({
        journey: { ...session.journey, journeyFlows },
        flowEntityVersions: { ...session.flowEntityVersions, ...versions },
      }),
    );
    dispatch(
      takeOthersVersion({
        ...names,
        flows: changed,
        missing: missing.map(({ invariant_id }) => invariant_id!),
        snippets,
        trainingSession: getTrainingSessionState(getState()),
      }),
    );
    // An undo would bring the former steps, and the next save would put them in the place of the others'.
    if (changed.length || missing.length) dispatch(historyActions.clearHistory() as StoreAction);
    dispatch(updateVariables({ withoutUndoStep: true }));
    // What the others' flows bring or take away is no change of the user's.
    const { savingVariablesHash, currentVariablesHash = savingVariablesHash } =
      getPresentVariableState(state);
    if (currentVariablesHash === savingVariablesHash) dispatch(setVariablesAsPristine());
    return tell(changed, missing);
  };

async function readFlows({ id }: Test, branchName: string): Promise<Flow[] | undefined> {
  try {
    const { tests } = await trainerPorts().service.api();
    return ((await tests.getFlowsInTest(id!, branchName)).flows ?? undefined) as Flow[] | undefined;
  } catch (error) {
    // The test is saved all the same, and the next save asks again.
    console.warn('What others have made of the flows of a test could not be read', error);
    return undefined;
  }
}

/** Of the flows that the user has not changed since the save. */
function compare(state: RootState, saved: Test, stored: Flow[], branchName: string) {
  const known = new Map<string, Flow>();
  const workspaceId = getTrainingSessionState(state).organizationId ?? '';
  for (const flow of getFlowsOfTest(state)) {
    const { flowStep, stored: own } = flow;
    if (!own?.invariant_id || isDefaultFlow(own) || flowStep?.flowError) continue;
    const isUntouched = flowStep
      ? !isToBeWritten(state, flow, branchName)
      : isStored(toFlowRecord(state, flow, workspaceId), own, branchName);
    if (isUntouched) known.set(own.invariant_id, own);
  }
  const changed = stored.filter(theirs => {
    const { invariant_id, version } = theirs;
    const own = known.get(invariant_id ?? '');
    return own && own.version !== version && !isHeldBy(theirs, own);
  });
  const ids = new Set(stored.map(({ invariant_id }) => invariant_id));
  // What the user has put into the list since the save began is in no stored test yet.
  const isSaved = ({ id, invariant_id }: Flow) =>
    saved.flows?.some(flow => flow === id || flow === invariant_id) ?? false;
  const missing = [...known.values()].filter(flow => !ids.has(flow.invariant_id) && isSaved(flow));
  return { changed, missing };
}

/** What the service says of the test, unless the user has said something else since the save began. */
function namesOf(
  now: RecordingState,
  before: RecordingState,
  { name, description }: Test,
): Pick<OthersVersion, 'sessionName' | 'sessionDescription'> {
  const isOthers = (theirs: string | null | undefined, own?: string, former?: string) =>
    typeof theirs === 'string' && theirs !== (own ?? '') && own === former;
  return {
    ...(isOthers(name, now.sessionName, before.sessionName) && { sessionName: name! }),
    ...(isOthers(description, now.sessionDescription, before.sessionDescription) && {
      sessionDescription: description!,
    }),
  };
}

function tell(changed: Flow[], missing: Flow[]): string {
  const flowsIn = (flows: Flow[]) => {
    const names = flows.map(flow =>
      isOwnFlow(flow)
        ? translate('trainer:save.others.steps')
        : translate('trainer:save.others.flow', { name: getFlowDescription(flow) }),
    );
    return { flows: new Intl.ListFormat(getLanguage()).format(new Set(names)) };
  };
  // A test without a flow matters more than one with another flow.
  if (missing.length) return translate('trainer:save.others.deleted', flowsIn(missing));
  return changed.length
    ? translate('trainer:save.others.changed', flowsIn(changed))
    : translate('trainer:save.others.renamed');
}
