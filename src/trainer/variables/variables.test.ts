/*
 * Drives a real store through placed, disabled, moved and deleted steps, through undo and redo,
 * and checks which variables the session then holds. No test calls updateVariables itself: the
 * tests dispatch ordinary actions and read the outcome through selectors, so the store has to
 * bring variables in line as part of each dispatch. The steps and variables a test builds up are
 * shared by its later lines, which makes the order of its dispatches matter. The tests of what a
 * flow takes in and of name normalization call their functions directly, with records made on the
 * spot.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { namespace } from '../../model/page/index.ts';
import { CreateVariableStep, EchoStep } from '../../model/steps/index.ts';
import { setTrainerPorts } from '../host/ports.ts';
import { createMainStore } from '../main/create-main-store.ts';
import { placeFlowItem } from '../recording/record-flow-item.ts';
import { INITIALIZE_TRAINING_SESSION, type StoreAction } from '../store/action.ts';
import { historyActions } from '../store/history.ts';
import {
  getPresentVariableState,
  getVariableCollections,
  getVariables,
  saveShouldBeDisabled,
} from '../store/selectors.ts';
import { deleteStep, disableFlowItem, moveStep } from '../store/slices/recording-state/actions.ts';
import { getTrainingSessionInitialState } from '../store/slices/training.ts';
import {
  bulkUpdateVariables,
  initializeVariables,
  receiveRunVariables,
  saveVariableToSession,
  setVariablesAsPristine,
} from '../store/slices/variables.ts';
import type { TrainerStore } from '../store/store.ts';
import { saveDataDrivenVariables } from '../store/variables/data-driven-variables.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';
import { mapCreateVariableStepsToVariableNames } from './created-variables.ts';
import {
  type InputVariables,
  normalizeAndValidate,
  setInputVariablesFromFlowParameters,
  setInputVariablesUsedInSteps,
} from './input-variables.ts';

let store: TrainerStore;
beforeEach(() => {
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  setTrainerPorts(fakeTrainerPorts());
  store = createMainStore();
  // One input has a default and the other has none, so both kinds of declaration are there before
  // any step is placed.
  const journey = {
    ...getTrainingSessionInitialState().journey,
    variables: { inputs: [{ name: 'declared', default_value: 'from the test' }, { name: 'open' }] },
  };
  const trainingSession = { ...getTrainingSessionInitialState(), url: 'https://shop.example', journey };
  store.dispatch({ type: INITIALIZE_TRAINING_SESSION, trainingSessionState: { trainingSession } });
});

/**
 * The name carries its namespace because created variables are matched with the session's by full
 * name. A run has to supply something other than 'x' for a kept value to be told from a newly
 * created one.
 */
const generated = (name: string) => ({
  name: `user.${name}`,
  humanizedName: name,
  variableType: 'generated',
  pattern: 'x',
  value: 'x',
});
const create = (name: string, index?: number[]) =>
  store.dispatch(
    placeFlowItem(
      { action: 'set-variable', listener: 'set-variable', variable: generated(name) as never },
      index,
    ),
  );
/**
 * Takes the full name, and gives undefined for a variable that is gone, which several tests rely
 * on.
 */
const variable = (name: string) => getVariables(store.getState())[name];
const dispatch = (action: unknown) => store.dispatch(action as StoreAction);

test('the session begins with its own variables and those that the test declares', () => {
  expect(variable('web.defaults.url')).toMatchObject({ value: 'https://shop.example', readOnly: true });
  expect(variable('user.declared')).toMatchObject({ value: 'from the test', source: 'Default value' });
  expect(getPresentVariableState(store.getState()).userDefinedVariables['user.open']).toMatchObject({
    value: '[not yet evaluated]',
    unresolvedValue: '',
  });
});

test('variables live and die with the steps that create them', () => {
  create('total');
  create('total');
  create('declared');
  // Two steps create this variable, and the earliest one decides where it stands: [0], not [1].
  expect(variable('user.total')).toMatchObject({ variableType: 'generated', flowStepIndex: [0] });
  expect(variable('user.declared')).toMatchObject({ variableType: 'generated', flowStepIndex: [2] });
  expect(
    mapCreateVariableStepsToVariableNames(store.getState()).get('user.total')?.createStepIndices,
  ).toEqual([[0], [1]]);
  // With step 0 disabled, the step at [1] is still a creator, so the variable stays. Disabling
  // that one too leaves neither a creator nor a declaration, and the variable is deleted.
  dispatch(disableFlowItem([0]));
  expect(variable('user.total')).toBeDefined();
  dispatch(disableFlowItem([1]));
  expect(variable('user.total')).toBeUndefined();
  // This name is declared by the test as well, so losing its step brings back the input with its
  // default instead of deleting it.
  dispatch(deleteStep([2]));
  expect(variable('user.declared')).toMatchObject({ variableType: 'input', value: 'from the test' });
  expect(variable('web.runtime.flow_run_ordinal_index')).toBeDefined();
});

