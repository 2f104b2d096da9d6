/*
 * Runs the real main store against a faked service and checks what inserting, editing and creating
 * reusable flows leaves in the recording, the undo history, the variables and the message to the
 * user. Each test dispatches requests and awaits them, because a flow may first have to come from
 * `getFlow`. The `store` variable is replaced before each test, and the helpers read it at call
 * time, so they work on the current one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { setErrorReporter } from '../../model/page/index.ts';
import type { Flow } from '../../model/steps/index.ts';
import { setTrainerPorts } from '../host/ports.ts';
import { createMainStore } from '../main/create-main-store.ts';
import type { StoreAction } from '../store/action.ts';
import { historyActions } from '../store/history.ts';
import { createFlow, recordFlow, updateFlow } from '../store/requests/recording.ts';
import {
  getPresentRecordingState,
  getVariableCollections,
  getVariablesOfRunningStep,
} from '../store/selectors.ts';
import { selectStepForBulkAction } from '../store/slices/recording-state/actions.ts';
import { setRunningStep } from '../store/slices/replay.ts';
import { getTrainingSessionInitialState, updateTrainingSession } from '../store/slices/training.ts';
import { bindStore, type TrainerStore } from '../store/store.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';
import { answerRecordingRequests } from './page-events.ts';
import { placeFlowItem } from './record-flow-item.ts';

let store: TrainerStore;
const getFlow = vi.fn();
const session = getTrainingSessionInitialState();
/**
 * Versions differ in `id` and `script` but share `invariant_id`, so `flow(1)` and `flow(2)` are
 * two states of one flow. The default "Ann" differs from the overrides used below, which shows
 * whose value won.
 */
const flow = (version: number): Flow => ({
  id: `f${version}`,
  invariant_id: 'f',
  version,
  flow_type: 'zerezuzezo',
  reusable: true,
  script: `wait(${version})`,
  description: '',
  parameters: [{ name: 'who', default_value: 'Ann' }],
  source_control_tags: { master: 1, fix: 2 },
});

beforeEach(() => {
  // Clears recorded calls but keeps implementations: the lasting `mockResolvedValue` of one test
  // is still there in the next, so a test that fetches queues its own answer first.
  vi.clearAllMocks();
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  setErrorReporter({ critical: vi.fn(), error: vi.fn(), warning: vi.fn(), info: vi.fn() });
  setTrainerPorts(fakeTrainerPorts({ service: { api: async () => ({ flows: { getFlow } }) } as any }));
  store = createMainStore();
  bindStore(store);
  answerRecordingRequests();
});

/**
 * A function, not a value: state is replaced on each change, so an earlier result would go stale
 * after a dispatch.
 */
const present = () => getPresentRecordingState(store.getState());
const echo = (message: string) => store.dispatch(placeFlowItem({ listener: 'echo', message }));

test('a flow goes in as it stands on the branch, with the values that this use gives it', async () => {
  store.dispatch({ type: 'SWITCH_BRANCH', branch: { name: 'fix' } });
  // The service answers with version 2 while the caller hands in version 1, so finding `f2` among
  // the steps proves that the fetched flow was used.
  getFlow.mockResolvedValueOnce(flow(2));
  echo('before');
  await store.dispatch(recordFlow(flow(1), session, [{ name: 'who', overrideValue: 'Bob' }]));
  expect(getFlow.mock.calls).toEqual([['f', 'fix']]);
  // The echo step is at [0] and the flow at [1], which leaves the cursor at [2].
  expect(present().nextStepIndex).toEqual([2]);
  expect(present().flowSteps.steps[1]).toMatchObject({
    flow: { id: 'f2' },
    flowConfiguration: { parameters: { who: 'Bob' } },
  });
  expect(store.getState().variables.present.variables.flow.who).toMatchObject({ value: 'Bob' });
  expect(store.getState().replay.replayResponse.message).toContain('Play it from its menu');

  getFlow.mockRejectedValueOnce(new Error('offline'));
  // Needs another `invariant_id`: "f" is already in the test, so its recorded copy would be reused
  // and the rejection would never be met.
  await store.dispatch(recordFlow({ ...flow(1), invariant_id: 'g' }, session));
  expect(present().flowSteps.steps).toHaveLength(2);
  expect(store.getState().replay.replayResponse).toMatchObject({ level: 'error' });
});

test('a flow that takes a variable from its test says so where the test has none', async () => {
  const reading = {
    ...flow(2),
    variables: { inputs: [{ name: 'customer' }, { name: 'city', default_value: 'Bern' }] },
  };
  const said = () => store.getState().replay.replayResponse.message;
  getFlow.mockResolvedValue(reading);
  await store.dispatch(recordFlow(reading, session));
  expect(said()).toContain('reads variable "customer", which is empty');
  // The same flow again, but its input no longer counts as missing, so the general hint takes the
  // place of the warning.
  await store.dispatch(recordFlow(reading, session));
  expect(said()).toContain('Play it from its menu');
});

