import { beforeEach, expect, test, vi } from 'vitest';
import {
  CONDITIONAL_TYPE_ELSEIF,
  CONDITIONAL_TYPE_IF,
  type Flow,
  type FlowItem,
  getFlattenedSteps,
} from '../../../../model/steps/index.ts';
import { FlowActionTypes, RESET_TRAINING_STATE, type StoreAction } from '../../action.ts';
import { createTrainerStore } from '../../create-store.ts';
import { historyActions } from '../../history.ts';
import { stateFromText, stateToText } from '../../root-reducer.ts';
import { getPresentRecordingState } from '../../selectors.ts';
import { allSlices } from '../../slices.ts';
import { stampAction } from '../../stamps.ts';
import type { TrainerStore } from '../../store.ts';
import { getTrainingSessionInitialState } from '../training.ts';
import {
  bulkDisableSteps,
  deleteStep,
  expandOrContractFlow,
  loadJourney,
  receiveFlow,
  selectStepForBulkAction,
  toggleFlow,
} from './actions.ts';

let store: TrainerStore;
beforeEach(() => {
  store = createTrainerStore();
});

const present = () => getPresentRecordingState(store.getState());
const types = () => present().flowSteps.steps.map(step => step.stepType);
const dispatch = (...actions: object[]) => {
  for (const action of actions) store.dispatch(action as StoreAction);
};
const record = (item: FlowItem, more: object = {}): StoreAction => ({
  type: FlowActionTypes.RECORD_FLOW_ITEM,
  item,
  advanceCursorAfterInsert: true,
  ...more,
});
const echo = (message: string): FlowItem => ({ listener: 'echo', message });
const click = (name: string): FlowItem => ({
  listener: 'click',
  elementSelectors: { tag_name: 'button', name, xpath: `//${name}` } as any,
});
const condition = (wrapInConditionalType: string): FlowItem => ({
  listener: 'assert-variable',
  variable: { name: 'user.a', humanizedName: 'a' },
  assertion: { type: 'equals', wrapInConditional: true, wrapInConditionalType },
});
const session = (journeyFlows: Flow[], more: object = {}) => ({
  ...getTrainingSessionInitialState(),
  journey: { ...getTrainingSessionInitialState().journey, journeyFlows, ...more },
});
const flow = (id: string, script: string, more: Flow = {}): Flow => ({
  id: `${id}1`,
  invariant_id: id,
  flow_type: 'zerezuzezo',
  script,
  ...more,
});

test('steps go before the cursor; a replaced one stays as disabled as it was', () => {
  dispatch(record(echo('a')), record(echo('b')), record(echo('c'), { advanceCursorAfterInsert: false }));
  expect(present().nextStepIndex).toEqual([2]);
  dispatch(
    selectStepForBulkAction({ stepIndex: [1] }),
    bulkDisableSteps(),
    record(echo('d'), { index: [1] }),
  );
  expect(present().flowSteps.steps).toMatchObject([
    { message: 'a', disabled: false },
    { message: 'd', disabled: true },
    { message: 'c', disabled: false },
  ]);
  expect(present()).toMatchObject({ nextStepIndex: [2], bulkEditSteps: { selectedCount: 0 } });
});

test('an event that comes twice is one step', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const event = { ...click('buy'), sourceEventTimeStamp: 12 };
  dispatch(record(event));
  const before = present();
  dispatch(record({ ...event }));
  expect(present()).toBe(before);
  dispatch(record({ ...event, sourceEventTimeStamp: 13 }));
  expect(types()).toEqual(['click', 'click']);
});

test('an IF brings its ELSE and END; the cursor stands in its branch, where the next one nests', () => {
  dispatch(record(condition(CONDITIONAL_TYPE_IF)));
  expect(types()).toEqual(['assert-variable', 'conditional_else', 'conditional_end']);
  expect(present().nextStepIndex).toEqual([1]);
  dispatch(
    record(condition(CONDITIONAL_TYPE_ELSEIF)),
    record(condition(CONDITIONAL_TYPE_IF), { index: [1] }),
  );
  expect(types()).toHaveLength(4);
  dispatch(record(condition(CONDITIONAL_TYPE_IF)));
  expect(types().slice(2, 5)).toEqual(['assert-variable', 'conditional_else', 'conditional_end']);
});

