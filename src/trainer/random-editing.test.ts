/*
 * Drives the trainer's store through random edits, undos, saves, deletions by others and crashes,
 * and checks after each deed that no work is lost. A seed fixes the choices, so a failing session
 * can be played again. begin() builds a fresh store and window mirror around makeRequest(), which
 * can refuse writes, lose answers or cut the application off in the middle of a save. The deeds
 * share module variables such as trouble, writesLeft, death and isDeleted, so they must run one
 * after another. One in-process service serves the whole run, which is why tests and flows of
 * earlier sessions are still in it.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { dragAnything } from '../../test/editing/drags.ts';
import { anyPosition, echo, edits } from '../../test/editing/edits.ts';
import {
  anyOf,
  contents,
  dispatch,
  outline,
  placeOfCursor,
  session,
  state,
  tree,
  undone,
  upTo,
} from '../../test/editing/session.ts';
import { openFakeShell, useRealTexts } from '../../test/fake-shell.ts';
import { randomFrom } from '../../test/random.ts';
import { startServiceInProcess } from '../../test/service-in-process.ts';
import { type SaveUnderWay, takeBackSave } from '../api/client/save-under-way.ts';
import { escapeZerezuzezoString, setErrorReporter } from '../model/page/index.ts';
import {
  type Flow,
  getFlattenedSteps,
  isStepWithReusableFlow,
  type StepIndex,
} from '../model/steps/index.ts';
import { RequestFailedError, type ServiceRequest } from '../shell/http/requests.ts';
import { forgetUnsavedWork, readUnsavedWork } from '../shell/main/unsaved-work.ts';
import { setTrainerPorts } from './host/ports.ts';
import { queryAllTests } from './host/service-data.ts';
import { createMainStore } from './main/create-main-store.ts';
import { replayActionMain } from './main/sync.ts';
import { placeFlowItem } from './recording/record-flow-item.ts';
import { loadTrainingSession } from './save/branches.ts';
import { saveTraining } from './save/save-action.ts';
import { INITIALIZE_TRAINING_SESSION } from './store/action.ts';
import { historyActions } from './store/history.ts';
import { createMirror } from './store/mirror.ts';
import {
  getFlowSteps,
  getNextStepIndex,
  getPresentRecordingState,
  getPresentVariableState,
  getTrainingSessionState,
  getVariables,
  hasUnsavedChanges,
  saveShouldBeDisabled,
} from './store/selectors.ts';
import { dropHeldEdit, receiveFlows } from './store/slices/flows.ts';
import {
  loadJourney,
  saveTestDetails,
  takeUpUnsavedTest,
  type UnsavedTest,
} from './store/slices/recording-state/actions.ts';
import { hashOfTree } from './store/slices/recording-state/tree-hash.ts';
import { getTrainingSessionInitialState, type TrainingSession } from './store/slices/training.ts';
import { setVariablesAsPristine } from './store/slices/variables.ts';
import { allSlices } from './store/slices.ts';
import { bindStore, type TrainerStore } from './store/store.ts';
import { fakeTrainerPorts } from './testing/fake-ports.ts';

/** To hunt, or to see one session again: EDITING_SEED=17 EDITING_SESSIONS=1 npm test -- random-editing. */
const firstSeed = Number(process.env.EDITING_SEED ?? 1);
const sessions = Number(process.env.EDITING_SESSIONS ?? 200);
/**
 * The number of deeds in each session, or of turns in the second test; a deed that finds nothing
 * to do still uses one up.
 */
const EDITS = 25;
const workspace = 'sample-workspace';

let service: ReturnType<typeof startServiceInProcess>;
/** What happens to the next write: nothing, or one of these. */
let trouble: 'refused' | 'answer lost' | 'another page answers' | undefined;
/**
 * The entry undefined is there twice, so that undisturbed saves come up more often than each kind
 * of trouble.
 */
const troubles = [undefined, undefined, 'refused', 'answer lost', 'another page answers'] as const;
/** So many writes are still sent before the application is killed. */
let writesLeft = Number.POSITIVE_INFINITY;
/** What the application has kept of its work when it is killed. */
let death = Promise.withResolvers<string>();
/**
 * Writes that had left when the application was killed. They carry their own catch, so waiting for
 * them cannot fail.
 */
const onTheirWay: Promise<unknown>[] = [];

/** Which start of the application it is. */
let run = 0;

