import { afterAll, beforeAll, expect, test, vi } from 'vitest';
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
} from '../../test/editing/session.ts';
import { randomFrom } from '../../test/random.ts';
import { startServiceInProcess } from '../../test/service-in-process.ts';
import { setErrorReporter } from '../model/page/index.ts';
import { type Flow, getFlattenedSteps, type StepIndex } from '../model/steps/index.ts';
import { RequestFailedError, type ServiceRequest } from '../shell/http/requests.ts';
import { setTrainerPorts } from './host/ports.ts';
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
  getPresentVariableState,
  getTrainingSessionState,
  getVariables,
  hasUnsavedChanges,
  saveShouldBeDisabled,
} from './store/selectors.ts';
import { loadJourney } from './store/slices/recording-state/actions.ts';
import { hashOfTree } from './store/slices/recording-state/tree-hash.ts';
import { getTrainingSessionInitialState, type TrainingSession } from './store/slices/training.ts';
import { setVariablesAsPristine } from './store/slices/variables.ts';
import { allSlices } from './store/slices.ts';
import { bindStore, type TrainerStore } from './store/store.ts';
import { fakeTrainerPorts } from './testing/fake-ports.ts';

/** To hunt, or to see one session again: EDITING_SEED=17 EDITING_SESSIONS=1 npm test -- random-editing. */
const firstSeed = Number(process.env.EDITING_SEED ?? 1);
const sessions = Number(process.env.EDITING_SESSIONS ?? 200);
const EDITS = 25;
const workspace = 'sample-workspace';

let service: ReturnType<typeof startServiceInProcess>;
/** What happens to the next write: nothing, or one of these. */
let trouble: 'refused' | 'answer lost' | undefined;

async function makeRequest(request: ServiceRequest): Promise<unknown> {
  const isCreation = request.method === 'POST';
  const happens = request.method === 'GET' ? undefined : trouble;
  // Whatever is no creation is tried again after a lost answer, which takes its time.
  if (happens && (happens === 'refused' || isCreation)) trouble = undefined;
  if (happens === 'refused') throw new RequestFailedError('Refused', 403);
  const answer = await service.makeRequest(request);
  if (happens === 'answer lost' && isCreation) throw new RequestFailedError('No response', 0);
  return answer;
}