test('uploads wait to be awaited; an item that no kind of step takes changes nothing', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const before = present();
  dispatch(record({ listener: 'telepathy' }));
  expect(present()).toBe(before);
  dispatch(record({ ...click('file'), listener: 'set-files', files: [] }));
  expect(present().pendingUpload).toBe(true);
  dispatch(record({ listener: 'await-uploads' }));
  expect(present().pendingUpload).toBe(false);
});

test('a step of a mobile test is recorded as it is, and keeps its identity when it is edited', () => {
  const text = (value: string) => ({ stepName: 'OpenLink', vornStep: { id: value, url: value } });
  dispatch(record(text('a')), record(text('b'), { index: [0] }));
  expect(present().flowSteps.steps).toMatchObject([{ vornStep: { descriptor: { id: 'a', url: 'b' } } }]);
  dispatch({ type: 'DISABLE_FLOW_ITEM', stepIndex: [0] });
  const { past } = store.getState().recordingState;
  expect(past.at(-1)!.flowSteps.steps).toMatchObject([{ vornStep: { descriptor: { disabled: false } } }]);
});

test('a generated step is to be saved like any other', () => {
  const generated = (serializedStep: string, operation = 'add') => ({
    type: FlowActionTypes.RECORD_AI_GENERATED_STEP,
    serializedStep,
    operation,
  });
  dispatch(loadJourney(session([flow('a', 'wait(1)')])), generated(''));
  expect(present().testPristine).toBe(true);
  dispatch(generated('echo("hi")'));
  expect([types(), present().testPristine, present().nextStepIndex]).toEqual([['echo', 'wait'], false, [1]]);
});

test('a test is loaded flow by flow, also one that uses a flow twice', () => {
  const login = { id: 'l', invariant_id: 'l', flow_type: 'login' };
  const reusable = flow('r', 'wait(10)\nwait(11)', { reusable: true });
  const empty = [flow('empty', ''), flow('shared', '', { reusable: true })];
  const flows = [flow('p', 'wait(1)'), reusable, empty[0]!, reusable, flow('q', 'wait(2)'), login, empty[1]!];
  const iterations = { 3: { iteration_type: 'fixed', iteration_value: '3' } };
  dispatch(loadJourney(session(flows, { iterations })));
  expect(types()).toEqual(['wait', 'execute_flow', 'execute_flow', 'wait', 'execute_flow', 'execute_flow']);
  expect(present().flowSteps.steps[2]).toMatchObject({ collapsed: true, iterationConfig: iterations[3] });
  expect(present()).toMatchObject({ nextStepIndex: [0], testPristine: true });

  dispatch(loadJourney(session([login])));
  expect(present().nextStepIndex).toEqual([2]);
  dispatch(record(condition(CONDITIONAL_TYPE_IF)));
  expect(types()).toEqual(['execute_flow', 'assert-variable', 'conditional_else', 'conditional_end']);
});

test('a test that cannot be read leaves the state as it was', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  dispatch(record(echo('a')));
  const before = present();
  expect(() => dispatch(loadJourney(session([flow('a', 'not a step')])))).toThrow('The flow import failed');
  expect(present()).toBe(before);
});

test('looking at a test does not change it; changing it back makes it unchanged', () => {
  const reusable = flow('r', 'wait(10)', { reusable: true });
  dispatch(loadJourney(session([flow('p', 'echo("a")\necho("b")'), reusable])));
  dispatch(selectStepForBulkAction({ stepIndex: [0] }), toggleFlow([2], false));
  dispatch(receiveFlow({ ...reusable, id: 'r2' }));
  expect(present().testPristine).toBe(true);
  dispatch(deleteStep([0]));
  expect(present().testPristine).toBe(false);
  dispatch(record(echo('a')));
  expect(present().testPristine).toBe(true);
  dispatch(record(echo('c'), { index: [2, 0] }));
  expect(present().testPristine).toBe(false);
});