test('what a row of a data table gives is back when the step that had replaced it is turned off', () => {
  const { journey } = getTrainingSessionInitialState();
  const parameters = {
    user_variables: { id: 'row', variables: [{ name: 'customer', value: 'Garden Café' }] },
  };
  // The step has to be there before the variables are initialized: the row's value then arrives as
  // an input without a step, and the update turns it into a generated variable that keeps this
  // value.
  create('customer');
  const session = { ...getTrainingSessionInitialState(), journey: { ...journey, parameters } };
  dispatch(initializeVariables(session as never));
  expect(variable('user.customer')).toMatchObject({ variableType: 'generated', value: 'Garden Café' });
  // Without a creating step, the update looks first at the initial values, where the row's entry
  // is, and only then at the declarations.
  dispatch(disableFlowItem([0]));
  expect(variable('user.customer')).toMatchObject({ variableType: 'input', value: 'Garden Café' });
});

test('a variable can be used from its step on, wherever that stands by now', () => {
  for (const message of ['a', 'b']) store.dispatch(placeFlowItem({ listener: 'echo', message }));
  create('total');
  // The value 3 differs from the created 'x', so the later checks show that moving a step changes
  // only the variable's index.
  dispatch(receiveRunVariables([{ name: 'user.total', value: 3 }]));
  // Creating the variable counts as an edit. Clearing that here lets the last check prove that
  // following a step to its new place does not count as one.
  dispatch(setVariablesAsPristine());
  const usableAt = (position: number) =>
    'user.total' in
    getVariableCollections(store.getState(), { flowStepIndex: [position] }).usableVariablesAsMap;
  // The step stands at [2]. A variable cannot be used at its own step, only after it, hence false
  // for 2 and true for 3.
  expect([2, 3].map(usableAt)).toEqual([false, true]);
  dispatch(deleteStep([0]));
  expect([1, 2].map(usableAt)).toEqual([false, true]);
  dispatch(moveStep([1], [0]));
  expect([0, 1].map(usableAt)).toEqual([false, true]);
  expect(variable('user.total')).toMatchObject({ value: 3, flowStepIndex: [0] });
  // The first undo takes back the move, the second the deletion, so the creating step is at [2]
  // again.
  dispatch(historyActions.undo());
  dispatch(historyActions.undo());
  expect([2, 3].map(usableAt)).toEqual([false, true]);
  // Redo works only if the updates that followed the undos added no undo step of their own.
  dispatch(historyActions.redo());
  expect([1, 2].map(usableAt)).toEqual([false, true]);
  expect([
    variable('user.total')?.value,
    getPresentVariableState(store.getState()).variablesPristine,
  ]).toEqual([3, true]);
});

test('an input that only a step that is gone had set goes too; names may be those of every object', () => {
  // Plain objects inherit a member called 'constructor', so a lookup that does not check for own
  // members would find something even where no such variable exists.
  create('constructor');
  // The spread keeps flowStepIndex [0]. An input with a step does not count as given by the
  // session, which is why deleting the step removes it; an input without one would stay.
  dispatch(saveVariableToSession({ ...variable('user.constructor')!, variableType: 'input' }));
  expect(variable('user.constructor')).toMatchObject({ flowStepIndex: [0] });
  dispatch(deleteStep([0]));
  expect(variable('user.constructor')).toBeUndefined();
});

test('undo and redo take the variables along, keep the values of runs, and can be repeated', () => {
  create('first');
  dispatch(receiveRunVariables([{ name: 'user.first', value: 'as run' }]));
  create('second');
  dispatch(historyActions.undo());
  expect([variable('user.first')?.value, variable('user.second')]).toEqual(['as run', undefined]);
  dispatch(historyActions.redo());
  expect(variable('user.second')).toBeDefined();
  // Steps back twice, first over the second variable's step and then over the first's. An undo
  // entry added by an update in between would use up one of these.
  dispatch(historyActions.undo());
  dispatch(historyActions.undo());
  expect(variable('user.first')).toBeUndefined();
});