test('a flow goes and comes back with what its form has said of it, at one press', async () => {
  const undo = () => store.dispatch(historyActions.undo() as StoreAction);
  const redo = () => store.dispatch(historyActions.redo() as StoreAction);
  const steps = () => present().flowSteps.steps;
  echo('before');
  getFlow.mockResolvedValueOnce(flow(2));
  await store.dispatch(recordFlow(flow(2), session, [{ name: 'who', overrideValue: 'Kim' }]));
  // One undo has to take back both the step and its parameters; if they were separate edits, the
  // first press would remove just the configuration and leave two steps.
  undo();
  expect(steps()).toHaveLength(1);
  redo();
  const inserted = { flow: { description: '' }, flowConfiguration: { parameters: { who: 'Kim' } } };
  expect(steps()[1]).toMatchObject(inserted);

  const rounds = { iteration_type: 'fixed', iteration_value: '3' };
  const changed = { flow: { ...flow(2), description: 'Sign up' }, flowConfiguration: { iterations: rounds } };
  // With an index the flow at [1] is changed in place and no new one is created.
  await store.dispatch(updateFlow({ ...changed, index: [1] }));
  expect(steps()[1]).toMatchObject(changed);
  undo();
  expect(steps()[1]).toMatchObject(inserted);
  redo();
  expect(steps()[1]).toMatchObject(changed);
  // The first undo takes back the form's change, the second the insertion, which leaves the echo
  // step alone.
  undo();
  undo();
  expect(steps()).toHaveLength(1);
});

test('the parameters of a flow are there for its own steps, and for no others', async () => {
  getFlow.mockResolvedValueOnce(flow(2));
  await store.dispatch(recordFlow(flow(2), session, [{ name: 'who', overrideValue: 'Kim' }]));
  echo('after');
  // Asks two selectors about the same step: what the step gets when it runs, and what is offered
  // for use there. Both have to agree.
  const readBy = (stepIndex: number[]) => {
    store.dispatch(setRunningStep(stepIndex) as StoreAction);
    const state = store.getState();
    const isOffered =
      'flow.who' in getVariableCollections(state, { flowStepIndex: stepIndex }).usableVariablesAsMap;
    return [getVariablesOfRunningStep(state)['flow.who']?.value, isOffered];
  };
  // [0, 0] is a place inside the flow, [0] the flow step itself and [1] the echo step behind it.
  expect([[0, 0], [0], [1]].map(readBy)).toEqual([
    ['Kim', true],
    [undefined, false],
    [undefined, false],
  ]);
});

test('a flow that comes when its session has been closed goes into no other test', async () => {
  // The session changes while the fetch is under way, so the answer arrives in a session that did
  // not ask for it.
  getFlow.mockImplementationOnce(async () => {
    store.dispatch(updateTrainingSession({ id: 'next' }));
    return flow(1);
  });
  await store.dispatch(recordFlow(flow(1), session));
  expect(present().flowSteps.steps).toEqual([]);
});

test('a new flow takes in the selected steps; without any, the next ones', async () => {
  for (const message of ['a', 'b', 'c', 'd']) echo(message);
  // Selects "b" and "d", which are not neighbours, with "c" left between them.
  for (const at of [1, 3]) store.dispatch(selectStepForBulkAction({ stepIndex: [at] }));
  await store.dispatch(createFlow({ description: 'Pay' }));
  // The new flow stands where the first selected step stood, and "c" moves up behind it.
  expect(present().flowSteps.steps).toMatchObject([
    { message: 'a' },
    { flow: { description: 'Pay' } },
    { message: 'c' },
  ]);
  const [taken] = Object.values(present().flowSteps.importedFlowInfo);
  // The steps keep their order inside the flow and lose their selection, so a later bulk action
  // does not pick them up.
  expect(taken!.flowSteps.steps).toMatchObject([{ message: 'b' }, { message: 'd', isSelected: false }]);
  expect(present()).toMatchObject({ nextStepIndex: [3], bulkEditSteps: { selectedCount: 0 } });

  // Nothing is selected now, so the flow starts empty at [3]; the next step goes in as [3, 0] and
  // the cursor moves on to [3, 1].
  await store.dispatch(createFlow({ description: 'Shop' }));
  echo('inside');
  expect(present().nextStepIndex).toEqual([3, 1]);
  // The form's flow brings its own `invariant_id`, and the step's `flowInvariantId` has to follow
  // it.
  await store.dispatch(updateFlow({ flow: { ...flow(1), description: 'Renamed' }, index: [1] }));
  expect(present().flowSteps.steps[1]).toMatchObject({
    flow: { description: 'Renamed' },
    flowInvariantId: 'f',
  });
});