/**
 * Stands between the store and the service. Reads pass untouched; a write may be the one that
 * kills the application, or may meet the trouble that save() has chosen. Calls made straight on
 * service.api, as by the others who edit or delete, do not come through here.
 */
async function makeRequest(ofRun: number, request: ServiceRequest): Promise<unknown> {
  // A promise that never settles leaves the code of an earlier start hanging, as if its process
  // were gone; an error would let its failure handling run on.
  if (ofRun !== run) return new Promise(() => {});
  if (request.method === 'GET') return service.makeRequest(request);
  // With writesLeft at 2, two writes pass and the third ends the run. The count goes on below
  // zero, so writes sent beside that one are stopped too; from infinity it never gets there.
  if (writesLeft-- <= 0) {
    // The state is turned into text before anything is awaited, so what is kept is what the
    // application had at the moment of its death.
    const [kept, { resolve }] = [keptWork(), death];
    // Some of what was on its way still arrives.
    if (session.random() < 0.5) onTheirWay.push(service.makeRequest(request).catch(() => {}));
    resolve(kept);
    return new Promise(() => {});
  }
  const isCreation = request.method === 'POST';
  // Read before it is cleared, because the trouble is for one write: a refusal hits whichever
  // comes first, while the other two wait for a creation.
  const happens = trouble;
  // Whatever is no creation is tried again after a lost answer, which takes its time.
  if (happens === 'refused' || isCreation) trouble = undefined;
  if (happens === 'refused') throw new RequestFailedError('Refused', 403);
  // The service is not called here, so nothing has been stored although the request seems to have
  // succeeded.
  if (happens === 'another page answers' && isCreation) return { notice: 'Log in to this network' };
  const answer = await service.makeRequest(request);
  // The opposite case: the service has already carried out the creation, but the caller sees a
  // failure with status 0. Sending it again must not lead to a second test.
  if (happens === 'answer lost' && isCreation) throw new RequestFailedError('No response', 0);
  return answer;
}

/**
 * Gives the session and the unsaved steps, name and description as one JSON text. Later changes of
 * the state cannot reach it, and begin() gets only what survives JSON.
 */
function keptWork(): string {
  const { flowSteps, sessionName, sessionDescription } = getPresentRecordingState(state());
  const unsaved = { flowSteps, sessionName, sessionDescription };
  return JSON.stringify({ given: getTrainingSessionState(state()), unsaved });
}

let dataFolder: string;