test('undo and redo step through the edits; what the session has become since stays', () => {
  const save = [{ type: 'TRAINING_SAVE_REQUESTED' }, { type: 'TRAINING_SAVE_PERFORMED', success: true }];
  const create = { type: FlowActionTypes.CREATE_FLOW, flow: { flow_type: 'zerezuzezo', description: 'New' } };
  dispatch(create, { type: 'UNPAUSE_ACTIVE_RECORDING' }, record(echo('a')), record(echo('b')));
  const { instanceId } = present().flowSteps.steps[0] as any;
  const saved = { id: 'n1', invariant_id: 'n', flow_type: 'zerezuzezo', reusable: true };
  dispatch(receiveFlow(saved, instanceId), ...save, { type: 'PAUSE_ACTIVE_RECORDING' });
  expect(present()).toMatchObject({ testPristine: true, nextStepIndex: [0, 2] });

  dispatch(historyActions.undo());
  expect(present()).toMatchObject({
    nextStepIndex: [0, 1],
    activeRecording: false,
    savePerformed: true,
    testPristine: false,
  });
  // The service holds the flow by now: the next save updates it.
  expect(present().flowSteps.steps[0]).toMatchObject({ flowInvariantId: 'n', flow: saved });
  expect(getFlattenedSteps(present().flowSteps)).toMatchObject([{ step: { message: 'a' }, index: [0, 0] }]);
  dispatch(historyActions.redo());
  expect(present().testPristine).toBe(true);
});

test('an undo takes back a new flow, or the move of its end, and nothing before it', () => {
  dispatch(record(echo('a')), record(echo('b')), selectStepForBulkAction({ stepIndex: [1] }));
  dispatch({ type: FlowActionTypes.CREATE_FLOW, flow: { flow_type: 'zerezuzezo' } });
  dispatch(expandOrContractFlow('start', [1], [0]));
  const outline = () => getFlattenedSteps(present().flowSteps).map(({ index }) => index.join('.'));
  const outlines = [outline()];
  for (let edit = 0; edit < 3; edit++) {
    dispatch(historyActions.undo());
    outlines.push(outline());
  }
  expect(outlines).toEqual([['0.0', '0.1'], ['0', '1.0'], ['0', '1'], ['0']]);
});

test('what is edited while a save runs is still to be saved', () => {
  dispatch(record(echo('a')), { type: 'TRAINING_SAVE_REQUESTED' });
  expect(present().saveInProgress).toBe(true);
  dispatch(record(echo('b')), { type: 'TRAINING_SAVE_PERFORMED', success: true });
  expect(present()).toMatchObject({ saveInProgress: false, savePerformed: true, testPristine: false });
  dispatch({ type: 'TRAINING_SAVE_REQUESTED' }, { type: 'TRAINING_SAVE_REQUESTED_EVENT' });
  expect(present()).toMatchObject({ saveInProgress: false, testPristine: false });
});

test('the same actions give the same steps in every process, also in one that starts later', () => {
  const processes = [store, createTrainerStore()];
  const reusable = flow('r', 'wait(10)', { reusable: true });
  const actions = [
    loadJourney(session([flow('p', 'wait(1)'), reusable])),
    record({ ...click('buy'), listener: 'input', selectOptionType: 'any' }),
    { type: FlowActionTypes.RECORD_FLOW, flow: reusable, snippets: {}, trainingSession: session([]) },
    deleteStep([0]),
    historyActions.undo(),
    historyActions.undo(),
    record(click('sell')),
  ];
  for (const [seed, action] of actions.entries()) {
    if (seed === 3)
      processes.push(createTrainerStore([], stateFromText(stateToText(store.getState()), allSlices)));
    for (const process of processes) {
      // As the bridge does.
      const copy = JSON.parse(JSON.stringify(action));
      stampAction(copy, { seed: String(seed), time: seed });
      process.dispatch(copy);
    }
  }
  for (const process of processes) expect(getPresentRecordingState(process.getState())).toEqual(present());
});

test('a session that ends leaves nothing behind', () => {
  dispatch(record(echo('a')), { type: RESET_TRAINING_STATE });
  expect(present()).toEqual(getPresentRecordingState(createTrainerStore().getState()));
});