beforeAll(() => {
  service = startServiceInProcess();
  for (const level of ['debug', 'log', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  setErrorReporter({ critical: vi.fn(), error: vi.fn(), warning: vi.fn(), info: vi.fn() });
});
afterAll(() => {
  setErrorReporter();
  service.close();
});

/** A window of the application. */
let mirror: TrainerStore;

function checkVariables(): void {
  const first = new Map<string, StepIndex>();
  for (const { step, index } of getFlattenedSteps(tree(), ({ disabled }) => !disabled)) {
    const { variable } = step as { variable?: { name: string } };
    if (variable && !first.has(variable.name)) first.set(variable.name, index);
  }
  const known = Object.entries<any>(getVariables(state()).user ?? {}).map(([name, { flowStepIndex }]) => [
    `user.${name}`,
    flowStepIndex,
  ]);
  expect(Object.fromEntries(known)).toEqual(Object.fromEntries(first));
}

async function edit(name: string): Promise<void> {
  const planned = edits[name]!();
  if (!planned) return;
  const { run, come = [], gone = [], moved = [] } = planned;
  const before = contents();
  const place = placeOfCursor();
  await run();

  for (const content of gone) before.splice(before.indexOf(content), 1);
  expect(contents()).toEqual([...before, ...come].sort());
  const now = placeOfCursor();
  if (now.list !== place.list) return;
  // Among the steps that are still where they were, the cursor is where it was.
  const others = new Set(place.ids.filter(id => now.ids.includes(id) && !moved.includes(id)));
  const following = [place, now].map(({ following }) => following.filter(id => others.has(id)));
  expect(following[1]).toEqual(following[0]);
}

let undoable: string[];
let redoable: string[];
let isStepping = false;

function followHistory(): void {
  [undoable, redoable] = [[], []];
  let { past } = state().recordingState;
  let before = undone();
  session.store.subscribe(() => {
    const isUndoStep = state().recordingState.past !== past && !isStepping;
    past = state().recordingState.past;
    if (isUndoStep) {
      undoable = [...undoable, before].slice(-past.length);
      redoable = [];
    }
    before = undone();
  });
}

function step(from: string[], to: string[], action: unknown): void {
  const expected = from.pop();
  if (expected === undefined) return;
  to.push(undone());
  isStepping = true;
  dispatch(action);
  isStepping = false;
  expect(undone()).toBe(expected);
}

/** A new session, with a test as the service has it or with an empty one. */
function begin(given: TrainingSession): void {
  const ports = fakeTrainerPorts({
    service: { api: async () => service.api, makeRequest } as never,
    webApplication: { post: () => {}, focus: () => {} },
    trainerWindow: { send: () => true, focus: () => {}, openSecondaryWindow: () => {} } as never,
  });
  setTrainerPorts(ports);
  session.store = createMainStore();
  bindStore(session.store);
  replayActionMain(session.store);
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
  dispatch(loadJourney(getTrainingSessionState(state())));
  dispatch(historyActions.clearHistory());
  dispatch(setVariablesAsPristine());
  followHistory();
}

async function save(): Promise<void> {
  if (saveShouldBeDisabled(state())) return;
  const before = outline();
  const { id } = getTrainingSessionState(state()).journey;
  const hasConflict = id !== undefined && session.random() < 0.1;
  if (hasConflict) await service.api.tests.updateTest(id, { description: 'Theirs' } as never);
  trouble = anyOf([undefined, undefined, 'refused', 'answer lost']);
  const request = {
    organizationId: workspace,
    actionAfterSave: 'save-and-continue',
    currentBranch: { name: 'master' },
  };
  const isTroubled = trouble !== undefined;
  await dispatch(saveTraining(request));
  const isRefused = state().replay.replayResponse.level === 'error';
  trouble = undefined;
  expect(outline()).toEqual(before);
  expect([isRefused && !isTroubled && !hasConflict, hasUnsavedChanges(state())]).toEqual([false, isRefused]);
  if (isRefused) await dispatch(saveTraining(request, hasConflict));
  expect([state().replay.replayResponse, hasUnsavedChanges(state())]).toEqual([{}, false]);
  expect(outline()).toEqual(before);
  session.shared = (await Promise.all(
    session.shared.map(({ id }) => service.api.flows.getFlow(id!)),
  )) as Flow[];
}

async function saveAndOpenAgain(): Promise<void> {
  await save();
  const { id } = getTrainingSessionState(state()).journey;
  if (!id || hasUnsavedChanges(state())) return;
  const before = outline();
  const initial = getTrainingSessionInitialState();
  const opened = { ...initial, journey: { ...initial.journey, id } };
  const done = (_: unknown, failure?: unknown) => expect(failure).toBeUndefined();
  await dispatch(loadTrainingSession(opened, 'master', () => {}, done));
  begin(opened);
  expect(outline()).toEqual(before);
  expect(hasUnsavedChanges(state())).toBe(false);
}

const deeds: Record<string, () => unknown> = {
  ...Object.fromEntries(Object.keys(edits).map(name => [name, () => edit(name)])),
  'move the cursor': () => dispatch({ type: 'GO_TO_STEP', stepIndex: anyPosition() }),
  undo: () => step(undoable, redoable, historyActions.undo()),
  'undo again': () => step(undoable, redoable, historyActions.undo()),
  redo: () => step(redoable, undoable, historyActions.redo()),
  save,
  'save and open again': saveAndOpenAgain,
};

const whatWindowsShow = ({ getState }: TrainerStore) => [
  hashOfTree(getFlowSteps(getState())),
  getNextStepIndex(getState()),
  getPresentVariableState(getState()),
];

async function editAtRandom(seed: number): Promise<void> {
  session.random = randomFrom(seed);
  const done: string[] = [];
  try {
    begin(getTrainingSessionInitialState());
    for (let count = 0; count < 3; count++) dispatch(placeFlowItem(echo()));
    for (let count = 0; count < EDITS; count++) {
      const name = anyOf(Object.keys(deeds))!;
      done.push(name);
      await deeds[name]!();
      placeOfCursor();
      checkVariables();
    }
    expect(whatWindowsShow(mirror)).toEqual(whatWindowsShow(session.store));
    done.push('save and open again');
    await saveAndOpenAgain();
  } catch (error) {
    (error as Error).message = `EDITING_SEED=${seed}: ${done.join(', ')}\n${(error as Error).message}`;
    throw error;
  }
}

test(`${sessions} random editing sessions lose nothing`, { timeout: 60_000 + sessions * 200 }, async () => {
  const createFlow = (description: string, script: string) =>
    service.api.flows.createFlow({
      organization_id: workspace,
      flow_type: 'zerezuzezo',
      reusable: true,
      description,
      script,
    } as never) as Promise<Flow>;
  for (let seed = firstSeed; seed < firstSeed + sessions; seed++) {
    session.shared = [
      await createFlow('Log in', 'echo("name")\necho("password")'),
      await createFlow('Pay', 'echo("card")'),
    ];
    await editAtRandom(seed);
  }
});