beforeAll(async () => {
  await useRealTexts();
  dataFolder = mkdtempSync(join(tmpdir(), 'random-editing-'));
  // The fake shell gets a temporary folder for its user data, so the run leaves the real one
  // alone; afterAll removes it.
  openFakeShell().desktop.paths.userData = dataFolder;
  service = startServiceInProcess();
  for (const level of ['debug', 'log', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  setErrorReporter({ critical: vi.fn(), error: vi.fn(), warning: vi.fn(), info: vi.fn() });
});
afterAll(() => {
  setErrorReporter();
  service.close();
  rmSync(dataFolder, { recursive: true });
});

/** A window of the application. */
let mirror: TrainerStore;

/**
 * A variable must point to the first enabled step that sets it. If steps 2 and 5 both set
 * user.total, the store has to say 2, and 5 once step 2 is disabled.
 */
function checkVariables(): void {
  const first = new Map<string, StepIndex>();
  for (const { step, index } of getFlattenedSteps(tree(), ({ disabled }) => !disabled)) {
    const { variable } = step as { variable?: { name: string } };
    if (variable && !first.has(variable.name)) first.set(variable.name, index);
  }
  // The store groups the variables under user and leaves that prefix out of their names, while the
  // steps carry it, so it is put back before the comparison.
  const known = Object.entries<any>(getVariables(state()).user ?? {}).map(([name, { flowStepIndex }]) => [
    `user.${name}`,
    flowStepIndex,
  ]);
  expect(Object.fromEntries(known)).toEqual(Object.fromEntries(first));
}

/**
 * Runs one planned edit and checks that exactly the announced contents have come and gone. An edit
 * that has no place to happen plans nothing and is skipped.
 */
async function edit(name: string): Promise<void> {
  const planned = edits[name]!();
  if (!planned) return;
  const { run, come = [], gone = [], moved = [] } = planned;
  const before = contents();
  const place = placeOfCursor();
  await run();

  // Takes out one copy for each entry, so of two equal steps the other must still be there
  // afterwards.
  for (const content of gone) before.splice(before.indexOf(content), 1);
  expect(contents()).toEqual([...before, ...come].sort());
  const now = placeOfCursor();
  // In another list there are no common neighbours to compare the cursor with.
  if (now.list !== place.list) return;
  // Among the steps that are still where they were, the cursor is where it was.
  const others = new Set(place.ids.filter(id => now.ids.includes(id) && !moved.includes(id)));
  // Say the cursor stands before c in a, b, c, d, and b is moved to the end. What follows is then
  // c, d, b, but without the moved b it is c, d as before. A cursor that had slipped would leave d
  // alone.
  const following = [place, now].map(({ following }) => following.filter(id => others.has(id)));
  expect(following[1]).toEqual(following[0]);
}

/**
 * The outlines that undo and redo should bring back, the next one last. They are kept apart from
 * the store's own history in order to check it.
 */
let undoable: string[];
let redoable: string[];
let isStepping = false;

/**
 * Starts both lists empty and then watches the store. A new past that does not come from step()
 * counts as an undo step, and the outline from before it is what undo must restore.
 */
function followHistory(): void {
  [undoable, redoable] = [[], []];
  let { past } = state().recordingState;
  let before = undone();
  session.store.subscribe(() => {
    const isUndoStep = state().recordingState.past !== past && !isStepping;
    const { past: now, future } = state().recordingState;
    past = now;
    // With flows that others have changed, nothing from before is brought back.
    if (!isStepping && !now.length && !future.length) [undoable, redoable] = [[], []];
    else if (isUndoStep) {
      // Keeps no more outlines than the store has past states: if it holds three and this would be
      // the fourth, the oldest is dropped.
      undoable = [...undoable, before].slice(-past.length);
      redoable = [];
    }
    // Also brought up to date after actions that add no undo step, since the next one starts from
    // what they left.
    before = undone();
  });
}

/**
 * Undo and redo are the same move with the lists swapped. The present outline goes to the other
 * list before the dispatch, and what appears must be the one taken from the first. With an empty
 * list nothing is dispatched.
 */
function step(from: string[], to: string[], action: unknown): void {
  const expected = from.pop();
  if (expected === undefined) return;
  to.push(undone());
  // Tells the subscriber in followHistory() to leave the lists alone. That works because the store
  // calls its subscribers before the dispatch returns.
  isStepping = true;
  dispatch(action);
  isStepping = false;
  expect(undone()).toBe(expected);
}

/** A new session, with a test as the service has it or with an empty one. */
function begin(given: TrainingSession, unsaved?: UnsavedTest): void {
  // Counting up cuts off the earlier starts: their requests still carry the old number and are
  // left hanging by makeRequest().
  const ofRun = ++run;
  const ports = fakeTrainerPorts({
    service: {
      api: async () => service.api,
      makeRequest: (request: ServiceRequest) => makeRequest(ofRun, request),
    } as never,
    webApplication: { post: () => {}, focus: () => {} },
    trainerWindow: { send: () => true, focus: () => {}, openSecondaryWindow: () => {} } as never,
  });
  setTrainerPorts(ports);
  session.store = createMainStore();
  bindStore(session.store);
  replayActionMain(session.store);
  // The mirror is opened before the first dispatch, so it goes through the same actions as the
  // main store and can be compared with it at the end.
  mirror = createMirror(ports.store.openWindow(), allSlices);
  const trainingSession = {
    ...given,
    id: crypto.randomUUID(),
    organizationId: workspace,
    url: 'https://shop.test',
  };
  dispatch({
    type: INITIALIZE_TRAINING_SESSION,
    trainingSessionState: { trainingSession, journeyName: 'Buy' },
  });
  // Reads back the session that the action above has put into the state, so the two cannot change
  // places. Unsaved work comes after it, or the loaded journey would replace it.
  dispatch(loadJourney(getTrainingSessionState(state())));
  if (unsaved) dispatch(takeUpUnsavedTest(unsaved));
  dispatch(historyActions.clearHistory());
  dispatch(setVariablesAsPristine());
  // Comes last, so that the actions of the set-up are not taken for undo steps of the person.
  followHistory();
}

const saveRequest = {
  organizationId: workspace,
  actionAfterSave: 'save-and-continue',
  currentBranch: { name: 'master' },
};
const whatIsTold = () => state().replay.replayResponse;

/** What everybody else gets of the test and of the shared flows. */
async function whatIsStored() {
  const { id } = getTrainingSessionState(state()).journey;
  // A test that others have deleted makes the request fail; it then counts as having no version
  // and no flows of its own.
  const test = id ? await service.api.tests.getTest(id!).catch(() => undefined) : undefined;
  const { flows: own = [] } = test ? await service.api.tests.getFlowsInTest(id!, 'master') : {};
  const { flows: all } = await service.api.flows.queryFlows(workspace, undefined, true);
  // The workspace also holds the shared flows of earlier sessions, so only those of this one are
  // looked at.
  const known = new Set(session.shared.map(flow => flow.id));
  const shared = all!.filter(flow => known.has(flow.id!));
  return {
    version: test?.version,
    flows: [...own!, ...shared].map(({ description, script, parameters }) => [
      description ?? '',
      script,
      parameters ?? [],
    ]),
  };
}

/** Unless the whole save has got there. */
async function isAsBefore(stored: Awaited<ReturnType<typeof whatIsStored>>): Promise<void> {
  // A new version means that the save got through. With the old one, no flow may have changed, as
  // that would be half a save.
  const left = await whatIsStored();
  if (left.version === stored.version) expect(left).toEqual(stored);
}

/**
 * Saves once under random trouble. If that is refused, the work on screen and in the service must
 * be untouched, and a second, undisturbed attempt has to succeed. Either way the stored flows are
 * compared with the shown ones at the end.
 */
async function save(): Promise<void> {
  if (saveShouldBeDisabled(state())) return;
  const before = outline();
  const { id } = getTrainingSessionState(state()).journey;
  const hasConflict = id !== undefined && !isDeleted && session.random() < 0.1;
  if (hasConflict) await service.api.tests.updateTest(id, { description: 'Theirs' } as never);
  // Read after the change by others, so that their edit belongs to what a refused save must leave
  // alone.
  const stored = await whatIsStored();
  trouble = anyOf(troubles);
  const isTroubled = trouble !== undefined;
  await dispatch(saveTraining(saveRequest));
  const isRefused = whatIsTold().level === 'error';
  // An undo may have brought back a flow that is deleted.
  isDeleted ||= isRefused && String(whatIsTold().message).includes('has deleted');
  trouble = undefined;
  // A refusal needs a reason, and changes count as unsaved exactly when the save was refused.
  expect([isRefused && !isTroubled && !hasConflict && !isDeleted, hasUnsavedChanges(state())]).toEqual([
    false,
    isRefused,
  ]);
  if (isRefused) {
    expect(outline()).toEqual(before);
    await isAsBefore(stored);
    // The second argument is true only where others have changed or deleted something; after mere
    // trouble the same request must do.
    await dispatch(saveTraining(saveRequest, hasConflict || isDeleted));
  }
  expect([whatIsTold().level === 'error', hasUnsavedChanges(state())]).toEqual([false, false]);
  // Only what others have done looks different now, and people are told of it.
  if (whatIsTold().level !== 'warning') expect(outline()).toEqual(before);
  isDeleted = false;
  await readShared();
  await comparesWithService();
}

async function readShared(): Promise<void> {
  // A flow that has been deleted fails on its own here and drops out of the list without losing
  // the others.
  const flows = await Promise.allSettled(session.shared.map(({ id }) => service.api.flows.getFlow(id!)));
  session.shared = flows.flatMap(flow => (flow.status === 'fulfilled' ? [flow.value as Flow] : []));
}

/** What the person sees is what is stored. */
async function comparesWithService(): Promise<void> {
  const { id } = getTrainingSessionState(state()).journey;
  const { flows } = await service.api.tests.getFlowsInTest(id!, 'master');
  const stored = new Map(flows!.map(flow => [flow.invariant_id, flow]));
  const shown = outline();
  for (const [at, step] of tree().steps.entries()) {
    if (!isStepWithReusableFlow(step)) continue;
    // Each line of a script that is not empty stands for one step: echo("name") and
    // echo("password") on two lines must show as two. A flow that is not stored has no script, and
    // then no steps may be shown either.
    const { description = '', script } = stored.get(step.flowInvariantId) ?? {};
    const { name, steps } = shown[at] as { name?: string; steps?: string[] };
    expect([
      step.flow && escapeZerezuzezoString(description ?? ''),
      script?.split('\n').filter(Boolean).length,
    ]).toEqual([name, steps?.length]);
  }
}

/** Others have deleted the test, or flows of it, since the last save. */
let isDeleted = false;

/**
 * Deletes a shared flow that the test uses, or the test itself. It waits for the next save to
 * clear isDeleted, so there is at most one such deletion between two saves.
 */
async function othersDelete(): Promise<void> {
  const { id } = getTrainingSessionState(state()).journey;
  if (!id || isDeleted) return;
  const used = session.shared.filter(flow => tree().importedFlow(flow.invariant_id));
  // The entry undefined stands for the test, so there is something to delete even when no shared
  // flow is used.
  const victim = anyOf([undefined, ...used]);
  isDeleted = true;
  if (victim) {
    await service.api.flows.removeFlow(victim.id!);
    session.shared = session.shared.filter(flow => flow !== victim);
  } else await service.api.tests.removeTest(id);
}

/** At any moment, also in the middle of a save. */
async function killAndGoOn(): Promise<void> {
  if (saveShouldBeDisabled(state())) return;
  const before = outline();
  let kept = keptWork();
  const stored = await whatIsStored();
  // In about seven of ten cases the application dies during a save, otherwise while it is idle,
  // with the work kept above.
  if (session.random() < 0.7) {
    // A new promise for each kill; one that is already settled would win the race at once.
    death = Promise.withResolvers();
    writesLeft = upTo(4);
    // Yields the kept work if the writes ran out first. Otherwise the save was finished, and after
    // the checks there is nothing to take up again.
    const end = await Promise.race([dispatch(saveTraining(saveRequest)), death.promise]);
    writesLeft = Number.POSITIVE_INFINITY;
    // The writes of a save are sent side by side.
    await new Promise(setImmediate);
    // Late writes must have arrived before the save is taken back, or they would land on top of
    // what has been restored.
    await Promise.all(onTheirWay.splice(0));
    for (const { id, content } of await readUnsavedWork('', 'save-')) {
      await takeBackSave(service.api, content as SaveUnderWay);
      // Forgotten only after it has been taken back, so a failure in between leaves the record in
      // place.
      forgetUnsavedWork(id);
    }
    if (end) await isAsBefore(stored);
    await readShared();
    if (!end) return;
    kept = end;
  }
  const { given, unsaved } = JSON.parse(kept);
  begin(given, unsaved);
  // The new start shows the same steps as before the kill and still counts them as unsaved.
  expect([outline(), hasUnsavedChanges(state())]).toEqual([before, true]);
}

async function saveAndOpenAgain(): Promise<void> {
  await save();
  const { id } = getTrainingSessionState(state()).journey;
  if (!id || isDeleted || hasUnsavedChanges(state())) return;
  const before = outline();
  const initial = getTrainingSessionInitialState();
  // Only the id is filled into an empty session, so no step of the old one is handed over this
  // way.
  const opened = { ...initial, journey: { ...initial.journey, id } };
  const done = (_: unknown, failure?: unknown) => expect(failure).toBeUndefined();
  await dispatch(loadTrainingSession(opened, 'master', () => {}, done));
  begin(opened);
  expect(outline()).toEqual(before);
  expect(hasUnsavedChanges(state())).toBe(false);
}

/**
 * The names are what the random choice picks from and what a failure lists. Undo is there under
 * two names, which makes it more likely.
 */
const deeds: Record<string, () => unknown> = {
  ...Object.fromEntries(Object.keys(edits).map(name => [name, () => edit(name)])),
  'move the cursor': () => dispatch({ type: 'GO_TO_STEP', stepIndex: anyPosition() }),
  undo: () => step(undoable, redoable, historyActions.undo()),
  'undo again': () => step(undoable, redoable, historyActions.undo()),
  redo: () => step(redoable, undoable, historyActions.redo()),
  save,
  'save and open again': saveAndOpenAgain,
  'others delete something': othersDelete,
  'kill the application': killAndGoOn,
};

const whatWindowsShow = ({ getState }: TrainerStore) => [
  hashOfTree(getFlowSteps(getState())),
  getNextStepIndex(getState()),
  getPresentVariableState(getState()),
];

async function editAtRandom(seed: number): Promise<void> {
  session.random = randomFrom(seed);
  const done: string[] = [];
  const names = async () =>
    (await queryAllTests({ workspaceId: workspace, branchName: 'master' })(service.api)).map(
      ({ name }) => name,
    );
  const name = `Buy ${seed}`;
  try {
    isDeleted = false;
    begin(getTrainingSessionInitialState());
    dispatch(saveTestDetails(name, ''));
    for (let count = 0; count < 3; count++) dispatch(placeFlowItem(echo()));
    for (let count = 0; count < EDITS; count++) {
      const name = anyOf(Object.keys(deeds))!;
      // Noted before it runs, so the last name in a failure message is the deed that failed.
      done.push(name);
      await deeds[name]!();
      placeOfCursor();
      checkVariables();
    }
    // After all the edits, the window must have the same steps, cursor and variables as the main
    // store.
    expect(whatWindowsShow(mirror)).toEqual(whatWindowsShow(session.store));
    done.push('save and open again');
    await saveAndOpenAgain();
    // Whatever was sent again, there is one test.
    expect((await names()).filter(other => other === name).length).toBeLessThanOrEqual(1);
  } catch (error) {
    (error as Error).message = `EDITING_SEED=${seed}: ${done.join(', ')}\n${(error as Error).message}`;
    throw error;
  }
}

const createFlow = (description: string, script: string) =>
  service.api.flows.createFlow({
    organization_id: workspace,
    flow_type: 'zerezuzezo',
    reusable: true,
    description,
    script,
  } as never) as Promise<Flow>;

/**
 * In milliseconds: 200 sessions get 60,000 + 200 * 200 = 100,000.
 */
const timeout = 60_000 + sessions * 200;

test(`${sessions} random editing sessions lose nothing`, { timeout }, async () => {
  for (let seed = firstSeed; seed < firstSeed + sessions; seed++) {
    // New flows for each seed, because a session may change or delete the ones it was given.
    session.shared = [
      await createFlow('Log in', 'echo("name")\necho("password")'),
      await createFlow('Pay', 'echo("card")'),
    ];
    await editAtRandom(seed);
  }
});

test('whoever drags, undoes and redoes finds every other test as it was', { timeout }, async () => {
  let drops = 0;
  for (let seed = firstSeed; seed < firstSeed + sessions; seed++) {
    session.random = randomFrom(seed);
    session.shared = [
      await createFlow('Log in', 'echo("name")\necho("password")\necho("remember")'),
      await createFlow('Pay', 'echo("card")\necho("code")'),
    ];
    const flows = session.shared.map(({ id }) => id!);
    // A second test that uses both flows and is never opened here; its scripts must be the same at
    // the end.
    const other = await service.api.tests.createTest({ organization_id: workspace, name: 'Other', flows });
    const others = async () =>
      (await service.api.tests.getFlowsInTest(other.id!, 'master')).flows!.map(({ script }) => script);
    const before = await others();

    isDeleted = false;
    begin(getTrainingSessionInitialState());
    // Reports one use of each flow, so the trainer knows that an edit inside it would reach
    // another test.
    const usage = session.shared.map(({ invariant_id }) => [invariant_id, { count: 1 }]);
    dispatch(receiveFlows(session.shared as never, Object.fromEntries(usage)));
    for (let count = 0; count < 4; count++) {
      dispatch(placeFlowItem(echo()));
      await edits['insert a flow']!()!.run();
    }
    // Undo must not go back behind this point, or it would remove the steps that are compared at
    // the end.
    dispatch(historyActions.clearHistory());
    const steps = contents();
    for (let count = 0; count < EDITS; count++) {
      // Two of the four entries are undefined and lead to a drag, so undo and redo together take
      // about half of the turns.
      const travel = anyOf([undefined, undefined, historyActions.undo(), historyActions.redo()]);
      if (travel) dispatch(travel);
      else {
        const shown = outline();
        dragAnything()?.run();
        // Who did not know that others use the flow thinks better of it.
        if (state().flows.heldEdit) dispatch(dropHeldEdit());
        else if (JSON.stringify(outline()) !== JSON.stringify(shown)) drops++;
      }
      if (session.random() < 0.1) await dispatch(saveTraining(saveRequest));
    }
    // Drags, undo and redo only move steps about, so the same contents must be there whatever the
    // order.
    expect(contents(), `EDITING_SEED=${seed}`).toEqual(steps);
    await dispatch(saveTraining(saveRequest));
    expect(await others(), `EDITING_SEED=${seed}`).toEqual(before);
  }
  // Keeps the test from passing because nothing was moved: 200 sessions need at least 201 drops
  // that changed the outline.
  expect(drops).toBeGreaterThan(sessions);
});