test('only what a save holds makes the variables differ from the saved ones', () => {
  store.dispatch(placeFlowItem({ listener: 'echo', message: 'hello' }));
  dispatch({ type: 'TRAINING_SAVE_REQUESTED' });
  dispatch({ type: 'TRAINING_SAVE_PERFORMED', success: true });
  const isPristine = () => getPresentVariableState(store.getState()).variablesPristine;
  expect(isPristine()).toBe(true);
  // Trying out a value leaves the saved state as it was, and a name the session does not have
  // creates nothing.
  dispatch(bulkUpdateVariables([{ name: 'user.declared', value: 'tried' }, { name: 'user.unknown' }]));
  expect([isPristine(), variable('user.declared')?.value, variable('user.unknown')]).toEqual([
    true,
    'tried',
    undefined,
  ]);
  // An entry without a value puts the variable back to its declared default.
  dispatch(bulkUpdateVariables([{ name: 'user.declared' }]));
  expect(variable('user.declared')?.value).toBe('from the test');

  dispatch(saveVariableToSession(generated('new')));
  expect([isPristine(), saveShouldBeDisabled(store.getState())]).toEqual([false, false]);
  dispatch({ type: 'TRAINING_SAVE_REQUESTED' });
  // Saved between request and completion, so the finished save does not cover it and the variables
  // still differ.
  dispatch(saveVariableToSession(generated('meanwhile')));
  dispatch({ type: 'TRAINING_SAVE_PERFORMED', success: true });
  expect(isPristine()).toBe(false);
  dispatch(setVariablesAsPristine());
  expect(isPristine()).toBe(true);
});

test('new inputs of the test count at once; what was run, typed and undone stays so', () => {
  create('total');
  dispatch(setVariablesAsPristine());
  dispatch(receiveRunVariables([{ name: 'user.total', value: 'as run' }]));
  dispatch(bulkUpdateVariables([{ name: 'user.declared', value: 'typed' }]));
  // The first default refers to a variable listed after it, and without a namespace, so resolving
  // must depend on neither order nor prefix. The declared input keeps its default here, and with
  // it the typed value; 'open' is left out and ends up without a value.
  dispatch(
    saveDataDrivenVariables([
      { name: 'user.a', default_value: '{{@b}} and more' },
      { name: 'user.b', default_value: 'much' },
      { name: 'user.declared', default_value: 'from the test' },
    ]),
  );
  const values = () => ['a', 'b', 'declared', 'open', 'total'].map(name => variable(`user.${name}`)?.value);
  expect(values()).toEqual(['much and more', 'much', 'typed', undefined, 'as run']);
  expect(getPresentVariableState(store.getState()).variablesPristine).toBe(false);
  // Takes back the placed step and so its variable, while the new inputs and the typed value
  // remain.
  dispatch(historyActions.undo());
  expect(values()).toEqual(['much and more', 'much', 'typed', undefined, undefined]);
});

test('what a flow takes in: what its steps read before they create it, and what its parameters refer to', () => {
  const steps = [
    new EchoStep('{{@user.a}} {{@user.order.id}} {{@flow.size}} {{@web.defaults.url}}'),
    new CreateVariableStep({ ...generated('b'), pattern: '{{@user.b}}' }),
    new CreateVariableStep(generated('c')),
    new EchoStep('{{@user.b}} {{@user.c}}'),
  ];
  const inputs: InputVariables = new Map();
  setInputVariablesUsedInSteps(inputs, steps, { 'user.a': { name: 'user.a', humanizedName: 'a', value: 1 } });
  // 'user.order.id' counts as the variable user.order. The second step reads user.b in its own
  // pattern before creating it, so that comes from outside; user.c is read only after its
  // creation. References to flow and web are passed over.
  expect([...inputs.keys()]).toEqual(['user.a', 'user.order', 'user.b']);
  expect(inputs.get('user.a')?.value).toBe(1);

  const ofParameters: InputVariables = new Map();
  const flow = { parameters: [{ name: 'size', default_value: '{{@user.small}}' }, { name: 'unread' }] };
  setInputVariablesFromFlowParameters(ofParameters, steps, {}, flow, {
    parameters: { size: '{{@user.large}}' },
  });
  // The default counts even though an override replaces it, and comes first. The parameter
  // 'unread' adds nothing because no step reads it.
  expect([...ofParameters.keys()]).toEqual(['user.small', 'user.large']);
});

// A bare name gets the wanted namespace, and a path or index is cut back to the variable itself.
// 'user.web' is in the right namespace but fails because 'web' is not a valid user variable name.
test.each([
  ['total', 'user', 'user.total'],
  ['user.rows[2].id', 'user', 'user.rows'],
  ['web.defaults.url', 'user', undefined],
  ['flow.size', 'user', undefined],
  ['flow.size', 'flow', 'flow.size'],
  ['user.web', 'user', undefined],
])('%s in the namespace %s', (reference, wanted, name) => {
  expect(normalizeAndValidate(reference, [wanted])).toBe(name);
});

test('the session is one that can be sent to a window', () => {
  const { variables } = getPresentVariableState(store.getState());
  // structuredClone throws on functions, so this holds only while the variables are plain data.
  expect(() => structuredClone(variables)).not.toThrow();
  // After a round trip through JSON the variable is still found by its stored name, while its
  // humanized name is a different one.
  expect(namespace(JSON.parse(JSON.stringify(variables)))['web.defaults.url'].humanizedName).toBe('app.url');
});
